/**
 * Traces how a player drives one run: where the car was, how fast, and every lane change, near miss and crash. The
 * server keeps the traces; no bot learns from them yet. The metrics variant also notes why: the road, and the car ahead.
 */
import { clamp } from '@/base/maths';
import { LANE_WIDTH, laneX, ROAD_HALF_WIDTH } from '@/track/tuning';
import {
  type DrivingSample,
  hasSettledIn,
  LANE_CHANGE_CRASH_WINDOW,
  LONG_AGO_S,
  type RecordingMode,
  tenths,
  tenthsSince,
} from './drivingSample';

const STYLE_SAMPLE_HZ = 4;
const STYLE_MAX_SAMPLES = 2400;
const STYLE_MIN_SECONDS = 10;
const STYLE_MIN_SAMPLES = 8;
const LAST_LANE = 3;
const MOST = { laneChanges: 600, grazes: 1200, biomes: 64, events: 800, clearanceCm: 500 } as const;
const FLAG = { boosting: 1, braking: 2, steering: 4 } as const;
const STEERING_FROM = 0.2;
const LEAVING = { fromM: 0.3 * LANE_WIDTH, backWithinM: 0.15 * LANE_WIDTH } as const;
const EVENT = { leftLane: 1, braked: 2 } as const;
const PROBE_REACH_M = 120;

/** As it is sent. Times are tenths of a second since the start, speeds tenths of m/s. */
export interface StyleRun {
  v: 1;
  modo: RecordingMode;
  /** Samples a second of `x`, `sp` and `f`. */
  hz: number;
  dur: number;
  dist: number;
  /** Centimetres from the middle of the road. */
  x: number[];
  /** The speed at each sample. */
  sp: number[];
  /** What the player did at each sample, as the sum of its `FLAG`s. */
  f: number[];
  /** The lane changes. */
  lc: [t: number, from: number, to: number][];
  /** The near misses. */
  nm: [t: number, speed: number][];
  /** The crash, and the last lane change before it. */
  cr: { t: number; sp: number; causa: 'troca' | 'transito' | 'outro'; lc: number } | null;
  /** The biomes that the run came through. */
  bi?: [t: number, biome: string][];
  fim?: 'saiu' | 'chegou' | 'bateu';
  /** The car's cruise factor, in hundredths. */
  pc?: number;
  /** The gap to the car ahead is in tenths of a metre, or -1 without one. */
  ev?: [t: number, type: number, gap: number, closing: number][];
  /** The room of each near miss of `nm`, in centimetres. */
  nc?: number[];
}

/** What the metrics variant asks of the game. */
export interface StyleMetricsHost {
  /** The biome under the car, or the kind of road outside biomes. */
  bio(): string;
  /** The nearest traffic car in line with `x`, and how much faster the player is. */
  ahead(x: number): { dz: number; rel: number } | null;
  /** The car's cruise factor. */
  pc: number;
}

/** A position on a lane line belongs to the lane on its left. */
export function styleLaneOf(x: number): number {
  return clamp(Math.ceil((x + ROAD_HALF_WIDTH) / LANE_WIDTH) - 1, 0, LAST_LANE);
}

/** One run's recording. `end`, `finish` and `crash` answer the trace, or null when it is too short to tell anything. */
export class StyleRecorder {
  private readonly run: StyleRun;
  private t = 0;
  private sinceSample = 0;
  private lastDistance: number;
  private lane: number;
  private lastLaneChange = LONG_AGO_S;
  private leaving = false;
  private wasBraking = false;

  constructor(
    modo: RecordingMode,
    private readonly startDistance: number,
    x: number,
    private readonly metrics: StyleMetricsHost | null = null,
  ) {
    this.run = { v: 1, modo, hz: STYLE_SAMPLE_HZ, dur: 0, dist: 0, x: [], sp: [], f: [], lc: [], nm: [], cr: null };
    if (metrics) {
      const pc = Math.round(metrics.pc * 100);
      this.run.bi = [[0, metrics.bio()]];
      this.run.fim = 'saiu';
      this.run.pc = pc;
      this.run.ev = [];
      this.run.nc = [];
    }
    this.lastDistance = startDistance;
    this.lane = styleLaneOf(x);
  }

  frame(now: DrivingSample): void {
    if (now.dt <= 0) return;
    const { nm } = this.run;
    this.t += now.dt;
    this.lastDistance = now.distance;
    this.followLane(now.x);
    if (this.metrics) this.noteReactions(now);
    for (let i = 0; i < now.grazes && nm.length < MOST.grazes; i++) nm.push([tenths(this.t), tenths(now.speed)]);

    this.sinceSample += now.dt;
    if (this.sinceSample < 1 / this.run.hz) return;
    this.sinceSample -= 1 / this.run.hz;
    this.noteBiome();
    this.takeSample(now);
  }

  /** The room of a near miss, after the `frame` that counted it. */
  clear(clearanceM: number): void {
    const { nc } = this.run;
    if (nc && nc.length < MOST.grazes) nc.push(clamp(Math.round(clearanceM * 100), 0, MOST.clearanceCm));
  }

  finish(): StyleRun | null {
    if (this.metrics) this.run.fim = 'chegou';
    return this.end();
  }

  crash(withCar: boolean, speed: number): StyleRun | null {
    const afterChange = this.t - this.lastLaneChange < LANE_CHANGE_CRASH_WINDOW;
    const carCause = afterChange ? 'troca' : 'transito';
    const lc = tenthsSince(this.lastLaneChange, this.t);
    this.run.cr = { t: tenths(this.t), sp: tenths(speed), causa: withCar ? carCause : 'outro', lc };
    if (this.metrics) this.run.fim = 'bateu';
    return this.end();
  }

  end(): StyleRun | null {
    const { run } = this;
    if (this.t < STYLE_MIN_SECONDS || run.x.length < STYLE_MIN_SAMPLES) return null;
    run.dur = Math.round(this.t);
    run.dist = Math.round(Math.max(0, this.lastDistance - this.startDistance));
    return run;
  }

  private followLane(x: number): void {
    const lane = styleLaneOf(x);
    if (lane === this.lane || !hasSettledIn(lane, x)) return;
    if (this.run.lc.length < MOST.laneChanges) this.run.lc.push([tenths(this.t), this.lane, lane]);
    this.lane = lane;
    this.lastLaneChange = this.t;
    this.leaving = true;
  }

  private noteReactions({ x, braking }: DrivingSample): void {
    const offset = Math.abs(x - laneX(this.lane));
    if (offset > LEAVING.fromM && !this.leaving) {
      this.leaving = true;
      this.noteEvent(EVENT.leftLane, laneX(this.lane));
    } else if (offset < LEAVING.backWithinM) {
      this.leaving = false;
    }
    if (braking && !this.wasBraking) this.noteEvent(EVENT.braked, x);
    this.wasBraking = braking;
  }

  private noteEvent(type: number, x: number): void {
    const { ev } = this.run;
    if (!ev || ev.length >= MOST.events) return;
    const car = this.metrics?.ahead(x);
    const seen = car && car.dz >= 0 && car.dz <= PROBE_REACH_M;
    ev.push([tenths(this.t), type, seen ? tenths(car.dz) : -1, seen ? tenths(car.rel) : 0]);
  }

  private noteBiome(): void {
    const { bi } = this.run;
    if (!bi || !this.metrics || bi.length >= MOST.biomes) return;
    const biome = this.metrics.bio();
    if (biome !== bi[bi.length - 1][1]) bi.push([tenths(this.t), biome]);
  }

  /** A full trace is thinned. At one sample a second it simply ends, since `hz` could no longer say how it was thinned. */
  private takeSample({ x, speed, boosting, braking, steer }: DrivingSample): void {
    const { run } = this;
    if (run.x.length >= STYLE_MAX_SAMPLES) return;
    const steering = Math.abs(steer) > STEERING_FROM;
    run.x.push(Math.round(x * 100));
    run.sp.push(tenths(speed));
    run.f.push((boosting ? FLAG.boosting : 0) | (braking ? FLAG.braking : 0) | (steering ? FLAG.steering : 0));
    if (run.x.length === STYLE_MAX_SAMPLES && run.hz > 1) halveRate(run);
  }
}

function halveRate(run: StyleRun): void {
  for (const trace of ['x', 'sp', 'f'] as const) run[trace] = run[trace].filter((_, index) => index % 2 === 0);
  run.hz /= 2;
}

const SHRINK = { tries: 12, thinFromSamples: 32, eventsKept: 16, cutFromSamples: 16, cutTo: 0.75 } as const;

/** Cuts a trace, in place, until its JSON fits: first its rate, then its events, last its length. Null when it cannot. */
export function shrinkStyle(run: StyleRun, maxBytes: number): StyleRun | null {
  const fits = (): boolean => JSON.stringify(run).length <= maxBytes;
  for (let tries = 0; tries < SHRINK.tries && !fits(); tries++) shrinkOnce(run);
  return fits() ? run : null;
}

function shrinkOnce(run: StyleRun): void {
  const events = [run.nm, run.lc, run.ev ?? []];
  if (run.hz >= 2 && run.x.length >= SHRINK.thinFromSamples) {
    halveRate(run);
  } else if (events.some((list) => list.length > SHRINK.eventsKept)) {
    for (const list of events) list.splice(Math.floor(list.length / 2));
    run.nc?.splice(run.nm.length);
  } else if (run.x.length >= SHRINK.cutFromSamples) {
    const kept = Math.max(STYLE_MIN_SAMPLES, Math.floor(SHRINK.cutTo * run.x.length));
    for (const trace of [run.x, run.sp, run.f]) trace.splice(kept);
  }
}
