/*
 * Runs the particle release frame by frame through thirteen seconds of a faked clock, with the
 * emitter replaced by a recorder that notes each particle's kind and time, and checks the numbers
 * and the timing for each skin.
 */
import { Object3D } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { GapcamInst } from './gapcamModel';
import { puffGapcam } from './gapcamThemes';

const puffs = vi.hoisted(() => [] as { kind: string; second: number }[]);
vi.mock('@/render/effects/sparks/flameBits', () => ({
  emitFlameBits(kind: string, _from: object, _direction: object, _speed: number, count: number) {
    for (let bit = 0; bit < count; bit++) puffs.push({ kind, second: performance.now() / 1000 });
  },
}));

afterEach(() => {
  vi.useRealTimers();
});

const SECONDS = 13;

function puffsOf(tema: string, others = false) {
  vi.useFakeTimers({ now: 0, toFake: ['performance'] });
  puffs.length = 0;
  const pole = { tema, fxAcc: 0, eye: new Object3D() } as GapcamInst;
  for (let frame = 0; frame < 60 * SECONDS; frame++) {
    vi.advanceTimersByTime(1000 / 60);
    puffGapcam(pole, 1 / 60, others);
  }
  return [...puffs];
}

test('a skin sheds its own particles, storms in bursts, other players fewer, and the plain black none', () => {
  // 3 a second for 13 s is 39; 2.4 a second is 31.2, whose fraction stays behind in fxAcc.
  expect([puffsOf('s').length, puffsOf('t').length, puffsOf('').length]).toEqual([39, 31, 0]);
  const sparks = puffsOf('e');
  // Ten bursts of 0.25 s at 14 a second make about 35, give or take a frame at their edges.
  expect(sparks.length).toBeGreaterThan(32);
  expect(sparks.length).toBeLessThan(38);
  expect(sparks.every(({ kind, second }) => kind === 'spark' && second % 1.3 < 0.27)).toBe(true);
  // A precision of -1 accepts a difference below 5, here around 0.6 × 35 = 21.
  expect(puffsOf('e', true).length).toBeCloseTo(0.6 * sparks.length, -1);
});
