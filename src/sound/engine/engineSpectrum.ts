/**
 * Where an engine's character comes from: one four-stroke cycle is drawn firing by firing, taken apart into harmonics
 * and put together again from the lower ones, which leaves what is to be played at the engine's speed.
 */
import { once } from '@/base/loading/once';
import type { EngineLayout, EngineSound } from '@/cars/catalogue/engineSounds';
import { peakOf } from '../synth/sampleTools';

interface Spectrum {
  readonly real: Float32Array;
  readonly imag: Float32Array;
}

/** The player's engine is heard close up; for the others fewer harmonics do. */
export const HARMONICS = { player: 96, others: 64 } as const;

/** Each firing's strength, and how late it comes as a share of the cycle. A short `late` list repeats. */
const FIRINGS: Readonly<Record<EngineLayout, { strengths: readonly number[]; late: readonly number[] }>> = {
  i4: { strengths: [1, 0.94, 1, 0.9], late: [0] },
  i6: { strengths: [1, 0.97, 0.99, 0.96, 1, 0.95], late: [0] },
  flat6: { strengths: [1, 0.86, 1, 0.86, 1, 0.86], late: [-0.008, 0.012] },
  v8cross: {
    strengths: [1, 0.62, 0.9, 0.7, 0.95, 0.58, 0.85, 0.74],
    late: [0, 0.018, -0.012, 0.02, 0, -0.016, 0.014, -0.02],
  },
  v8flat: { strengths: [1, 0.92, 0.98, 0.9, 1, 0.92, 0.98, 0.9], late: [0] },
  v10: { strengths: [1, 0.9, 0.97, 0.88, 0.95, 1, 0.9, 0.97, 0.88, 0.95], late: [0, 0.006] },
};

export const CYCLE_SAMPLES = 2048;
const PULSE = {
  /** Of the gap between two firings. */
  width: 0.55,
  decay: 1.4,
  reboundDepth: 0.28,
  /** In pulse widths. */
  reboundLength: 1.2,
  /** How far a lope of 1 shifts and weakens a firing. */
  jitter: 0.35,
} as const;
/** This multiple of the firing frequency is halved. */
const ROLL_OFF = 6;

const cosSinTable = once(() => {
  const angles = Float64Array.from({ length: CYCLE_SAMPLES }, (_, i) => (2 * Math.PI * i) / CYCLE_SAMPLES);
  return { cos: angles.map(Math.cos), sin: angles.map(Math.sin) };
});

export function cylindersOf(layout: EngineLayout): number {
  return FIRINGS[layout].strengths.length;
}

/** In Hz: one cycle is two turns of the crank. `rpm` runs from 0 at idle to 1 at the redline. */
export function cycleRate({ idle, redline }: EngineSound, rpm: number): number {
  return (idle + (redline - idle) * rpm) / 120;
}

function firingPattern(layout: EngineLayout): { phase: number; amplitude: number }[] {
  const { strengths, late } = FIRINGS[layout];
  return strengths.map((amplitude, k) => ({ phase: k / strengths.length + late[k % late.length], amplitude }));
}

function hashNoise(x: number): number {
  const scrambled = Math.sin(127.1 * x + 311.7) * 43758.5453;
  return scrambled - Math.floor(scrambled);
}

/** A gas pulse and its rebound, `t` pulse widths after the firing. */
function pulseAt(t: number): number {
  if (t < 1) return Math.sin(Math.PI * t) * Math.exp(-PULSE.decay * t);
  if (t < 1 + PULSE.reboundLength) return -PULSE.reboundDepth * Math.sin((Math.PI * (t - 1)) / PULSE.reboundLength);
  return 0;
}

function drawCycle(layout: EngineLayout, lope: number): Float32Array {
  const samples = new Float32Array(CYCLE_SAMPLES);
  const pattern = firingPattern(layout);
  const width = PULSE.width / pattern.length;
  for (const [k, { phase, amplitude }] of pattern.entries()) {
    const start = phase + ((hashNoise(7 * k + 3) - 0.5) * PULSE.jitter * lope) / pattern.length;
    const strength = amplitude * (1 - PULSE.jitter * lope * hashNoise(13 * k + 5));
    for (let i = 0; i < CYCLE_SAMPLES; i++) {
      const since = i / CYCLE_SAMPLES - start;
      samples[i] += strength * pulseAt((since - Math.floor(since)) / width);
    }
  }
  const mean = samples.reduce((sum, sample) => sum + sample) / CYCLE_SAMPLES;
  return samples.map((sample) => sample - mean);
}

export function engineSpectrum(
  { layout, lope }: Pick<EngineSound, 'layout' | 'lope'>,
  harmonics: number = HARMONICS.player,
): Spectrum {
  const samples = drawCycle(layout, lope);
  const { cos, sin } = cosSinTable();
  const real = new Float32Array(harmonics + 1);
  const imag = new Float32Array(harmonics + 1);
  for (let k = 1; k <= harmonics; k++) {
    let cosines = 0;
    let sines = 0;
    for (let i = 0; i < CYCLE_SAMPLES; i++) {
      const angle = (k * i) % CYCLE_SAMPLES;
      cosines += samples[i] * cos[angle];
      sines += samples[i] * sin[angle];
    }
    const weight = 1 / (1 + (k / (ROLL_OFF * cylindersOf(layout))) ** 2);
    real[k] = (cosines / CYCLE_SAMPLES) * weight;
    imag[k] = (sines / CYCLE_SAMPLES) * weight;
  }
  return { real, imag };
}

/** The cycle as it is played, up to full scale. */
export function engineCycle(profile: Pick<EngineSound, 'layout' | 'lope'>, harmonics: number): Float32Array {
  const { real, imag } = engineSpectrum(profile, harmonics);
  const { cos, sin } = cosSinTable();
  const samples = new Float32Array(CYCLE_SAMPLES);
  for (let i = 0; i < CYCLE_SAMPLES; i++) {
    for (let k = 1; k <= harmonics; k++) {
      const angle = (k * i) % CYCLE_SAMPLES;
      samples[i] += real[k] * cos[angle] + imag[k] * sin[angle];
    }
  }
  const peak = peakOf(samples);
  return samples.map((sample) => sample / peak);
}
