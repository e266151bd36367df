/** Arms as the pose has them, hands that reach for something, and a leg on the dashboard. */
import { Quaternion, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { FigureArm } from '@/cars/figures/FigureRig';
import { solveTwoBoneIk } from '@/cars/figures/twoBoneIk';
import type { PoseReach } from '../dollRecords';
import type { Passenger } from '../Passenger';
import type { ArmChannels } from '../poses/poseChannels';
import type { HandReach } from './HandReach';
import type { Moment } from './Moment';

/**
 * Sets the arms and the right leg of a doll. An arm is first turned as its pose channels say;
 * then, unless the doll drives, its HandReach takes in the frame's target and a solved reach is
 * blended over that turn. The blend starts from the rotations just written, so this order matters.
 * The leg is separate: it returns to rest or is solved toward the dashboard. The scratch objects
 * serve every doll, so their values must not be relied on after a call.
 */
type Side = -1 | 1;

const SWING = { share: 1.15, rest: 0.08 } as const;
const SHRUG = { up: 0.028, back: -0.006 } as const;
const FINGERS = { index: 1.05, others: 1.12 } as const;
const THUMB = { rest: 0.35, out: 0.9, in: -0.25 } as const;
/** Braking throws the arms forward, and a curve lifts the outer shoulder. */
const THROWN = { brake: 0.5, lift: 0.2, out: 0.05, shrug: 0.3, breath: 0.04 } as const;
const NOWHERE: PoseReach = {};
const LEG = { raised: 0.01, most: 1.1, insideM: 0.1 } as const;
const KNEE = new Vector3(0.35, 1, 0.1);

const goal = new Vector3();
const keptShoulder = new Quaternion();
const keptElbow = new Quaternion();
const wholeLeg = new Quaternion();

export function poseArms(doll: Passenger, moment: Moment): void {
  const { act, armPose, isDriver, reaches, rig } = doll;
  poseArm(doll, rig.armL, -1, armPose.L, moment);
  poseArm(doll, rig.armR, 1, armPose.R, moment);
  if (isDriver) return;
  const { L, R, pL, pR } = act.reach ?? NOWHERE;
  // Called even without a target: while the weight stays above 0.01 a raised hand keeps its last
  // goal, and otherwise it is released.
  reaches.L.aim(armPose.L.reach.value, moment.dt, L, pL);
  reaches.R.aim(armPose.R.reach.value, moment.dt, R, pR);
  reachFor(rig.armL, armPose.L, reaches.L);
  reachFor(rig.armR, armPose.R, reaches.R);
}

function poseArm({ sway }: Passenger, arm: FigureArm, side: Side, pose: ArmChannels, { breath }: Moment): void {
  const { shoulder, elbow, hand, fingers, thumb, shoulderBase } = arm;
  const braking = THROWN.brake * Math.max(0, -sway.dLon.x);
  // The shoulder's rotation multiplies by side once more, which cancels it here: sway swings both
  // arms the same way, while pose.out mirrors them.
  const out = pose.out.value + side * THROWN.out * sway.dLat.x;
  const lift = pose.lift.value + THROWN.lift * braking;
  shoulder.rotation.set(lift, side * pose.roll.value, side * (SWING.share * out + SWING.rest));
  elbow.rotation.set(pose.bend.value, 0, 0);
  hand.quaternion.identity();

  // With dLat.x above 0 the left shoulder rises, below 0 the right one; braking lifts both.
  const thrown = THROWN.shrug * Math.max(0, -side * sway.dLat.x) + braking;
  const shrug = pose.shrug.value + thrown + THROWN.breath * breath;
  const { x, y, z } = shoulderBase;
  shoulder.position.set(x, y + SHRUG.up * shrug, z + SHRUG.back * shrug);

  const curl = pose.curl.value;
  fingers[0].rotation.x = FINGERS.index * curl * (1 - pose.point.value);
  fingers[1].rotation.x = FINGERS.others * curl;
  thumb.rotation.z = side * (THUMB.rest + THUMB.out * pose.thumb.value);
  thumb.rotation.x = THUMB.in * pose.thumb.value;
}

function reachFor(arm: FigureArm, { reach }: ArmChannels, hand: HandReach): void {
  if (!hand.isUp) return;
  const { shoulder, elbow, upperBase, foreBase } = arm;
  const weight = clamp(reach.value, 0, 1);
  // The solver writes into both joints, so the posed turns are kept first, then slerped toward the
  // solution by the weight.
  keptShoulder.copy(shoulder.quaternion);
  keptElbow.copy(elbow.quaternion);
  solveTwoBoneIk(shoulder, elbow, upperBase, foreBase, hand.goal, hand.pole);
  shoulder.quaternion.copy(keptShoulder.slerp(shoulder.quaternion, weight));
  elbow.quaternion.copy(keptElbow.slerp(elbow.quaternion, weight));
}

/** Only from a front seat does a foot get up there. */
export function poseLeg({ fit, pose, rest, rig, seat, ys }: Passenger): void {
  const { hip, knee, foot, upperLen, lowerLen } = rig.legR;
  const raised = seat.frontSeat ? 0 : clamp(pose.legUp.value, 0, LEG.most);
  // Rest is written back rather than left alone, or the leg would stay where the last solve put
  // it.
  if (raised <= LEG.raised) {
    hip.quaternion.copy(rest.hip);
    knee.quaternion.copy(rest.knee);
    foot.quaternion.copy(rest.foot);
    return;
  }
  goal.subVectors(seat.dashFoot, seat.hip).divideScalar(fit);
  goal.x = Math.min(goal.x, LEG.insideM) * ys;
  // Raised may reach 1.1, but the share stops at 1, so the foot does not overshoot its goal.
  goal.lerpVectors(rig.seatedFoot, goal, Math.min(1, raised));
  solveTwoBoneIk(hip, knee, upperLen, lowerLen, goal, KNEE, wholeLeg);
  foot.quaternion.copy(wholeLeg).invert();
}
