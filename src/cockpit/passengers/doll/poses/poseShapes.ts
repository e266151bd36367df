/** Faces and hands in words. A shape names only what it changes; all else rests. */
import type { ChannelName } from './poseChannels';

/**
 * Every key has to be a channel of `POSE_DEFAULTS`, so the `satisfies` of the tables below turns a
 * misspelt channel into a compile error.
 */
type Shape = Readonly<Partial<Record<ChannelName, number>>>;

/** The pupils of `swirl` circle as well. */
export const EYE_SHAPES = {
  normal: {},
  wide: { eyeS: 1.1, eyeO: 1.3, pupS: 0.72 },
  tremble: { eyeS: 1.12, eyeO: 1.3, pupS: 0.62, jit: 1 },
  closed: { eyeO: 0 },
  sleepy: { eyeO: 0.4 },
  happy: { eyeO: 0.16, cheek: 1 },
  smug: { eyeO: 0.52 },
  angry: { eyeO: 0.72, pupS: 0.85 },
  x: { eyeO: 0, cheek: 1 },
  swirl: { eyeO: 0.6 },
  heart: { eyeO: 0.86, pupS: 1.35, cheek: 0.8 },
  wink: { winkR: 1 },
} as const satisfies Record<string, Shape>;

/**
 * Heights share a sign on both sides, but tilts are mirrored: `worried` has 0.5 on the left and
 * -0.5 on the right. `smug` and `one` are lopsided on purpose of their numbers; `one` leaves out
 * `browLt`, which therefore rests at 0.
 */
export const BROW_SHAPES = {
  normal: {},
  up: { browLy: 0.034, browRy: 0.034, browLt: -0.1, browRt: 0.1 },
  worried: { browLy: 0.026, browRy: 0.026, browLt: 0.5, browRt: -0.5 },
  angry: { browLy: -0.012, browRy: -0.012, browLt: -0.55, browRt: 0.55 },
  down: { browLy: -0.02, browRy: -0.02, browLt: -0.15, browRt: 0.15 },
  smug: { browLy: 0.03, browRy: -0.014, browLt: 0.12, browRt: 0.45 },
  one: { browLy: 0.002, browRy: 0.046, browRt: 0.2 },
} as const satisfies Record<string, Shape>;

/**
 * Each mouth names `mOpen`, `mW` and `mCurve`, because a mouth at rest is curved by 0.8: without
 * its `mCurve: 0`, `o` would keep that curve. Teeth and tongue rest at 0 and may be left out.
 */
export const MOUTH_SHAPES = {
  smile: { mOpen: 0, mW: 1, mCurve: 0.9 },
  grin: { mOpen: 0.28, mW: 1.32, mCurve: 1, mTeeth: 1 },
  open: { mOpen: 0.6, mW: 1.1, mCurve: 1, mTeeth: 1, mTongue: 1 },
  laugh: { mOpen: 0.95, mW: 1.2, mCurve: 1, mTeeth: 1, mTongue: 1 },
  scream: { mOpen: 1.5, mW: 0.95, mCurve: 0, mTeeth: 1, mTongue: 1 },
  o: { mOpen: 0.75, mW: 0.42, mCurve: 0 },
  flat: { mOpen: 0, mW: 0.9, mCurve: 0.02 },
  sing: { mOpen: 0.7, mW: 0.8, mCurve: 0, mTeeth: 0, mTongue: 1 },
  snore: { mOpen: 0.5, mW: 0.55, mCurve: 0 },
  tongue: { mOpen: 0.22, mW: 1.05, mCurve: 0.8, mTeeth: 0, mTongue: 2 },
  worry: { mOpen: 0, mW: 0.8, mCurve: -1 },
  yawn: { mOpen: 1.6, mW: 0.8, mCurve: 0, mTongue: 1 },
  teeth: { mOpen: 0.42, mW: 1.4, mCurve: -0.15, mTeeth: 1 },
  kiss: { mOpen: 0.3, mW: 0.3, mCurve: 0 },
} as const satisfies Record<string, Shape>;

/** Curled fingers, the thumb, and whether the first finger points. */
export const HAND_SHAPES = {
  relax: [0.35, 0.3, 0],
  open: [0.05, 0.7, 0],
  flat: [0, 0.1, 0],
  fist: [1.6, 0.2, 0],
  thumb: [1.6, 1, 0],
  point: [1.6, 0.2, 1],
} as const satisfies Record<string, readonly [curl: number, thumb: number, point: number]>;

/**
 * Taken from the keys, so a new entry in the table is at once a word that poses can use.
 * Annotating the table as a `Record<string, Shape>` would widen this to `string`.
 */
export type EyeShape = keyof typeof EYE_SHAPES;
export type BrowShape = keyof typeof BROW_SHAPES;
export type MouthShape = keyof typeof MOUTH_SHAPES;
/**
 * Hands are triples and not channel names, since one word serves either side: the first number
 * belongs to `hcL` or `hcR`, the second to `thL` or `thR`, the third to `pnL` or `pnR`.
 */
export type HandShape = keyof typeof HAND_SHAPES;
