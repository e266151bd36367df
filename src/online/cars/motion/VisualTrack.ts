/**
 * Where a remote car is drawn. For states of unknown age it rebuilds their spacing from the distance driven, replays
 * them at a delay that follows the link, and stays close to the follower, which is right on average but jerky.
 * Seconds, metres and m/s.
 */
import { keepLast, mean } from '@/base/collections/samples';
import { clamp, damp, lerp } from '@/base/maths';
import { easeDelay, hermite, spanAround, within } from './curves';

interface Sample {
  t: number;
  d: number;
  x: number;
  v: number;
}

const KEPT = { samples: 6, latencies: 24 } as const;
/** How far from the follower the car may be drawn. An offset may be twice that. */
const LEASH = { d: 1.5, x: 0.35 } as const;
/** Beyond any of these a state does not continue the path. Below `timedFromSpeed`, distance says little about time. */
const PATH = { longestGap: 0.6, mismatch: 25, backwards: 2, timedFromSpeed: 4 } as const;
const OFFSET = { decayTime: 0.12, largestD: 25, largestX: 4, longestFrame: 0.1 } as const;
const DELAY_PACE = { time: 0.6, rate: 0.08, jumpAbove: 0.3 } as const;
/** A slow correction of the delay, which centres the replay on the follower. */
const BIAS = { time: 2, largest: 0.3, fromSpeed: 5 } as const;
const AHEAD = { shortestSpan: 0.02, side: 0.12, acceleration: 0.15 } as const;
const MOST = { speed: 150, sideSpeed: 8, acceleration: 30 } as const;
const SIDE_FILTER_RATE = 10;

export class VisualTrack {
  /** The velocity of the drawn position. */
  vd = 0;
  vx = 0;
  delay = 0;
  resets = 0;

  private readonly buf: Sample[] = [];
  private readonly latencies: number[] = [];
  private lastArrival = 0;
  private want = 0;
  private bias = 0;
  /** The replay before offsets and leash. */
  private rawD = 0;
  private rawX = 0;
  private offD = 0;
  private offX = 0;
  private filteredX = 0;
  /** The next lateral position is taken without the filter. */
  private snapX = true;
  private pushedRunning = true;
  private drawnRunning = true;
  private shown = false;
  private shownAt = 0;

  constructor(
    public d: number,
    public x: number,
  ) {}

  push(arrival: number, d: number, x: number, v: number, running: boolean): void {
    const continuedAt = running && this.pushedRunning ? this.timeOnPath(arrival, d, v) : null;
    if (continuedAt === null) {
      this.buf.length = this.latencies.length = 0;
      this.resets++;
    }
    const t = continuedAt ?? arrival - this.delay;
    keepLast(this.buf, { t, d, x, v }, KEPT.samples);
    keepLast(this.latencies, arrival - t, KEPT.latencies);
    this.want = mean(this.latencies);
    this.lastArrival = arrival;
    this.pushedRunning = running;
    if (running) this.continueFromDrawn(arrival);
  }

  /** One frame beside the follower, which is at `d`, `x`. */
  update(clock: number, dt: number, d: number, x: number, running: boolean, lead: number): void {
    if (this.buf.length === 0) {
      this.set(clock, dt, d, x);
      return;
    }
    if (running) this.replay(clock, dt, d, lead);
    else this.settle(dt, d, x);
    const wantedD = (running ? this.rawD : d) + this.offD;
    this.offD = within(this.offD, 2 * LEASH.d);
    this.offX = within(this.offX, 2 * LEASH.x);
    this.set(clock, dt, d + within(wantedD - d, LEASH.d), x + within(this.filteredX - x, LEASH.x));
  }

  /** Replays unseen beside a car that something else draws at `d`, so that its delay is right when its turn comes. */
  keepUp(clock: number, dt: number, d: number, lead: number): void {
    this.replay(clock, dt, d, lead);
    this.filteredX = this.x;
  }

  /** Records where the car is drawn, whoever decided it, so that this track can take over from there. */
  set(clock: number, dt: number, d: number, x: number): void {
    if (this.shown && dt > 0) {
      this.vd = within((d - this.d) / dt, MOST.speed);
      this.vx = within((x - this.x) / dt, MOST.sideSpeed);
    }
    this.d = d;
    this.x = x;
    this.shown = true;
    this.shownAt = clock;
  }

  /** The time of a state that continues the path, or null. */
  private timeOnPath(arrival: number, d: number, v: number): number | null {
    const last = this.buf.at(-1);
    if (!last) return null;
    const gap = Math.max(0, arrival - this.lastArrival);
    const speed = (v + last.v) / 2;
    const advance = d - last.d;
    const driven = speed > PATH.timedFromSpeed && advance > 0 ? advance / speed : gap;
    const isBroken =
      Math.max(gap, driven) > PATH.longestGap ||
      advance < -PATH.backwards ||
      Math.abs(advance - speed * gap) > PATH.mismatch;
    return isBroken ? null : last.t + driven;
  }

  private continueFromDrawn(arrival: number): void {
    this.readPath(arrival);
    const sinceShown = clamp(arrival - this.shownAt, 0, OFFSET.longestFrame);
    const offD = this.d + this.vd * sinceShown - this.rawD;
    const offX = this.x + this.vx * sinceShown - this.rawX;
    const isNear = this.shown && Math.abs(offD) < OFFSET.largestD && Math.abs(offX) < OFFSET.largestX;
    this.offD = isNear ? offD : 0;
    this.offX = isNear ? offX : 0;
    if (!isNear) this.snapX = true;
  }

  private replay(clock: number, dt: number, followerD: number, lead: number): void {
    this.drawnRunning = true;
    this.followDelay(clock, dt, this.want + this.bias - lead);
    this.fadeOffsets(dt);
    this.readPath(clock);
    const { v } = this.buf[this.buf.length - 1];
    if (v > BIAS.fromSpeed) {
      this.bias = within(this.bias + (((this.rawD - followerD) / v) * dt) / BIAS.time, BIAS.largest);
    }
    const x = this.rawX + this.offX;
    this.filteredX = this.snapX ? x : damp(this.filteredX, x, SIDE_FILTER_RATE, dt);
    this.snapX = false;
  }

  /** A car that is out of the race goes on from where it was drawn, and comes to rest on the follower. */
  private settle(dt: number, followerD: number, followerX: number): void {
    if (this.drawnRunning) {
      this.offD = this.d + this.vd * dt - followerD;
      this.offX = this.x + this.vx * dt - followerX;
      this.drawnRunning = false;
    }
    this.fadeOffsets(dt);
    this.filteredX = followerX + this.offX;
  }

  private followDelay(clock: number, dt: number, wanted: number): void {
    if (Math.abs(wanted - this.delay) <= DELAY_PACE.jumpAbove) {
      this.delay = easeDelay(this.delay, wanted, dt, DELAY_PACE);
      return;
    }
    this.readPath(clock);
    const { rawD, rawX } = this;
    this.delay = wanted;
    this.readPath(clock);
    this.offD += rawD - this.rawD;
    this.offX += rawX - this.rawX;
  }

  private fadeOffsets(dt: number): void {
    const decay = Math.exp(-dt / OFFSET.decayTime);
    this.offD *= decay;
    this.offX *= decay;
  }

  private readPath(clock: number): void {
    const time = clock - this.delay;
    if (this.buf.length === 1 || time >= this.buf[this.buf.length - 1].t) this.extrapolate(time);
    else this.interpolate(time);
  }

  private extrapolate(time: number): void {
    const last = this.buf[this.buf.length - 1];
    const elapsed = clamp(time - last.t, 0, PATH.longestGap);
    this.rawD = last.d + last.v * elapsed;
    this.rawX = last.x;
    if (this.buf.length === 1) return;
    const before = this.buf[this.buf.length - 2];
    const span = Math.max(AHEAD.shortestSpan, last.t - before.t);
    const accelerating = Math.min(elapsed, AHEAD.acceleration);
    this.rawD += within((last.v - before.v) / span, MOST.acceleration) * accelerating * (elapsed - accelerating / 2);
    this.rawX += within((last.x - before.x) / span, MOST.sideSpeed) * Math.min(elapsed, AHEAD.side);
  }

  private interpolate(time: number): void {
    const index = spanAround(this.buf, time);
    const from = this.buf[index];
    const to = this.buf[index + 1];
    if (time < from.t) {
      this.rawD = from.d - from.v * Math.min(PATH.longestGap, from.t - time);
      this.rawX = from.x;
      return;
    }
    const span = to.t - from.t;
    const t = span > 1e-6 ? (time - from.t) / span : 1;
    this.rawD = hermite(from.d, from.v * span, to.d, to.v * span, t);
    this.rawX = lerp(from.x, to.x, t);
  }
}
