/** Puts the body on its seat and turns waist, chest, neck and head. */
import { clamp, lerp } from '@/base/maths';
import type { Passenger } from '../Passenger';
import type { Moment } from './Moment';

const HEAD_GAP_M = 0.035;
const STRETCH_M = 0.55;
/** How far the trunk reaches sideways, and the gap to the door. */
const TRUNK = { gapM: 0.11, heightM: 0.62, leastM: 0.03, inward: 0.26 } as const;
const BOW = { most: 0.6, back: 0.2 } as const;
/** The head turns this far, then the chest helps, and the rest is left to the eyes. */
const TURN = { head: 0.98, whole: 1.2, chest: 0.2, chestHelp: 0.3, lead: 0.6 } as const;
/** How far the head nods after something that it looks at. */
const NOD = { share: 0.8, down: -0.35, up: 0.45 } as const;
const HEAD = { roll: 0.4, down: 0.55, up: 0.45 } as const;

/** The eyes do the rest. */
export const headShareOfPitch = (pitch: number): number => NOD.share * clamp(pitch, NOD.down, NOD.up);

export function poseTorso(doll: Passenger, moment: Moment): void {
  feelShake(doll, moment);
  const squash = placeBody(doll, moment);
  bendWaist(doll, moment);
  blendGaze(doll, moment);
  turnHead(doll, moment, squash);
}

function feelShake({ act, time }: Passenger, moment: Moment): void {
  if (act.shakeT > 0) act.shakeT -= moment.dt;
  const strength = clamp(act.shakeT, 0, 1) * 0.9 * act.shakeK;
  moment.shakeX = 0.08 * strength * Math.sin(47 * time);
  moment.shakePitch = 0.06 * strength * Math.cos(61 * time);
  moment.shakeRoll = 0.05 * strength * Math.sin(53 * time);
}

/** Answers how much the chest is squashed. Whoever has no room over the head neither hops nor stretches. */
function placeBody({ fit, pose, rig, seat, sway, ys }: Passenger, { road, shakeX, shakeRoll }: Moment): number {
  const room = seat.roofRoom / fit - HEAD_GAP_M - rig.height;
  const hop = Math.min(Math.max(0, room), 0.75 * pose.hop.value) + 0.0012 * road - 0.01 * sway.dBump.x;
  const { body } = rig;
  body.position.set(0.1 * shakeX - ys * pose.peekX.value, hop, 0.05 * shakeRoll - pose.peekZ.value);
  body.rotation.z = 0;
  body.scale.setScalar(1);
  return Math.max(0.34 * pose.squash.value, -Math.max(0, room - Math.max(0, hop)) / STRETCH_M);
}

function bendWaist({ fit, pose, rig, seat, sway, ys }: Passenger, { road }: Moment): void {
  const toDoor = Math.asin(clamp(seat.sideRoom / fit - TRUNK.gapM, TRUNK.leastM, TRUNK.heightM) / TRUNK.heightM);
  // To the right is negative.
  const aside = ys * (0.11 * sway.dLat.x + 0.004 * road) - pose.tilt.value;
  const bow = pose.lean.value - 0.13 * sway.dLon.x + 0.2 * sway.dBump.x;
  rig.waist.rotation.set(clamp(-bow, -BOW.most, BOW.back), 0, ys * clamp(aside, -toDoor, TRUNK.inward));
}

/** The camera comes before what happens on the road, and both before the pose. */
function blendGaze({ gaze }: Passenger, moment: Moment): void {
  const atCamera = gaze.camBlend;
  const atRoad = gaze.poiBlend * (1 - atCamera);
  const both = atCamera + atRoad;
  moment.gaze = Math.min(1, both);
  const looks = moment.gaze > 0.002;
  moment.lookYaw = looks ? (atCamera * gaze.camYaw + atRoad * gaze.aimYaw.x) / both : 0;
  moment.lookPitch = looks ? (atCamera * gaze.camPitch + atRoad * gaze.aimPitch.x) / both : 0;
  // The eyes are where the head will be in a moment.
  const lead = atRoad * (gaze.poiYawT - gaze.aimYaw.x);
  moment.eyeYaw = clamp(lead, -TURN.lead, TURN.lead);
}

function turnHead({ pose, rig, sway, ys }: Passenger, moment: Moment, squash: number): void {
  const { breath, gaze, lookPitch, lookYaw, road, shakePitch, shakeRoll } = moment;
  const wanted = lerp(ys * pose.yaw.value, lookYaw / TURN.whole, gaze);
  const yaw = clamp(wanted, -TURN.head, TURN.head);
  const beyond = TURN.whole * (wanted - yaw);
  const help = clamp(0.5 * beyond, -TURN.chestHelp, TURN.chestHelp);
  moment.eyeYaw += beyond - help;

  const { chest, head, neck } = rig;
  const chestYaw = ys * pose.twist.value + TURN.chest * yaw + help - 0.03 * sway.dLat.x;
  const width = 1 + 0.5 * squash + 0.004 * breath;
  chest.rotation.set(0.006 * breath, chestYaw, 0);
  chest.scale.set(width, 1 - squash + 0.003 * breath, width);

  const lag = 0.12 * (sway.dLat.x - sway.dHLat.x) - 0.05 * sway.dLat.x;
  const roll = clamp(ys * pose.roll.value + shakeRoll + lag, -HEAD.roll, HEAD.roll);
  const nod = -lerp(pose.pitch.value, -headShareOfPitch(lookPitch), gaze);
  const pitch = clamp(nod + shakePitch + 0.16 * (sway.dLon.x - sway.dHLon.x), -HEAD.down, HEAD.up);
  neck.rotation.set(0.38 * pitch - 0.0016 * road, 0.36 * yaw, 0.4 * roll);
  head.rotation.set(0.62 * pitch, 0.64 * yaw, 0.6 * roll);
  head.position.x = 0;
  moment.headRoll = roll;
  moment.headPitch = pitch;
}
