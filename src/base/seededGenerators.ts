/**
 * Every repeatable random generator of the game, each once. Routes, traffic and painted textures are functions of
 * these exact sequences: changing a constant here changes the world of every seed.
 */
import { fnv1a } from './hashes';

/** Each call answers the next number in [0, 1). */
export type Random = () => number;

const TWO_TO_32 = 2 ** 32;
const PARK_MILLER = { multiplier: 16807, modulus: 2 ** 31 - 1, seeds: 2 ** 31 - 2 } as const;

/** Mulberry32: the generator behind match seeds, the daily seed and car variants. */
export function seededRandom(seed: number): Random {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let z = Math.imul(state ^ (state >>> 15), state | 1);
    z ^= z + Math.imul(z ^ (z >>> 7), z | 61);
    return ((z ^ (z >>> 14)) >>> 0) / TWO_TO_32;
  };
}

/** Runs `action` with `Math.random` replaced by `random`. Only its synchronous part is covered. */
export function withRandom<T>(random: Random | null | undefined, action: () => T): T {
  if (!random) return action();
  const previous = Math.random;
  Math.random = random;
  try {
    return action();
  } finally {
    Math.random = previous;
  }
}

/** A linear congruential generator, for painted textures and tree crowns. */
export function lcgRandom(seed: number): Random {
  let state = seed >>> 0;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / TWO_TO_32;
  };
}

/** Like `lcgRandom`, seeded by a text; each call answers a number in [min, max). */
export function textSeededRandom(text: string): (min?: number, max?: number) => number {
  const random = lcgRandom(fnv1a(text));
  return (min = 0, max = 1) => min + random() * (max - min);
}

function parkMiller(seed: number): Random {
  let state = seed;
  return () => {
    state = (state * PARK_MILLER.multiplier) % PARK_MILLER.modulus;
    return state / PARK_MILLER.modulus;
  };
}

/** The Park–Miller generator, seeded by a fraction in [0, 1). */
export function parkMillerFromFraction(fraction: number): Random {
  return parkMiller(Math.floor(fraction * PARK_MILLER.seeds) % PARK_MILLER.seeds || 1);
}

/** The Park–Miller generator, seeded by a whole number. */
export function parkMillerFromInt(seed: number): Random {
  return parkMiller((Math.floor(Math.abs(seed)) % PARK_MILLER.seeds) + 1);
}

/** Xorshift32. A state of 0 would stay 0 for ever, so that seed becomes 1. */
export function seededXorshift(seed: number): Random {
  let state = seed >>> 0 || 1;
  return () => {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    return (state >>> 0) / TWO_TO_32;
  };
}

/** The one stream that smoke, sparks and exhaust pops share, so that they never use up a run's seeded numbers. */
export const xorshiftRandom: Random = seededXorshift(0x9e3779b9);

/** A number between `a` and `b` from the effects' stream. */
export function randomBetween(a: number, b: number): number {
  return a + (b - a) * xorshiftRandom();
}

/** Runs effect code with `Math.random` drawing from the effects' stream. */
export function withSeededRandom<T>(action: () => T): T {
  return withRandom(xorshiftRandom, action);
}

/** Smooth 3D noise in about -1..1 that bulges bushes and tree crowns. */
export function bulgeNoise(x: number, y: number, z: number, phase: number): number {
  return (
    0.5 * Math.sin(3.1 * x + phase) * Math.sin(2.7 * y + 1.7 * phase) +
    0.3 * Math.sin(3.7 * z + 2.3 * phase) * Math.sin(2.2 * x - phase) +
    0.2 * Math.sin(5.3 * (x + y + z) + 0.7 * phase)
  );
}

export function between(random: Random, from: number, to: number): number {
  return from + (to - from) * random();
}

/** A number within a range of a tuning table. */
export function drawWithin(random: Random, range: readonly [min: number, max: number]): number {
  return between(random, range[0], range[1]);
}

export function pickOne<Item>(random: Random, items: readonly Item[]): Item {
  return items[Math.floor(random() * items.length)];
}

/** Left or right, at even odds. */
export function drawSign(random: Random): -1 | 1 {
  return random() < 0.5 ? -1 : 1;
}
