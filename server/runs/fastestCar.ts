// What a car can have driven at most. Every result is held against an imaginary car with the driver's own tuning: its
// nitro never ends, it is always in a slipstream, and the whole road is empty and without a speed limit. No real drive
// comes near it.
import { lerp } from '@/base/maths';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { carOwned } from '@/cars/owned/carOwnership';
import { normalizePerf } from '@/cars/upgrades/carPerf';
import {
  applyMultipliers,
  type DriveMultipliers,
  perfMultipliers,
  UNIT_MULTIPLIERS,
} from '@/cars/upgrades/driveMultipliers';
import { HYPER_POWER } from '@/player/carPower';
import { DRAFT_TUNING, distanceRamp, PLAYER_CAR_TUNING } from '@/track/tuning';
import { accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { lookRightsOf } from '../garage/lookRights';
import { racePerfOf } from '../garage/perfExtras';

/** In m/s. No car among others is faster, be it only for a moment. */
export const FASTEST_CAR = 125;

const STEP_S = 1 / 20;
/** Gears and inductions add to the acceleration at some speeds. */
const ACCEL_K = 1.4;
/**
 * After so long the traffic has had its say: from then on a car keeps, on average, this share of what nitro adds. A very
 * good driver keeps none of it.
 */
const LONG_RUN = { fromS: 120, nitroShare: 0.5 } as const;

/** How strong a car is, as factors on the player car's constants. */
export type Power = Pick<DriveMultipliers, 'cruise' | 'boostExtra' | 'boostAccel'>;

export const STOCK_POWER: Power = UNIT_MULTIPLIERS;

const BEST_UPGRADES = { motor: 5, ind: 5, type: 'turbo', aspOwn: ['turbo'], tire: 'slick', tireOwn: ['slick'] };
/** Of any car at all. */
export const MOST_POWER: Power = applyMultipliers(HYPER_POWER, perfMultipliers(normalizePerf(BEST_UPGRADES)));

/** Of the account's car at that time; a guest's is stock. Only alone on the road do hypercars have their full power. */
export function powerOf(
  backEnd: BackEnd,
  accountId: number | null,
  model: string,
  { startedAt, alone }: { startedAt: number; alone: boolean },
): Power {
  if (accountId === null) return STOCK_POWER;
  const tuned = perfMultipliers(racePerfOf(backEnd, accountId, model, startedAt));
  if (!alone || CAR_SPECS[model]?.perf !== 'hyper') return tuned;
  const isTheirs = carOwned(model, lookRightsOf(backEnd, accountById(backEnd, accountId)));
  return isTheirs ? applyMultipliers(HYPER_POWER, tuned) : tuned;
}

/** Above the cruising speed, in m/s. */
const nitroSpeed = ({ boostExtra }: Power) => PLAYER_CAR_TUNING.boostExtra * boostExtra;

/** The imaginary car, from the start line on. */
export class FastestCar {
  /** In metres. */
  d = 0;
  private v: number = PLAYER_CAR_TUNING.rollingStart;

  constructor(
    readonly power: Power,
    /** How fast the road has become after so many metres, from 0 to 1. */
    private readonly rampAt = distanceRamp,
  ) {}

  driveFor(seconds: number): void {
    const { power } = this;
    const { cruiseStart, cruiseEnd, noLimitExtra, boostAccel } = PLAYER_CAR_TUNING;
    const overCruise = nitroSpeed(power) + DRAFT_TUNING.maxOver;
    for (let left = seconds; left > 0; left -= STEP_S) {
      const dt = Math.min(left, STEP_S);
      const cruise = lerp(cruiseStart, cruiseEnd, this.rampAt(this.d)) + noLimitExtra;
      const top = cruise * power.cruise + overCruise;
      this.v = Math.min(top, this.v + boostAccel * power.boostAccel * ACCEL_K * dt);
      this.d += this.v * dt;
    }
  }

  /** How long it takes from one place to another, at the speed that it has by then. */
  secondsBetween(from: number, to: number): number {
    const car = new FastestCar(this.power, this.rampAt);
    let seconds = 0;
    for (; car.d < to; car.driveFor(STEP_S)) if (car.d >= from) seconds += STEP_S;
    return seconds;
  }
}

/** In seconds, for so many metres from a start line. */
export const quickestTime = (power: Power, metres: number): number => new FastestCar(power).secondsBetween(0, metres);

/** In metres, for a run of any length. It may begin far down a free road, where cars are at their fastest. */
export function farthestIn(power: Power, seconds: number): number {
  const cruise = PLAYER_CAR_TUNING.cruiseEnd * power.cruise;
  const flying = Math.min(seconds, LONG_RUN.fromS);
  const held = cruise + LONG_RUN.nitroShare * nitroSpeed(power);
  return (cruise + nitroSpeed(power) + DRAFT_TUNING.maxOver) * flying + held * (seconds - flying);
}
