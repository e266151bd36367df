/** Starts and ends what a doll acts out. What matters more replaces what matters less, and never the other way round. */
import type { DollPose, PoseFx } from './dollRecords';
import type { DollMode, Passenger } from './Passenger';
import { MOTION_SCRIPTS } from './poses/motionScripts';
import { type ChannelName, type PoseChannels, REST_LEAN } from './poses/poseChannels';
import { BROW_SHAPES, EYE_SHAPES, HAND_SHAPES, MOUTH_SHAPES } from './poses/poseShapes';

const PRIORITY: Readonly<Record<DollMode, number>> = { idle: 0, gag: 1, reaction: 2, dance: 2, slap: 3, eject: 4 };
/** Whoever plays the fool turns towards the others. */
const TURNED_IN = 0.62;
/** An arm that just rests is rolled a little. */
const RESTING_ROLL = 0.4;
/** Before a move goes one way, the body goes the other. */
const ANTICIPATION = { squash: 0.9, hop: -0.004, lean: 0.09, pitch: -0.25, lift: 0.7, bend: 1.1, shrug: 0.35 } as const;
const AFTER_PLAY = { leastS: 1.4, chance: 0.5 } as const;
const IMPULSE = { sway: 9, bumpLon: 0.5, bumpLat: 0.3 } as const;
const NO_FX: readonly PoseFx[] = [];

function aim(pose: PoseChannels, shape: Readonly<Partial<Record<ChannelName, number>>>): void {
  for (const [name, value] of Object.entries(shape)) pose[name as ChannelName].tgt = value;
}

/** Sets where all springs pull. */
export function targetFor({ act, channels, pose }: Passenger, wanted: Partial<DollPose> = {}): void {
  const { eyes = 'normal', brows = 'normal', mouth = 'smile', handL = 'relax', handR = 'relax', reach, n } = wanted;
  for (const channel of channels) channel.tgt = channel.rest;
  aim(pose, EYE_SHAPES[eyes]);
  act.eyeFlag = eyes === 'swirl' ? 'daze' : null;
  aim(pose, BROW_SHAPES[brows]);
  aim(pose, MOUTH_SHAPES[mouth]);
  [pose.hcL.tgt, pose.thL.tgt, pose.pnL.tgt] = HAND_SHAPES[handL];
  [pose.hcR.tgt, pose.thR.tgt, pose.pnR.tgt] = HAND_SHAPES[handR];
  pose.ikL.tgt = reach?.L ? 1 : 0;
  pose.ikR.tgt = reach?.R ? 1 : 0;
  if (n) aim(pose, n);
  if (pose.lL.tgt === pose.lL.rest && pose.bL.tgt === pose.bL.rest && n?.rL === undefined) pose.rL.tgt = RESTING_ROLL;
  if (pose.lR.tgt === pose.lR.rest && pose.bR.tgt === pose.bR.rest && n?.rR === undefined) pose.rR.tgt = RESTING_ROLL;
}

/** Keeps the targets for later, and turns them into the counter-move. */
function holdBack({ channels, pose }: Passenger, antic: number): void {
  for (const channel of channels) channel.next = channel.tgt;
  pose.squash.tgt = Math.max(pose.squash.tgt, 0) + ANTICIPATION.squash * antic;
  pose.hop.tgt = ANTICIPATION.hop;
  pose.lean.tgt = REST_LEAN + (pose.lean.tgt > REST_LEAN ? -ANTICIPATION.lean : ANTICIPATION.lean);
  pose.pitch.tgt *= ANTICIPATION.pitch;
  pose.lL.tgt *= ANTICIPATION.lift;
  pose.lR.tgt *= ANTICIPATION.lift;
  pose.bL.tgt = Math.max(pose.bL.tgt, ANTICIPATION.bend);
  pose.bR.tgt = Math.max(pose.bR.tgt, ANTICIPATION.bend);
  pose.legUp.tgt = 0;
  pose.shL.tgt = ANTICIPATION.shrug;
  pose.shR.tgt = ANTICIPATION.shrug;
}

function queueFx({ act }: Passenger, effects: readonly PoseFx[]): void {
  for (const fx of effects) act.fxQ.push({ fx, next: fx.t });
}

function dropAct({ act }: Passenger): void {
  act.script = null;
  act.fxQ.length = 0;
  act.pendingFx = null;
  act.anticLeft = 0;
  act.eyeFlag = null;
  act.prop = null;
}

/** @returns whether the doll takes it up, for it may have something better to do */
export function startPose(doll: Passenger, mode: DollMode, wanted: DollPose): boolean {
  const { act, pose, host } = doll;
  if (PRIORITY[mode] < PRIORITY[act.mode] && act.timer > 0) return false;
  const { hold, antic = 0, shake = 0, n, prop, reach, script, fx = NO_FX, flash } = wanted;
  dropAct(doll);
  act.mode = mode;
  targetFor(doll, wanted);
  if ((mode === 'gag' || mode === 'dance') && n?.yaw === undefined) pose.yaw.tgt = TURNED_IN;
  act.prop = prop ?? null;
  act.shakeT = shake > 0 ? hold + antic : 0;
  act.shakeK = shake;
  act.script = script ? MOTION_SCRIPTS[script] : null;
  if (reach) act.reach = reach;
  act.pt = 0;
  act.timer = hold + antic;
  act.anticLeft = antic;
  if (antic > 0) {
    holdBack(doll, antic);
    act.pendingFx = fx;
  } else queueFx(doll, fx);
  if (flash) host.play('pop');
  return true;
}

/** Runs the clock of what the doll acts out. A flight out of the car ends by itself. */
export function stepMode(doll: Passenger, dt: number): void {
  const { act, channels } = doll;
  if (act.mode === 'idle') return;
  act.timer -= dt;
  if (act.anticLeft > 0) {
    act.anticLeft -= dt;
    if (act.anticLeft <= 0 && act.pendingFx) {
      for (const channel of channels) channel.tgt = channel.next;
      queueFx(doll, act.pendingFx);
      act.pendingFx = null;
      act.pt = 0;
    }
  } else act.pt += dt;
  if (act.timer <= 0 && act.mode !== 'eject') endMode(doll);
}

export function endMode(doll: Passenger): void {
  const { mode } = doll.act;
  if (mode === 'gag' || mode === 'dance') {
    lookAtCamera(doll, AFTER_PLAY.leastS + Math.random(), AFTER_PLAY.chance);
  }
  doll.act.mode = 'idle';
  dropAct(doll);
  targetFor(doll);
}

/** Stops everything at once. The caller sets new targets. */
export function hardReset(doll: Passenger): void {
  dropAct(doll);
  doll.act.mode = 'idle';
  doll.act.timer = 0;
  doll.act.shakeT = 0;
}

export function lookAtCamera({ gaze }: Passenger, seconds: number, chance = 1, delay = 0): void {
  if (Math.random() > chance) return;
  gaze.camLookT = seconds + delay;
  gaze.camDelay = delay;
}

/** A jolt, forward and to the right. */
export function impulse({ sway }: Passenger, lon: number, lat: number): void {
  sway.dLon.v += IMPULSE.sway * lon;
  sway.dLat.v += IMPULSE.sway * lat;
  sway.dBump.v += IMPULSE.bumpLon * Math.abs(lon) + IMPULSE.bumpLat * Math.abs(lat);
}

export function reportGlance({ id, host }: Passenger): void {
  if (id === 'front') host.glance();
}
