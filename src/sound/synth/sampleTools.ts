/**
 * The pieces from which samples are rendered: filters, noise sweeps, the voice of one exhaust pop, and loudness. They
 * draw only from the generator that they are given, so a job gives the same samples on any thread.
 */
import { between, type Random } from '@/base/seededGenerators';

export type Samples = Float32Array<ArrayBuffer>;

/** A sample being rendered. */
export interface Take {
  readonly samples: Samples;
  /** The sample rate. */
  readonly sr: number;
  readonly random: Random;
}

export type FilterType = 'bp' | 'hp' | 'lp';

export interface NoiseSweep {
  readonly type: FilterType;
  readonly hz: number;
  readonly toHz: number;
  readonly dur: number;
  readonly peak: number;
  readonly q: number;
  readonly attack: number;
}

/** One exhaust pop: a crack, a body tone and a band between them. Names ending in T are decay times in seconds. */
export interface PopParams {
  readonly vol: number;
  readonly crack: number;
  /** The crack's centre, in Hz. */
  readonly cf: number;
  readonly crackT: number;
  /** The body's pitch, in Hz, and its gain. */
  readonly body: number;
  readonly low: number;
  readonly bodyT: number;
  readonly mid: number;
  readonly midT: number;
  /** Small pops that follow. */
  readonly crackle?: number;
}

export const SYNTH_LOUDNESS = 0.15;
export const CEILING = 0.95;
/** The least that a level is divided by. */
export const TINY = 0.000001;
const INAUDIBLE = 0.0001;
/** Rumble below this does not count as loudness. */
const LOUDNESS_FROM_HZ = 250;
const RETUNE_SAMPLES = 16;

const POP = { decays: 6, shortest: 0.02, rise: 0.0003, bodyRise: 0.0006, bodyFall: 0.012, click: [0.9, -0.5] } as const;
const POP_BANDS = { crack: 2.6, edge: 1.2, mid: 2.2 } as const;
const CRACKLE = { crack: 1, crackT: 0.0015, body: 160, bodyT: 0.004, low: 0.15, mid: 0.2, midT: 0.004 } as const;

/** A whole number, both ends included. */
export function countBetween(random: Random, least: number, most: number): number {
  return least + Math.floor((most - least + 1) * random());
}

export function white(random: Random): number {
  return 2 * random() - 1;
}

export function emptyTake(sr: number, seconds: number, random: Random): Take {
  return { samples: new Float32Array(Math.round(seconds * sr)), sr, random };
}

/** Adds `seconds` of a signal from the time `at`, as far as the take reaches. `t` counts from the signal's start. */
export function mixIn(take: Take, at: number, seconds: number, signal: (t: number, n: number) => number): void {
  const { samples, sr } = take;
  const start = Math.round(at * sr);
  const count = Math.min(samples.length - start, Math.round(seconds * sr));
  for (let n = 0; n < count; n++) samples[start + n] += signal(n / sr, n);
}

/** A linear rise and, from the same start, an exponential decay. */
export function riseAndDecay(t: number, rise: number, decay: number): number {
  return Math.min(1, t / rise) * Math.exp(-t / decay);
}

export class Biquad {
  private b0 = 0;
  private b1 = 0;
  private b2 = 0;
  private a1 = 0;
  private a2 = 0;
  private x1 = 0;
  private x2 = 0;
  private y1 = 0;
  private y2 = 0;

  constructor(
    private readonly type: FilterType,
    private readonly sr: number,
    hz: number,
    q: number,
  ) {
    this.set(hz, q);
  }

  /** Retunes the filter while it rings. */
  set(hz: number, q: number): void {
    const omega = (2 * Math.PI * Math.min(hz, 0.45 * this.sr)) / this.sr;
    const cos = Math.cos(omega);
    const alpha = Math.sin(omega) / (2 * q);
    const a0 = 1 + alpha;
    if (this.type === 'bp') {
      this.b0 = alpha / a0;
      this.b2 = -this.b0;
    } else {
      this.b1 = (this.type === 'hp' ? -(1 + cos) : 1 - cos) / a0;
      this.b0 = Math.abs(this.b1) / 2;
      this.b2 = this.b0;
    }
    this.a1 = (-2 * cos) / a0;
    this.a2 = (1 - alpha) / a0;
  }

  run(x: number): number {
    const y = this.b0 * x + this.b1 * this.x1 + this.b2 * this.x2 - this.a1 * this.y1 - this.a2 * this.y2;
    this.x2 = this.x1;
    this.x1 = x;
    this.y2 = this.y1;
    this.y1 = y;
    return y;
  }
}

export function onePoleHighPass(sr: number, hz: number): (x: number) => number {
  const keep = Math.exp((-2 * Math.PI * hz) / sr);
  let lastIn = 0;
  let out = 0;
  return (x) => {
    out = keep * (out + x - lastIn);
    lastIn = x;
    return out;
  };
}

export function onePoleLowPass(sr: number, hz: number): (x: number) => number {
  const follow = 1 - Math.exp((-2 * Math.PI * hz) / sr);
  let out = 0;
  return (x) => {
    out += (x - out) * follow;
    return out;
  };
}

/** An oscillator whose pitch may change with every sample: each call answers the next phase, in radians. */
export function phasor(sr: number): (hz: number) => number {
  let phase = 0;
  return (hz) => {
    phase += (2 * Math.PI * hz) / sr;
    return phase;
  };
}

function glideAt(from: number, to: number, share: number): number {
  return from * (to / from) ** Math.min(1, share);
}

export function noiseSweep(take: Take, at: number, { type, hz, toHz, dur, peak, q, attack }: NoiseSweep): void {
  if (peak <= 0) return;
  const seconds = Math.min(dur, take.samples.length / take.sr - at);
  const filter = new Biquad(type, take.sr, hz, q);
  mixIn(take, at, seconds, (t, n) => {
    if (n % RETUNE_SAMPLES === 0) filter.set(glideAt(hz, toHz, t / seconds), q);
    const gain =
      t < attack ? glideAt(INAUDIBLE, peak, t / attack) : glideAt(peak, INAUDIBLE, (t - attack) / (seconds - attack));
    return filter.run(white(take.random)) * gain;
  });
}

export function popVoice(take: Take, at: number, pop: PopParams): void {
  const { sr, random } = take;
  if (pop.vol <= 0) return;
  const crackBand = new Biquad('bp', sr, pop.cf, 0.6);
  const edgeBand = new Biquad('hp', sr, 1.4 * pop.cf, 0.7);
  const midBand = new Biquad('bp', sr, between(random, 380, 650), 1.1);
  const bodyPhase = phasor(sr);
  mixIn(take, at, Math.max(POP.decays * pop.bodyT, POP.decays * pop.midT, POP.shortest), (t, n) => {
    const noise = white(random);
    const bands = POP_BANDS.crack * crackBand.run(noise) + POP_BANDS.edge * edgeBand.run(noise);
    const crack = bands * riseAndDecay(t, POP.rise, pop.crackT) + (n < POP.click.length ? POP.click[n] : 0);
    const bodyHz = pop.body * 0.75 * (1 + Math.exp(-t / POP.bodyFall));
    const body = Math.cos(bodyPhase(bodyHz)) * riseAndDecay(t, POP.bodyRise, pop.bodyT);
    const mid = POP_BANDS.mid * midBand.run(noise) * riseAndDecay(t, POP.rise, pop.midT);
    return pop.vol * (pop.crack * crack + pop.low * body + pop.mid * mid);
  });
  for (let index = 0; index < (pop.crackle ?? 0); index++) {
    const crackleAt = at + 0.025 + index * between(random, 0.02, 0.045);
    popVoice(take, crackleAt, {
      ...CRACKLE,
      vol: pop.vol * between(random, 0.25, 0.45),
      cf: between(random, 2500, 3800),
    });
  }
}

export function peakOf(samples: Float32Array): number {
  return samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);
}

/** The level of the first `count` samples, rumble left out. */
export function hpRms(samples: Float32Array, sr: number, count = samples.length): number {
  const highPass = onePoleHighPass(sr, LOUDNESS_FROM_HZ);
  const length = Math.min(count, samples.length);
  let energy = 0;
  for (let n = 0; n < length; n++) energy += highPass(samples[n]) ** 2;
  return Math.sqrt(energy / Math.max(1, length));
}

/** A copy that ends `keepSeconds` after the last audible sample. */
export function trimTail({ samples, sr }: Take, keepSeconds = 0.003): Samples {
  const audible = Math.max(1, samples.findLastIndex((sample) => Math.abs(sample) >= INAUDIBLE) + 1);
  return samples.slice(0, audible + Math.round(keepSeconds * sr));
}

export function scaleBy(samples: Samples, gain: number): Samples {
  for (let n = 0; n < samples.length; n++) samples[n] *= gain;
  return samples;
}

/** The gain that gives the first `seconds` the level `target`; 0 for silence. */
export function gainTo(samples: Samples, sr: number, target: number, seconds: number): number {
  const level = hpRms(samples, sr, Math.round(seconds * sr));
  return level > TINY ? target / level : 0;
}

/** Brings the first `seconds` to the level `target`, as far as the ceiling allows. */
export function normalizeTo(samples: Samples, sr: number, target: number, seconds: number): Samples {
  return scaleBy(samples, Math.min(gainTo(samples, sr, target, seconds), CEILING / peakOf(samples)));
}
