/**
 * The cabin around one seat, as a hand feels it: a ball that has sunk into a surface is pushed out again. Everything is
 * in the frame of the car, and every limit comes with the seat, so this holds for all cabins.
 */
import { Box3, Line3, Vector3 } from 'three';
import { clamp, smoothstep } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';

/** A seat, and the path of the belt that hangs beside it, where there is one. */
export interface SeatRoom {
  readonly seat: SeatSpot;
  readonly belt: readonly Vector3[] | null;
}

const PASSES = 3;
/** Less than this is no push, but the rounding of one. */
const STILL_M = 1e-7;
const LINING_M = 0.012;
const CONSOLE_M = 0.025;
const BOLSTER = { fromEdgeM: 0.12, riseM: 0.06 } as const;
const WING = { lowM: 0.03, fullM: 0.12, fadeM: 0.42, topM: 0.56, fromShare: 0.5, riseShare: 0.3 } as const;
const BACK_FOOT_M = -0.08;
const RIM = { clearM: 0.02, overlapM: 0.05, behindM: -0.25, beforeM: 0.005, tubeM: 0.04 } as const;
const DASH = { faceM: 0.115, slimM: 0.035, underM: 0.12, overM: 0.08, topM: 0.02 } as const;
const FRONT_SEAT_M = 0.8;
const BELT_M = 0.022;

const fromHub = new Vector3();
const strap = new Line3();
const offStrap = new Vector3();
const beltBoxes = new WeakMap<readonly Vector3[], Box3>();

/** From the middle of the car to the wall on this seat's side. */
export function wallAt(seat: SeatSpot, y: number, z: number): number {
  return seat.wallX?.(y, z) ?? Math.abs(seat.hip.x) + seat.sideRoom;
}

export function roofOver(seat: SeatSpot, x: number, z: number): number {
  return seat.roofAt?.(x, z) ?? seat.hip.y + seat.roofRoom;
}

/** The face of the seat's back, so high over the hip and so far from the seat's middle. Its wings come forward. */
export function seatBackZ({ z, tan, w, wing }: NonNullable<SeatSpot['back']>, up: number, aside: number): number {
  const height = smoothstep(WING.lowM, WING.fullM, up) * (1 - smoothstep(WING.fadeM, WING.topM, up));
  const share = clamp((aside - WING.fromShare * w) / (WING.riseShare * w), 0, 1);
  return z + Math.max(0, up) * tan - wing * height * share;
}

/** The back of the seat ahead, at a height. */
export function frontSeatZ({ z, y, tan }: NonNullable<SeatSpot['frontSeat']>, height: number): number {
  return z + Math.max(0, height - y) * tan;
}

/**
 * Moves the point. `ringPush` false lets it touch the steering wheel's rim, as whoever holds the wheel must.
 * @returns whether it had to be moved
 */
export function keepPt(room: SeatRoom, point: Vector3, radius: number, ringPush = true): boolean {
  if (!keepOnce(room, point, radius, ringPush)) return false;
  // One surface may push into another.
  for (let pass = 1; pass < PASSES && keepOnce(room, point, radius, ringPush); pass++);
  return true;
}

function keepOnce({ seat, belt }: SeatRoom, point: Vector3, radius: number, ringPush: boolean): boolean {
  const { x, y, z } = point;
  keepBetweenWalls(seat, point, radius);
  point.y = Math.min(point.y, roofOver(seat, point.x, point.z) - LINING_M - radius);
  point.y = Math.max(point.y, seat.hip.y - seat.hipToFloor + radius);
  keepOffSeat(seat, point, radius);
  if (seat.wheel) keepOffWheel(seat.wheel, point, radius, ringPush);
  // A driver reaches over the dash to hold the wheel.
  if (seat.role !== 'driver') keepOffDash(seat, point, radius);
  keepBehindFront(seat, point, radius);
  if (belt && !seat.frontSeat) keepOffBelt(belt, seat.side, point, radius + BELT_M);
  return Math.abs(point.x - x) + Math.abs(point.y - y) + Math.abs(point.z - z) > STILL_M;
}

function keepBetweenWalls(seat: SeatSpot, point: Vector3, radius: number): void {
  const { side, midX, console: tunnel } = seat;
  const door = wallAt(seat, point.y, point.z) - radius;
  if (side * point.x > door) point.x = side * door;
  if (!Number.isFinite(midX)) return;
  let margin = LINING_M + radius;
  if (tunnel) {
    const { z } = point;
    const top = Math.max(tunnel.top(z), tunnel.top(z - radius), tunnel.top(z + radius));
    if (point.y < top + radius + CONSOLE_M) margin = Math.max(margin, tunnel.w + radius);
  }
  if (side * (point.x - midX) < margin) point.x = midX + side * margin;
}

function keepOffSeat({ hip, seatTop, back }: SeatSpot, point: Vector3, radius: number): void {
  const aside = Math.abs(point.x - hip.x);
  if (seatTop && aside < seatTop.w + radius && point.z > seatTop.z0 - radius && point.z < seatTop.z1 + radius) {
    const bolster = clamp((aside - (seatTop.w - BOLSTER.fromEdgeM)) / BOLSTER.riseM, 0, 1);
    point.y = Math.max(point.y, seatTop.y + seatTop.bolster * bolster + radius);
  }
  if (!back) return;
  const up = point.y - hip.y;
  if (up > BACK_FOOT_M && up < back.top + radius && aside < back.w + radius) {
    point.z = Math.min(point.z, seatBackZ(back, up, aside) - radius);
  }
}

function keepOffWheel(wheel: NonNullable<SeatSpot['wheel']>, point: Vector3, radius: number, ringPush: boolean): void {
  const { c, n, r } = wheel;
  const ahead = fromHub.subVectors(point, c).dot(n);
  const outward = fromHub.addScaledVector(n, -ahead).length();
  if (outward < r + RIM.overlapM && ahead > RIM.behindM && ahead < RIM.beforeM) {
    point.addScaledVector(n, RIM.clearM - ahead);
    return;
  }
  const overRim = outward - r;
  const distance = Math.hypot(overRim, ahead);
  const least = RIM.tubeM + radius;
  if (!ringPush || distance >= least || outward <= 1e-6) return;
  const push = (least - distance) / Math.max(1e-6, distance);
  point.addScaledVector(fromHub, (overRim * push) / outward).addScaledVector(n, ahead * push);
}

function keepOffDash({ dashZ, dashTopY, dashLowY, dashFront }: SeatSpot, point: Vector3, radius: number): void {
  const faceZ = dashZ + DASH.faceM + Math.max(0, radius - DASH.slimM);
  if (point.z >= faceZ || point.y <= dashLowY - DASH.underM) return;
  let top = dashTopY;
  if (dashFront && dashFront.z < dashZ) {
    // Towards the windscreen the dash rises with the bonnet.
    const rise = Math.max(0, dashFront.y - dashTopY);
    top += rise * clamp((dashZ - point.z) / (dashZ - dashFront.z), 0, 1);
  }
  if (point.y < Math.max(top, dashTopY + DASH.overM) + 0.5 * radius + DASH.topM) point.z = faceZ;
}

function keepBehindFront(seat: SeatSpot, point: Vector3, radius: number): void {
  const { frontSeat, handZMin, fireZ, frontZ, dashLowY } = seat;
  if (!frontSeat) {
    point.z = Math.max(point.z, handZMin + radius);
  } else if (Math.abs(point.x - frontSeat.x) < frontSeat.w + radius && point.y < frontSeat.y + FRONT_SEAT_M + radius) {
    point.z = Math.max(point.z, frontSeatZ(frontSeat, point.y) + radius);
  }
  if (fireZ !== undefined && point.y < dashLowY) point.z = Math.max(point.z, fireZ + radius);
  if (frontZ) point.z = Math.max(point.z, frontZ(point.y) + radius);
}

function boxOf(belt: readonly Vector3[]): Box3 {
  let box = beltBoxes.get(belt);
  if (!box) {
    box = new Box3().setFromPoints([...belt]);
    beltBoxes.set(belt, box);
  }
  return box;
}

/** The belt lies on the chest, so what touches it can only be in front of it. */
function keepOffBelt(belt: readonly Vector3[], side: number, point: Vector3, least: number): void {
  if (boxOf(belt).distanceToPoint(point) >= least) return;
  for (let nth = 1; nth < belt.length; nth++) {
    strap.start.copy(belt[nth - 1]);
    strap.end.copy(belt[nth]);
    strap.closestPointToPoint(point, true, offStrap);
    const { x, y, z } = offStrap;
    const distance = offStrap.subVectors(point, offStrap).length();
    if (distance >= least) continue;
    if (distance < 1e-6) offStrap.set(-side, 0, -1).normalize();
    else offStrap.divideScalar(distance);
    offStrap.z = -Math.abs(offStrap.z);
    point.set(x, y, z).addScaledVector(offStrap, least);
  }
}
