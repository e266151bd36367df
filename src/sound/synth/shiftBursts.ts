/**
 * The burst that the exhaust gives at a gear change: a few rapid firings that ring in the pipe. A screamer cracks, a
 * lumpy V8 thuds once or twice, a big turbo crackles on afterwards.
 */
import { keysOf } from '@/base/fields';
import { clamp, lerp } from '@/base/maths';
import { between, type Random, seededRandom } from '@/base/seededGenerators';
import type { EngineSound } from '@/cars/catalogue/engineSounds';
import { cylindersOf } from '../engine/engineSpectrum';
import {
  Biquad,
  CEILING,
  countBetween,
  emptyTake,
  gainTo,
  mixIn,
  onePoleHighPass,
  onePoleLowPass,
  peakOf,
  phasor,
  riseAndDecay,
  type Samples,
  scaleBy,
  type Take,
  trimTail,
  white,
} from './sampleTools';

export type ShiftKind = 'up' | 'down';

export const SHIFT_TAKES: Readonly<Record<ShiftKind, number>> = { up: 4, down: 3 };

/** The few numbers of an engine that shape its burst. */
export interface ShiftTraits {
  /** Engines whose traits round alike share their bursts. */
  readonly key: string;
  /** Firings per second near the redline. */
  readonly fire: number;
  /** The pipe's pitch, in Hz. */
  readonly body: number;
  /** The burst's length class, in ms. */
  readonly dur: number;
  /** 1 for a smooth engine; less for a lumpy cam with few, heavy firings. */
  readonly brrap: number;
  /** The share of noise in a firing. */
  readonly crack: number;
  /** The chances of a crackling tail and of a bang. */
  readonly tail: number;
  readonly bang: number;
  /** How many seconds an upshift cuts the engine, and the level that it cuts it to. */
  readonly cut: number;
  readonly duck: number;
  /**
   * A gain on the levelled burst, not a peak: renderShift lowers it where the result would pass
   * the ceiling.
   */
  readonly vol: number;
}

const MS = 0.001;

/**
 * The rounding step of each trait in the key. `cut` and `duck` have none because renderShift does
 * not read them, so engines that differ only there still share a burst. A trait that renderShift
 * starts to read needs a step here.
 */
const KEY_STEPS = { fire: 20, body: 10, dur: 10, brrap: 0.2, crack: 0.1, tail: 0.1, bang: 0.1, vol: 0.1 } as const;
/**
 * The lookup has no default: an engine with another number of cylinders needs an entry, or its
 * `dur` and key come out as NaN.
 */
const LENGTH_MS_BY_CYLINDERS: Readonly<Record<number, number>> = { 4: 160, 6: 175, 8: 215, 10: 140 };

/** A downshift is a shorter, quieter burst with less after it. */
const BY_KIND = {
  up: { leastFirings: 3, mostFirings: 5, gain: 1, bangChance: 1, tailChance: 1, level: 1 },
  down: { leastFirings: 2, mostFirings: 3, gain: 0.8, bangChance: 0.5, tailChance: 0.4, level: 0.7 },
} as const;

/**
 * The higher a partial, the weaker it is and the sooner it dies, so the ring darkens as it fades.
 */
const PARTIALS = [
  { ratio: 1, level: 1, decay: 34 * MS },
  { ratio: 1.62, level: 0.75, decay: 24 * MS },
  { ratio: 2.35, level: 0.5, decay: 16 * MS },
  { ratio: 3.4, level: 0.3, decay: 10 * MS },
] as const;
const PIPE = { lowestHz: 150, highestHz: 260, topPartialHz: 650, rings: 110 * MS, rise: 0.6 * MS } as const;
const CRACK = { seconds: 10 * MS, fromHz: 900, toHz: 2600, gain: 2.2, decay: 1.8 * MS } as const;
/**
 * `ringOut` exceeds `PIPE.rings`, so the last firing can ring to its end inside the take.
 */
const BURST = { spacing: 46 * MS, closing: 20 * MS, ringOut: 120 * MS, loudness: 0.33, keep: 2 * MS } as const;
const BANG = { seconds: 70 * MS, gain: 0.8, hard: { crack: 0.3, band: 1.3, thump: 0.22 } } as const;

function unit(value: number): number {
  return clamp(value, 0, 1);
}

export function shiftTraits(profile: EngineSound, police: boolean): ShiftTraits {
  const { redline, turbo } = profile;
  const cylinders = cylindersOf(profile.layout);
  // A product, so it takes both a high redline and a bright tone: 8350 and 0.8 give 0.5 * 0.5 =
  // 0.25.
  const screams = unit((redline - 7900) / 900) * unit((profile.bright - 0.7) / 0.2);
  const lumpy = turbo ? 0 : unit((profile.cam - 0.25) / 0.15);
  const bigTurbo = turbo ? unit((turbo.volume - 1) / 0.6) : 0;
  const lazy = police ? 1 : unit((5600 - redline) / 1000);
  // In `fire`, 120 turns revolutions per minute into firings per second, as a cylinder fires once
  // in two turns: 8 cylinders and a redline of 6000 give 6000 * 0.85 * 8 / 120 = 340.
  const traits = {
    fire: (redline * 0.85 * cylinders) / 120,
    body: Math.max(60, profile.pops.thump * (1.25 + 0.2 * screams)),
    dur: LENGTH_MS_BY_CYLINDERS[cylinders] * (1 - 0.45 * screams) * (1 + 0.25 * lazy) * (1 - 0.15 * bigTurbo),
    brrap: 1 - 0.85 * lumpy,
    crack: unit(0.8 * screams + 0.3 * bigTurbo),
    tail: police ? 0 : unit(0.35 * bigTurbo + 0.15 * screams),
    bang: police ? 0 : 0.4 * lumpy,
    cut: lerp(0.07, 0.035, screams) + 0.09 * lumpy + 0.07 * lazy + (cylinders >= 8 ? 0.01 : 0),
    duck: Math.min(0.6, lerp(0.12, 0.2, screams) + 0.3 * lumpy + 0.25 * lazy),
    vol: (police ? 0.4 : 1 - 0.25 * lazy) * lerp(0.18, 0.6, lumpy),
  };
  // Only the key is rounded; the traits keep their exact values. A `fire` of 340 and one of 345
  // both become 17.
  const rounded = keysOf(KEY_STEPS).map((name) => Math.round(traits[name] / KEY_STEPS[name]));
  return { ...traits, key: rounded.join('|') };
}

/**
 * One generator feeds all draws in turn, so a draw that is added, dropped or moved changes what
 * follows it for the same seed. The firings are levelled first, then a bang and a tail may be laid
 * over them, and the sum is trimmed and scaled last.
 */
export function renderShift(sr: number, traits: ShiftTraits, seed: number, kind: ShiftKind): Samples {
  const random = seededRandom(seed);
  const shape = BY_KIND[kind];
  const deep = traits.body < 100 ? 1 : 0;
  const rapid = traits.dur < 110 ? unit((traits.fire - 360) / 60) : 0;

  let count =
    traits.brrap < 0.5 ? countBetween(random, 1, 2) : countBetween(random, shape.leastFirings, shape.mostFirings);
  // At least one firing is left, because a `brrap` of 0.5 or more has drawn two or more.
  if (traits.brrap >= 0.5 && deep && random() < 0.5) count--;
  const onsets = firingOnsets(random, count, BURST.spacing * (1 + 0.3 * deep) * (1 - 0.35 * rapid));
  // `onsets` holds one entry more than there are firings; that extra one marks where the burst
  // closes.
  const seconds = onsets[count] + BURST.closing;
  const take = emptyTake(sr, seconds + BURST.ringOut, random);

  const pipeHz = clamp(1.5 * traits.body, PIPE.lowestHz, PIPE.highestHz);
  const ring = (1 + 0.35 * deep) * (1 - 0.25 * rapid);
  for (let index = 0; index < count; index++) {
    const gain = (index === 0 ? 1 : between(random, 0.65, 1)) * (1 - 0.12 * index) * shape.gain;
    // The pitch sinks by 8% from the first firing to the last. The `max` avoids 0 / 0 when there
    // is a single firing.
    const sag = 1 - (0.08 * index) / Math.max(1, count - 1);
    addFiring(take, onsets[index], { gain, hz: pipeHz * sag, ring, crack: 0.35 + 0.5 * traits.crack });
  }
  // This comes before the bang and the tail, so that they do not count in the measured loudness
  // and turn the firings down.
  scaleBy(take.samples, gainTo(take.samples, sr, BURST.loudness * Math.max(0.25, traits.brrap), seconds));

  if (random() < traits.bang * shape.bangChance) {
    exhaustBang(take, between(random, 0.4, 0.9) * seconds, BANG.gain, 'hard');
  }
  if (random() < traits.tail * shape.tailChance) addTail(take, seconds);
  // `level` is applied after the ceiling, so a downshift peaks at 0.95 * 0.7 = 0.665 at most.
  return scaleBy(trimTail(take, BURST.keep), Math.min(traits.vol, CEILING / peakOf(take.samples)) * shape.level);
}

/** When each firing comes, the gaps widening, and last when one more would. */
function firingOnsets(random: Random, count: number, spacing: number): number[] {
  // With three firings the gaps are stretched by 1, 1.175 and 1.35, besides the random spread.
  const onsets = [between(random, 2, 6) * MS];
  for (let index = 0; index < count; index++) {
    const widening = 1 + (0.35 * index) / Math.max(1, count - 1);
    onsets.push(onsets[index] + spacing * between(random, 0.8, 1.25) * widening);
  }
  return onsets;
}

function addFiring(take: Take, at: number, firing: { gain: number; hz: number; ring: number; crack: number }): void {
  const { random, sr } = take;
  for (const { ratio, level, decay } of PARTIALS) {
    // Each partial is detuned on its own by up to 8%, then capped: 260 * 3.4 = 884 Hz becomes 650.
    const hz = Math.min(PIPE.topPartialHz, firing.hz * ratio * between(random, 0.92, 1.08));
    const phase = 0.6 * random();
    mixIn(take, at, PIPE.rings, (t) => {
      return (
        firing.gain * level * Math.sin(2 * Math.PI * hz * t + phase) * riseAndDecay(t, PIPE.rise, decay * firing.ring)
      );
    });
  }
  // New filters for each firing, so no crack starts with the remains of the one before.
  const highPass = onePoleHighPass(sr, CRACK.fromHz);
  const lowPass = onePoleLowPass(sr, CRACK.toHz);
  const crack = firing.gain * firing.crack * CRACK.gain;
  mixIn(
    take,
    at,
    CRACK.seconds,
    (t) => crack * lowPass(highPass(white(random))) * riseAndDecay(t, PIPE.rise, CRACK.decay),
  );
}

function addTail(take: Take, burstSeconds: number): void {
  const { random } = take;
  // The latest start that leaves room for a whole bang: 50 ms after the burst. Later ones are
  // dropped, not cut short.
  const latest = burstSeconds + BURST.ringOut - BANG.seconds;
  let at = burstSeconds * between(random, 0.85, 1.1);
  for (let left = countBetween(random, 1, 3); left > 0 && at < latest; left--) {
    exhaustBang(take, at, between(random, 0.18, 0.3), 'soft');
    at += between(random, 18, 40) * MS;
  }
}

/** A short bang of three layers: a crack, a band of noise and a thump. A soft one may stutter. */
function exhaustBang(take: Take, at: number, gain: number, kind: 'hard' | 'soft'): void {
  const { random, sr } = take;
  const hard = kind === 'hard';
  const draw = (from: number, to: number) => between(random, from, to);
  const decay = { crack: draw(1.4, 2.6) * MS, band: draw(4.5, 8) * MS, thump: draw(9, 15) * MS };
  const level = hard ? BANG.hard : { crack: draw(0.45, 0.65), band: draw(1.2, 1.6), thump: draw(0.1, 0.16) };
  const stutters = Array.from({ length: hard ? 0 : countBetween(random, 0, 2) }, () => {
    return { at: draw(5, 22) * MS, size: draw(0.15, 0.35) };
  });
  const thumpHz = draw(70, 105);
  const thumpPhase = phasor(sr);
  const bandPass = new Biquad('bp', sr, draw(220, 420), draw(0.9, 1.4));
  const highPass = onePoleHighPass(sr, 500);
  const smooth = onePoleLowPass(sr, draw(2400, 3600));

  mixIn(take, at, BANG.seconds, (t) => {
    const noise = white(random);
    let crackLevel = level.crack * riseThenDecay(t, 0.4 * MS, decay.crack);
    for (const stutter of stutters) {
      const since = t - stutter.at;
      // A stutter stops after ten of its decay times, when about 0.00005 of it is left.
      if (since >= 0 && since < 6 * MS) crackLevel += stutter.size * Math.exp(-since / (0.6 * MS));
    }
    // The envelope is applied before the low-pass, which thus also rounds the sudden onsets of the
    // stutters.
    const crack = smooth(highPass(noise) * crackLevel);
    const band = 3 * level.band * bandPass.run(noise) * riseThenDecay(t, 0.8 * MS, decay.band);
    // The pitch falls towards 55% of `thumpHz`. The phasor adds up the phase, so the sine stays
    // continuous while it falls.
    const sine = Math.sin(thumpPhase(thumpHz * lerp(0.55, 1, Math.exp(-t / (25 * MS)))));
    return gain * (crack + band + level.thump * sine * riseThenDecay(t, 1.5 * MS, decay.thump));
  });
}

/**
 * Unlike riseAndDecay, it starts to decay only after the rise, so it reaches a full 1 at `t` =
 * `rise`.
 */
function riseThenDecay(t: number, rise: number, decay: number): number {
  return t < rise ? t / rise : Math.exp(-(t - rise) / decay);
}
