/**
 * The cabin around one seat, in samples that are taken when somebody first comes near. Fitting a crew asks for walls and
 * roofs thousands of times a frame, and every number that a function hands back may be an object on the heap: so a point
 * goes in, and the answer stays in a field.
 */
import type { Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { SeatSpot } from '@/cars/cabin/seatPlan';

const PER_M = 40;
/** Of the samples, from the hip. Beyond the last one the cabin goes on as it was there. */
const REACH = { aheadM: 1.6, behindM: 0.9, belowM: 0.5, aboveM: 1.3, asideM: 1.2 } as const;
const ALONG_M = REACH.aheadM + REACH.behindM;
const UP_M = REACH.belowM + REACH.aboveM;
/** Neighbours that differ by more have an edge between them, such as an armrest's, and no slope. */
const EDGE_M = 0.02;
/** Stands for no limit at all, which no blend of samples could hold. */
const FAR_M = 9;
/** The wings of a seat's back come forward between these heights over the hip, and grow from the middle outwards. */
const WING = { lowM: 0.03, fullM: 0.12, fadeM: 0.42, topM: 0.56, fromShare: 0.5, riseShare: 0.3 } as const;

/** By x or by height, and by z. Less is always less room. */
type Limit = (across: number, z: number) => number;

/** Two at least, for there is always a next one to blend with. */
const samplesIn = (metres: number): number => Math.ceil(metres * PER_M) + 2;

class SampledLimit {
  /** Where the limit is for the last point that was felt. */
  value = 0.5;
  private readonly rows: number;
  private readonly columns: number;
  private readonly samples: Float32Array;

  constructor(
    private readonly exact: Limit,
    private readonly axis: 'x' | 'y',
    private readonly from: number,
    private readonly fromZ: number,
    acrossM: number,
    alongM = ALONG_M,
  ) {
    this.rows = samplesIn(acrossM);
    this.columns = samplesIn(alongM);
    this.samples = new Float32Array(this.rows * this.columns).fill(Number.NaN);
  }

  feel(point: Vector3): void {
    const { columns, samples } = this;
    const row = clamp(((this.axis === 'x' ? point.x : point.y) - this.from) * PER_M, 0, this.rows - 1.001);
    const column = clamp((point.z - this.fromZ) * PER_M, 0, columns - 1.001);
    const at = Math.floor(row) * columns + Math.floor(column);
    if (Number.isNaN(samples[at] + samples[at + 1] + samples[at + columns] + samples[at + columns + 1])) this.take(at);
    const a = samples[at];
    const b = samples[at + 1];
    const c = samples[at + columns];
    const d = samples[at + columns + 1];
    const least = Math.min(a, b, c, d);
    if (Math.max(a, b, c, d) - least > EDGE_M) {
      this.value = least;
      return;
    }
    const along = column - Math.floor(column);
    this.value = lerp(lerp(a, b, along), lerp(c, d, along), row - Math.floor(row));
  }

  private take(first: number): void {
    const { columns } = this;
    for (const at of [first, first + 1, first + columns, first + columns + 1]) {
      const across = this.from + Math.floor(at / columns) / PER_M;
      this.samples[at] = Math.min(FAR_M, this.exact(across, this.fromZ + (at % columns) / PER_M));
    }
  }
}

/** From the middle of the car to the wall on this seat's side. */
export function wallAt(seat: SeatSpot, y: number, z: number): number {
  return seat.wallX?.(y, z) ?? Math.abs(seat.hip.x) + seat.sideRoom;
}

export function roofOver(seat: SeatSpot, x: number, z: number): number {
  return seat.roofAt?.(x, z) ?? seat.hip.y + seat.roofRoom;
}

export class SeatRoom {
  /** From the middle of the car, on this seat's side; and over the ground. */
  readonly wall: SampledLimit;
  readonly roof: SampledLimit;
  /** The top of the console and the windscreen, both with their signs turned. */
  readonly tunnel: SampledLimit | null;
  readonly screen: SampledLimit | null;
  readonly hip: Vector3;
  readonly side: number;
  readonly midX: number;
  readonly floorY: number;
  readonly dashZ: number;
  readonly dashTopY: number;
  readonly dashLowY: number;
  readonly handZMin: number;
  readonly fireZ: number;
  /** The path of the belt that hangs beside the seat, where there is one. */
  belt: readonly Vector3[] | null = null;
  /** Of the ball that is felt next. */
  radius = 0.05;
  /** The face of the seat's back beside the last point that asked for it. */
  backZ = 0.5;

  constructor(readonly seat: SeatSpot) {
    const { hip, console: tunnel, frontZ } = seat;
    const fromZ = hip.z - REACH.aheadM;
    const lowest = hip.y - REACH.belowM;
    this.wall = new SampledLimit((y, z) => wallAt(seat, y, z), 'y', lowest, fromZ, UP_M);
    this.roof = new SampledLimit((x, z) => roofOver(seat, x, z), 'x', -REACH.asideM, fromZ, 2 * REACH.asideM);
    this.tunnel = tunnel ? new SampledLimit((_, z) => -tunnel.top(z), 'x', 0, fromZ, 0) : null;
    this.screen = frontZ ? new SampledLimit((y) => -frontZ(y), 'y', lowest, 0, UP_M, 0) : null;
    this.hip = hip;
    this.side = seat.side;
    this.midX = seat.midX;
    this.floorY = hip.y - seat.hipToFloor;
    this.dashZ = seat.dashZ;
    this.dashTopY = seat.dashTopY;
    this.dashLowY = seat.dashLowY;
    this.handZMin = seat.handZMin;
    this.fireZ = seat.fireZ ?? Number.NEGATIVE_INFINITY;
  }

  /** Only for a seat that has a back. */
  feelBack({ x, y }: Vector3): void {
    const { hip, back } = this.seat;
    if (!back) return;
    const up = y - hip.y;
    const height = smoothstep(WING.lowM, WING.fullM, up) * (1 - smoothstep(WING.fadeM, WING.topM, up));
    const share = clamp((Math.abs(x - hip.x) - WING.fromShare * back.w) / (WING.riseShare * back.w), 0, 1);
    this.backZ = back.z + Math.max(0, up) * back.tan - back.wing * height * share;
  }
}

const rooms = new WeakMap<SeatSpot, SeatRoom>();

export function roomOf(seat: SeatSpot): SeatRoom {
  let room = rooms.get(seat);
  if (!room) {
    room = new SeatRoom(seat);
    rooms.set(seat, room);
  }
  return room;
}
