/**
 * What makes a pose move: beats, wobbles, nods and punches, added on top of the springs from the moment the pose goes.
 * A script adds to the channels and never reads them, so that the same moment always looks the same.
 */
import { lerp } from '@/base/maths';
import type { DanceId } from '../../emotes';
import type { PoseChannels } from './poseChannels';

/** @param t seconds since the pose went */
export type MotionScript = (t: number, pose: PoseChannels) => void;

const { PI, abs, max, min, sin } = Math;
/** Two beats a second. */
const BEAT = 4 * PI;

/** The positive half of a wave, with soft ends. */
const pulse = (x: number): number => max(0, sin(x)) ** 2;
/**
 * Climbs from 0 to 1 and stays there: 0.05 s into 0.2 s gives 0.25. It has no lower limit, so t
 * must not be negative.
 */
const ramp = (t: number, seconds: number): number => min(1, t / seconds);
/**
 * Eases a share from 0 to 1 with no speed at either end: 0.25 becomes about 0.16, and 0.5 stays.
 * Outside that range it bends back, so callers limit it first.
 */
const smooth = (u: number): number => u * u * (3 - 2 * u);

/**
 * Like the helpers below, it adds to ov and never sets it, so a script may add more to the same
 * channel. With one amount given, both sides get it.
 */
function shrug({ shL, shR }: PoseChannels, left: number, right = left): void {
  shL.ov += left;
  shR.ov += right;
}

function lift({ lL, lR }: PoseChannels, left: number, right = left): void {
  lL.ov += left;
  lR.ov += right;
}

function swing({ oL, oR }: PoseChannels, left: number, right = left): void {
  oL.ov += left;
  oR.ov += right;
}

function bend({ bL, bR }: PoseChannels, left: number, right = left): void {
  bL.ov += left;
  bR.ov += right;
}

function curl({ hcL, hcR }: PoseChannels, both: number): void {
  hcL.ov += both;
  hcR.ov += both;
}

/**
 * The breath out falls from 1 to 0 at 2 per second, so the sneeze is over after 0.55 + 0.5 = 1.05
 * s.
 */
const SNEEZE = { breathS: 0.55, fallPerS: 2 } as const;

/**
 * startPose looks a script up here by its name. The amounts come on top of the targets of a pose,
 * so most are small and swing around 0.
 */
export const MOTION_SCRIPTS = {
  // Three unequal rates, about 7 to 10 shakes a second, keep it from looking like one regular
  // wobble.
  tremor(t, { roll, tilt, hop }) {
    roll.ov += 0.02 * sin(52 * t);
    tilt.ov += 0.015 * sin(44 * t);
    hop.ov += 0.003 * abs(sin(30 * t));
  },
  lookBack(t, pose) {
    // The same pulse drives yaw and twist, so the body turns along with the head, once in about
    // 2.6 s.
    pose.yaw.ov += 0.07 * sin(4 * t) + 0.1 * pulse(2.4 * t);
    pose.twist.ov += 0.12 * pulse(2.4 * t);
    shrug(pose, 0.2);
  },
  /** Two bounces a second, the arms against each other and the elbows a little behind. */
  hooray(t, pose) {
    const beat = BEAT * t;
    pose.hop.ov += 0.04 * pulse(beat);
    pose.squash.ov -= 0.1 * pulse(beat);
    lift(pose, 0.18 * sin(beat), -0.18 * sin(beat));
    // Being 0.6 radians late at two beats a second means about 0.05 s.
    bend(pose, 0.15 * sin(beat - 0.6), -0.15 * sin(beat - 0.6));
    pose.roll.ov += 0.1 * sin(beat / 2);
    // A quarter of a wave ahead, the right shoulder peaks 0.125 s before the left.
    shrug(pose, 0.6 * pulse(beat), 0.6 * pulse(beat + PI / 2));
  },
  chill(t, { roll, pitch, legUp, squash }) {
    roll.ov += 0.04 * sin(1.4 * t);
    pitch.ov += 0.025 * sin(1.1 * t);
    legUp.ov += 0.03 * sin(2.2 * t);
    squash.ov += 0.01 * sin(1.6 * t);
  },
  wind(t, pose) {
    pose.roll.ov += 0.015 * sin(36 * t);
    pose.yaw.ov += 0.1 * sin(2.4 * t);
    pose.pitch.ov += 0.012 * sin(33 * t);
    swing(pose, 0.07 * sin(13 * t), -0.07 * sin(13 * t));
    // Rates of 8 and 9 let the arms drift out of step and meet again after some 6 s.
    lift(pose, 0.1 * sin(8 * t), 0.1 * sin(9 * t));
    pose.mOpen.ov += 0.12 * abs(sin(20 * t));
  },
  panic(t, pose) {
    pose.roll.ov += 0.04 * sin(48 * t);
    pose.tilt.ov += 0.025 * sin(41 * t);
    pose.hop.ov += 0.008 * abs(sin(34 * t));
    pose.pupX.ov += 0.2 * sin(70 * t);
    pose.mOpen.ov += 0.15 * sin(22 * t);
    bend(pose, 0.07 * sin(31 * t), 0.07 * sin(29 * t));
    shrug(pose, 0.5 + 0.2 * sin(27 * t), 0.5 + 0.2 * sin(25 * t));
  },
  ihh(t, pose) {
    // The ramp lets the shaking grow over the first 0.2 s instead of starting at full swing.
    pose.yaw.ov += 0.24 * sin(7 * t) * ramp(t, 0.2);
    pose.lR.ov += 0.08 * sin(4 * t);
    pose.squash.ov += 0.015 * sin(7 * t);
    pose.browLt.ov += 0.08 * sin(7 * t);
    pose.browRt.ov += 0.08 * sin(7 * t);
    shrug(pose, 0.5);
  },
  punch(t, pose) {
    // The 0.4 starts the wave a little way into the blow, so the first one peaks after about 0.21
    // s; the next follow every 1.12 s.
    const blow = pulse(5.6 * t + 0.4);
    pose.lR.ov += 0.22 * blow;
    // The elbows lose bend as the blow lands, the right one more, so that arm reaches out.
    bend(pose, -0.3 * blow, -0.45 * blow);
    pose.lean.ov += 0.14 * blow;
    pose.twist.ov -= 0.3 * blow;
    pose.shR.ov += 0.9 * blow;
    pose.squash.ov -= 0.05 * blow;
    pose.browLy.ov -= 0.01 * blow;
    pose.hop.ov += 0.006 * blow;
    pose.pitch.ov -= 0.06 * blow;
  },
  tsk(t, { yaw, roll, mCurve, browRy }) {
    yaw.ov += 0.16 * sin(5 * t) * ramp(t, 0.3);
    roll.ov += 0.05 * sin(5 * t + 1);
    mCurve.ov -= 0.4;
    browRy.ov += 0.01 * sin(5 * t);
  },
  point(t, { lR, bR, lean, shR, hop }) {
    const jab = pulse(6 * t + 0.3);
    lR.ov += 0.16 * jab;
    bR.ov -= 0.14 * jab;
    lean.ov += 0.05 * jab;
    shR.ov += 0.5 * jab;
    hop.ov += 0.006 * jab;
  },
  flex(t, pose) {
    const x = 7 * t;
    // Runs between 0 and 1, and the right arm gets what is missing to 1: one bends while the other
    // lets go.
    const left = 0.5 * sin(x) + 0.5;
    bend(pose, 0.3 * left, 0.3 * (1 - left));
    pose.squash.ov -= 0.05 * left;
    pose.roll.ov += 0.06 * sin(x / 2);
    pose.hop.ov += 0.006 * pulse(x);
    pose.mOpen.ov += 0.15 * sin(2 * x);
    pose.browLy.ov += 0.008 * left;
    shrug(pose, 0.6 * left, 0.6 * (1 - left));
  },
  radar(t, { pupX, oR, hop }) {
    pupX.ov += 0.2 * sin(8 * t);
    oR.ov += 0.06 * sin(9 * t);
    hop.ov += 0.008 * pulse(5 * t);
  },
  thumbs(t, { lR, squash, shR, roll }) {
    const push = pulse(5 * t + 0.5);
    lR.ov += 0.1 * push;
    squash.ov -= 0.03 * push;
    shR.ov += 0.4 * push;
    roll.ov += 0.04 * sin(3 * t);
  },
  love(t, pose) {
    const throb = sin(6 * t);
    pose.squash.ov += 0.03 * throb;
    lift(pose, 0.04 * throb);
    pose.roll.ov += 0.07 * sin(2.4 * t);
    shrug(pose, 0.3 + 0.2 * throb);
  },
  /** A long breath in, and out it comes. */
  sneeze(t, pose) {
    const isBreathing = t < SNEEZE.breathS;
    // Reaches 1 at the end of the breath and starts from 1 on the way out. With the signs changing
    // at that moment, the pitch flips from -0.35 to 0.8 at once; at 0.8 s it is down to 0.4.
    const u = isBreathing ? smooth(t / SNEEZE.breathS) : max(0, 1 - SNEEZE.fallPerS * (t - SNEEZE.breathS));
    pose.pitch.ov += (isBreathing ? -0.35 : 0.8) * u;
    pose.squash.ov += (isBreathing ? -0.08 : 0.18) * u;
    pose.mOpen.ov += (isBreathing ? 0.45 : 0.9) * u;
    if (!isBreathing) pose.lean.ov += 0.38 * u;
    shrug(pose, (isBreathing ? 0.7 : -0.3) * u);
  },
  yawn(t, pose) {
    // One stretch only: full at 0.9 s, back to 0 at 1.8 s, where the ramp holds it.
    const stretch = sin(PI * ramp(t, 1.8));
    pose.mOpen.ov += 0.2 * stretch;
    pose.squash.ov -= 0.05 * stretch;
    lift(pose, 0.2 * stretch);
    shrug(pose, 0.5 * stretch);
  },
  preen(t, { bR, yaw, roll }) {
    bR.ov += 0.08 * sin(4 * t);
    yaw.ov += 0.1 * sin(1.8 * t);
    roll.ov += 0.05 * sin(2.5 * t);
  },
  chomp(t, { mOpen, pitch, bR, squash }) {
    // Mouth, head and right arm share one pulse, so that they meet at the bite.
    const bite = pulse(6 * t);
    mOpen.ov -= 0.3 * bite;
    pitch.ov += 0.06 * bite;
    bR.ov -= 0.18 * bite;
    squash.ov += 0.008 * sin(12 * t);
  },
  sleep(t, pose) {
    const breath = sin(2.4 * t);
    // The 0.04 moves the middle of the nodding, which runs from -0.11 to 0.03.
    pose.pitch.ov += 0.07 * breath - 0.04;
    pose.squash.ov += 0.018 * breath;
    pose.mOpen.ov += 0.12 * breath;
    shrug(pose, 0.12 * breath);
    pose.hop.ov += 0.004 * max(0, sin(1.1 * t));
  },
  sing(t, pose) {
    const beat = BEAT * t;
    // Taking off 0.4 lets the mouth close as well as open, from -0.18 to 0.27. It moves three
    // times in two beats, so it does not just follow the hops.
    pose.mOpen.ov += 0.45 * (pulse(0.75 * beat) - 0.4);
    pose.roll.ov += 0.08 * sin(beat / 2);
    pose.hop.ov += 0.007 * pulse(beat);
    lift(pose, 0.12 * sin(beat / 2), 0.07 * sin(beat));
    pose.browLy.ov += 0.01 * pulse(beat);
    shrug(pose, 0.3 * pulse(beat));
  },
  drums(t, pose) {
    const beat = BEAT * t;
    // The left hand strikes a quarter of a wave, 0.125 s, before the right.
    const left = pulse(beat + PI / 2);
    const right = pulse(beat);
    lift(pose, -0.3 * left, -0.3 * right);
    bend(pose, 0.25 * left, 0.25 * right);
    shrug(pose, 0.4 * left, 0.4 * right);
    pose.pitch.ov += 0.05 * right;
    pose.roll.ov += 0.06 * sin(beat / 2);
    pose.hop.ov += 0.004 * pulse(2 * beat);
  },
  headbang(t, pose) {
    const beat = BEAT * t;
    pose.lean.ov += 0.09 * sin(beat);
    // The head follows the body about 0.06 s late, and nods further to the positive side, 0.3
    // against -0.2.
    pose.pitch.ov += 0.5 * (0.5 * sin(beat - 0.7) + 0.1);
    pose.hop.ov += 0.007 * pulse(beat);
    lift(pose, 0.08 * sin(beat));
    pose.mOpen.ov += 0.25 * abs(sin(beat));
  },
  swat(t, { oR, bR, twist, shR, yaw }) {
    // Stopping the wave at PI makes it a single blow, over after about 0.45 s; without the limit
    // it would strike again and again.
    const blow = pulse(min(PI, 7 * t));
    oR.ov -= 0.5 * blow;
    bR.ov -= 0.2 * blow;
    twist.ov -= 0.18 * blow;
    shR.ov += 0.6 * blow;
    yaw.ov += 0.08 * blow;
  },
  talk(t, { mOpen, pitch, roll, browLy, browRy }) {
    const nod = pulse(2.6 * t);
    // Two pulses at rates that don't fit together make the syllables uneven. The 0.45 taken off
    // lets the mouth close between them.
    mOpen.ov += 0.6 * (0.7 * pulse(9.5 * t) + 0.3 * pulse(5.3 * t + 1) - 0.45);
    pitch.ov += 0.05 * nod;
    roll.ov += 0.03 * sin(1.7 * t);
    browLy.ov += 0.008 * nod;
    browRy.ov += 0.008 * nod;
  },
  handWave(t, { bR, lR, rR, roll }) {
    bR.ov += 0.1 * sin(11 * t);
    lR.ov += 0.08 * sin(9 * t);
    rR.ov += 0.18 * sin(8 * t);
    roll.ov += 0.05 * sin(2.5 * t);
  },
} as const satisfies Record<string, MotionScript>;

/**
 * Taken from the keys, so a new script can be named in a pose without another list to keep up.
 */
export type ScriptName = keyof typeof MOTION_SCRIPTS;

const ROBOT_PACE = { keysPerS: 4, blendPerBeat: 5 } as const;
/**
 * One column for each of the four keys. Even and odd are opposites, so one elbow is bent on the
 * keys where the other is straight.
 */
const ROBOT = {
  swing: [0, 1, 0, -1],
  even: [1, 0, 1, 0],
  odd: [0, 1, 0, 1],
  yaw: [0.5, 0, -0.5, 0],
  pitch: [0, 0.12, 0, -0.12],
  twist: [0.2, 0, -0.2, 0],
} as const satisfies Record<string, readonly [number, number, number, number]>;

/** The robot holds each of four poses and jerks over to the next. */
const robot: MotionScript = (t, pose) => {
  // At four keys a second, the round of four takes one second.
  const beat = ROBOT_PACE.keysPerS * t;
  const key = Math.round(beat) % 4;
  // The key before this one; adding 3 instead of taking off 1 keeps it from going negative, so 0
  // gives 3.
  const last = (key + 3) % 4;
  const blend = smooth(min(1, ROBOT_PACE.blendPerBeat * (beat - Math.floor(beat))));
  const arms = lerp(ROBOT.swing[last], ROBOT.swing[key], blend);
  const even = lerp(ROBOT.even[last], ROBOT.even[key], blend);
  const odd = lerp(ROBOT.odd[last], ROBOT.odd[key], blend);
  // Where swing is 1, the left arm is lifted by 1.5 and the right by 0.5; at -1 they change
  // places.
  lift(pose, 1 + 0.5 * arms, 1 - 0.5 * arms);
  bend(pose, 1.4 * even, 1.4 * odd);
  swing(pose, 0.2);
  pose.yaw.ov += lerp(ROBOT.yaw[last], ROBOT.yaw[key], blend);
  pose.pitch.ov += lerp(ROBOT.pitch[last], ROBOT.pitch[key], blend);
  pose.twist.ov += lerp(ROBOT.twist[last], ROBOT.twist[key], blend);
  curl(pose, 0.3);
  shrug(pose, 0.6 * even, 0.6 * odd);
};

/** All dances share one pose. */
export const DANCE_SCRIPTS: Readonly<Record<DanceId, MotionScript>> = {
  'seis-sete'(t, pose) {
    const x = 0.75 * BEAT * t;
    const u = sin(x);
    // Runs 0.8 radians behind u, so the elbows follow the arms by about 0.08 s.
    const w = sin(x - 0.8);
    // The fixed part belongs to the dance itself: with one pose for all dances, the script has to
    // bring the arms into place.
    lift(pose, 1 + 0.3 * u, 1 - 0.3 * u);
    bend(pose, 0.45 - 0.4 * w, 0.45 + 0.4 * w);
    swing(pose, -0.2);
    curl(pose, -0.4);
    // Each shoulder gets one half of the wave, so they go up in turn and never together.
    shrug(pose, 0.8 * max(0, u), 0.8 * max(0, -u));
    pose.hop.ov += 0.008 * pulse(x);
    pose.pitch.ov += 0.08 * sin(2 * x - 0.5);
    pose.roll.ov += 0.06 * sin(x - 0.6);
    pose.mOpen.ov += 0.1 + 0.08 * abs(u);
  },
  ombro(t, pose) {
    const x = 0.5 * BEAT * t;
    const u = sin(x);
    pose.tilt.ov += 0.22 * u;
    pose.twist.ov += 0.12 * u;
    pose.roll.ov -= 0.15 * sin(x - 0.7);
    shrug(pose, 1.2 * max(0, u), 1.2 * max(0, -u));
    // Half a wave apart, one pulse is 0 while the other rises, so the arms go up by turns once a
    // second.
    lift(pose, 0.25 + 0.3 * pulse(x), 0.25 + 0.3 * pulse(x + PI));
    swing(pose, 0.3);
    pose.hop.ov += 0.006 * abs(u);
    pose.squash.ov -= 0.025 * abs(u);
    pose.pitch.ov += 0.04 * sin(2 * x);
  },
  'maos-cima'(t, pose) {
    const x = 0.5 * BEAT * t;
    const u = sin(x);
    lift(pose, 1.6);
    // Each arm swings between 0 and 0.6, one out while the other comes in.
    swing(pose, 0.3 + 0.3 * u, 0.3 - 0.3 * u);
    bend(pose, 0.2 + 0.35 * (0.5 * u + 0.5), 0.2 + 0.35 * (0.5 - 0.5 * u));
    // Twice the rate of the arms: a hop for each side they sway to.
    pose.hop.ov += 0.012 * pulse(2 * x);
    pose.squash.ov -= 0.1 * pulse(2 * x);
    pose.roll.ov += 0.08 * u;
    pose.lean.ov += 0.04 * sin(2 * x);
    curl(pose, 0.2);
    shrug(pose, 0.5);
    pose.mOpen.ov += 0.15;
  },
  robo: robot,
  dab(t, pose) {
    const bob = pulse(0.25 * BEAT * t);
    // Brings the arms, head and trunk into the dab within 0.25 s and then holds them there. Being
    // 0 at the start, it avoids a jump out of the shared pose.
    const reach = smooth(ramp(t, 0.25));
    lift(pose, 1.9 * reach, 2 * reach);
    swing(pose, 0.55 * reach, -0.3 * reach);
    pose.bR.ov += 1.9 * reach;
    pose.rR.ov += 0.2 * reach;
    // The bob goes on while the dab is held, one slow nod every two seconds.
    pose.pitch.ov += (0.5 + 0.08 * bob) * reach;
    pose.yaw.ov -= 0.4 * reach;
    pose.roll.ov += 0.18 * reach;
    pose.lean.ov += (0.12 + 0.06 * bob) * reach;
    pose.squash.ov -= 0.06 * bob;
    pose.hop.ov += 0.008 * bob;
    shrug(pose, 0.6 * reach, 0.8 * reach);
  },
  cabeca(t, pose) {
    const beat = BEAT * t;
    pose.lean.ov += 0.08 * sin(beat);
    // The nod comes 0.6 radians, about 0.05 s, after the body, like a head that is dragged along.
    pose.pitch.ov += 0.35 * sin(beat - 0.6);
    pose.hop.ov += 0.007 * pulse(beat);
    lift(pose, 0.6 + 0.08 * sin(beat));
    bend(pose, 1);
    curl(pose, 0.8);
    pose.mOpen.ov += 0.25 * pulse(beat);
    pose.roll.ov += 0.1 * sin(beat / 2 - 0.5);
    shrug(pose, 0.4 * pulse(beat));
  },
  'manda-ver'(t, pose) {
    const x = 0.75 * BEAT * t;
    const u = sin(x);
    lift(pose, 1.1 + 0.35 * u, 1.1 - 0.35 * u);
    // Opposite in sign to the lift: the arm that rises straightens to 0.4 while the other folds to
    // 2.
    bend(pose, 1.2 - 0.8 * u, 1.2 + 0.8 * u);
    swing(pose, -0.1);
    curl(pose, 0.9);
    pose.twist.ov += 0.22 * u;
    shrug(pose, 0.8 * max(0, u), 0.8 * max(0, -u));
    pose.hop.ov += 0.007 * abs(u);
    pose.pitch.ov += 0.06 * sin(2 * x);
    pose.mOpen.ov += 0.1 + 0.15 * abs(u);
  },
};
