/**
 * Keeps a doll's head and body inside the car: it ducks under the roof, leans off the door and the neighbour, and stays
 * between its seat's back and whatever is in front. What it wears over the head shrinks where even that is not enough.
 */
import { Matrix4, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import { cabFromJoint, enterCab, jointInCab, refreshTorso } from './fit/cabSpace';
import { boneBox } from './fit/figureMeasures';
import { wornOnHead } from './fit/headProps';
import { roomOf } from './fit/SeatRoom';
import type { Passenger } from './Passenger';

const PASSES = { head: 3, prop: 4, torso: 2 } as const;
const HEAD = {
  wallM: 0.03,
  middleM: 0.012,
  frontSeatM: 0.8,
  besideM: 0.02,
  behindM: 0.01,
  roofM: 0.025,
  endM: 0.004,
} as const;
/** How far the body may sink into its seat. */
const SINK = { lowestM: -0.015, spareM: 0.001 } as const;
/** The waist bends by a little more than the lever asks for, so that few passes are enough. */
const BEND = { head: 1.15, underRoof: 2, torso: 1.1, most: 0.9, headBack: 0.35, torsoBack: 0.6 } as const;
const SHORTEST_LEVER = { head: 0.25, back: 0.25, wheel: 0.35, wall: 0.2, noWall: 0.3 } as const;
const ENOUGH_M = 0.002;
/** Any smaller, and the head would show through what it wears: that is rather pressed into the headlining. */
const PROP = { grow: 0.02, smallest: 0.9, spare: 0.002, pivotY: 0.1 } as const;
const BACK_POINTS = { liftM: 0.1, behindM: 0.09, touchM: 0.004 } as const;
const SHOULDER = { wheelM: 0.18, wallM: 0.065, middleM: 0.012 } as const;

/** By how much the measured points are out of the cabin: at the door, the middle, ahead, the roof and behind. */
const excess = { out: 0, inn: 0, fwd: 0, up: 0, bwd: 0 };
const point = new Vector3();
const waistAt = new Vector3();
const cabFromBone = new Matrix4();

function measure(seat: SeatSpot, points: readonly Vector3[], size = 1): void {
  const { side, midX, frontSeat } = seat;
  const { wall, roof } = roomOf(seat);
  const nearestZ = seat.headZMin + HEAD.endM;
  const farthestZ = (seat.headZMax ?? Number.POSITIVE_INFINITY) - HEAD.endM;
  excess.out = excess.inn = excess.fwd = excess.up = excess.bwd = 0;
  for (const local of points) {
    point.copy(local);
    if (size !== 1) point.set(size * point.x, PROP.pivotY + size * (point.y - PROP.pivotY), size * point.z);
    const { x, y, z } = point.applyMatrix4(cabFromBone);
    wall.feel(point);
    roof.feel(point);
    excess.out = Math.max(excess.out, side * x - wall.value + HEAD.wallM);
    if (Number.isFinite(midX)) excess.inn = Math.max(excess.inn, HEAD.middleM - side * (x - midX));
    if (!frontSeat) {
      excess.fwd = Math.max(excess.fwd, nearestZ - z);
    } else if (Math.abs(x - frontSeat.x) < frontSeat.w + HEAD.besideM && y < frontSeat.y + HEAD.frontSeatM) {
      const backZ = frontSeat.z + Math.max(0, y - frontSeat.y) * frontSeat.tan;
      excess.fwd = Math.max(excess.fwd, backZ + HEAD.behindM - z);
    }
    excess.up = Math.max(excess.up, y - roof.value + HEAD.roofM);
    excess.bwd = Math.max(excess.bwd, z - farthestZ);
  }
}

const isOut = ({ out, inn, fwd, bwd }: typeof excess) => out > 0 || inn > 0 || fwd > 0 || bwd > 0;

export function keepHead(doll: Passenger): void {
  const { rig, bounds } = doll;
  if (bounds.headPts.length === 0 || !enterCab(rig)) return;
  for (let pass = 0; pass < PASSES.head; pass++) {
    refreshTorso(rig);
    cabFromJoint(rig.head, cabFromBone);
    measure(doll.seat, bounds.headPts);
    if (excess.up <= 0 && !isOut(excess)) break;
    const stillUp = sinkBody(doll, excess.up);
    if (stillUp > SINK.spareM || isOut(excess)) bendWaist(doll, stillUp);
  }
  keepHeadProp(doll);
}

/** Answers how much of the head is still in the roof. */
function sinkBody({ rig: { body }, fit }: Passenger, up: number): number {
  if (up <= 0) return 0;
  const { y } = body.position;
  body.position.y = Math.min(y, Math.max(SINK.lowestM, y - up - SINK.spareM));
  return up - (y - body.position.y) * fit;
}

function bendWaist({ rig, ys }: Passenger, underRoof: number): void {
  const { out, inn, fwd, bwd } = excess;
  const { rotation } = rig.waist;
  const lever = Math.max(SHORTEST_LEVER.head, jointInCab(rig.head, point).distanceTo(jointInCab(rig.waist, waistAt)));
  const aside = ys * (inn - out);
  let forward = fwd > 0 ? -BEND.head * fwd : 0;
  if (underRoof > SINK.spareM && fwd <= 0) forward += BEND.underRoof * underRoof;
  if (bwd > 0) forward += BEND.head * bwd;
  if (forward !== 0) rotation.x = clamp(rotation.x - forward / lever, -BEND.most, BEND.headBack);
  if (aside !== 0) rotation.z = clamp(rotation.z - (BEND.head * aside) / lever, -BEND.most, BEND.most);
}

/** What is worn on the head shrinks at once where there is no room, and grows back slowly. */
function keepHeadProp(doll: Passenger): void {
  const { rig, bounds } = doll;
  const worn = wornOnHead(doll);
  if (!worn) {
    bounds.propK = 1;
    return;
  }
  bounds.propK = Math.min(1, bounds.propK + PROP.grow);
  for (let pass = 0; pass < PASSES.prop; pass++) {
    refreshTorso(rig);
    cabFromJoint(rig.head, cabFromBone);
    measure(doll.seat, worn.corners, bounds.propK);
    const worst = Math.max(excess.out, excess.inn, excess.fwd, excess.up, excess.bwd);
    if (worst <= 0) break;
    const headSize = point.setFromMatrixColumn(cabFromBone, 1).length();
    bounds.propK = clamp(bounds.propK - worst / headSize / worn.halfSize - PROP.spare, PROP.smallest, 1);
  }
  worn.prop.scale.setScalar(bounds.propK);
}

export function keepTorso(doll: Passenger): void {
  const { rig, bounds, seat } = doll;
  if (!seat.back) return;
  bounds.torsoPts ??= backPoints(doll);
  if (bounds.torsoPts.length === 0 || !enterCab(rig)) return;
  refreshTorso(rig);
  leanOffBack(doll, seat.back, bounds.torsoPts);
  if (seat.frontSeat) {
    // There is no room to peek past the seat ahead.
    rig.body.position.z = Math.max(0, rig.body.position.z);
    rig.body.position.x = 0;
    refreshTorso(rig);
  }
  if (seat.wheel) leanOffWheel(doll, seat.wheel);
  leanOffWalls(doll);
}

function backPoints({ rig }: Passenger): readonly Vector3[] {
  const { min, max } = boneBox(rig, rig.chest, ['torso', 'neck']);
  if (max.y < min.y) return [];
  const z = max.z + BACK_POINTS.behindM;
  return [min.x, max.x].flatMap((x) => [min.y + BACK_POINTS.liftM, max.y].map((y) => new Vector3(x, y, z)));
}

function bend({ rig }: Passenger, forward: number, aside: number): void {
  const { rotation } = rig.waist;
  if (forward !== 0) rotation.x = clamp(rotation.x - BEND.torso * forward, -BEND.most, BEND.torsoBack);
  if (aside !== 0) rotation.z = clamp(rotation.z - BEND.torso * aside, -BEND.most, BEND.most);
  refreshTorso(rig);
}

/** A seated back presses into its seat a little. Only what goes deeper than at first is too deep. */
function leanOffBack(doll: Passenger, back: NonNullable<SeatSpot['back']>, points: readonly Vector3[]): void {
  const { rig, seat, bounds } = doll;
  const room = roomOf(seat);
  for (let pass = 0; pass < PASSES.torso; pass++) {
    cabFromJoint(rig.chest, cabFromBone);
    jointInCab(rig.waist, waistAt);
    let deepest = 0;
    let lever: number = SHORTEST_LEVER.back;
    for (let nth = 0; nth < points.length; nth++) {
      const { x, y, z } = point.copy(points[nth]).applyMatrix4(cabFromBone);
      const up = y - seat.hip.y;
      const aside = Math.abs(x - seat.hip.x);
      if (up < 0 || up > back.top || aside > back.w) continue;
      room.feelBack(point);
      const depth = z + BACK_POINTS.touchM - room.backZ;
      if (depth <= deepest) continue;
      deepest = depth;
      lever = Math.max(SHORTEST_LEVER.back, point.distanceTo(waistAt));
    }
    bounds.backRest ??= deepest;
    const tooDeep = deepest - bounds.backRest;
    if (tooDeep <= ENOUGH_M) return;
    bend(doll, tooDeep / lever, 0);
  }
}

function leanOffWheel(doll: Passenger, { c, n }: NonNullable<SeatSpot['wheel']>): void {
  const { armL, armR } = doll.rig;
  for (let pass = 0; pass < PASSES.torso; pass++) {
    const left = jointInCab(armL.shoulder, point).sub(c).dot(n);
    const right = jointInCab(armR.shoulder, point).sub(c).dot(n);
    const tooClose = SHOULDER.wheelM - Math.min(left, right);
    if (tooClose <= ENOUGH_M) return;
    bend(doll, -tooClose / SHORTEST_LEVER.wheel, 0);
  }
}

/** How far the shoulders are in the door and over the middle of the car, and how high over the waist. */
const shoulders = { out: 0, inn: 0, lever: SHORTEST_LEVER.noWall as number };

function leanOffWalls(doll: Passenger): void {
  const { armL, armR, waist } = doll.rig;
  for (let pass = 0; pass < PASSES.torso; pass++) {
    shoulders.out = shoulders.inn = 0;
    shoulders.lever = SHORTEST_LEVER.noWall;
    jointInCab(waist, waistAt);
    feelWalls(doll, jointInCab(armL.shoulder, point));
    feelWalls(doll, jointInCab(armR.shoulder, point));
    const push = doll.ys * (shoulders.inn - shoulders.out);
    if (Math.abs(push) < ENOUGH_M) return;
    bend(doll, 0, push / shoulders.lever);
  }
}

function feelWalls({ seat, fit }: Passenger, shoulder: Vector3): void {
  const { side, midX } = seat;
  const margin = SHOULDER.wallM * fit;
  const { wall } = roomOf(seat);
  wall.feel(shoulder);
  const out = side * shoulder.x - wall.value + margin;
  const inn = Number.isFinite(midX) ? SHOULDER.middleM + margin - side * (shoulder.x - midX) : 0;
  if (out <= shoulders.out && inn <= shoulders.inn) return;
  shoulders.out = Math.max(shoulders.out, out);
  shoulders.inn = Math.max(shoulders.inn, inn);
  shoulders.lever = Math.max(
    SHORTEST_LEVER.wall,
    Math.sqrt((shoulder.x - waistAt.x) ** 2 + (shoulder.y - waistAt.y) ** 2),
  );
}
