/** Condenses one run into a profile of the player's skill. The server keeps it; no computer racer is tuned by it yet. */
import { laneX, ROAD_HALF_WIDTH } from '@/track/tuning';
import {
  type DrivingSample,
  LANE_CHANGE_CRASH_WINDOW,
  type RecordingMode,
  type SeenCar,
  type SeenRival,
  tenths,
  tenthsSince,
} from './drivingSample';
import { OvertakeStats, ReactionStats } from './drivingTables';
import { RivalHabits } from './rivalHabits';
import { LaneHabits, NitroHabits, SpeedHabits, skillLaneOf } from './skillHabits';

const SLOW_FRAME_DT = 0.05;
/** A longer frame is a hitch, and counts as this much of the run. */
const HITCH_FRAME_DT = 0.25;
/** Per metre: a radius under 500 m. */
const CURVE_THRESHOLD = 0.002;
const STEER_TOUCH_ON = 0.15;
const STEER_TOUCH_OFF = 0.05;
const SHORTEST_S = 1;
const CAR_ID_LENGTH = 16;

const END = { open: 0, crash: 1, finish: 2, end: 3 } as const;
const CAUSE = { none: 0, traffic: 1, laneChange: 2, other: 3 } as const;
/** Runs in which nobody competes for a place. */
const UNPLACED: readonly RecordingMode[] = ['recorde', 'livre'];

export interface SkillContext {
  modo: RecordingMode;
  carro: string;
  perfCruise: number;
  /** The fine variant also measures reactions, steering touches and hitches. */
  fino: boolean;
}

export type SkillSummary = NonNullable<ReturnType<SkillRecorder['summary']>>;

/** One run's recording. */
export class SkillRecorder {
  private readonly nitro = new NitroHabits();
  private readonly lanes: LaneHabits;
  private readonly speeds = new SpeedHabits();
  private readonly overtakes = new OvertakeStats();
  private readonly reactions = new ReactionStats();
  private readonly rivals = new RivalHabits();
  private readonly placed: boolean;

  private t = 0;
  private lastDistance: number;
  private grazes = 0;
  private readonly frames = { all: 0, slow: 0, hitches: 0 };
  private readonly brake = { down: false, presses: 0, time: 0 };
  private readonly steering = { atRest: true, touches: 0 };
  private readonly road = { inCurve: false, curveTime: 0, shoulderTime: 0, wallTime: 0 };
  private ending: Record<'end' | 'cr' | 'cs' | 'cl' | 'cb' | 'ck', number> = {
    end: END.open,
    cr: CAUSE.none,
    cs: 0,
    cl: 0,
    cb: 0,
    ck: 0,
  };

  constructor(
    private readonly context: SkillContext,
    private readonly startDistance: number,
    x: number,
  ) {
    this.lastDistance = startDistance;
    this.lanes = new LaneHabits(x);
    this.placed = !UNPLACED.includes(context.modo);
  }

  frame(now: DrivingSample, cars: readonly SeenCar[], rivals: readonly SeenRival[]): void {
    if (now.dt <= 0) return;
    const dt = Math.min(now.dt, HITCH_FRAME_DT);
    this.t += dt;
    this.lastDistance = now.distance;
    this.grazes += now.grazes;
    this.countFrame(now.dt);
    this.nitro.frame(dt, this.t, now);
    this.followBrake(dt, now.braking);
    this.lanes.frame(this.t, now.x);
    this.followRoad(dt, now);
    this.speeds.frame(now.speed);
    this.overtakes.frame(dt, now, cars);
    if (this.placed) this.rivals.race(dt, now, rivals);
    if (!this.context.fino) return;
    this.rivals.fine(this.t, now, this.lanes.lane, rivals);
    this.reactions.frame(now, cars, laneX(skillLaneOf(now.x)));
    this.followSteering(Math.abs(now.steer));
  }

  /** A car of the shared traffic, `dz` metres ahead, makes way for the player into the lane at `x`. */
  yielded(dz: number, x: number, rivals: readonly SeenRival[]): void {
    this.rivals.yielded(this.t, dz, x, rivals);
  }

  /** Over the line, or stopped by the end of the match. */
  finish(how: 'finish' | 'end'): void {
    this.ending.end ||= END[how];
  }

  crash(withCar: boolean, speed: number): void {
    const { changedAt } = this.lanes;
    const carCause = this.t - changedAt < LANE_CHANGE_CRASH_WINDOW ? CAUSE.laneChange : CAUSE.traffic;
    this.overtakes.crash();
    this.ending = {
      end: END.crash,
      cr: withCar ? carCause : CAUSE.other,
      cs: tenths(speed),
      cl: tenthsSince(changedAt, this.t),
      cb: Number(this.nitro.boosting),
      ck: Number(this.road.inCurve),
    };
  }

  /** As it is sent: times in tenths of a second, speeds in tenths of m/s. Null for a run too short to tell anything. */
  summary() {
    const { context, frames, brake, road, t } = this;
    if (t < SHORTEST_S) return null;
    this.nitro.endBurst(t);
    return {
      v: 1 as const,
      m: context.modo,
      car: context.carro.slice(0, CAR_ID_LENGTH),
      pc: Math.round(context.perfCruise * 100),
      dur: Math.round(t),
      dist: Math.round(Math.max(0, this.lastDistance - this.startDistance)),
      rm: this.grazes,
      bk: brake.presses,
      bt: tenths(brake.time),
      sh: tenths(road.shoulderTime),
      cv: tenths(road.curveTime),
      fd: frames.slow,
      fps: Math.round(frames.all / t),
      ...this.nitro.fields(),
      ...this.lanes.fields(),
      ...this.speeds.fields(),
      ...this.ending,
      ...this.rivals.fields(),
      pg: 0,
      x: 1,
      st: unlessEmpty(this.overtakes.counts),
      ...(context.fino ? this.fineFields() : null),
    };
  }

  private fineFields() {
    return {
      y: 1,
      ...this.rivals.fineFields(),
      ...this.nitro.fineFields(),
      tq: this.steering.touches,
      bw: tenths(this.road.wallTime),
      bg: this.frames.hitches,
      rx: unlessEmpty(this.reactions.counts),
    };
  }

  private countFrame(dt: number): void {
    this.frames.all++;
    if (dt > SLOW_FRAME_DT) this.frames.slow++;
    if (dt > HITCH_FRAME_DT) this.frames.hitches++;
  }

  private followBrake(dt: number, braking: boolean): void {
    const { brake } = this;
    if (braking && !brake.down) brake.presses++;
    if (braking) brake.time += dt;
    brake.down = braking;
  }

  private followRoad(dt: number, { x, curvature, onWall }: DrivingSample): void {
    const { road } = this;
    road.inCurve = Math.abs(curvature) > CURVE_THRESHOLD;
    if (road.inCurve) road.curveTime += dt;
    if (Math.abs(x) > ROAD_HALF_WIDTH) road.shoulderTime += dt;
    if (onWall) road.wallTime += dt;
  }

  private followSteering(amount: number): void {
    const { steering } = this;
    if (steering.atRest && amount > STEER_TOUCH_ON) {
      steering.touches++;
      steering.atRest = false;
    } else if (amount < STEER_TOUCH_OFF) {
      steering.atRest = true;
    }
  }
}

function unlessEmpty(counts: number[]): number[] | undefined {
  return counts.some((count) => count !== 0) ? counts : undefined;
}
