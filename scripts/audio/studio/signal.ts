// What the studio's instruments and effects are built from: oscillators, a filter that can be swept, envelopes.
import type { Random } from '@/base/seededGenerators';

export const RATE = 48000;
export const TAU = 2 * Math.PI;

export type Stereo = readonly [left: Float32Array, right: Float32Array];

export const toSamples = (seconds: number) => Math.round(seconds * RATE);
export const fromDb = (db: number) => 10 ** (db / 20);
export const detuned = (hz: number, cents: number) => hz * 2 ** (cents / 1200);
export const decay = (t: number, tau: number) => Math.exp(-t / tau);

export function silence(length: number): Stereo {
  return [new Float32Array(length), new Float32Array(length)];
}

const DECLICK = { inSeconds: 0.0005, outSeconds: 0.008 } as const;

/** Calls `signal` once for each sample, in order. Both ends are faded, so no note can click. */
export function record(seconds: number, signal: (t: number) => number): Float32Array {
  const samples = new Float32Array(toSamples(seconds));
  for (let n = 0; n < samples.length; n++) {
    const t = n / RATE;
    samples[n] = signal(t) * Math.min(1, t / DECLICK.inSeconds, (seconds - t) / DECLICK.outSeconds);
  }
  return samples;
}

/** Rises for `attack` seconds, holds while the key is down, and is gone `release` seconds after. */
export function gate(t: number, held: number, attack: number, release: number): number {
  return Math.min(1, t / attack) * (t < held ? 1 : (1 - (t - held) / release) ** 2);
}

/** Each call answers the next sample at that pitch. */
export type Oscillator = (hz: number) => number;

export function sine(): Oscillator {
  let phase = 0;
  return (hz) => {
    phase += hz / RATE;
    return Math.sin(TAU * phase);
  };
}

/** The jump is rounded over two samples, or high notes would fold back as a metallic hash. */
export function saw(startPhase = 0): Oscillator {
  let phase = startPhase;
  return (hz) => {
    const step = hz / RATE;
    phase = (phase + step) % 1;
    const naive = 2 * phase - 1;
    if (phase < step) return naive + (1 - phase / step) ** 2;
    return phase > 1 - step ? naive - (1 - (1 - phase) / step) ** 2 : naive;
  };
}

/** A `width` of a half is a square. */
export function pulse(width: number): Oscillator {
  const [rising, falling] = [saw(), saw(width)];
  return (hz) => rising(hz) - falling(hz);
}

/** Saws that are a little out of tune with each other, as the players of a section are. */
export function sawSection(cents: readonly number[], random: Random): Oscillator {
  const players = cents.map((off) => ({ play: saw(random()), ratio: detuned(1, off) }));
  return (hz) => {
    let sum = 0;
    for (const { play, ratio } of players) sum += play(hz * ratio);
    return sum / Math.sqrt(players.length);
  };
}

export type Filter = (input: number, hz: number) => number;

/** A state-variable filter of 12 dB an octave. It stays stable however fast its cutoff moves. */
export function filter(kind: 'low' | 'band' | 'high', q = Math.SQRT1_2): Filter {
  let [bandState, lowState, tunedHz, g] = [0, 0, 0, 0];
  return (input, hz) => {
    if (hz !== tunedHz) {
      tunedHz = hz;
      g = Math.tan((Math.PI * Math.min(hz, 0.45 * RATE)) / RATE);
    }
    const high = (input - (1 / q + g) * bandState - lowState) / (1 + g * (g + 1 / q));
    const band = g * high + bandState;
    const low = g * band + lowState;
    bandState = g * high + band;
    lowState = g * band + low;
    if (kind === 'band') return band / q;
    return kind === 'low' ? low : high;
  };
}
