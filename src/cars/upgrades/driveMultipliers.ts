/** What upgrades and tyres do to the way a car drives, as factors on the player car's constants. */
import { keysOf } from '@/base/fields';
import { clamp } from '@/base/maths';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { type CarPerf, type Induction, PERF_PARTS, type PerfPart, type PerfTire } from './carPerf';

/** Each is 1 when nothing changes. */
export interface DriveMultipliers {
  /** Cruise target speed, above the rolling start. */
  cruise: number;
  /** The speed that nitro adds to the target. */
  boostExtra: number;
  accel: number;
  /** Acceleration under nitro. */
  boostAccel: number;
  /** Nitro used per second. */
  drain: number;
  /** Sideways speed of steering. */
  lateral: number;
  /** Nitro won by a near miss. */
  nitroGain: number;
  brake: number;
  /** How much steering applies at once, and how fast it rises. */
  steer: number;
  /** Anything but 1 switches the nitro drift assist on. */
  grip: number;
  /** Acceleration at low speed. */
  accelLow: number;
  /** Acceleration at high speed. */
  accelHigh: number;
  /** Acceleration with the turbo spooled up. */
  spool: number;
}

/** Fractions added to 1. */
type Effects = Readonly<Partial<DriveMultipliers>>;

export const UNIT_MULTIPLIERS: Readonly<DriveMultipliers> = Object.freeze({
  cruise: 1,
  boostExtra: 1,
  accel: 1,
  boostAccel: 1,
  drain: 1,
  lateral: 1,
  nitroGain: 1,
  brake: 1,
  steer: 1,
  grip: 1,
  accelLow: 1,
  accelHigh: 1,
  spool: 1,
});

const MULTIPLIER_KEYS = keysOf(UNIT_MULTIPLIERS);

/** The share of a part's full effect at each level: the first one is felt most. */
export const LEVEL_CURVE: readonly number[] = [0, 0.3, 0.52, 0.7, 0.86, 1];

/** The effect at level 5. The `ind` part takes the row of the induction in use. */
export const PART_EFFECTS: Readonly<Record<Exclude<PerfPart, 'ind'> | Induction, Effects>> = {
  motor: { accel: 0.12, boostAccel: 0.04 },
  na: { accelHigh: 0.16, boostExtra: 0.04 },
  turbo: { spool: 0.15, boostExtra: 0.07, lateral: -0.015 },
  sc: { accelLow: 0.32, boostAccel: 0.08, boostExtra: 0.02, drain: 0.05 },
  tank: { drain: -0.15, boostAccel: -0.03 },
  brakes: { brake: 0.2 },
  susp: { lateral: 0.05 },
};

export const TIRE_EFFECTS: Readonly<Record<PerfTire, Effects>> = {
  rua: {},
  drift: { grip: -0.15, brake: -0.1 },
  semi: { steer: 0.14, lateral: 0.04, boostExtra: -0.03 },
  slick: { boostExtra: 0.06, accel: 0.04, steer: -0.06, lateral: -0.03 },
};

/** Rounding to millionths lets effects that cancel each other come out as exactly 1. */
const PRECISION = 1e6;

function effectsOfPart(part: PerfPart, perf: CarPerf): Effects {
  if (part !== 'ind') return PART_EFFECTS[part];
  return PART_EFFECTS[perf.type === 'stock' ? 'na' : perf.type];
}

export function perfMultipliers(perf: CarPerf): DriveMultipliers {
  const multipliers = { ...UNIT_MULTIPLIERS };
  for (const key of MULTIPLIER_KEYS) {
    let sum = 0;
    for (const part of PERF_PARTS) sum += (effectsOfPart(part, perf)[key] ?? 0) * LEVEL_CURVE[perf[part]];
    sum += TIRE_EFFECTS[perf.tire][key] ?? 0;
    multipliers[key] = Math.round((1 + sum) * PRECISION) / PRECISION;
  }
  return multipliers;
}

/** A new record: `base` with every factor applied. */
export function applyMultipliers(base: DriveMultipliers, factors: DriveMultipliers): DriveMultipliers {
  const product = { ...base };
  for (const key of MULTIPLIER_KEYS) product[key] *= factors[key];
  return product;
}

/** The induction's factor on acceleration at this speed, with the turbo spooled from 0 to 1. */
export function accelShape(multipliers: DriveMultipliers, speed: number, spool: number): number {
  const range = clamp(speed / PLAYER_CAR_TUNING.cruiseEnd, 0, 1);
  const low = 1 + (multipliers.accelLow - 1) * (1 - range);
  const high = 1 + (multipliers.accelHigh - 1) * range;
  return low * high * (1 + (multipliers.spool - 1) * spool * spool);
}
