/**
 * Keeps a passenger's arms inside the car. Poses know nothing of doors and dashboards, so whatever of a hand has sunk
 * into something is pushed out, and the elbow goes where the whole arm has room. One doll is fitted at a time.
 */
import { Line3, Matrix4, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import type { FigureArm, FigureRig } from '@/cars/figures/FigureRig';
import { solveTwoBoneIk } from '@/cars/figures/twoBoneIk';
import { keepPt } from './fit/cabinSurfaces';
import { cabFromJoint, enterCab, jointInCab, refreshArm, refreshTorso } from './fit/cabSpace';

/** What of a doll its fitting needs to know. */
export interface SeatedDoll {
  readonly rig: FigureRig;
  readonly seat: SeatSpot;
  /** The scale at which it fits its seat. */
  readonly fit: number;
}

type Ball = readonly [x: number, y: number, z: number, radius: number];

const LIMB_R = 0.075;
/** Slimmer than a hand, or the belt beside the shoulder and the armrest would wind resting arms around the chest. */
const ARM_R = 0.06;
const THUMB: Ball = [0, -0.05, 0, 0.022];
/** The finger tips and the knuckles, in the hand's frame; and so what a thing in the right hand fills. */
const FINGERS: readonly Ball[] = [
  [0, -0.165, 0, LIMB_R],
  [0.045, -0.075, 0, 0.03],
  [-0.045, -0.075, 0, 0.03],
];
const HELD = {
  helio: [
    [0, 0.17, -0.04, 0.095],
    [0, 0.03, -0.04, 0.01],
  ],
  megafone: [
    [0, -0.07, -0.06, 0.06],
    [0, -0.07, -0.12, 0.08],
    [0, -0.07, -0.18, 0.1],
  ],
  drum: [
    [0, -0.23, -0.03, 0.012],
    [0, 0.05, -0.03, 0.012],
  ],
  small: [
    [0, -0.07, -0.03, 0.06],
    [0, -0.13, -0.03, 0.055],
    [0, -0.01, -0.03, 0.055],
  ],
  nothing: [],
} as const satisfies Record<string, readonly Ball[]>;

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
} as const;
/** Where an arm is felt, as a share of its upper half, then of the forearm, which is thinner towards the wrist. */
const UPPER_SAMPLES = [1, 0.3, 0.65] as const;
const FORE_SAMPLES = [
  { at: 0.3, size: 1 },
  { at: 0.6, size: 0.85 },
  { at: 0.85, size: 0.75 },
] as const;
/** Further down, a limb may touch the steering wheel. */
const OFF_RIM_BELOW = 0.8;

interface CabMarks {
  /** The path of each seat's belt, by the seat's side. */
  belts?: Readonly<Record<number, readonly Vector3[]>>;
}

const room: { seat: SeatSpot; belt: readonly Vector3[] | null } = { seat: {} as SeatSpot, belt: null };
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
const spine = new Line3();
const cabShoulder = new Vector3();
const cabElbow = new Vector3();
const cabWrist = new Vector3();

/** Comes before every other call here. False while the doll is in no cabin. */
export function enterRoom({ rig, seat }: SeatedDoll): boolean {
  if (!enterCab(rig)) return false;
  const marks: CabMarks = rig.root.parent?.userData ?? {};
  room.seat = seat;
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

function limitArm(doll: SeatedDoll, arm: FigureArm, held: readonly Ball[]): void {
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
function freeHand({ hand, thumb }: FigureArm, held: readonly Ball[], fit: number): boolean {
  jointInCab(hand, wrist);
  wristFrom.copy(wrist);
  cabFromJoint(hand, cabFromBone);
  let moved = false;
  for (const ball of FINGERS) moved = pushWrist(ball, fit) || moved;
  for (const ball of held) moved = pushWrist(ball, fit) || moved;
  cabFromJoint(thumb, cabFromBone);
  moved = pushWrist(THUMB, fit) || moved;
  return keepPt(room, wrist, LIMB_R * fit) || moved;
}

/** By what is left to push: a whole hand that is in the door is not pushed out once for each of its fingers. */
function pushWrist([x, y, z, radius]: Ball, fit: number): boolean {
  sample.set(x, y, z).applyMatrix4(cabFromBone).add(wrist).sub(wristFrom);
  before.copy(sample);
  if (!keepPt(room, sample, radius * fit)) return false;
  wrist.add(sample).sub(before);
  return true;
}

/** Sets where the elbow would like to be. */
function freeJoint(arm: FigureArm, radius: number): void {
  keepPt(room, jointInCab(arm.elbow, elbow), radius);
  pushElbow(jointInCab(arm.shoulder, shoulder), radius);
  pushElbow(wrist, radius);
}

/** By what frees the middle of the limb that ends here. */
function pushElbow(end: Vector3, radius: number): void {
  sample.lerpVectors(end, elbow, 0.5);
  before.copy(sample);
  if (keepPt(room, sample, radius)) elbow.add(sample).sub(before);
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
  return depthOfArm(radius, false);
}

function depthOfArm(radius: number, elbowOffRim: boolean): number {
  let depth = 0;
  for (const at of UPPER_SAMPLES) {
    sample.lerpVectors(cabShoulder, cabElbow, at);
    depth += depthOfSample(radius, elbowOffRim || at < OFF_RIM_BELOW);
  }
  for (const { at, size } of FORE_SAMPLES) {
    sample.lerpVectors(cabElbow, cabWrist, at);
    depth += depthOfSample(size * radius, at < OFF_RIM_BELOW);
  }
  return depth;
}

function depthOfSample(radius: number, offRim: boolean): number {
  before.copy(sample);
  return keepPt(room, sample, radius, offRim) ? sample.distanceTo(before) : 0;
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
  const swing = findElbowCircle(joint, goal, pole, arm.upperBase * stretch, arm.foreBase * stretch);
  cabFromJoint(rig.chest, cabFromChest);
  cabShoulder.copy(joint).applyMatrix4(cabFromChest);
  cabWrist.applyMatrix4(cabFromChest);
  jointInCab(rig.waist, spine.start);
  jointInCab(rig.neck, spine.end);

  let least = Number.POSITIVE_INFINITY;
  for (let nth = 0; nth < ELBOW.tries; nth++) {
    const turn = Math.ceil(nth / 2) * ELBOW.stepRad;
    const angle = nth % 2 === 0 ? -turn : turn;
    candidate.copy(centre).addScaledVector(aside, swing * Math.cos(angle));
    candidate.addScaledVector(across, swing * Math.sin(angle));
    cabElbow.copy(candidate).applyMatrix4(cabFromChest);
    const depth = depthOfArm(radius, true) + depthInTorso(fit);
    if (depth + ELBOW.turnCost * turn < least) {
      least = depth + ELBOW.turnCost * turn;
      best.copy(candidate);
    }
    if (depth <= 0) break;
  }
  pole.subVectors(best, joint);
}

/** The elbow of a given wrist lies on a circle around the line from the shoulder. Answers its radius. */
function findElbowCircle(joint: Vector3, goal: Vector3, toward: Vector3, upper: number, fore: number): number {
  axis.subVectors(goal, joint);
  const reach = clamp(axis.length(), Math.abs(upper - fore) + ELBOW.foldedM, upper + fore - ELBOW.straightM);
  axis.normalize();
  const along = (upper ** 2 + reach ** 2 - fore ** 2) / (2 * reach);
  centre.copy(joint).addScaledVector(axis, along);
  cabWrist.copy(joint).addScaledVector(axis, reach);
  aside.copy(toward).addScaledVector(axis, -toward.dot(axis));
  if (aside.lengthSq() < ELBOW.noPole ** 2) aside.set(0, -1, 0).addScaledVector(axis, axis.y);
  across.crossVectors(axis, aside.normalize()).normalize();
  return Math.sqrt(Math.max(0, upper ** 2 - along ** 2));
}

function depthInTorso(fit: number): number {
  spine.closestPointToPoint(cabElbow, true, sample);
  return Math.max(0, TORSO_R * fit - sample.distanceTo(cabElbow));
}
