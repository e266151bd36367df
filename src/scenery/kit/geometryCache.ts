/** Scenery shapes that are built once and shared by every chunk for as long as the page lives. */
import type { BufferGeometry } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';

const shapes = new Map<string, BufferGeometry>();

/** The shape kept under `key`. It is shared: clone it before transforming it, and never dispose it. */
export function kitGeometry(key: string, make: () => BufferGeometry): BufferGeometry {
  return getOrMake(shapes, key, make);
}
