/** What a speed bump is, and how a car's body answers one: a short damped bounce of each axle, higher with speed. */
import { bumpHash } from '@/base/hashes';
import { clamp, msToKmh } from '@/base/maths';

export const BUMP_SETTINGS = {
  /** Along the road, in metres; each sloped end takes `ramp` of it. */
  len: 4.8,
  ramp: 1.3,
  height: 0.1,
  /** Seconds that an axle bounces after a strike. */
  window: 0.85,
} as const;

const STRIKE = { leastM: 0.012, gainM: 0.125, fromKmh: 30, rangeKmh: 270, cap: 1.15, power: 1.45 } as const;
/** The gain brings the first peak to 1. The road stops the body from sinking, so the downward lobes are shallow. */
const BOUNCE = { hz: 2.4, decay: 5.5, gain: 1.66, downward: 0.15 } as const;
const BODY = { shortestWheelbaseM: 1.5, noseKick: 0.18, slowestSpeed: 3 } as const;
const STRIPE_SALT = 122;

/** How far the road lifts a car, in metres, and pitches its nose up, in radians. */
export interface Ride {
  y: number;
  pitch: number;
}

export function bumpStriped(d: number): boolean {
  return bumpHash(Math.round(d * 10), STRIPE_SALT) % 2 === 0;
}

/** The index of the last entry of an ascending list that is not above `value`, or −1. */
export function lastAtOrBefore(sorted: readonly number[], value: number): number {
  let low = 0;
  let high = sorted.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (sorted[middle] <= value) low = middle + 1;
    else high = middle;
  }
  return low - 1;
}

/** The height of the bounce, in metres. */
export function bumpStrike(speed: number): number {
  const hardness = clamp((msToKmh(speed) - STRIKE.fromKmh) / STRIKE.rangeKmh, 0, STRIKE.cap);
  return STRIKE.leastM + STRIKE.gainM * hardness ** STRIKE.power;
}

/** The share of that height that an axle has some seconds after its strike. */
export function bumpResponse(seconds: number): number {
  if (seconds <= 0 || seconds > BUMP_SETTINGS.window) return 0;
  const swing = BOUNCE.gain * Math.exp(-BOUNCE.decay * seconds) * Math.sin(2 * Math.PI * BOUNCE.hz * seconds);
  return swing < 0 ? swing * BOUNCE.downward : swing;
}

/** The speed by which metres past a strike become seconds. A car at rest still settles. */
export function settlingSpeed(speed: number): number {
  return Math.max(speed, BODY.slowestSpeed);
}

/** Poses a body whose axles are lifted by these heights; `frontBounce` is the part of the front's that is bounce. */
export function poseOnAxles(out: Ride, frontY: number, rearY: number, frontBounce: number, wheelbase: number): boolean {
  out.y = (frontY + rearY) / 2;
  out.pitch = (frontY - rearY) / Math.max(BODY.shortestWheelbaseM, wheelbase) + BODY.noseKick * frontBounce;
  return out.y !== 0 || out.pitch !== 0;
}

export function levelRide(out: Ride): false {
  out.y = 0;
  out.pitch = 0;
  return false;
}

/** The ride of a car whose axles are at these distances along the route; false while it rolls level. */
export function bumpPose(bumps: readonly number[], front: number, rear: number, speed: number, out: Ride): boolean {
  const last = lastAtOrBefore(bumps, front);
  if (last < 0) return levelRide(out);
  const pace = settlingSpeed(speed);
  const height = bumpStrike(speed);
  const frontY = height * bumpResponse((front - bumps[last]) / pace);
  const rearY = height * bumpResponse((rear - bumps[last]) / pace);
  return poseOnAxles(out, frontY, rearY, frontY, front - rear);
}
