/** What passengers get up to by themselves while nothing happens. */
import type { DollPose } from '../dollRecords';
import { bothHands } from './emotePoses';

/**
 * Holds the gags as plain data, together with the draw that picks one. A caller first filters the
 * list by the conditions of an entry, such as the day or a standing car, and then hands what is
 * left to pickWeighted, which knows nothing but weights. The pose of the winner goes to startPose,
 * which turns it into targets, a script and queued effects. Nothing here keeps any state, so the
 * same gag may come twice in a row.
 */
export interface IdleGag {
  readonly id: string;
  /**
   * Counts against the sum of the entries that are left after filtering. While driving on a day
   * other than Friday, without the rare one, that sum is 19, so a weight of 3 comes up in about 16
   * of 100 draws.
   */
  readonly weight: number;
  /** The driver might look. */
  readonly glance?: boolean;
  /** Only while the car stands or crawls. */
  readonly needsIdle?: boolean;
  /**
   * Goes by the local clock of the device.
   */
  readonly fridayOnly?: boolean;
  /** The gag comes into question once in so many times. */
  readonly rare?: number;
  /**
   * Fields left out fall back to the defaults of targetFor, such as a smile and relaxed hands.
   * Without a yaw in n, startPose turns the doll inwards.
   */
  readonly pose: DollPose;
}

/**
 * Times of effects count from the end of antic, and the whole gag lasts antic plus hold. The
 * sneeze winds up for 0.55 s, so its drops at 0.6 come 1.15 s after the start, just as its script
 * has turned from breathing in to breathing out. Keep t and until below hold, as here: when the
 * time is up the queue is emptied, and later effects are lost.
 */
export const IDLE_GAGS: readonly IdleGag[] = [
  {
    id: 'selfie',
    weight: 3,
    glance: true,
    pose: {
      hold: 2.2,
      antic: 0.1,
      eyes: 'wide',
      brows: 'up',
      mouth: 'tongue',
      handR: 'fist',
      prop: 'phone',
      flash: true,
      n: { yaw: 0.25, roll: -0.2, peekX: 0.08, lL: 0.8, oL: -0.5, bL: 0.2 },
      reach: { R: [0.12, 0.78, -0.42], pR: [0.7, -0.3, 0.3] },
      fx: [
        { t: 0.55, kind: 'camera', at: 'hand' },
        { t: 0.75, kind: 'sparkle', n: 3 },
      ],
    },
  },
  {
    id: 'pastel',
    weight: 3,
    glance: true,
    pose: {
      hold: 2.6,
      antic: 0.08,
      eyes: 'happy',
      mouth: 'open',
      handR: 'fist',
      prop: 'pastel',
      n: { lR: 1.15, oR: -0.1, bR: 1.1, pitch: 0.1 },
      script: 'chomp',
      fx: [{ t: 0.4, kind: 'crumb', at: 'mouth', n: 4, every: 0.5, until: 2.2 }],
    },
  },
  {
    id: 'sono',
    weight: 3,
    glance: true,
    needsIdle: true,
    pose: {
      hold: 4.2,
      eyes: 'closed',
      mouth: 'snore',
      n: { pitch: 0.35, roll: 0.14, lean: 0.1 },
      script: 'sleep',
      fx: [{ t: 0.5, kind: 'zzz', at: 'top', n: 3, every: 1.6, until: 4, snd: 'snore' }],
    },
  },
  {
    id: 'cantando',
    weight: 3,
    glance: true,
    pose: {
      hold: 3.2,
      antic: 0.1,
      eyes: 'happy',
      brows: 'up',
      mouth: 'sing',
      handL: 'open',
      handR: 'fist',
      prop: 'mic',
      n: { lL: 2, oL: 0.5, bL: 0.2, pitch: -0.15 },
      reach: { R: [0.03, 0.56, -0.2], pR: [0.8, -0.5, 0.3] },
      script: 'sing',
      fx: [{ t: 0.3, kind: 'note', at: 'mouth', n: 2, every: 0.45, until: 3 }],
    },
  },
  {
    id: 'bateria',
    weight: 2,
    glance: true,
    pose: {
      hold: 3,
      antic: 0.1,
      eyes: 'happy',
      brows: 'up',
      mouth: 'grin',
      handL: 'fist',
      handR: 'fist',
      n: { lL: 0.9, oL: -0.2, bL: 0.9, lR: 0.9, oR: -0.2, bR: 0.9 },
      script: 'drums',
      fx: [{ t: 0.3, kind: 'note', at: 'top', every: 0.6, until: 2.8 }],
    },
  },
  {
    id: 'filma-policia',
    weight: 1,
    pose: {
      hold: 1.8,
      antic: 0.08,
      eyes: 'wide',
      mouth: 'o',
      handR: 'fist',
      prop: 'phone',
      n: { yaw: -0.5, lR: 1.45, oR: -0.1, bR: 0.5, pupX: 0.5 },
    },
  },
  {
    id: 'braco-fora',
    weight: 2,
    glance: true,
    pose: {
      hold: 2.4,
      antic: 0.1,
      eyes: 'happy',
      mouth: 'grin',
      handR: 'flat',
      n: { lR: 0.4, oR: 1.35, bR: 0.08, rR: 0, yaw: -0.2, tilt: -0.1 },
      script: 'handWave',
      fx: [{ t: 0.3, kind: 'wind', at: 'hand', n: 2, every: 0.4, until: 2 }],
    },
  },
  {
    id: 'tapa-olho',
    weight: 1,
    pose: {
      hold: 1,
      antic: 0.05,
      eyes: 'closed',
      mouth: 'worry',
      handL: 'flat',
      handR: 'flat',
      n: { pitch: 0.25, squash: 0.08 },
      reach: bothHands([0.06, 0.68, -0.17], [0.9, -0.2, 0.2]),
      fx: [{ t: 0.1, kind: 'bang', at: 'top' }],
    },
  },
  {
    id: 'balanco',
    weight: 2,
    glance: true,
    needsIdle: true,
    pose: {
      hold: 2.6,
      antic: 0.1,
      eyes: 'happy',
      brows: 'up',
      mouth: 'sing',
      handL: 'fist',
      handR: 'fist',
      n: { lL: 1.9, oL: 0.6, bL: 0.4, lR: 1.9, oR: 0.6, bR: 0.4 },
      script: 'headbang',
      fx: [{ t: 0.3, kind: 'note', at: 'top', n: 2, every: 0.5, until: 2.4 }],
    },
  },
  {
    id: 'espirro',
    weight: 2,
    glance: true,
    pose: {
      hold: 1.8,
      antic: 0.55,
      eyes: 'closed',
      brows: 'worried',
      mouth: 'o',
      n: { pitch: -0.35, lean: -0.15, squash: -0.1 },
      script: 'sneeze',
      fx: [
        { t: 0.6, kind: 'drop', at: 'mouth', n: 3 },
        { t: 0.62, snd: 'pop' },
      ],
    },
  },
  {
    id: 'bocejo',
    weight: 2,
    needsIdle: true,
    pose: {
      hold: 2.6,
      antic: 0.1,
      eyes: 'closed',
      mouth: 'yawn',
      handL: 'open',
      handR: 'open',
      n: { lL: 2.4, oL: 0.8, bL: 0.2, lR: 2.4, oR: 0.8, bR: 0.2, pitch: -0.3, lean: -0.15, squash: -0.07 },
      script: 'yawn',
      fx: [{ t: 1.7, kind: 'zzz', at: 'top' }],
    },
  },
  {
    id: 'cabelo',
    weight: 2,
    glance: true,
    pose: {
      hold: 2.2,
      antic: 0.08,
      eyes: 'smug',
      brows: 'smug',
      mouth: 'kiss',
      handR: 'open',
      n: { yaw: 0.35, roll: 0.15 },
      reach: { R: [0.12, 0.84, 0], pR: [1, 0.2, 0.1] },
      script: 'preen',
      fx: [
        { t: 0.9, kind: 'sparkle', n: 3 },
        { t: 1.3, kind: 'heart', at: 'mouth' },
      ],
    },
  },
  {
    id: 'sextou',
    weight: 4,
    glance: true,
    fridayOnly: true,
    pose: {
      hold: 2.6,
      antic: 0.1,
      eyes: 'happy',
      brows: 'up',
      mouth: 'laugh',
      handL: 'fist',
      handR: 'fist',
      n: { lL: 2.5, oL: 0.7, bL: 0.2, lR: 2.5, oR: 0.7, bR: 0.2 },
      script: 'hooray',
      fx: [{ t: 0.2, kind: 'confetti', at: 'top', n: 6, every: 0.5, until: 2.4 }],
    },
  },
  {
    id: 'rara-grau',
    weight: 1,
    glance: true,
    rare: 20,
    pose: {
      hold: 1.6,
      antic: 0.1,
      eyes: 'wide',
      mouth: 'grin',
      handR: 'thumb',
      n: { lR: 1.6, oR: 0.5, bR: 0.5 },
      fx: [{ t: 0.15, kind: 'sparkle', n: 4 }],
    },
  },
];

/** An entry by its weight; none when there is nothing to choose from. */
export function pickWeighted<Entry extends { readonly weight: number }>(
  random: () => number,
  entries: readonly Entry[],
): Entry | null {
  const total = entries.reduce((sum, { weight }) => sum + weight, 0);
  // Put this way round, it turns away NaN as well as 0; an empty list sums to 0.
  if (!(total > 0)) return null;
  // Picks a point on a line on which each entry takes up a stretch as long as its weight.
  let left = random() * total;
  for (const entry of entries) {
    // With weights 3, 3 and 2 and a draw of 0.5, left goes from 4 to 1 to -2, so the second entry
    // wins.
    left -= entry.weight;
    if (left <= 0) return entry;
  }
  // Rounding with fractional weights can leave a tiny rest after the last entry, which then gets
  // the draw.
  return entries[entries.length - 1];
}
