/** Small geometries of wheels and traffic, made once for each kind and size and kept for good. Never change or free one. */
import type { BufferGeometry } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';

const pieces = new Map<string, BufferGeometry>();

/** The key names the kind of piece and every number that shapes it. */
export function sharedPiece(key: string, make: () => BufferGeometry): BufferGeometry {
  return getOrMake(pieces, key, make);
}
