// What is done to a voice before it is sent, with the real suppressor.
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, onTestFinished, test, vi } from 'vitest';
import { madeVoice, SYLLABLE, VOICE_HZ } from '../../../workbench/sound/madeVoice';
import { PitchShifter } from './effects/PitchShifter';
import { currentVoiceFx, setVoiceFx, watchVoiceFx } from './effects/voiceEffects';
import { MicCheck } from './mic/MicCheck';
import { VoiceCleaner } from './mic/VoiceCleaner';

const RATE = 48_000;
const BLOCK = 128;

type Process = (input: Float32Array, output: Float32Array) => void;

function run(samples: Float32Array, process: Process): Float32Array {
  const output = new Float32Array(samples.length);
  for (let n = 0; n < samples.length; n += BLOCK)
    process(samples.subarray(n, n + BLOCK), output.subarray(n, n + BLOCK));
  return output;
}

function loudness(samples: Float32Array, from: number, to: number): number {
  const part = samples.subarray(from * RATE, to * RATE);
  return Math.sqrt(part.reduce((sum, sample) => sum + sample * sample, 0) / part.length);
}

/** The pitch at which the sound repeats itself best. */
function pitchOf(samples: Float32Array, at: number): number {
  const from = Math.round(at * RATE);
  const part = samples.subarray(from, from + 4800);
  let best = { hz: 0, likeness: 0 };
  for (let hz = 90; hz < 400; hz++) {
    const wave = Math.round(RATE / hz);
    let likeness = 0;
    for (let n = 0; n < 2400; n++) likeness += part[n] * part[n + wave];
    if (likeness > best.likeness) best = { hz, likeness };
  }
  return best.hz;
}

test('the suppressor takes the hiss away and leaves the voice', () => {
  const wasm = readFileSync(createRequire(import.meta.url).resolve('@jitsi/rnnoise-wasm/dist/rnnoise.wasm'));
  const cleaner = new VoiceCleaner(wasm);
  const noisy = madeVoice(6, RATE, 0.02);
  const cleaned = run(noisy, (input, output) => cleaner.process(input, output));
  const pause = 4 + SYLLABLE.heard + 0.06;
  expect(loudness(cleaned, pause, 4.48) / loudness(noisy, pause, 4.48)).toBeLessThan(0.2);
  expect(loudness(cleaned, 4.05, 4.3) / loudness(noisy, 4.05, 4.3)).toBeGreaterThan(0.6);
});

test('the pitch rises by as much as is asked for, and the speed stays', () => {
  const shifter = new PitchShifter();
  const ratio = 2 ** (8 / 12);
  const shifted = run(madeVoice(3, RATE), (input, output) => shifter.process(input, output, ratio));
  expect(pitchOf(shifted, 2.1) / VOICE_HZ / ratio).toBeCloseTo(1, 0);
  expect(loudness(shifted, 2.1, 2.3)).toBeGreaterThan(10 * loudness(shifted, 2.42, 2.48));
});

test('a humming microphone and one that is too loud are each noticed once', () => {
  const issuesOf = (level: number, sample: number) => {
    const check = new MicCheck();
    const samples = new Float32Array(512).fill(sample);
    return Array.from({ length: 500 }, (_, n) => check.feed(level, samples, n * 40)).filter((issue) => issue !== null);
  };
  expect(issuesOf(0.005, 0.005)).toEqual([]);
  expect(issuesOf(0.02, 0.02)).toEqual(['ruido']);
  expect(issuesOf(0.9, 1)).toEqual(['estouro', 'ruido']);
});

test('a voice that was changed for a while is its own again, unless another was chosen since', () => {
  vi.useFakeTimers();
  const told = vi.fn();
  onTestFinished(watchVoiceFx(told));
  onTestFinished(() => void vi.useRealTimers());
  setVoiceFx('helio', 20_000);
  setVoiceFx('helio', 20_000);
  vi.advanceTimersByTime(20_000);
  expect([currentVoiceFx(), told.mock.calls.length]).toEqual(['none', 2]);
  setVoiceFx('helio', 20_000);
  setVoiceFx('robo');
  vi.advanceTimersByTime(20_000);
  expect(currentVoiceFx()).toBe('robo');
});
