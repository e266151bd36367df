/** The habits that a skill profile is made of. Each follows one thing step by step, and names its own fields of the summary. */
import { sum } from '@/base/collections/samples';
import { clamp } from '@/base/maths';
import { LANE_WIDTH, laneX } from '@/track/tuning';
import { type DrivingSample, hasSettledIn, LONG_AGO_S, tenths } from './drivingSample';

/** In seconds: the bounds between the eight buckets of burst lengths. */
const NITRO_BURST_BOUNDS = [0.5, 1, 2, 3, 5, 8, 13] as const;
/** Back into the lane just left within this many seconds is a flick. */
const LANE_FLICK_WINDOW = 1.2;
const LAST_LANE = 3;
const NEVER = -1;

/** A position on a lane line belongs to the lane on its right. */
export function skillLaneOf(x: number): number {
  return clamp(Math.round((x - laneX(0)) / LANE_WIDTH), 0, LAST_LANE);
}

export class NitroHabits {
  firstAt = NEVER;
  longest = 0;
  boosting = false;
  private startedAt = 0;
  private readonly bursts: number[] = new Array(NITRO_BURST_BOUNDS.length + 1).fill(0);
  private time = 0;
  private timeBraking = 0;
  private timeUnused = 0;

  frame(dt: number, t: number, { boosting, braking, fullBottle }: DrivingSample): void {
    if (boosting && !this.boosting) this.beginBurst(t);
    if (!boosting) this.endBurst(t);
    if (boosting) this.time += dt;
    if (boosting && braking) this.timeBraking += dt;
    if (!boosting && fullBottle) this.timeUnused += dt;
  }

  endBurst(t: number): void {
    if (!this.boosting) return;
    const length = t - this.startedAt;
    let bucket = 0;
    while (length >= NITRO_BURST_BOUNDS[bucket]) bucket++;
    this.bursts[bucket]++;
    this.longest = Math.max(this.longest, length);
    this.boosting = false;
  }

  fields() {
    return {
      n1: this.firstAt === NEVER ? NEVER : tenths(this.firstAt),
      na: sum(this.bursts),
      nt: tenths(this.time),
      nh: this.bursts,
      nf: tenths(this.timeUnused),
      nb: tenths(this.timeBraking),
    };
  }

  fineFields() {
    return { n1m: this.firstAt === NEVER ? NEVER : Math.round(this.firstAt * 1000), nmx: tenths(this.longest) };
  }

  private beginBurst(t: number): void {
    this.boosting = true;
    this.startedAt = t;
    if (this.firstAt === NEVER) this.firstAt = t;
  }
}

export class LaneHabits {
  lane: number;
  changedAt = LONG_AGO_S;
  private laneLeft = NEVER;
  private toLeft = 0;
  private toRight = 0;
  private flicks = 0;

  constructor(x: number) {
    this.lane = skillLaneOf(x);
  }

  frame(t: number, x: number): void {
    const lane = skillLaneOf(x);
    if (lane === this.lane || !hasSettledIn(lane, x)) return;
    if (lane === this.laneLeft && t - this.changedAt < LANE_FLICK_WINDOW) this.flicks++;
    if (lane < this.lane) this.toLeft++;
    else this.toRight++;
    this.laneLeft = this.lane;
    this.lane = lane;
    this.changedAt = t;
  }

  fields() {
    return { lc: this.toLeft + this.toRight, lk: this.flicks, ll: this.toLeft, lr: this.toRight };
  }
}

/** A running mean and variance, which stay exact however long the run is. */
export class SpeedHabits {
  private count = 0;
  private mean = 0;
  private squares = 0;
  private top = 0;

  frame(speed: number): void {
    const offMean = speed - this.mean;
    this.mean += offMean / ++this.count;
    this.squares += offMean * (speed - this.mean);
    this.top = Math.max(this.top, speed);
  }

  fields() {
    const deviation = this.count > 1 ? Math.sqrt(this.squares / (this.count - 1)) : 0;
    return { sp: tenths(this.mean), sd: tenths(deviation), sx: tenths(this.top) };
  }
}
