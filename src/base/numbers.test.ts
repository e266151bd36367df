/*
 * Holds the shared numeric helpers to known results, mostly exact ones, so a changed constant in a
 * generator or hash fails here. Generators are compared by their first draw, the other helpers by
 * small cases at their edges. The effects' stream is module state, read here from its very start.
 */
import { describe, expect, it } from 'vitest';
import { LruMap } from './collections/LruMap';
import { fnv1a, forkHash } from './hashes';
import { approach, damp, distText, firstAbove, shuffle } from './maths';
import {
  lcgRandom,
  parkMillerFromFraction,
  parkMillerFromInt,
  seededRandom,
  seededXorshift,
  textSeededRandom,
  withRandom,
  withSeededRandom,
} from './seededGenerators';
import { smoothDampVec } from './smoothDamp';

describe('seeded generators', () => {
  // The expected fractions follow from the seeding: -3.7 becomes floor(3.7) + 1 = 4, so the first
  // state is 4 * 16807.
  it.each([
    ['seededRandom', seededRandom(1), 0.6270739405881613],
    ['lcgRandom', lcgRandom(0), 1013904223 / 2 ** 32],
    ['parkMillerFromFraction', parkMillerFromFraction(0), 16807 / 2147483647],
    ['parkMillerFromInt', parkMillerFromInt(-3.7), (4 * 16807) / 2147483647],
    ['seededXorshift, whose seed 0 is 1', seededXorshift(0), 270369 / 2 ** 32],
    ['textSeededRandom', textSeededRandom(''), lcgRandom(2166136261)()],
  ])('%s keeps its sequence', (_, random, first) => {
    expect(random()).toBe(first);
  });

  it('keeps the hashes that peers rely on', () => {
    expect(fnv1a('foobar')).toBe(0xbf9cf968);
    expect([0, 1, 7919].map(forkHash)).toEqual([493009611, 1059954845, 405343315]);
  });

  it('lends Math.random to a generator, and takes it back even after an error', () => {
    const original = Math.random;
    const deal = () => withRandom(seededRandom(7), () => shuffle([1, 2, 3, 4, 5, 6, 7, 8]));
    expect(deal()).toEqual(deal());
    // These are the stream's first two numbers, so an earlier draw from it in this file would
    // shift them.
    expect(withSeededRandom(() => [Math.random(), Math.random()])).toEqual([
      expect.closeTo(0.3166, 3),
      expect.closeTo(0.8757, 3),
    ]);
    expect(() => withSeededRandom(() => JSON.parse('{'))).toThrow();
    expect(Math.random).toBe(original);
  });
});

// Whole tens of metres are cut first: 1239 gives 123, then 1,23.
it.each([
  [0.4, '0 m'],
  [999.9, '999 m'],
  [1005, '1,00 km'],
  [1239, '1,23 km'],
  [4350, '4,35 km'],
  [100000, '100,00 km'],
])('writes %f m as %s, never rounding up', (metres, text) => {
  expect(distText(metres)).toBe(text);
});

it('eases toward a target without passing it, whatever the frame rate', () => {
  expect([approach(0, 10, 3), approach(9, 10, 3), approach(0, -10, 3)]).toEqual([3, 10, -3]);
  // The remaining gaps multiply: e^-0.2 twice is e^-0.4, the same as one step of double length.
  expect(damp(damp(0, 1, 4, 0.05), 1, 4, 0.05)).toBeCloseTo(damp(0, 1, 4, 0.1), 12);

  const point = { x: 0, y: 0, z: 0 };
  const velocity = { x: 0, y: 0, z: 0 };
  // 180 frames are three seconds, ten times the smoothing time; `velocity` must carry over between
  // them.
  for (let frame = 0; frame < 180; frame++) {
    smoothDampVec(point, { x: 1, y: -2, z: 0 }, velocity, 0.3, 1 / 60);
    expect(point.x).toBeLessThanOrEqual(1);
  }
  expect(point).toEqual({ x: expect.closeTo(1), y: expect.closeTo(-2), z: 0 });
});

it('finds the next greater element', () => {
  expect([firstAbove([1, 5, 9], 5), firstAbove([1, 5, 9], 9)]).toEqual([9, undefined]);
});

it('forgets the cache entry used longest ago', () => {
  const cache = new LruMap<string, number>(2);
  cache.set('a', 0);
  cache.set('b', 1);
  // Reading 'a' makes 'b' the oldest, so 'c' pushes out 'b'.
  cache.get('a');
  cache.set('c', 2);
  expect([cache.get('a'), cache.get('b'), cache.get('c'), cache.size]).toEqual([0, undefined, 2, 2]);
});
