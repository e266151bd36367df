/** Eyes, lids, brows and mouth. */
import { clamp, lerp } from '@/base/maths';
import type { FigureEye } from '@/cars/figures/FigureRig';
import { GONE, LID_REST_UPPER, PUPIL_Z, setEyelids } from '@/cars/figures/head/eyes';
import { MOUTH_CAVITY_HALF_H as MOUTH_M } from '@/cars/figures/head/mouth';
import type { Passenger } from '../Passenger';
import type { Moment } from './Moment';
import { headShareOfPitch } from './torsoPose';

/**
 * Turns a doll's pose channels into lids, pupils, brows and mouth. The pupils also need the gaze,
 * pitch and leftover yaw that the torso step writes into the shared moment, so that step has to
 * run first for the same doll. Places are set afresh from rest values or constants, so nothing
 * drifts. The easing of speech is the exception: the doll carries it from call to call.
 */
const PUPIL = { smallest: 0.3, xM: 0.0125, yM: 0.005, mostX: 0.0105, mostY: 0.004 } as const;
const SHIVERS = 0.01;
/** A lower lid rises with the cheek, and a shut eye under a high cheek is an arc. */
const LOWER_LID = { rest: 0.04, cheek: 0.32, shut: 0.5, clear: 0.92 } as const;
const BROW_K = 0.58;
const TALK = { ease: 0.25, least: 0.18, more: 0.32, pace: 0.0135 } as const;
const OPEN = 0.07;

export function poseFace(doll: Passenger, moment: Moment, blink: number): void {
  const { pose, rest, rig } = doll;
  poseEye(doll, moment, blink, rig.eyeL, 0);
  poseEye(doll, moment, blink, rig.eyeR, 1);
  rig.browL.position.y = rest.browL + BROW_K * pose.browLy.value;
  rig.browL.rotation.z = pose.browLt.value;
  rig.browR.position.y = rest.browR + BROW_K * pose.browRy.value;
  rig.browR.rotation.z = pose.browRt.value;
  poseMouth(doll);
}

/** @param nth 0 is the left one; only the other winks */
function poseEye(doll: Passenger, moment: Moment, blink: number, eye: FigureEye, nth: 0 | 1): void {
  const { pose } = doll;
  const cheek = clamp(pose.cheek.value, 0, 1);
  let open = clamp(pose.eyeO.value, 0, 1.3);
  // The smaller value wins, so a wink can close this eye but never open one that the pose has
  // shut.
  if (nth === 1) open = Math.min(open, 1 - clamp(pose.winkR.value, 0, 1));
  open = Math.max(0, open - blink - 0.12 * Math.max(0, -pose.pupY.value));
  eye.group.scale.setScalar(pose.eyeS.value);
  posePupil(doll, moment, eye, nth);

  const shut = 1 - LID_REST_UPPER;
  // Full cover at 0, the resting lid at 1, and beyond that the lid withdraws until nothing of it
  // is left at 1.25.
  const upper = open <= 1 ? LID_REST_UPPER + (1 - open) * shut : LID_REST_UPPER * Math.max(0, 1 - (open - 1) / 0.25);
  const raised = (LOWER_LID.rest + LOWER_LID.cheek * cheek) * (open > 0.05 ? 1 : LOWER_LID.shut);
  const lower = clamp(raised, 0, 1 - LOWER_LID.clear * upper);
  // Needs a high cheek and a narrowed eye at once: cheek 0.75 and open 0.375 give 0.5 * 0.5 =
  // 0.25.
  const arc = clamp(2.5 * (cheek - 0.55), 0, 1) * clamp((0.55 - open) / 0.35, 0, 1);
  setEyelids(eye, upper, lower, arc);
}

function posePupil({ act, pose, time, ys }: Passenger, moment: Moment, { pupil }: FigureEye, nth: 0 | 1): void {
  const { eyeYaw, gaze, lookPitch } = moment;
  const size = Math.max(PUPIL.smallest, pose.pupS.value);
  let x = lerp(pose.pupX.value, clamp(-1.2 * ys * eyeYaw, -0.8, 0.8), gaze);
  // What the head leaves over: of a look pitch of 0.6 it takes 0.8 * 0.45 = 0.36, so the eyes get
  // 0.24 and y is -0.36 at full gaze.
  let y = lerp(pose.pupY.value, -1.5 * (lookPitch - headShareOfPitch(lookPitch)), gaze);
  const jitter = pose.jit.cur;
  if (jitter > SHIVERS) {
    x += 0.3 * jitter * (0.6 * Math.sin(21 * time + nth) + 0.4 * Math.sin(33.7 * time));
    y += 0.2 * jitter * Math.sin(27.3 * time + 2 * nth);
  }
  if (act.eyeFlag === 'daze') {
    x += 0.65 * Math.cos(8 * time + nth);
    y += 0.55 * Math.sin(8 * time + nth);
  }
  pupil.scale.set(size, size, 1);
  // The limits come last, since jitter and daze have added to x and y unchecked.
  pupil.position.set(
    clamp(PUPIL.xM * ys * x, -PUPIL.mostX, PUPIL.mostX),
    clamp(PUPIL.yM * y, -PUPIL.mostY, PUPIL.mostY),
    PUPIL_Z,
  );
}

/** Whoever is heard on the voice chat moves their lips. */
function talkOpening(doll: Passenger): number {
  // Closes a quarter of the gap per call, from 0 to 0.25 to 0.4375, so a second call in one frame
  // would hurry it.
  doll.talkAmt += TALK.ease * ((doll.talking ? 1 : 0) - doll.talkAmt);
  if (doll.talkAmt <= 0.01) return 0;
  return doll.talkAmt * (TALK.least + TALK.more * Math.abs(Math.sin(TALK.pace * performance.now())));
}

function poseMouth(doll: Passenger): void {
  const { pose, rest, rig } = doll;
  const { cavity, jaw, left, right, teeth, tongue } = rig.mouth;
  const open = clamp(pose.mOpen.value + talkOpening(doll), 0, 1.7);
  const wide = clamp(pose.mW.value, 0.3, 1.55);
  const half = clamp(0.86 * open, 0.09, 1.35);
  const top = 0.09 * MOUTH_M;
  // The upper edge stays put and the mouth grows downward from it.
  const middle = top - MOUTH_M * half;
  const bottom = middle - MOUTH_M * half;
  const gap = top - bottom;
  const isOpen = open > OPEN;
  cavity.scale.set(wide, half, 1);
  cavity.position.y = middle;

  const smile = 0.72 * clamp(pose.mCurve.value, -1, 1) * (open > 0.5 ? 0.55 : 1);
  left.position.x = rest.mouthL * wide;
  right.position.x = rest.mouthR * wide;
  left.position.y = 0.55 * middle;
  right.position.y = 0.55 * middle;
  left.rotation.z = -smile;
  right.rotation.z = smile;
  // At the smallest half height, 0.09, the bottom lies at -0.09 * MOUTH_M, which puts the jaw at
  // 0.
  jaw.position.y = bottom + 0.09 * MOUTH_M;
  jaw.scale.x = wide;

  if (isOpen && pose.mTeeth.value > 0.5) teeth.scale.set(0.92 * wide, Math.min(1, gap / 0.0085), 1);
  else teeth.scale.set(GONE, GONE, 1);

  // A tongue that is out shows even in a closed mouth; one inside needs it open.
  const tongueOut = pose.mTongue.value > 1.5;
  tongue.position.set(0, bottom + (tongueOut ? -0.0022 : 0.0032), tongueOut ? -0.0012 : 0);
  if (tongueOut) tongue.scale.set(0.85 * wide, 1.5, 1);
  else if (isOpen && pose.mTongue.value > 0.5) tongue.scale.set(wide, Math.min(0.8, gap / 0.016), 1);
  else tongue.scale.set(GONE, GONE, 1);
}
