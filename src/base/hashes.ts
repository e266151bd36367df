/** Stateless hashes: the same input gives the same "random" answer on every device, in any order of asking. */

const FNV_OFFSET_BASIS = 2166136261;
const FNV_PRIME = 16777619;

/** A repeatable value in [0, 1) for a pair of numbers, for scattering scenery. */
export function hash2(a: number, b: number): number {
  const wave = Math.sin(a * 12.9898 + b * 78.233) * 43758.5453;
  return wave - Math.floor(wave);
}

/** Mixes an integer into an unsigned 32-bit one. It places forks and picks chunk variants, so peers rely on it. */
export function forkHash(x: number): number {
  let mixed = Math.imul(x ^ 0x9e3779b9, 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return (mixed ^ (mixed >>> 16)) >>> 0;
}

/** The unsigned 32-bit FNV-1a hash of a text's UTF-16 code units. */
export function fnv1a(text: string): number {
  let hash = FNV_OFFSET_BASIS;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), FNV_PRIME);
  return hash >>> 0;
}
