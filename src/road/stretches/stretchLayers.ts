/**
 * Scenery is recorded once beside a standard shoulder and fitted to each chunk by shearing whole layers of it.
 * A layer's name says which side it follows and how it takes the road's altitude.
 */
import type { Matrix4 } from 'three';
import { CHUNK_LENGTH, onSide, type SidePair } from '@/road/route/routeModel';
import { B3_MOLD_SHOULDER } from './stretchMolds';

/** The name of a layer; the centre layer that follows the road (`r`) is the builder's fixed one. */
export function b3Layer(side: number, code: string): string {
  if (side === 0) return code === 'r' ? '' : `b3C${code}`;
  return `b3${side < 0 ? 'L' : 'R'}${code}`;
}

function parseB3Layer(name: string): [side: number, code: string] {
  return [name[2] === 'L' ? -1 : name[2] === 'R' ? 1 : 0, name[3] ?? 'r'];
}

/** Slides a layer outward by the extra shoulder width, linearly from the start of the chunk to its end. */
export function b3LayerMatrix(name: string, sh0: SidePair, sh1: SidePair, out: Matrix4): Matrix4 {
  const [side] = parseB3Layer(name);
  const near = side * (onSide(sh0, side) - B3_MOLD_SHOULDER);
  const far = side * (onSide(sh1, side) - B3_MOLD_SHOULDER);
  return out.makeShear(0, 0, 0, 0, -(far - near) / CHUNK_LENGTH, 0).setPosition(near, 0, 0);
}
