/**
 * Where the pole stands on a car and how it leans: on the rear of the flattest high part of the roof, or on the boot
 * lid where that has room, and steep enough to clear whatever is behind.
 */
import { MathUtils, Quaternion, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { type Gapcam, gapcamArmAngle, gapcamArmLength } from '@/cars/look/accessoryCodes';
import { type BodyHeightMap, CELL_M, heightAt, heightNear } from './bodyHeightMap';

const UP = new Vector3(0, 1, 0);
const SIDES = { l: -1, c: 0, r: 1 } as const;

const PROFILE_HALF_M = 0.16;
const BODY_FROM_Y = 0.3;
/** Shares of the car's length that are nose and tail, where no roof is; and how much a roof may sink. */
const ROOF = { afterNose: 0.2, beforeTail: 0.22, sinksM: 0.06, fromFrontM: 0.12, fromRearM: 0.17 } as const;
const DECK = {
  rowsBehindRoof: 3,
  stepM: 0.015,
  lowestY: 0.5,
  underRoofM: 0.2,
  leastM: 0.24,
  fromFrontM: 0.16,
} as const;
const FLAT = { sinksM: 0.07, mostM: 1.2, marginM: 0.15, farthestM: 0.3 } as const;
const CUPS = [
  { x: -0.11, z: -0.09 },
  { x: 0.11, z: -0.09 },
  { x: 0, z: 0.11 },
] as const;
const CUP = { aboveM: 0.002, slopeOverM: 0.06, steepest: 0.36 } as const;
const HUB = { aboveCupsM: 0.07, footM: 0.038 } as const;
const POLE = {
  yawRad: 0.1,
  clearM: 0.06,
  steepestRad: 1.4,
  raisedByRad: 2 * MathUtils.DEG2RAD,
  tries: 40,
  points: 30,
} as const;

export interface CupSeat {
  /** On the surface. */
  pos: Vector3;
  /** Turns the up axis onto the surface's normal. */
  quat: Quaternion;
}

/** In the car's space. */
export interface GapcamMount {
  cups: readonly CupSeat[];
  hub: Vector3;
  /** The pole's foot, direction, length and end. */
  poleStart: Vector3;
  dir: Vector3;
  len: number;
  tip: Vector3;
  /** Above the horizontal, as the car allows it. */
  pitch: number;
  /** Where it really stands. */
  base: Gapcam['base'];
}

/** Heights along the middle of the car, one for each row of the map, and the rows where the body begins and ends. */
interface RoofProfile {
  y: readonly number[];
  first: number;
  last: number;
  zOf(row: number): number;
}

interface Roof {
  top: number;
  /** Its flat part. */
  front: number;
  rear: number;
}

function roofProfile(map: BodyHeightMap): RoofProfile {
  const zOf = (row: number) => map.z0 + (row + 0.5) * CELL_M;
  const y = Array.from({ length: map.nz }, (_, row) => {
    let highest = 0;
    for (let x = -PROFILE_HALF_M; x <= PROFILE_HALF_M + 1e-6; x += CELL_M) {
      highest = Math.max(highest, heightAt(map, x, zOf(row)));
    }
    return highest;
  });
  const isBody = (height: number) => height > BODY_FROM_Y;
  const last = y.findLastIndex(isBody);
  return { y, first: Math.max(0, y.findIndex(isBody)), last: last < 0 ? map.nz - 1 : last, zOf };
}

function findRoof({ y, first, last }: RoofProfile): Roof {
  const length = last - first;
  let top = Math.round((first + last) / 2);
  let highest = 0;
  const end = last - Math.round(ROOF.beforeTail * length);
  for (let row = first + Math.round(ROOF.afterNose * length); row <= end; row++) {
    if (y[row] <= highest) continue;
    highest = y[row];
    top = row;
  }
  const lowest = y[top] - ROOF.sinksM;
  let [front, rear] = [top, top];
  while (front > 0 && y[front - 1] >= lowest) front--;
  while (rear < y.length - 1 && y[rear + 1] >= lowest) rear++;
  return { top: y[top], front, rear };
}

/** The place on the longest flat stretch behind the roof; null on a car without one. */
function findDeck({ y, zOf }: RoofProfile, { top, rear }: Roof): number | null {
  const isFlat = (row: number) =>
    Math.abs(y[row + 1] - y[row]) < DECK.stepM && y[row] > DECK.lowestY && y[row] < top - DECK.underRoofM;
  let best = { start: 0, length: 0 };
  const end = y.length - 2;
  for (let start = rear + DECK.rowsBehindRoof; start <= end; start++) {
    if (!isFlat(start)) continue;
    let row = start;
    while (row < end && isFlat(row)) row++;
    const length = (row - start) * CELL_M;
    if (length >= DECK.leastM && length > best.length) best = { start, length };
    start = row;
  }
  return best.length > 0 ? zOf(best.start) + Math.min(DECK.fromFrontM, best.length / 2) : null;
}

/** How far the surface stays flat to both sides. */
function flatHalfWidth(map: BodyHeightMap, z: number): number {
  const lowest = heightAt(map, 0, z) - FLAT.sinksM;
  let half = 0;
  while (half < FLAT.mostM) {
    const next = half + CELL_M;
    if (heightAt(map, next, z) <= lowest || heightAt(map, -next, z) <= lowest) break;
    half = next;
  }
  return half;
}

function seatCup(map: BodyHeightMap, x: number, z: number): CupSeat {
  const { slopeOverM: over, steepest, aboveM } = CUP;
  const slope = (dx: number, dz: number) =>
    clamp((heightAt(map, x + dx, z + dz) - heightAt(map, x - dx, z - dz)) / (2 * over), -steepest, steepest);
  const normal = new Vector3(-slope(over, 0), 1, -slope(0, over)).normalize();
  return {
    pos: new Vector3(x, heightNear(map, x, z, CELL_M) + aboveM, z),
    quat: new Quaternion().setFromUnitVectors(UP, normal),
  };
}

function hitsBody(map: BodyHeightMap, from: Vector3, dir: Vector3, length: number): boolean {
  for (let point = 1; point <= POLE.points; point++) {
    const along = (point / POLE.points) * length;
    const height = heightNear(map, from.x + along * dir.x, from.z + along * dir.z, CELL_M);
    if (from.y + along * dir.y < height + POLE.clearM) return true;
  }
  return false;
}

export function fitGapcamMount(map: BodyHeightMap, config: Gapcam): GapcamMount {
  const profile = roofProfile(map);
  const roof = findRoof(profile);
  const [front, rear] = [profile.zOf(roof.front), profile.zOf(roof.rear)];
  const deck = config.base === 'k' ? findDeck(profile, roof) : null;
  const z = deck ?? Math.max(front + Math.min(ROOF.fromFrontM, (rear - front) / 2), rear - ROOF.fromRearM);

  const side = SIDES[config.side];
  const hubX = side * clamp(flatHalfWidth(map, z) - FLAT.marginM, 0, FLAT.farthestM);
  const cups = CUPS.map((cup) => seatCup(map, hubX + cup.x, z + cup.z));
  const hub = new Vector3(hubX, Math.max(...cups.map(({ pos }) => pos.y)) + HUB.aboveCupsM, z);
  const poleStart = new Vector3(hub.x, hub.y + HUB.footM, hub.z);

  const len = gapcamArmLength(config.len);
  const yaw = side * POLE.yawRad;
  let pitch = gapcamArmAngle(config.ang);
  const dir = new Vector3();
  for (let tries = POLE.tries; tries > 0; tries--) {
    dir.set(Math.cos(pitch) * Math.sin(yaw), Math.sin(pitch), Math.cos(pitch) * Math.cos(yaw));
    if (pitch >= POLE.steepestRad || !hitsBody(map, poleStart, dir, len)) break;
    pitch += POLE.raisedByRad;
  }
  const tip = poleStart.clone().addScaledVector(dir, len);
  return { cups, hub, poleStart, dir, len, tip, pitch, base: deck === null ? 't' : 'k' };
}
