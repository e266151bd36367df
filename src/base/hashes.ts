/** Stateless hashes: the same input gives the same "random" answer on every device, in any order of asking. */

export const FNV_OFFSET = 2166136261;
const FNV_PRIME = 16777619;

/** A repeatable value in [0, 1) for a pair of numbers, for scattering scenery. */
export function hash2(a: number, b: number): number {
  const wave = Math.sin(a * 12.9898 + b * 78.233) * 43758.5453;
  return wave - Math.floor(wave);
}

/** Mixes an integer into an unsigned 32-bit one. It places forks and picks chunk and van variants, so peers rely on it. */
export function forkHash(x: number): number {
  let mixed = Math.imul(x ^ 0x9e3779b9, 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return (mixed ^ (mixed >>> 16)) >>> 0;
}

/** The unsigned 32-bit FNV-1a hash of a text's UTF-16 code units. */
export function fnv1a(text: string): number {
  let hash = FNV_OFFSET;
  for (let i = 0; i < text.length; i++) hash = mixHash(hash, text.charCodeAt(i));
  return hash >>> 0;
}

/** One FNV-1a round over a whole 32-bit value. */
export function mixHash(hash: number, value: number): number {
  return Math.imul(hash ^ value, FNV_PRIME);
}

/** Chooses what a chunk of a season is decorated with. */
export function decorHash(n: number): number {
  let mixed = Math.imul(n ^ 5369127, 2654435761);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 2246822519);
  return (mixed ^ (mixed >>> 13)) >>> 0;
}

/** Places and paints bumps without a random source, so every client agrees on them. */
export function bumpHash(a: number, b: number): number {
  let mixed = Math.imul(a ^ 5369127, 2654435761) ^ Math.imul(b + 625341585, 2246822507);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 739982445);
  mixed = Math.imul(mixed ^ (mixed >>> 12), 695872825);
  return (mixed ^ (mixed >>> 15)) >>> 0;
}

/** A repeatable value in [0, 1) for two integers. */
export function speckle(a: number, b: number): number {
  let mixed = Math.imul(a ^ 668265261, 374761393) ^ Math.imul(b + 1640531527, 2654435761);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 2246822507);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32;
}

/** Picks the mold of a chunk in a special stretch. */
export function moldHash(chunkIndex: number): number {
  let mixed = Math.imul(chunkIndex ^ 0x2f6b3a1d, 0x9e3779b1);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x85ebca77);
  return (mixed ^ (mixed >>> 13)) >>> 0;
}

/** The unsigned 32-bit sum of a text's code units, each weighing 31 times the next. */
export function textHash31(text: string): number {
  let hash = 0;
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 31) + text.charCodeAt(i)) >>> 0;
  return hash;
}

/** Signed. Spreads the cells of a grid in space over a table. */
export function cellHash(x: number, y: number, z: number): number {
  return Math.imul(x, 73856093) ^ Math.imul(y, 19349663) ^ Math.imul(z, 83492791);
}

/** Signed. Spreads three indices, such as a triangle's, over a table. */
export function tripleHash(a: number, b: number, c: number): number {
  return Math.imul(a, 2654435761) ^ Math.imul(b, 2246822507) ^ Math.imul(c, 3266489909);
}
