/**
 * The cabin around one seat, as a hand feels it: a ball that has sunk into a surface is pushed out again. Everything is
 * in the frame of the car, and every limit comes with the seat, so this holds for all cabins.
 */
import { Box3, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import type { SeatRoom } from './SeatRoom';

const PASSES = 3;
/** Less than this is no push, but the rounding of one. */
const STILL_M = 1e-7;
const LINING_M = 0.012;
/** A hand that comes down on the console is led to its side on the way, or it would hop there. */
const CONSOLE = { overM: 0.025, slopeM: 0.05 } as const;
const BOLSTER = { fromEdgeM: 0.12, riseM: 0.06 } as const;
const BACK_FOOT_M = -0.08;
const RIM = { clearM: 0.02, overlapM: 0.05, behindM: -0.25, beforeM: 0.005, tubeM: 0.04 } as const;
const DASH = { faceM: 0.115, slimM: 0.035, underM: 0.12, overM: 0.08, topM: 0.02 } as const;
const FRONT_SEAT_M = 0.8;
const BELT_M = 0.022;

const started = new Vector3();
const strap = new Vector3();
const offStrap = new Vector3();
const beltBoxes = new WeakMap<readonly Vector3[], Box3>();

/**
 * Moves the middle of a ball of the room's radius. `ringPush` false lets it touch the steering wheel's rim, as whoever
 * holds the wheel must.
 * @returns whether it had to be moved
 */
export function keepPt(room: SeatRoom, point: Vector3, ringPush = true): boolean {
  if (!keepOnce(room, point, ringPush)) return false;
  // One surface may push into another.
  for (let pass = 1; pass < PASSES && keepOnce(room, point, ringPush); pass++);
  return true;
}

function keepOnce(room: SeatRoom, point: Vector3, ringPush: boolean): boolean {
  const { seat, belt } = room;
  started.copy(point);
  keepBetweenWalls(room, point);
  keepOffSeat(room, point);
  if (seat.wheel) keepOffWheel(room, seat.wheel, point, ringPush);
  // A driver reaches over the dash to hold the wheel.
  if (seat.role !== 'driver') keepOffDash(room, point);
  keepBehindFront(room, point);
  if (belt && !seat.frontSeat) keepOffBelt(room, belt, point);
  const { x, y, z } = started;
  return Math.abs(point.x - x) + Math.abs(point.y - y) + Math.abs(point.z - z) > STILL_M;
}

function keepBetweenWalls(room: SeatRoom, point: Vector3): void {
  const { floorY, radius, roof, side, wall } = room;
  wall.feel(point);
  const door = wall.value - radius;
  if (side * point.x > door) point.x = side * door;
  keepOffMiddle(room, point);
  roof.feel(point);
  point.y = Math.min(point.y, roof.value - LINING_M - radius);
  point.y = Math.max(point.y, floorY + radius);
}

/** Without a neighbour there is no middle, and nothing is nearer to it than anything. */
function keepOffMiddle({ midX, radius, seat, side, tunnel }: SeatRoom, point: Vector3): void {
  let margin = LINING_M + radius;
  const fromMiddle = side * (point.x - midX);
  if (tunnel && seat.console && fromMiddle < seat.console.w + radius) {
    const { z } = point;
    tunnel.feel(point);
    let top = -tunnel.value;
    point.z = z - radius;
    tunnel.feel(point);
    top = Math.max(top, -tunnel.value);
    point.z = z + radius;
    tunnel.feel(point);
    top = Math.max(top, -tunnel.value);
    point.z = z;
    const sunk = clamp((top + radius + CONSOLE.overM - point.y) / CONSOLE.slopeM, 0, 1);
    margin = Math.max(margin, sunk * (seat.console.w + radius));
  }
  if (fromMiddle < margin) point.x = midX + side * margin;
}

function keepOffSeat(room: SeatRoom, point: Vector3): void {
  const { hip, radius, seat } = room;
  const { seatTop, back } = seat;
  const aside = Math.abs(point.x - hip.x);
  if (seatTop && aside < seatTop.w + radius && point.z > seatTop.z0 - radius && point.z < seatTop.z1 + radius) {
    const bolster = clamp((aside - (seatTop.w - BOLSTER.fromEdgeM)) / BOLSTER.riseM, 0, 1);
    point.y = Math.max(point.y, seatTop.y + seatTop.bolster * bolster + radius);
  }
  if (!back) return;
  const up = point.y - hip.y;
  if (up > BACK_FOOT_M && up < back.top + radius && aside < back.w + radius) {
    room.feelBack(point);
    point.z = Math.min(point.z, room.backZ - radius);
  }
}

function keepOffWheel(
  { radius }: SeatRoom,
  { c, n, r }: NonNullable<SeatSpot['wheel']>,
  point: Vector3,
  ringPush: boolean,
): void {
  const { x, y, z } = point;
  const ahead = (x - c.x) * n.x + (y - c.y) * n.y + (z - c.z) * n.z;
  const outX = x - c.x - ahead * n.x;
  const outY = y - c.y - ahead * n.y;
  const outZ = z - c.z - ahead * n.z;
  const outward = Math.sqrt(outX * outX + outY * outY + outZ * outZ);
  let alongAxis = RIM.clearM - ahead;
  let alongOut = 0;
  if (outward >= r + RIM.overlapM || ahead <= RIM.behindM || ahead >= RIM.beforeM) {
    const overRim = outward - r;
    const distance = Math.sqrt(overRim * overRim + ahead * ahead);
    const least = RIM.tubeM + radius;
    if (!ringPush || distance >= least || outward <= 1e-6) return;
    const push = (least - distance) / Math.max(1e-6, distance);
    alongAxis = ahead * push;
    alongOut = (overRim * push) / outward;
  }
  point.x += alongOut * outX + alongAxis * n.x;
  point.y += alongOut * outY + alongAxis * n.y;
  point.z += alongOut * outZ + alongAxis * n.z;
}

function keepOffDash({ dashLowY, dashTopY, dashZ, radius, seat }: SeatRoom, point: Vector3): void {
  const { dashFront } = seat;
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

function keepBehindFront({ dashLowY, fireZ, handZMin, radius, screen, seat }: SeatRoom, point: Vector3): void {
  const { frontSeat } = seat;
  if (!frontSeat) {
    point.z = Math.max(point.z, handZMin + radius);
  } else if (Math.abs(point.x - frontSeat.x) < frontSeat.w + radius && point.y < frontSeat.y + FRONT_SEAT_M + radius) {
    const backZ = frontSeat.z + Math.max(0, point.y - frontSeat.y) * frontSeat.tan;
    point.z = Math.max(point.z, backZ + radius);
  }
  if (point.y < dashLowY) point.z = Math.max(point.z, fireZ + radius);
  if (!screen) return;
  screen.feel(point);
  point.z = Math.max(point.z, radius - screen.value);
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
function keepOffBelt({ radius, side }: SeatRoom, belt: readonly Vector3[], point: Vector3): void {
  const least = radius + BELT_M;
  const { min, max } = boxOf(belt);
  const { x, y, z } = point;
  if (x < min.x - least || x > max.x + least || y < min.y - least || y > max.y + least) return;
  if (z < min.z - least || z > max.z + least) return;
  for (let nth = 1; nth < belt.length; nth++) {
    const from = belt[nth - 1];
    strap.subVectors(belt[nth], from);
    offStrap.subVectors(point, from);
    const length2 = strap.x * strap.x + strap.y * strap.y + strap.z * strap.z;
    const along = (offStrap.x * strap.x + offStrap.y * strap.y + offStrap.z * strap.z) / length2;
    const share = clamp(along, 0, 1);
    offStrap.set(offStrap.x - share * strap.x, offStrap.y - share * strap.y, offStrap.z - share * strap.z);
    const distance = Math.sqrt(offStrap.x * offStrap.x + offStrap.y * offStrap.y + offStrap.z * offStrap.z);
    if (distance >= least) continue;
    point.sub(offStrap);
    if (distance < 1e-6) offStrap.set(-side, 0, -1).normalize();
    else offStrap.divideScalar(distance);
    offStrap.z = -Math.abs(offStrap.z);
    point.addScaledVector(offStrap, least);
  }
}
