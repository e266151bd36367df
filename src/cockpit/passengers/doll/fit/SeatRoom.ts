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
const COLUMNS = Math.ceil((REACH.aheadM + REACH.behindM) * PER_M) + 1;
/** Neighbours that differ by more have an edge between them, such as an armrest's, and no slope. */
const EDGE_M = 0.02;
/** Stands for nothing there, which no blend of samples could hold. */
const NOWHERE_M = -9;
/** The wings of a seat's back come forward between these heights over the hip, and grow from the middle outwards. */
const WING = { lowM: 0.03, fullM: 0.12, fadeM: 0.42, topM: 0.56, fromShare: 0.5, riseShare: 0.3 } as const;

type Limit = (across: number, z: number) => number;

class SampledLimit {
  /** Where the limit is for the last point that was felt. */
  value = 0.5;
  private readonly samples: Float32Array;

  /** @param exact by height and z, or by x and z when it lies `overhead` */
  constructor(
    private readonly exact: Limit,
    private readonly overhead: boolean,
    private readonly from: number,
    private readonly fromZ: number,
    lengthM: number,
  ) {
    this.samples = new Float32Array((Math.ceil(lengthM * PER_M) + 1) * COLUMNS).fill(Number.NaN);
  }

  feel(point: Vector3): void {
    const { samples } = this;
    const lastRow = samples.length / COLUMNS - 1.001;
    const row = clamp(((this.overhead ? point.x : point.y) - this.from) * PER_M, 0, lastRow);
    const column = clamp((point.z - this.fromZ) * PER_M, 0, COLUMNS - 1.001);
    const at = Math.floor(row) * COLUMNS + Math.floor(column);
    if (Number.isNaN(samples[at] + samples[at + 1] + samples[at + COLUMNS] + samples[at + COLUMNS + 1])) this.take(at);
    const a = samples[at];
    const b = samples[at + 1];
    const c = samples[at + COLUMNS];
    const d = samples[at + COLUMNS + 1];
    const narrowest = Math.min(a, b, c, d);
    if (Math.max(a, b, c, d) - narrowest > EDGE_M) {
      this.value = narrowest;
      return;
    }
    const along = column - Math.floor(column);
    this.value = lerp(lerp(a, b, along), lerp(c, d, along), row - Math.floor(row));
  }

  private take(first: number): void {
    for (const at of [first, first + 1, first + COLUMNS, first + COLUMNS + 1]) {
      const across = this.from + Math.floor(at / COLUMNS) / PER_M;
      this.samples[at] = Math.max(NOWHERE_M, this.exact(across, this.fromZ + (at % COLUMNS) / PER_M));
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
  readonly wall: SampledLimit;
  readonly roof: SampledLimit;
  /** The path of the belt that hangs beside the seat, where there is one. */
  belt: readonly Vector3[] | null = null;
  /** Of the ball that is felt next. */
  radius = 0.05;
  /** The face of the seat's back beside the last point that asked for it. */
  backZ = 0.5;

  constructor(readonly seat: SeatSpot) {
    const { hip } = seat;
    const fromZ = hip.z - REACH.aheadM;
    const height = REACH.belowM + REACH.aboveM;
    this.wall = new SampledLimit((y, z) => wallAt(seat, y, z), false, hip.y - REACH.belowM, fromZ, height);
    this.roof = new SampledLimit((x, z) => roofOver(seat, x, z), true, -REACH.asideM, fromZ, 2 * REACH.asideM);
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
