/** What the ghost sees of the road: for each lane the gap to the next car, that car's speed, and whether it is beside. */
import { clamp } from '@/base/maths';
import { LANE_COUNT, laneX } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';

const NOBODY = 1e9;
const REACH = { ahead: 12, behind: 30 } as const;
/** A car takes up every lane whose centre is closer than this and a share of its width. */
const TAKES = { metres: 1.8, widthShare: 0.35 } as const;
/** Room before and behind a car beside; more ahead, for every m/s of closing speed. */
const BESIDE = { metres: 3.5, perClosing: 0.3 } as const;
const SLOWEST_CLOSING = 2;
/** The ghost stays in a lane with so much time ahead, and changes only for one with a second more. */
const CHANGE = { calmSeconds: 2.6, gainSeconds: 1, holdSeconds: 0.7 } as const;

export class LaneScan {
  private readonly gapBuf = new Float32Array(LANE_COUNT);
  private readonly leadBuf = new Float32Array(LANE_COUNT);
  private readonly sideBuf = new Uint8Array(LANE_COUNT);
  /** Before the next change of lane. */
  private laneHold = 0;

  gap(lane: number): number {
    return this.gapBuf[lane];
  }

  lead(lane: number): number {
    return this.leadBuf[lane];
  }

  hasLead(lane: number): boolean {
    return this.leadBuf[lane] < NOBODY;
  }

  isBlocked(lane: number): boolean {
    return this.sideBuf[lane] === 1;
  }

  block(lane: number): void {
    this.sideBuf[lane] = 1;
  }

  reset(): void {
    this.laneHold = 0;
  }

  /** `z` is where the ghost is in the traffic's frame. */
  scan(cars: readonly TrafficVehicle[], z: number, rangeM: number, speed: number, length: number): void {
    this.gapBuf.fill(rangeM);
    this.leadBuf.fill(NOBODY);
    this.sideBuf.fill(0);
    for (let i = 0; i < cars.length; i++) {
      const car = cars[i];
      if (car.hit || car.z < z - rangeM - REACH.ahead || car.z > z + REACH.behind) continue;
      const { width } = car.build;
      const halfLengths = (car.build.length + length) / 2;
      this.see(car.x, width, z - car.z, halfLengths, car.speed, speed);
      const { laneChange } = car;
      if (!laneChange) continue;
      const into = clamp(laneChange.from + laneChange.dir, 0, LANE_COUNT - 1);
      this.see(laneX(into), width, z - car.z, halfLengths, car.speed, speed);
    }
  }

  /** Somebody in this lane, `ahead` metres in front of the ghost. */
  meet(lane: number, ahead: number, halfLengths: number, carSpeed: number, reach: number): void {
    if (Math.abs(ahead) < halfLengths + reach) this.sideBuf[lane] = 1;
    if (ahead <= 0 || ahead - halfLengths >= this.gapBuf[lane]) return;
    this.gapBuf[lane] = ahead - halfLengths;
    this.leadBuf[lane] = carSpeed;
  }

  /** Seconds until the ghost would reach the next car. */
  headway(lane: number, speed: number): number {
    return this.gapBuf[lane] / Math.max(SLOWEST_CLOSING, speed - this.leadBuf[lane]);
  }

  /** Answers the lane to drive in, between the two bounds. */
  pickLane(lane: number, lo: number, hi: number, speed: number, dt: number): number {
    this.laneHold -= dt;
    if (lane < lo || lane > hi) return clamp(lane, lo, hi);
    const blocked = this.isBlocked(lane);
    const headway = blocked ? 0 : this.headway(lane, speed);
    if ((this.laneHold > 0 && !blocked) || headway > CHANGE.calmSeconds) return lane;
    let best = lane;
    let most = headway + CHANGE.gainSeconds;
    for (let other = lane - 1; other <= lane + 1; other += 2) {
      if (other < lo || other > hi || this.isBlocked(other) || this.headway(other, speed) <= most) continue;
      best = other;
      most = this.headway(other, speed);
    }
    if (best !== lane) this.laneHold = CHANGE.holdSeconds;
    return best;
  }

  private see(x: number, width: number, ahead: number, halfLengths: number, carSpeed: number, speed: number): void {
    const closing = ahead > 0 ? Math.max(0, speed - carSpeed) : 0;
    const reach = BESIDE.metres + BESIDE.perClosing * closing;
    for (let lane = 0; lane < LANE_COUNT; lane++) {
      if (Math.abs(laneX(lane) - x) > TAKES.metres + TAKES.widthShare * width) continue;
      this.meet(lane, ahead, halfLengths, carSpeed, reach);
    }
  }
}
