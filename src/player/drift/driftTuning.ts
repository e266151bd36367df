/**
 * The constants of the drift that nitro starts on drift tyres, and of the slide that the body shows. Speeds are in
 * m/s, angles in radians, times in seconds and nitro in bottles.
 */
import { clamp, kmhToMs, lerp, smoothstep } from '@/base/maths';

/** Per second: the turbo spools up under power and runs down otherwise. */
export const SPOOL_RATE = { up: 0.7, down: 2.5 } as const;

/** Brake and nitro held together below `maxSpeed` fill the bottle. */
export const BURNOUT_REFILL = { maxSpeed: 16, refill: 0.14 } as const;

export const DRIFT_TUNING = {
  /** Rate at which the sideways speed catches up with its target. */
  catch: 18,
  /** A drift scores only above this speed. */
  minSpeed: 25,
  /** Between these speeds the catch rate falls to `fastCatch` of itself. */
  fastFrom: 38,
  fastTo: 66,
  fastCatch: 0.72,
  /** How long the drift fades after nitro or a flick. */
  recover: 1.3,
  /** Steering beyond which nitro arms the drift. */
  armSteer: 0.3,
  /** The yaw spring: frequency, damping while driven and while recovering, and the cap of its rate. */
  yawOmega: 4.2,
  yawZeta: 0.55,
  yawZetaRecover: 0.38,
  yawRate: 1.3,
  /** Factors on the spring's frequency and rate cap under power. */
  powerK: 1.2,
  powerRate: 1.3,
  /** Off power: the factor on the frequency, and the share of the angle that is kept. */
  offK: 0.8,
  offPower: 0.6,
  /** A brake press shorter than `flickMax` is a flick, with factors of its own. */
  flickMax: 0.4,
  flickK: 1.45,
  flickRate: 1.7,
  /** Time constant with which the wanted yaw follows the steering. */
  wantTau: 0.22,
  /** A drift arms only this soon after nitro starts, and only if it started no faster than `armMaxSpeed`. */
  armWindow: 1,
  armMaxSpeed: kmhToMs(240),
  /** Drift time counts above `scoreAngle`, pays after `scoreMin`, and is lost after `gapMax` below the angle. */
  scoreAngle: 0.25,
  scoreMin: 2,
  gapMax: 0.3,
  /** Nitro earned per second, and the most that one drift earns. */
  scoreRate: 0.09,
  scoreCap: 0.3,
  /** Earned nitro flows into the bottle at this rate while nitro is off. */
  payRate: 0.2,
} as const;

export const SLIDE_TUNING = {
  /** Between these speeds the base angle rises from `minAngle` to `maxAngle`. */
  lowSpeed: 30,
  highSpeed: 62,
  minAngle: 0.06,
  maxAngle: 0.6,
  /** How far the body may swing past the base angle. */
  overshoot: 0.06,
  /** The sideways speed of a full slide. */
  fullSlide: 10,
  /** The body's spring: frequency, damping while sliding and while recovering. */
  omega: 4.6,
  zeta: 0.42,
  zetaRecover: 0.38,
  /** The kick when the slide changes sides. */
  flick: 2.2,
  /** Snaking at low speed. */
  snakeAmp: 0.08,
  snakeHz: 1.1,
  snakeFade: 1.4,
  /** Counter-steer of the front wheels and roll of the body, per unit of angle. */
  counter: 0.7,
  roll: 0.09,
  /** The single sway when nitro starts without a drift. */
  swayAmp: 0.27,
  swayPeriod: 1.4,
  /** Above `consistVx` sideways, the body leans against the slide by at most `consistEps`. */
  consistVx: 2,
  consistEps: 0.03,
  /** Snake and sway fade out over this time while the player steers. */
  extraBlend: 0.25,
} as const;

/** The wanted sideways speed weighs more than the reached one, and small slides show less than their share. */
const SLIDE_SHAPE = { reachedWeight: 0.4, wantedWeight: 0.6, power: 1.3 } as const;

/** The angle of a full slide at this speed. */
export function slideBase(speed: number): number {
  const { lowSpeed, highSpeed, minAngle, maxAngle } = SLIDE_TUNING;
  return lerp(minAngle, maxAngle, smoothstep(lowSpeed, highSpeed, speed));
}

/** The size of the body's angle for a reached and a wanted sideways speed. */
export function slideAngle(speed: number, vx: number, wantedVx: number): number {
  const sideways = SLIDE_SHAPE.wantedWeight * Math.abs(wantedVx) + SLIDE_SHAPE.reachedWeight * Math.abs(vx);
  return slideBase(speed) * Math.min(1, sideways / SLIDE_TUNING.fullSlide) ** SLIDE_SHAPE.power;
}

/** The faster the car, the lazier its tail: the factor on the catch rate. */
export function fastCatchK(speed: number): number {
  const { fastFrom, fastTo, fastCatch } = DRIFT_TUNING;
  return 1 - (1 - fastCatch) * clamp((speed - fastFrom) / (fastTo - fastFrom), 0, 1);
}
