/** Which of the few recorded scenery molds a chunk gets: few enough to cache, mixed enough not to repeat. */

/** Every mold is recorded beside shoulders of this width, in metres. */
export const B3_MOLD_SHOULDER = 1;

/** Mold 0 or 1, always the same for a chunk. */
export function b3MoldIndex(chunkIndex: number): number {
  let hash = Math.imul(chunkIndex ^ 0x2f6b3a1d, 0x9e3779b1);
  hash = Math.imul(hash ^ (hash >>> 15), 0x85ebca77);
  return ((hash ^ (hash >>> 13)) >>> 0) % 2;
}

export function b3Variant(mold: number, even: boolean): number {
  return (2 * mold + Number(even)) % 3;
}
