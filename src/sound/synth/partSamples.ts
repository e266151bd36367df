/** The samples of the sound kits, rendered instead of recorded: each ECU's pops, a blow-off valve, a turbo's chatter. */
import { between, seededRandom } from '@/base/seededGenerators';
import {
  Biquad,
  CEILING,
  countBetween,
  emptyTake,
  hpRms,
  mixIn,
  noiseSweep,
  normalizeTo,
  type PopParams,
  peakOf,
  phasor,
  popVoice,
  riseAndDecay,
  type Samples,
  SYNTH_LOUDNESS,
  type Take,
  TINY,
  trimTail,
  white,
} from './sampleTools';

/**
 * Keys the tables of takes, loudness and sounds below. Each is a full `Record`, so a new code does
 * not compile until it has an entry in all three.
 */
export type EcuCode = 'a' | 'b' | 'c' | 'd' | 'e' | 'f';

/** A valve's hiss falls from `hi` to `mid`, in Hz, within `dur` seconds. */
export interface BlowOff {
  readonly kind: 'bov';
  readonly hi: number;
  readonly mid: number;
  readonly dur: number;
}

export const ECU_TAKES: Readonly<Record<EcuCode, number>> = { a: 6, b: 4, c: 2, d: 4, e: 2, f: 3 };
/**
 * Targets for `loudness`, the level of the loudest 50 ms, not for the peak. A take may stay below
 * its target when `driveLimit` stops the gain first.
 */
const ECU_LOUDNESS: Readonly<Record<EcuCode, number>> = { a: 0.19, b: 0.22, c: 0.19, d: 0.2, e: 0.16, f: 0.45 };

interface EcuSound {
  /**
   * The span given to `render`, without the `RING_OUT` added after it. `overrunBurst` and
   * `popcorn` fill it with pops; the others place theirs at fixed or drawn times and ignore it.
   */
  readonly seconds: number;
  /** How many times over its peak may be driven into the clipper. */
  readonly driveLimit: number;
  readonly render: (take: Take, seconds: number) => void;
}

const ECU_SOUNDS: Readonly<Record<EcuCode, EcuSound>> = {
  a: { seconds: 0.45, driveLimit: 2, render: lightPop },
  b: { seconds: 0.45, driveLimit: 2, render: heavyPop },
  c: { seconds: 1.8, driveLimit: 2, render: overrunBurst },
  d: { seconds: 0.45, driveLimit: 2, render: volley },
  e: { seconds: 1.1, driveLimit: 2, render: popcorn },
  f: { seconds: 1, driveLimit: 5, render: antiLagBang },
};

const LEAD_IN = 0.002;
const RING_OUT = 0.3;
const LOUDNESS_FIT = { windowSeconds: 0.05, rounds: 3 } as const;

const BANG = {
  boom: { seconds: 0.4, lowHz: 45, fall: 0.035, level: 0.9, rise: 0.001, decay: 0.07 },
  blast: { type: 'bp', hz: 6000, toHz: 180, dur: 0.75, peak: 0.55, q: 0.35, attack: 0.006 },
  roll: { type: 'bp', hz: 900, toHz: 120, dur: 0.6, peak: 0.45, q: 0.5, attack: 0.012 },
  debris: { crack: 1, crackT: 0.0012, body: 200, bodyT: 0.003, low: 0.05, mid: 0.15, midT: 0.003 },
  echo: { crack: 0.7, crackT: 0.006, body: 70, bodyT: 0.03, low: 0.5, mid: 1.3, midT: 0.03 },
  echoes: [
    { vol: 0.62, cf: 1300 },
    { vol: 0.42, cf: 1000 },
    { vol: 0.26, cf: 800 },
  ],
} as const;

const VALVE = { shortShare: 0.55, hissAt: 0.004, cutoffHz: 5000, q: 0.7, loudness: 0.9 * SYNTH_LOUDNESS } as const;

/** Pulses per second. */
export const CHATTER_RATE = 31.5;
/**
 * 31.5 pulses a second for 2 seconds make 63 whole pulses, so the rhythm runs on evenly across the
 * loop's seam. Change either number and the product must still be whole.
 */
const CHATTER_LENGTH = 2;
const PULSE = {
  seconds: 0.018,
  jitter: 0.0015,
  rise: 0.0004,
  bodyT: 0.0055,
  clickT: 0.0022,
  tick: [0.5, -0.3],
} as const;

/** `size` stretches a pop's decays and `pitch` scales its frequencies. */
function popPreset({ random }: Take, vol: number, shape: { size: number; pitch: number; crackle?: number }): PopParams {
  // Each value is drawn from the take's generator in a fixed order, after any `crackle` the caller
  // has drawn. Reordering the draws changes what a given seed sounds like. The crack's decay grows
  // with the root of `size`, so a bigger pop gains more body than crack: at 1.25 the body lasts
  // 1.25 times as long, the crack about 1.12 times.
  const { size, pitch, crackle } = shape;
  return {
    vol,
    crack: 1,
    cf: between(random, 1700, 2300) * pitch,
    crackT: 0.004 * Math.sqrt(size),
    body: between(random, 72, 88) * pitch,
    bodyT: 0.035 * size,
    low: 0.6,
    mid: 1.6,
    midT: 0.024 * size,
    crackle,
  };
}

function lightPop(take: Take): void {
  popVoice(take, LEAD_IN, popPreset(take, 1, { size: 0.7, pitch: 1.15, crackle: countBetween(take.random, 0, 1) }));
}

function heavyPop(take: Take): void {
  const pop = popPreset(take, 1, { size: 1.25, pitch: 0.85, crackle: countBetween(take.random, 1, 2) });
  // `low` must follow the spread, or the preset's 0.6 would win.
  popVoice(take, LEAD_IN, { ...pop, low: 0.75 });
}

function volley(take: Take): void {
  const { random } = take;
  const count = countBetween(random, 2, 4);
  // With four pops at the widest spacing the last starts at 0.002 + 3 × 0.12 = 0.362 s, still
  // inside the 0.45 s of the sound.
  for (let index = 0, at = LEAD_IN; index < count; index++, at += between(random, 0.07, 0.12)) {
    const vol = index === 0 ? 1 : between(random, 0.75, 0.95);
    popVoice(take, at, popPreset(take, vol, { size: 1, pitch: 1, crackle: countBetween(random, 0, 1) }));
  }
}

/** Groups of one to three pops, ever weaker and further apart. */
function overrunBurst(take: Take, seconds: number): void {
  const { random } = take;
  const lastAt = seconds - 0.1;
  let at = LEAD_IN;
  while (at < lastAt) {
    const progress = at / seconds;
    // The second draw happens only when the first fails, so the odds are 55% for one pop, 0.45 ×
    // 0.7 = 31.5% for two and 13.5% for three.
    const group = random() < 0.55 ? 1 : random() < 0.7 ? 2 : 3;
    for (let index = 0; index < group && at < lastAt; index++) {
      // The chance of a big pop sinks from 30% at the start towards nothing: halfway through it is
      // 15%.
      const big = random() < 0.3 * (1 - progress);
      const vol = (big ? 1 : between(random, 0.6, 0.85)) * (1 - 0.45 * progress);
      popVoice(take, at, popPreset(take, vol, { size: big ? 1 : 0.75, pitch: 1.05, crackle: big ? 1 : 0 }));
      at += between(random, 0.025, 0.05);
    }
    // `at` already lies 25 to 50 ms past the group's last pop, so this gap comes on top. It is
    // stretched by up to 1.6 times towards the end.
    at += between(random, 0.06, 0.16) * (1 + 0.6 * progress);
  }
}

function popcorn(take: Take, seconds: number): void {
  let at = LEAD_IN;
  while (at < seconds - 0.05) {
    const progress = at / seconds;
    const vol = between(take.random, 0.55, 1) * (1 - 0.4 * progress);
    popVoice(take, at, popPreset(take, vol, { size: 0.5, pitch: 1.25 }));
    // The gap never falls below 18 ms, so the loop always ends.
    at += between(take.random, 0.018, 0.07) * (1 + 0.8 * progress);
  }
}

function antiLagBang(take: Take): void {
  const { random, sr } = take;
  popVoice(take, LEAD_IN, { ...popPreset(take, 1, { size: 1.2, pitch: 0.9 }), crack: 1.25, low: 0.8 });

  const { seconds, lowHz, fall, level, rise, decay } = BANG.boom;
  const startHz = between(random, 90, 100);
  // Keeps a running phase from sample to sample, which a gliding pitch needs. It must be called
  // once per sample and in order.
  const phase = phasor(sr);
  mixIn(take, LEAD_IN, seconds, (t) => {
    // The pitch falls quickly towards 45 Hz: from 95 Hz it is at 45 + 50 / e, about 63 Hz, after
    // 35 ms.
    return level * Math.sin(phase(lowHz + (startHz - lowHz) * Math.exp(-t / fall))) * riseAndDecay(t, rise, decay);
  });
  noiseSweep(take, LEAD_IN + 0.002, BANG.blast);
  noiseSweep(take, LEAD_IN + 0.004, BANG.roll);

  for (let left = countBetween(random, 6, 10); left > 0; left--) {
    const after = between(random, 0.12, 0.7);
    // Later debris is weaker: at 0.7 s only 0.3 of the drawn volume is left.
    const vol = between(random, 0.08, 0.2) * (1 - after);
    popVoice(take, LEAD_IN + after, { ...BANG.debris, vol, cf: between(random, 2500, 4500) });
  }
  let echoAt = LEAD_IN;
  for (const echo of BANG.echoes) {
    // The delays add up, so the third echo comes 0.36 to 0.42 s after the bang.
    echoAt += between(random, 0.12, 0.14);
    popVoice(take, echoAt, { ...BANG.echo, ...echo });
  }
}

/** The level of the loudest moment. */
export function loudness(samples: Samples, sr: number): number {
  const window = Math.round(LOUDNESS_FIT.windowSeconds * sr);
  let loudest = hpRms(samples, sr, window);
  // Windows overlap by half, so a burst split by one window's edge falls within the next. The
  // first window is measured before the loop, which gives samples shorter than 50 ms a level too.
  for (let start = window >> 1; start + window <= samples.length; start += window >> 1) {
    loudest = Math.max(loudest, hpRms(samples.subarray(start), sr, window));
  }
  return loudest;
}

/** Drives the samples into a soft clipper until they are as loud as `target`. Clipping eats gain, hence the rounds. */
function fitLoudness(samples: Samples, sr: number, target: number, driveLimit: number): Samples {
  // Limits how far the peak is pushed into `tanh`: at a limit of 2 it comes out at 0.96 of
  // `CEILING`. `TINY` keeps silence from dividing by zero.
  const mostGain = (driveLimit * CEILING) / Math.max(TINY, peakOf(samples));
  const clipped = (by: number) => samples.map((sample) => CEILING * Math.tanh((by * sample) / CEILING));
  let gain = Math.min(mostGain, target / Math.max(TINY, loudness(samples, sr)));
  for (let round = 0; round < LOUDNESS_FIT.rounds; round++) {
    // Corrects the gain by the ratio still missing: a result of 0.16 against a target of 0.2
    // raises it by 1.25. Each round clips the untouched samples afresh, so distortion does not
    // pile up.
    gain = Math.min(mostGain, (gain * target) / Math.max(TINY, loudness(clipped(gain), sr)));
  }
  return clipped(gain);
}

export function renderEcu(sr: number, code: EcuCode, seed: number): Samples {
  const { seconds, driveLimit, render } = ECU_SOUNDS[code];
  const take = emptyTake(sr, seconds + RING_OUT, seededRandom(seed));
  // Writes into `take` in place. With the generator seeded above, the same rate, code and seed
  // give the same samples.
  render(take, seconds);
  return fitLoudness(trimTail(take), sr, ECU_LOUDNESS[code], driveLimit);
}

export function renderBlowOff(sr: number, { hi, mid, dur }: BlowOff, seed: number, long: boolean): Samples {
  // The short version sweeps through the same frequencies in 55% of the time: 0.4 s becomes 0.22
  // s.
  const seconds = long ? dur : dur * VALVE.shortShare;
  const take = emptyTake(sr, seconds + RING_OUT, seededRandom(seed));
  noiseSweep(take, 0, { type: 'bp', hz: 1.4 * mid, toHz: mid, dur: 0.06, peak: 0.8, q: 0.8, attack: 0.003 });
  noiseSweep(take, VALVE.hissAt, { type: 'bp', hz: hi, toHz: mid, dur: seconds, peak: 0.9, q: 0.9, attack: 0.015 });
  const muffler = new Biquad('lp', sr, VALVE.cutoffHz, VALVE.q);
  // The filter carries state from one sample to the next, so it runs once over the finished mix,
  // in order, after both sweeps are in.
  take.samples.set(take.samples.map((sample) => muffler.run(sample)));
  return normalizeTo(trimTail(take), sr, VALVE.loudness, seconds);
}

/** A loop of compressor surge: each pulse a dull puff, a metallic click and a tick. */
export function renderChatter(sr: number, seed: number): Samples {
  const random = seededRandom(seed);
  // `body` and `click` hold envelopes, which later shape filtered noise; `tick` holds sound that
  // is added as it is.
  const [body, click, tick] = Array.from({ length: 3 }, () => emptyTake(sr, CHATTER_LENGTH, random));
  for (let pulse = 0; pulse < CHATTER_RATE * CHATTER_LENGTH; pulse++) {
    // The offset of a tenth of a pulse, about 3.2 ms, outweighs the 1.5 ms of jitter, so the first
    // pulse never starts before 0. The last one ends by about 1.991 s, short of the seam.
    const at = (pulse + 0.1) / CHATTER_RATE + between(random, -PULSE.jitter, PULSE.jitter);
    const strength = between(random, 0.75, 1) * (pulse % 2 ? between(random, 0.8, 1) : 1);
    mixIn(body, at, PULSE.seconds, (t) => strength * riseAndDecay(t, PULSE.rise, PULSE.bodyT));
    mixIn(click, at, PULSE.seconds, (t) => strength * riseAndDecay(t, PULSE.rise, PULSE.clickT));
    // Lasts just two samples, 0.5 and then -0.3, with `n` as the index into them.
    mixIn(tick, at, PULSE.tick.length / sr, (_, n) => strength * PULSE.tick[n]);
  }
  const puff = new Biquad('bp', sr, between(random, 260, 300), 1.3);
  const lowPuff = new Biquad('bp', sr, 190, 1.5);
  const metal = new Biquad('bp', sr, 1800, 5);
  const highMetal = new Biquad('bp', sr, 3100, 6);
  const rumbleCut = new Biquad('hp', sr, 90, 0.7);
  // One noise value feeds four filters, and they run through the gaps between pulses too. The
  // envelopes are applied after them, so each pulse cuts into a steady sound and the filters never
  // start cold.
  const samples = tick.samples.map((ticked, n) => {
    const noise = white(random);
    const puffed = 1.6 * (puff.run(noise) + 0.45 * lowPuff.run(noise)) * body.samples[n];
    const clicked = (2.2 * metal.run(noise) + 1.4 * highMetal.run(noise)) * click.samples[n];
    return rumbleCut.run(puffed + clicked + ticked);
  });
  // The tail is not trimmed here as in the other renderers: a shorter buffer would break the
  // rhythm at the seam.
  return normalizeTo(samples, sr, SYNTH_LOUDNESS, CHATTER_LENGTH);
}
