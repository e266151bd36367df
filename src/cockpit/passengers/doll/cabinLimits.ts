/**
 * Keeps a passenger's arms inside the car. Poses know nothing of doors and dashboards, so whatever of a hand has sunk
 * into something is pushed out, and the elbow goes where the whole arm has room. One doll is fitted at a time.
 */
import { Matrix4, Vector3, Vector4 } from 'three';
import { clamp } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import type { FigureArm, FigureRig } from '@/cars/figures/FigureRig';
import { solveTwoBoneIk } from '@/cars/figures/twoBoneIk';
import { keepPt } from './fit/cabinSurfaces';
import { cabFromJoint, enterCab, jointInCab, refreshArm, refreshTorso } from './fit/cabSpace';
import { roomOf, type SeatRoom } from './fit/SeatRoom';

/** What of a doll its fitting needs to know. */
export interface SeatedDoll {
  readonly rig: FigureRig;
  readonly seat: SeatSpot;
  /** The scale at which it fits its seat. */
  readonly fit: number;
}

const LIMB_R = 0.075;
/** Slimmer than a hand, or the belt beside the shoulder and the armrest would wind resting arms around the chest. */
const ARM_R = 0.06;
/** Balls that fill a thing: the middle, and last the radius. */
const ball = (x: number, y: number, z: number, radius: number) => new Vector4(x, y, z, radius);
const THUMB = ball(0, -0.05, 0, 0.022);
/** The finger tips and the knuckles, in the hand's frame; and so what a thing in the right hand fills. */
const FINGERS = [ball(0, -0.165, 0, LIMB_R), ball(0.045, -0.075, 0, 0.03), ball(-0.045, -0.075, 0, 0.03)] as const;
const HELD = {
  helio: [ball(0, 0.17, -0.04, 0.095), ball(0, 0.03, -0.04, 0.01)],
  megafone: [ball(0, -0.07, -0.06, 0.06), ball(0, -0.07, -0.12, 0.08), ball(0, -0.07, -0.18, 0.1)],
  drum: [ball(0, -0.23, -0.03, 0.012), ball(0, 0.05, -0.03, 0.012)],
  small: [ball(0, -0.07, -0.03, 0.06), ball(0, -0.13, -0.03, 0.055), ball(0, -0.01, -0.03, 0.055)],
  nothing: [],
} as const satisfies Record<string, readonly Vector4[]>;

const PASSES = { holding: 4, empty: 3 } as const;
const CLOSEST_WRIST_M = 0.12;
const TORSO_R = 0.15;
/** A turn is dear: an elbow that brushes the door looks better than an arm that is wound around the chest. */
const ELBOW = {
  tries: 16,
  stepRad: Math.PI / 8,
  turnCost: 0.06,
  foldedM: 0.01,
  straightM: 0.002,
  noPole: 1e-4,
  softM: 0.02,
} as const;
/** Where an arm is felt, as a share of its upper half, then of the forearm, which is thinner towards the wrist. */
const UPPER_SAMPLES = [
  { at: 1, size: 1 },
  { at: 0.3, size: 1 },
  { at: 0.65, size: 1 },
] as const;
const FORE_SAMPLES = [
  { at: 0.3, size: 1 },
  { at: 0.6, size: 0.85 },
  { at: 0.85, size: 0.75 },
] as const;
type ArmSample = Readonly<Record<'at' | 'size', number>>;
/** Further down, a limb may touch the steering wheel. */
const OFF_RIM_BELOW = 0.8;

interface CabMarks {
  /** The path of each seat's belt, by the seat's side. */
  belts?: Readonly<Record<number, readonly Vector3[]>>;
}

let room: SeatRoom;
/** The arm that is felt. Numbers that travel from function to function would each be an object on the heap. */
const limb = { radius: ARM_R as number, depth: 0.5 };
const wrist = new Vector3();
const wristFrom = new Vector3();
const elbow = new Vector3();
const shoulder = new Vector3();
const sample = new Vector3();
const before = new Vector3();
const pole = new Vector3();
const down = new Vector3();
const cabFromBone = new Matrix4();
const chestFromCab = new Matrix4();

/** The search for an elbow: first in the chest's frame, then in the cab's. */
const axis = new Vector3();
const aside = new Vector3();
const across = new Vector3();
const centre = new Vector3();
const candidate = new Vector3();
const best = new Vector3();
const cabFromChest = new Matrix4();
const spine = { from: new Vector3(), up: new Vector3() } as const;
const cabShoulder = new Vector3();
const cabElbow = new Vector3();
const cabWrist = new Vector3();

/** Comes before every other call here. False while the doll is in no cabin. */
export function enterRoom({ rig, seat }: SeatedDoll): boolean {
  if (!enterCab(rig)) return false;
  const marks: CabMarks = rig.root.parent?.userData ?? {};
  room = roomOf(seat);
  room.belt = marks.belts?.[seat.side] ?? null;
  return true;
}

export function limitArms(doll: SeatedDoll): void {
  const { rig } = doll;
  if (!enterRoom(doll)) return;
  refreshTorso(rig);
  limitArm(doll, rig.armL, HELD.nothing);
  limitArm(doll, rig.armR, HELD[heldThing(rig)]);
}

function heldThing({ voiceProps, drumProp, phoneProp, pastelProp, micProp }: FigureRig): keyof typeof HELD {
  if (voiceProps.helio.visible) return 'helio';
  if (voiceProps.megafone.visible) return 'megafone';
  if (drumProp.visible) return 'drum';
  return phoneProp.visible || pastelProp.visible || micProp.visible ? 'small' : 'nothing';
}

function limitArm(doll: SeatedDoll, arm: FigureArm, held: readonly Vector4[]): void {
  const radius = ARM_R * doll.fit;
  refreshArm(arm);
  for (let passes = held.length > 0 ? PASSES.holding : PASSES.empty; passes > 0; passes--) {
    const handMoved = freeHand(arm, held, doll.fit);
    if (!handMoved && armBad(arm, radius) <= 0) return;
    freeJoint(arm, radius);
    cabFromJoint(doll.rig.chest, chestFromCab).invert();
    wrist.applyMatrix4(chestFromCab);
    keepWristOff(arm.shoulder.position);
    pole.copy(elbow).applyMatrix4(chestFromCab).sub(arm.shoulder.position);
    freeElbow(doll, arm, wrist, radius, pole);
    solveTwoBoneIk(arm.shoulder, arm.elbow, arm.upperBase, arm.foreBase, wrist, pole);
    refreshArm(arm);
  }
}

/** Sets where the wrist has to go to free the fingers, what they hold, and itself. */
function freeHand({ hand, thumb }: FigureArm, held: readonly Vector4[], fit: number): boolean {
  jointInCab(hand, wrist);
  wristFrom.copy(wrist);
  cabFromJoint(hand, cabFromBone);
  let moved = false;
  for (const ball of FINGERS) moved = pushWrist(ball, fit) || moved;
  for (const ball of held) moved = pushWrist(ball, fit) || moved;
  cabFromJoint(thumb, cabFromBone);
  moved = pushWrist(THUMB, fit) || moved;
  room.radius = LIMB_R * fit;
  return keepPt(room, wrist) || moved;
}

/** By what is left to push: a whole hand that is in the door is not pushed out once for each of its fingers. */
function pushWrist(part: Vector4, fit: number): boolean {
  sample.copy(part).applyMatrix4(cabFromBone).add(wrist).sub(wristFrom);
  before.copy(sample);
  room.radius = part.w * fit;
  if (!keepPt(room, sample)) return false;
  wrist.add(sample).sub(before);
  return true;
}

/** Sets where the elbow would like to be. */
function freeJoint(arm: FigureArm, radius: number): void {
  room.radius = radius;
  keepPt(room, jointInCab(arm.elbow, elbow));
  pushElbow(jointInCab(arm.shoulder, shoulder));
  pushElbow(wrist);
}

/** By what frees the middle of the limb that ends here. */
function pushElbow(end: Vector3): void {
  sample.lerpVectors(end, elbow, 0.5);
  before.copy(sample);
  if (keepPt(room, sample)) elbow.add(sample).sub(before);
}

/** Whether an elbow has sunk into something, by more than a cushion gives way. */
export function elbowStuck(doll: SeatedDoll, { shoulder, upperBase }: FigureArm): boolean {
  if (!enterRoom(doll)) return false;
  room.radius = ARM_R * doll.fit;
  elbow.set(0, -upperBase, 0).applyQuaternion(shoulder.quaternion).add(shoulder.position);
  elbow.applyMatrix4(cabFromJoint(doll.rig.chest, cabFromChest));
  before.copy(elbow);
  return keepPt(room, elbow) && elbow.distanceTo(before) > ELBOW.softM;
}

/** A wrist that would end in its own shoulder hangs below it. */
function keepWristOff(joint: Vector3): void {
  if (wrist.distanceTo(joint) >= CLOSEST_WRIST_M) return;
  down.set(0, -1, 0).transformDirection(chestFromCab);
  wrist.copy(joint).addScaledVector(down, CLOSEST_WRIST_M);
}

/** How deep an arm has sunk into things, all together, in metres. */
export function armBad(arm: FigureArm, radius: number): number {
  jointInCab(arm.shoulder, cabShoulder);
  jointInCab(arm.elbow, cabElbow);
  jointInCab(arm.hand, cabWrist);
  limb.radius = radius;
  feelArm(false);
  return limb.depth;
}

function feelArm(elbowOffRim: boolean): void {
  limb.depth = 0;
  for (let nth = 0; nth < UPPER_SAMPLES.length; nth++)
    feelSample(cabShoulder, cabElbow, UPPER_SAMPLES[nth], elbowOffRim);
  for (let nth = 0; nth < FORE_SAMPLES.length; nth++) feelSample(cabElbow, cabWrist, FORE_SAMPLES[nth], false);
}

function feelSample(from: Vector3, to: Vector3, { at, size }: ArmSample, offRim: boolean): void {
  sample.set(from.x + at * (to.x - from.x), from.y + at * (to.y - from.y), from.z + at * (to.z - from.z));
  before.copy(sample);
  room.radius = size * limb.radius;
  if (!keepPt(room, sample, offRim || at < OFF_RIM_BELOW)) return;
  before.sub(sample);
  limb.depth += Math.sqrt(before.x * before.x + before.y * before.y + before.z * before.z);
}

/**
 * Turns `pole`, toward which the elbow would like to point, to where the whole arm has most room.
 * @param goal where the wrist goes; like the pole, in the chest's frame
 * @param stretch of an arm that has been lengthened
 */
export function freeElbow(
  { rig, fit }: SeatedDoll,
  arm: FigureArm,
  goal: Vector3,
  radius: number,
  pole: Vector3,
  stretch = 1,
): void {
  const joint = arm.shoulder.position;
  findElbowCircle(joint, goal, pole, arm.upperBase * stretch, arm.foreBase * stretch);
  cabFromJoint(rig.chest, cabFromChest);
  cabShoulder.copy(joint).applyMatrix4(cabFromChest);
  cabWrist.applyMatrix4(cabFromChest);
  jointInCab(rig.waist, spine.from);
  jointInCab(rig.neck, spine.up).sub(spine.from);
  limb.radius = radius;

  let least = Number.POSITIVE_INFINITY;
  for (let nth = 0; nth < ELBOW.tries; nth++) {
    const turn = Math.ceil(nth / 2) * ELBOW.stepRad;
    const angle = nth % 2 === 0 ? -turn : turn;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    candidate.x = centre.x + cos * aside.x + sin * across.x;
    candidate.y = centre.y + cos * aside.y + sin * across.y;
    candidate.z = centre.z + cos * aside.z + sin * across.z;
    cabElbow.copy(candidate).applyMatrix4(cabFromChest);
    feelArm(true);
    feelTorso(fit);
    const { depth } = limb;
    if (depth + ELBOW.turnCost * turn < least) {
      least = depth + ELBOW.turnCost * turn;
      best.copy(candidate);
    }
    if (depth <= 0) break;
  }
  pole.subVectors(best, joint);
}

/** The elbow of a given wrist lies on a circle around the line from the shoulder. `aside` and `across` reach out to it. */
function findElbowCircle(joint: Vector3, goal: Vector3, toward: Vector3, upper: number, fore: number): void {
  axis.subVectors(goal, joint);
  const reach = clamp(axis.length(), Math.abs(upper - fore) + ELBOW.foldedM, upper + fore - ELBOW.straightM);
  axis.normalize();
  const along = (upper ** 2 + reach ** 2 - fore ** 2) / (2 * reach);
  centre.copy(joint).addScaledVector(axis, along);
  cabWrist.copy(joint).addScaledVector(axis, reach);
  aside.copy(toward).addScaledVector(axis, -toward.dot(axis));
  if (aside.lengthSq() < ELBOW.noPole ** 2) aside.set(0, -1, 0).addScaledVector(axis, axis.y);
  aside.setLength(Math.sqrt(Math.max(0, upper ** 2 - along ** 2)));
  across.crossVectors(axis, aside);
}

function feelTorso(fit: number): void {
  const { from, up } = spine;
  sample.subVectors(cabElbow, from);
  const { x, y, z } = sample;
  const share = clamp((x * up.x + y * up.y + z * up.z) / (up.x * up.x + up.y * up.y + up.z * up.z), 0, 1);
  const offX = x - share * up.x;
  const offY = y - share * up.y;
  const offZ = z - share * up.z;
  limb.depth += Math.max(0, TORSO_R * fit - Math.sqrt(offX * offX + offY * offY + offZ * offZ));
}
