/*
 * Checks the engine sounds by their numbers instead of by ear. The spectra are compared by the
 * power of their harmonics, and the V8 core is run block by block into a buffer whose samples are
 * compared, correlated with themselves and measured for their peak.
 */
import { expect, test } from 'vitest';
import { peakOf } from '../synth/sampleTools';
import { engineSpectrum } from './engineSpectrum';
import { V8_IDLE, V8_TOP, V8Core } from './V8Core';

test.each([
  { layout: 'i4', firing: 4, uneven: false },
  { layout: 'i6', firing: 6, uneven: false },
  { layout: 'flat6', firing: 6, uneven: true },
  { layout: 'v8flat', firing: 8, uneven: false },
  { layout: 'v8cross', firing: 8, uneven: true },
  { layout: 'v10', firing: 10, uneven: true },
] as const)('$layout is loudest at its firing frequency, and lope fills in the rest', ({ layout, firing, uneven }) => {
  const powers = (lope: number) => {
    const { real, imag } = engineSpectrum({ layout, lope });
    return Array.from(real, (cosine, k) => cosine ** 2 + imag[k] ** 2);
  };
  // The power of the harmonics that are no multiple of the firing count, relative to the firing
  // harmonic. Perfectly even firings would leave almost nothing here.
  const between = (all: number[]) => all.reduce((sum, power, k) => sum + (k % firing ? power : 0), 0) / all[firing];
  const even = powers(0);
  expect(even.indexOf(Math.max(...even))).toBe(firing);
  expect(between(even) > 0.01).toBe(uneven);
  expect(between(powers(1))).toBeGreaterThan(between(even));
});

const SAMPLE_RATE = 24000;

function runV8(seed: number, rpm: number, load: number): Float32Array {
  const core = new V8Core(SAMPLE_RATE, seed);
  const out = new Float32Array(256 * 128);
  // Each block is written in place through a view of `out`. The 256 blocks make 32768 samples,
  // about 1.4 seconds.
  for (let at = 0; at < out.length; at += 128) core.process(out.subarray(at), 128, rpm, load);
  return out;
}

test('the V8 depends on nothing but its seed and its clamped inputs', () => {
  const same = (a: Float32Array, b: Float32Array) => a.every((sample, n) => sample === b[n]);
  // Equal only if seed 0 acts like seed 1 and both revs and load are held at their upper limits.
  expect(same(runV8(0, 6000, 3), runV8(1, 1.05 * V8_TOP, 1))).toBe(true);
  expect(same(runV8(1, 2000, 0), runV8(2, 2000, 0))).toBe(false);
});

test.each([
  [V8_IDLE, 0],
  [2000, 1],
  [V8_TOP, 1],
])('at %d rpm the V8 repeats itself every two turns', (rpm, load) => {
  // Leaves out the start, before the sound has settled.
  const out = runV8(333, rpm, load).subarray(4000);
  // Two turns take 120 / rpm seconds: 1440 samples at 2000 rpm.
  const cycle = (120 / rpm) * SAMPLE_RATE;
  const likeness = (lag: number) => out.subarray(lag).reduce((sum, sample, n) => sum + sample * out[n], 0);
  // Lags from half a cycle to just under one and a half. The best match must lie within 0.05 of a
  // whole cycle.
  const lags = Array.from({ length: 200 }, (_, i) => Math.round(cycle * (0.5 + i / 200)));
  const best = lags.reduce((a, b) => (likeness(a) > likeness(b) ? a : b));
  expect(best / cycle).toBeCloseTo(1, 1);
  expect(peakOf(out)).toBeGreaterThan(0.1);
  expect(peakOf(out)).toBeLessThan(4);
});
