/**
 * A jitter buffer on the sender's time, for states whose age is known. It reads the car's path a little in the past,
 * where there are samples on both sides, and projects that to the present. Whatever a new sample would change at once
 * goes into an offset that a spring takes away. Seconds, metres and m/s.
 */
import { keepLast, mean, percentile } from '@/base/collections/samples';
import { clamp, lerp } from '@/base/maths';
import { easeDelay, hermite, spanAround, within } from './curves';

interface Sample {
  /** When it was sent. */
  t: number;
  /** The distance driven. */
  d: number;
  x: number;
  /** The speed. */
  v: number;
  /** The acceleration. */
  a: number;
  /** The speed across the road. */
  vx: number;
}

const KEPT = { samples: 24, ages: 40 } as const;
/** The delay is long enough for four states in five to arrive before they are needed. */
const DELAY = { first: 0.1, share: 0.8, margin: 0.008, min: 0.03, max: 0.4, longestGap: 0.2 } as const;
const DELAY_PACE = { time: 0.8, rate: 0.06 } as const;
/** More than this is a respawn, and is shown as the jump that it is. */
const LARGEST_JUMP = { d: 25, x: 4 } as const;
const SAMPLE = { sameTime: 0.0001, shortestSpan: 0.005, maxAcceleration: 25, maxSideSpeed: 9 } as const;
/** For how long a motion is taken to go on: `side` from the playback time, the others beyond the last sample. */
const AHEAD = { side: 0.06, sideBeyond: 0.1, speed: 1, acceleration: 0.15 } as const;
/** On a slow link the corrections are larger, so they are given twice the time. */
const SPRING = { time: 0.1, slowTime: 0.2, slowFromDelay: 0.3, slowOver: 0.1, longestStep: 0.25 } as const;

/** An error that is being hidden, fading as a critically damped spring. */
class Offset {
  value = 0;
  private speed = 0;

  relax(rate: number, dt: number): void {
    const decay = Math.exp(-rate * dt);
    const pull = this.speed + rate * this.value;
    this.value = (this.value + pull * dt) * decay;
    this.speed = (this.speed - rate * pull * dt) * decay;
  }

  clear(): void {
    this.value = this.speed = 0;
  }
}

const isJump = (dd: number, dx: number): boolean => Math.abs(dd) > LARGEST_JUMP.d || Math.abs(dx) > LARGEST_JUMP.x;

export class StampedTrack {
  d = 0;
  x = 0;
  v = 0;
  vx = 0;
  /** How far in the past the path is read. */
  delay: number = DELAY.first;
  want: number = DELAY.first;
  ageAvg = 0;
  resets = 0;
  /** Samples that came after their playback time. */
  late = 0;

  private readonly buf: Sample[] = [];
  private readonly ages: number[] = [];
  private readonly offD = new Offset();
  private readonly offX = new Offset();
  private lastClock = 0;

  get ready(): boolean {
    return this.buf.length > 0;
  }

  push(arrival: number, age: number, d: number, x: number, v: number): void {
    const sample = { t: arrival - age, d, x, v, a: 0, vx: 0 };
    const last = this.buf.at(-1);
    if (last && sample.t - last.t <= SAMPLE.sameTime) return;
    this.noteAge(age + (last ? Math.min(sample.t - last.t, DELAY.longestGap) : 0));
    if (!last) {
      this.delay = this.want;
      this.restartAt(sample);
      return;
    }

    this.evaluate(arrival);
    const { d: dBefore, x: xBefore } = this;
    this.append(sample, last);
    this.evaluate(arrival);
    if (!this.nudge(dBefore - this.d, xBefore - this.x)) this.restartAt({ ...sample, a: 0, vx: 0 });
    if (age > this.delay) this.late++;
  }

  update(clock: number): void {
    if (!this.ready) return;
    const dt = clamp(clock - this.lastClock, 0, SPRING.longestStep);
    this.lastClock = clock;
    this.delay = easeDelay(this.delay, this.want, dt, DELAY_PACE);
    const slowness = clamp((this.delay - SPRING.slowFromDelay) / SPRING.slowOver, 0, 1);
    const rate = 1 / lerp(SPRING.time, SPRING.slowTime, slowness);
    this.offD.relax(rate, dt);
    this.offX.relax(rate, dt);
    this.evaluate(clock);
  }

  /** Moves the output now, to drift back by itself. Answers false, and does nothing, when it is too far to hide. */
  nudge(dd: number, dx: number): boolean {
    if (isJump(dd, dx)) return false;
    this.offD.value += dd;
    this.offX.value += dx;
    this.d += dd;
    this.x += dx;
    return true;
  }

  /** Forgets the path, but not what it has learnt about the link. */
  reset(): void {
    this.buf.length = 0;
    this.offD.clear();
    this.offX.clear();
  }

  private restartAt(sample: Sample): void {
    this.reset();
    this.buf.push(sample);
    this.resets++;
  }

  private noteAge(age: number): void {
    keepLast(this.ages, age, KEPT.ages);
    this.want = clamp(percentile(this.ages, DELAY.share) + DELAY.margin, DELAY.min, DELAY.max);
    this.ageAvg = mean(this.ages);
  }

  /** The sample before now has a neighbour on each side, and takes the mean of both slopes. */
  private append(sample: Sample, last: Sample): void {
    const span = Math.max(SAMPLE.shortestSpan, sample.t - last.t);
    sample.a = within((sample.v - last.v) / span, SAMPLE.maxAcceleration);
    sample.vx = within((sample.x - last.x) / span, SAMPLE.maxSideSpeed);
    const share = this.buf.length > 1 ? 0.5 : 1;
    last.a = lerp(last.a, sample.a, share);
    last.vx = lerp(last.vx, sample.vx, share);
    keepLast(this.buf, sample, KEPT.samples);
  }

  private evaluate(clock: number): void {
    const last = this.buf[this.buf.length - 1];
    if (this.buf.length === 1 || clock - this.delay >= last.t) this.extrapolate(last, clock);
    else this.interpolate(clock - this.delay);
    this.d += this.offD.value;
    this.x += this.offX.value;
    this.v = Math.max(0, this.v);
  }

  private extrapolate(last: Sample, clock: number): void {
    const elapsed = clamp(clock - last.t, 0, this.delay + AHEAD.speed);
    const accelerating = Math.min(elapsed, this.delay + AHEAD.acceleration);
    const overdue = Math.max(0, elapsed - this.delay);
    this.d = last.d + last.v * elapsed + last.a * accelerating * (elapsed - accelerating / 2);
    this.v = last.v + last.a * accelerating;
    this.x = last.x + last.vx * (Math.min(this.delay, AHEAD.side) + Math.min(overdue, AHEAD.sideBeyond));
    this.vx = overdue < AHEAD.sideBeyond ? last.vx : 0;
  }

  private interpolate(time: number): void {
    const index = spanAround(this.buf, time);
    const from = this.buf[index];
    const to = this.buf[index + 1];
    if (time < from.t) {
      this.project(from.d - from.v * (from.t - time), from.x, from.v, 0, 0);
      return;
    }
    const span = to.t - from.t;
    const t = (time - from.t) / span;
    this.project(
      hermite(from.d, from.v * span, to.d, to.v * span, t),
      hermite(from.x, from.vx * span, to.x, to.vx * span, t),
      lerp(from.v, to.v, t),
      lerp(from.vx, to.vx, t),
      lerp(from.a, to.a, t),
    );
  }

  /** From the playback time to the present. */
  private project(d: number, x: number, v: number, vx: number, a: number): void {
    const { delay } = this;
    this.d = d + v * delay + (a * delay * delay) / 2;
    this.v = v + a * delay;
    this.x = x + vx * Math.min(delay, AHEAD.side);
    this.vx = vx;
  }
}
