/** What the car's adventures do to the people in it. */
import type { DollPose } from '../dollRecords';

/**
 * The sweat at 0.02 comes before the bang at 0.04, and updateDoll.test.ts expects them in that
 * order, both within the first 0.14 seconds.
 */
export const SCRAPE_POSE: DollPose = {
  hold: 0.9,
  antic: 0.05,
  eyes: 'wide',
  brows: 'up',
  mouth: 'o',
  handL: 'open',
  handR: 'open',
  n: { yaw: 0.5, lean: -0.2, squash: -0.14, lR: 0.9, oR: 0.2, bR: 0.3, lL: 0.9, oL: -0.2, bL: 0.4, hop: 0.03 },
  fx: [
    { t: 0.02, kind: 'sweat', n: 2 },
    { t: 0.04, kind: 'bang', at: 'top' },
  ],
};

/**
 * The boom at 0.05 falls within the 0.14 seconds that the test listens to, and the dizziness at
 * 0.2 after them. Moving the latter forward would add a sound effect that the test does not
 * expect.
 */
export const CRASH_POSE: DollPose = {
  hold: 1.7,
  shake: 1.4,
  eyes: 'x',
  brows: 'worried',
  mouth: 'scream',
  n: { lean: 0.55, pitch: 0.3, roll: 0.2, squash: 0.2, lL: 0.8, oL: 0.9, bL: 0.2, lR: 0.8, oR: 0.9, bR: 0.2 },
  fx: [
    { t: 0.05, kind: 'boom', at: 'top' },
    { t: 0.2, kind: 'dizzy', n: 3 },
  ],
};

/** Lasts for as long as the nitro does. */
export const BOOST_POSE: DollPose = {
  hold: 0,
  antic: 0.12,
  eyes: 'wide',
  brows: 'up',
  mouth: 'scream',
  handL: 'open',
  handR: 'open',
  // biome-ignore format: the body, then the arms
  n: {
    lean: -0.32, pitch: -0.2, squash: -0.1, peekZ: 0.05,
    lL: 1.75, oL: 0.4, bL: 0.75, lR: 1.75, oR: 0.4, bR: 0.75,
  },
  script: 'tremor',
  fx: [
    { t: 0.1, kind: 'wind', n: 3, every: 0.35, until: 4 },
    { t: 0.08, kind: 'star', at: 'top', n: 4 },
  ],
};

/**
 * The bang waits until 0.3, long after the sweat. That is how the test tells this pose from
 * `TRUCK_POSE`, whose bang at 0.05 would already be heard after 0.14 seconds.
 */
export const POLICE_POSE: DollPose = {
  hold: 1.8,
  antic: 0.08,
  eyes: 'wide',
  brows: 'worried',
  mouth: 'o',
  n: { yaw: -0.8, pitch: 0.05, squash: -0.1, lR: 0.5, oR: 0, bR: 1, lean: 0.12 },
  script: 'lookBack',
  fx: [
    { t: 0.05, kind: 'sweat', n: 2 },
    { t: 0.3, kind: 'bang', at: 'top' },
  ],
};

/**
 * Gives way to the police when both are near. Only the right hand has a shape of its own here, and
 * the right arm is lifted higher than the left, 1.4 against 1.
 */
export const TRUCK_POSE: DollPose = {
  hold: 1.2,
  antic: 0.06,
  shake: 0.6,
  eyes: 'tremble',
  brows: 'worried',
  mouth: 'scream',
  handR: 'open',
  n: { lean: -0.2, squash: -0.16, lR: 1.4, oR: -0.4, bR: 0.1, lL: 1, oL: -0.1, bL: 0.4 },
  fx: [
    { t: 0.03, kind: 'sweat', n: 2 },
    { t: 0.05, kind: 'bang', at: 'top' },
  ],
};

/**
 * The confetti stops at 3, before the hold of 3.4 is over. Anticipation and hold come to 3.54
 * seconds; a test starts a gag 3.6 seconds after this pose, so a longer hold would make it fail.
 */
export const FINISH_POSE: DollPose = {
  hold: 3.4,
  antic: 0.14,
  eyes: 'happy',
  brows: 'up',
  mouth: 'laugh',
  handL: 'fist',
  handR: 'fist',
  n: { lL: 2.5, oL: 0.6, bL: 0.2, lR: 2.5, oR: 0.6, bR: 0.2, lean: -0.1 },
  script: 'hooray',
  fx: [{ t: 0.1, kind: 'confetti', at: 'top', n: 6, every: 0.5, until: 3 }],
};

/** For whoever is asked for something that this version of the game does not know. */
export const CHEER_POSE: DollPose = {
  hold: 1.4,
  eyes: 'happy',
  brows: 'up',
  mouth: 'grin',
  n: { pitch: 0.12, hop: 0.01 },
  script: 'hooray',
};
