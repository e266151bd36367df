/** Hands and feet that follow the car and not the pose: at the steering wheel, on the pedals, and at a megaphone. */
import { Matrix4, Quaternion, Vector3 } from 'three';
import { approach, clamp, smoothstep } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import type { FigureArm, FigureLeg } from '@/cars/figures/FigureRig';
import { solveTwoBoneIk } from '@/cars/figures/twoBoneIk';
import { armBad, enterRoom, freeElbow } from './cabinLimits';
import { cabFromJoint, enterCab, refresh, refreshArm, refreshTorso, toCab, worldTurn } from './fit/cabSpace';
import type { RimHold } from './fit/RimHold';
import { wallAt } from './fit/SeatRoom';
import type { DriverGrip, Passenger } from './Passenger';

/** An arm that would be nearly straight is lengthened, but never by more than this. */
const STRETCH = { early: 1.03, most: 1.3 } as const;
const LIMB_R = 0.085;
/** The elbows spread where the seat has room beside it. */
const ELBOWS = { narrowM: 0.2, spanM: 0.2, close: 0.15, spread: 0.55, down: -1, back: 0.35 } as const;
const FIST = { fingers: 1.45, thumb: 0.9 } as const;
const DOOR = { handM: 0.09, stepRad: 0.1, steps: 20 } as const;
const KNEE = { out: 0.08, up: 1, back: -0.1 } as const;
/** In front of the mouth, from the chest. */
const MEGAPHONE = {
  hand: new Vector3(0.03, 0.53, -0.2),
  pole: new Vector3(0.8, -0.6, 0.2),
  raisedInS: 0.3,
} as const;
/** Where it points, from the figure's root, for the right side. In the back it must clear the seat ahead. */
const AIM = { front: new Vector3(-0.3, 0.3, -0.9), rear: new Vector3(-0.15, 0.85, -0.5) } as const;
const X_AXIS = new Vector3(1, 0, 0);

const grip = new Vector3();
const gripTurn = new Quaternion();
const goal = new Vector3();
const pole = new Vector3();
const inCab = new Vector3();
const turned = new Vector3();
const around = new Quaternion();
const parentTurn = new Quaternion();
const fromParent = new Matrix4();
const limbTurn = new Quaternion();
const posed = { shoulder: new Quaternion(), elbow: new Quaternion(), hand: new Quaternion() } as const;
const axes = { x: new Vector3(), y: new Vector3(), z: new Vector3() };

/** The left hand comes first: whoever steers moves both on when asked for it. */
export function gripWheel(doll: Passenger, dt: number): void {
  const { driverGrip, rig } = doll;
  if (!driverGrip) return;
  refreshTorso(rig);
  holdRim(doll, -1, driverGrip, dt);
  holdRim(doll, 1, driverGrip, dt);
}

function holdRim(doll: Passenger, side: -1 | 1, driverGrip: DriverGrip, dt: number): void {
  const { rig, rimHolds, seat, fit } = doll;
  const arm = side < 0 ? rig.armL : rig.armR;
  const hold = side < 0 ? rimHolds.L : rimHolds.R;
  const inCabin = enterRoom(doll);
  driverGrip(side, grip, gripTurn);
  if (inCabin && side === doll.ys) gripOffDoor(doll, hold, dt);
  goal.copy(grip).applyMatrix4(fromParent.copy(rig.chest.matrixWorld).invert());
  const stretch = stretchArm(arm);
  const room = clamp((seat.sideRoom - ELBOWS.narrowM) / ELBOWS.spanM, 0, 1);
  pole.set(side * (ELBOWS.close + ELBOWS.spread * room), ELBOWS.down, ELBOWS.back);
  bendArm(arm, stretch);
  if (inCabin && armBad(arm, LIMB_R * fit) > 0) freeElbow(doll, arm, goal, LIMB_R * fit, pole, stretch);
  hold.followElbow(pole, dt);
  bendArm(arm, stretch);
  for (let nth = 0; nth < arm.fingers.length; nth++) arm.fingers[nth].rotation.x = FIST.fingers;
  arm.thumb.rotation.z = FIST.thumb * side;
  turnHand(arm, gripTurn);
}

/** Lengthens both halves of an arm that would not reach its goal. */
function stretchArm({ shoulder, elbow, hand, upperS, foreS, upperBase, foreBase }: FigureArm): number {
  const share = (STRETCH.early * goal.distanceTo(shoulder.position)) / (upperBase + foreBase);
  const stretch = clamp(share, 1, STRETCH.most);
  elbow.position.y = -upperBase * stretch;
  hand.position.y = -foreBase * stretch;
  upperS.scale.y = stretch;
  foreS.scale.y = stretch;
  return stretch;
}

function bendArm(arm: FigureArm, stretch: number): void {
  solveTwoBoneIk(arm.shoulder, arm.elbow, arm.upperBase * stretch, arm.foreBase * stretch, goal, pole);
  refreshArm(arm);
}

/** Gives the hand a turn in the world, however the arm is bent. */
function turnHand({ elbow, hand }: FigureArm, turn: Quaternion): void {
  hand.quaternion.copy(worldTurn(elbow, parentTurn).invert()).multiply(turn);
}

/** In a narrow car the door is where the rim's outer side is: the hand slides along it, upwards if it can. */
function gripOffDoor({ rig: { root }, seat, fit }: Passenger, hold: RimHold, dt: number): void {
  const { wheel, wallX } = seat;
  if (!wheel || !wallX || !root.parent) return;
  toCab(inCab.copy(grip));
  hold.slideTo(turnOffDoor(seat, wheel, fit), dt);
  if (hold.slide === 0) return;
  grip.copy(turnAtWheel(wheel, hold.slide)).applyMatrix4(root.parent.matrixWorld);
  worldTurn(root.parent, parentTurn);
  around.premultiply(parentTurn).multiply(parentTurn.invert());
  gripTurn.premultiply(around);
}

/** The least turn that frees the gripping hand; none where the door is all around. */
function turnOffDoor(seat: SeatSpot, wheel: NonNullable<SeatSpot['wheel']>, fit: number): number {
  if (!isInDoor(seat, inCab, fit)) return 0;
  const upwards = turnAtWheel(wheel, DOOR.stepRad).y >= inCab.y ? DOOR.stepRad : -DOOR.stepRad;
  for (let nth = 1; nth <= DOOR.steps; nth++) {
    if (!isInDoor(seat, turnAtWheel(wheel, nth * upwards), fit)) return nth * upwards;
    if (!isInDoor(seat, turnAtWheel(wheel, -nth * upwards), fit)) return -nth * upwards;
  }
  return 0;
}

function isInDoor(seat: SeatSpot, { x, y, z }: Vector3, fit: number): boolean {
  return seat.side * x > wallAt(seat, y, z) - DOOR.handM * fit;
}

/** The gripped point, further along the rim. */
function turnAtWheel({ c, n }: NonNullable<SeatSpot['wheel']>, angle: number): Vector3 {
  around.setFromAxisAngle(n, angle);
  return turned.subVectors(inCab, c).applyQuaternion(around).add(c);
}

export function feetOnPedals({ rig, seat: { pedals } }: Passenger): void {
  if (!pedals || !enterCab(rig)) return;
  refresh(rig.root);
  refresh(rig.body);
  refresh(rig.pelvis);
  cabFromJoint(rig.pelvis, fromParent).invert();
  pressPedal(rig.legL, -1, pedals.rest, pedals.restTilt);
  pressPedal(rig.legR, 1, pedals.gas, pedals.gasTilt);
}

function pressPedal({ hip, knee, foot, upperLen, lowerLen }: FigureLeg, side: number, at: Vector3, tilt: number): void {
  goal.copy(at).applyMatrix4(fromParent);
  pole.set(side * KNEE.out, KNEE.up, KNEE.back);
  solveTwoBoneIk(hip, knee, upperLen, lowerLen, goal, pole, limbTurn);
  foot.quaternion.copy(limbTurn.invert()).multiply(around.setFromAxisAngle(X_AXIS, tilt));
}

/** In front of the mouth, forward and a little up. The hand brings it there, and takes it down again. */
export function holdMegaphone(doll: Passenger, dt: number): void {
  const { rig, seat, ys } = doll;
  const speaks = doll.voiceId === 'megafone' && !doll.ejecting;
  doll.megaphoneUp = approach(doll.megaphoneUp, speaks ? 1 : 0, dt / MEGAPHONE.raisedInS);
  if (doll.megaphoneUp === 0) return;
  const { armR, root } = rig;
  const { shoulder, elbow, hand } = armR;
  const up = smoothstep(0, 1, doll.megaphoneUp);
  posed.shoulder.copy(shoulder.quaternion);
  posed.elbow.copy(elbow.quaternion);
  posed.hand.copy(hand.quaternion);
  solveTwoBoneIk(shoulder, elbow, armR.upperBase, armR.foreBase, MEGAPHONE.hand, MEGAPHONE.pole);
  shoulder.quaternion.copy(posed.shoulder.slerp(shoulder.quaternion, up));
  elbow.quaternion.copy(posed.elbow.slerp(elbow.quaternion, up));
  refreshTorso(rig);
  refreshArm(armR);
  const { x, y, z } = axes;
  z.copy(seat.frontSeat ? AIM.rear : AIM.front).normalize();
  z.x *= ys;
  y.set(0, 1, 0).addScaledVector(z, -z.y).normalize();
  x.crossVectors(y.negate(), z.negate()).normalize();
  gripTurn.setFromRotationMatrix(fromParent.makeBasis(x, y, z));
  turnHand(armR, gripTurn.premultiply(worldTurn(root, parentTurn)));
  hand.quaternion.copy(posed.hand.slerp(hand.quaternion, up));
}
