/** How far and how fast the pole's camera turns to what it films. Angles are in radians. */
import { MathUtils } from 'three';
import { clamp } from '@/base/maths';

const { degToRad } = MathUtils;

export const GAPCAM_AIM = {
  /** A target is kept this far beyond the camera's reach. */
  keepBeyond: degToRad(12),
  /** A new target must stay the best for so long. */
  acquireS: 0.6,
  /** The aim follows its goal in this time, and the camera the aim at this rate. */
  goalS: 0.3,
  rate: 2.2,
  yaw: { deadBand: degToRad(3), speed: degToRad(75), acceleration: degToRad(100) },
  pitch: { deadBand: degToRad(2), speed: degToRad(25), acceleration: degToRad(60) },
  /** The camera nods with its target by a share, and within limits. */
  nod: { share: 0.6, down: degToRad(-10), up: degToRad(12) },
} as const;

/**
 * Turning about the own car: the camera turns by `car` at most, which keeps the car in the picture, while the target
 * stays within `tgt` of the picture's middle. Only one that is further round pulls the camera on.
 */
export interface AimAround {
  car: number;
  tgt: number;
  /** Small turns are eased by this much. */
  ease: number;
}

export interface AimLimits {
  maxYaw: number;
  /** Targets are looked for up to this bearing. */
  reach: number;
  around: AimAround | null;
}

export function wrapAngle(angle: number): number {
  return angle - 2 * Math.PI * Math.round(angle / (2 * Math.PI));
}

/** The angle, in the turn that is nearest to `reference`. */
export function unwrapNear(angle: number, reference: number): number {
  return angle + 2 * Math.PI * Math.round((reference - angle) / (2 * Math.PI));
}

export function aroundBearing(bearing: number, { car, tgt, ease }: AimAround): number {
  const off = Math.min(Math.PI, Math.abs(bearing));
  const eased = Math.min(off - ease * Math.sin(off), car);
  const limit = car + tgt;
  const pulled = off > limit && limit < Math.PI ? off - (tgt * (Math.PI - off)) / (Math.PI - limit) : -Infinity;
  return Math.sign(bearing) * Math.max(eased, pulled);
}

/** How far to turn for a target, without spinning round from where the aim is now. */
export function aimYaw(bearing: number, { maxYaw, around }: AimLimits, now: number): number {
  return unwrapNear(around ? aroundBearing(bearing, around) : clamp(bearing, -maxYaw, maxYaw), now);
}

/** Stays put until the target is more than `band` away, and then follows at that distance. */
export function holdToward(hold: number, target: number, band: number): number {
  return Math.abs(target - hold) > band ? target - Math.sign(target - hold) * band : hold;
}

/** The next speed of a turn that is `error` short of its goal: it brakes in time to stop there. */
export function aimVelocity(
  velocity: number,
  error: number,
  dt: number,
  { speed, acceleration }: { speed: number; acceleration: number },
): number {
  const { rate } = GAPCAM_AIM;
  const isTooFast = velocity * error > 0 && Math.abs(velocity) > Math.sqrt(2 * acceleration * Math.abs(error));
  const pull = isTooFast
    ? -Math.sign(velocity) * acceleration
    : clamp(rate * rate * error - 2 * rate * velocity, -acceleration, acceleration);
  return clamp(velocity + pull * dt, -speed, speed);
}
