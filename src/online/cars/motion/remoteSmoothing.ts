/**
 * Turns another player's uneven stream of states into a position for every frame. States of known age drive the
 * stamped track; the others a follower with the visual track beside it. Each takes over from the other without a
 * jump. Seconds on the receive clock, metres and m/s.
 */
import { mean, sum } from '@/base/collections/samples';
import { clamp, damp } from '@/base/maths';
import type { RemoteCarState } from '../../relay/relayRecords';
import { StampedTrack } from './StampedTrack';
import { VisualTrack } from './VisualTrack';

const FOLLOWER = { longestLead: 0.35, longestGuess: 0.6, snapGap: 60, longestSenderLagMs: 300 } as const;
/** Of exponential smoothing, per second. */
const RATE = { speed: 8, stopping: 2, gap: 4, side: 10 } as const;
const LONGEST_FRAME = 0.25;

/** One time base for the states, which arrive at any moment, and the frames that draw them. */
export class ReceiveClock {
  /** Time passes by the frames' steps alone, as in a replay. */
  sim = false;
  t = 0;
  /** Page time minus clock time; NaN while the clock does not follow the page's. */
  private base = NaN;
  private tickedAtMs = 0;

  tick(dt: number, stepAtMs: number): number {
    const isTimed = Number.isFinite(stepAtMs);
    if (this.sim || !isTimed) {
      this.t += dt;
      this.base = NaN;
    } else {
      if (Number.isNaN(this.base)) this.base = stepAtMs / 1000 - (this.t + dt);
      this.t = Math.max(this.t, stepAtMs / 1000 - this.base);
    }
    this.tickedAtMs = isTimed ? stepAtMs : performance.now();
    return this.t;
  }

  arrival(nowMs: number): number {
    if (!this.sim && !Number.isNaN(this.base)) return Math.max(this.t, nowMs / 1000 - this.base);
    return this.t + clamp((nowMs - this.tickedAtMs) / 1000, 0, LONGEST_FRAME);
  }
}

/** How one remote car moves. It is drawn at `vis.d`, `vis.x`. */
export class RemoteMotion {
  /** The latest state (with `d` and `x`), and when it came. */
  v = 0;
  at = 0;
  /** How long that state is thought to have travelled. */
  lead = 0;
  /** The latest state's age was known. */
  snapOn = false;
  snap: StampedTrack | null = null;
  /** The stamped track drove the last frame. */
  snapLive = false;
  showD: number;
  showX: number;
  showV = 0;
  readonly vis: VisualTrack;

  constructor(
    public d: number,
    public x: number,
  ) {
    this.showD = d;
    this.showX = x;
    this.vis = new VisualTrack(d, x);
  }
}

/** `myLag` is this client's own one-way latency. */
export function feedRemoteState(
  car: RemoteMotion,
  arrival: number,
  state: Pick<RemoteCarState, 'd' | 'x' | 'v' | 'l' | 'ka'>,
  running: boolean,
  wasRunning: boolean,
  myLag: number,
): void {
  const { d, x, v, l, ka } = state;
  // One such number would stay in the follower for good.
  if (!Number.isFinite(d + x + v)) return;
  const senderLag = l > 0 && l <= FOLLOWER.longestSenderLagMs ? l / 1000 : myLag;
  car.lead = Math.min(FOLLOWER.longestLead, senderLag + myLag);
  car.d = d;
  car.x = x;
  car.v = v;
  car.at = arrival;
  car.vis.push(arrival, d, x, v, running);
  car.snapOn = Number.isFinite(ka);
  if (!running || !wasRunning) {
    car.snap?.reset();
    car.snapLive = false;
  }
  if (ka === null || !car.snapOn || !running) return;
  car.snap ??= new StampedTrack();
  car.snap.push(arrival, ka, d, x, v);
}

/** With `hold`, as on the grid or in a replay, a car stands exactly where it was reported. */
export function stepRemoteDisplay(car: RemoteMotion, clock: number, dt: number, running: boolean, hold: boolean): void {
  if (running && hold) holdInPlace(car, clock, dt);
  else if (running && car.snapOn && car.snap?.ready) followStamps(car, car.snap, clock, dt);
  else followLatest(car, clock, dt, running);
}

function holdInPlace(car: RemoteMotion, clock: number, dt: number): void {
  car.snapLive = false;
  car.showD = car.d;
  car.showX = damp(car.showX, car.x, RATE.side, dt);
  car.showV = car.v;
  car.vis.set(clock, dt, car.showD, car.showX);
}

function followStamps(car: RemoteMotion, track: StampedTrack, clock: number, dt: number): void {
  const { vis } = car;
  track.update(clock);
  // It takes over from where the car is drawn, which may be a good metre from the follower.
  if (!car.snapLive) track.nudge(vis.d + car.showV * dt - track.d, vis.x - track.x);
  car.snapLive = true;
  car.showD = track.d;
  car.showX = track.x;
  car.showV = track.v;
  vis.keepUp(clock, dt, track.d, car.lead);
  vis.set(clock, dt, track.d, track.x);
}

function followLatest(car: RemoteMotion, clock: number, dt: number, running: boolean): void {
  car.snapLive = false;
  const target = running ? car.d + car.v * Math.min(FOLLOWER.longestGuess, clock - car.at + car.lead) : car.d;
  car.showV = running ? damp(car.showV, car.v, RATE.speed, dt) : damp(car.showV, 0, RATE.stopping, dt);
  car.showD += car.showV * dt;
  car.showD = Math.abs(target - car.showD) > FOLLOWER.snapGap ? target : damp(car.showD, target, RATE.gap, dt);
  car.showX = damp(car.showX, car.x, RATE.side, dt);
  car.vis.update(clock, dt, car.showD, car.showX, running, car.lead);
}

export type InterpStats = ReturnType<typeof interpStats>;

/** The stamped tracks in figures, for the performance report; null when there is none. */
export function interpStats(cars: Iterable<RemoteMotion>) {
  const tracks = [...cars].flatMap((car) => car.snap ?? []);
  if (tracks.length === 0) return null;
  const delaysMs = tracks.map((track) => track.delay * 1000);
  const resets = tracks.map((track) => track.resets);
  return {
    cars: tracks.length,
    delayMs: Math.round(mean(delaysMs)),
    worstDelayMs: Math.round(Math.max(...delaysMs)),
    ageMs: Math.round(mean(tracks.map((track) => track.ageAvg * 1000))),
    late: sum(tracks.map((track) => track.late)),
    resets: sum(resets),
    worstResets: Math.max(...resets),
  };
}
