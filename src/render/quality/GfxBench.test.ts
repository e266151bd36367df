/*
 * Runs the whole bench on a fake clock, with a function in place of the GPU's probe times. Each
 * case steps menu frames until the bench is done, then looks at the outcome and at what was
 * stored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { markHeavy } from '@/base/perfLog';
import { QUALITY_TIERS, type QualityTier } from '@/shell/gpuTier';
import { installDevice } from '../../../tests/support/standIns/device';
import { GfxBench, loadBenchResult } from './GfxBench';

async function bench(probe: (q: QualityTier) => number, cpuMs = 2, eachFrame = () => {}) {
  // The scene counts as built at medium, so predictions for low are divided by medium's cost
  // factors.
  const stepper = new GfxBench('phone', 'medium', {
    tiers: QUALITY_TIERS.map((q) => ({ q })),
    prepare: () => Promise.reject(new Error('a failed preparation stops nothing')),
    probe: ({ q }) => probe(q),
  });
  for (let frame = 0; frame < 600 && !stepper.done; frame++) {
    // Frames of 20 ms give the expected 50 hz, and the async advance lets the awaited preparation
    // settle between steps.
    await vi.advanceTimersByTimeAsync(20);
    eachFrame();
    stepper.step(performance.now(), cpuMs);
  }
  return stepper;
}

beforeEach(() => {
  installDevice();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  [{ low: 3, medium: 6, high: 9 }, 2, 'high', { low: 2.9, medium: 7.8, high: 11.7 }],
  [{ low: 3, medium: 12, high: 5 }, 2, 'medium', { low: 2.9, medium: 15.6, high: 15.6 }],
  [{ low: 3, medium: 13, high: 1 }, 2, 'low', { low: 2.9, medium: 16.9 }],
  [{ low: 1, medium: 1, high: 1 }, 15, 'low', { low: 16.3, medium: 19.5 }],
])('probes of %j with %i ms of script recommend %s', async (gpu, cpuMs, rec, pred) => {
  // The first probe of a tier is dropped, and outliers both ways decide nothing.
  const noise = [0.1, 3, 0.5, 1, 1.1];
  // Five probes per tier match the five noise factors, so every tier starts at 0.1.
  let probes = 0;
  await bench((q) => gpu[q] * noise[probes++ % noise.length], cpuMs);
  expect(loadBenchResult('phone')).toEqual(expect.objectContaining({ rec, pred, hz: 50 }));
  expect(loadBenchResult('another GPU')).toBeNull();
});

test.each([
  ['a clock too coarse to time the script', () => 1, 0],
  ['a probe that throws', () => JSON.parse('{'), 2],
])('%s fails the bench and stores nothing', async (_what, probe, cpuMs) => {
  const { done, result } = await bench(probe, cpuMs);
  expect([done, result, loadBenchResult('phone')]).toEqual([true, null, null]);
});

test('it does not probe while other heavy work goes on', async () => {
  const probe = vi.fn(() => 1);
  await bench(probe, 2, markHeavy);
  expect(probe).not.toHaveBeenCalled();
});
