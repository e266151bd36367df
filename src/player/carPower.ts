/** What the car can do: its upgrades, the run's modifiers and hyper power, and the rates that follow from them. */
import { clamp } from '@/base/maths';
import { type CarPerf, STOCK_PERF } from '@/cars/upgrades/carPerf';
import {
  accelShape,
  applyMultipliers,
  type DriveMultipliers,
  perfMultipliers,
  UNIT_MULTIPLIERS,
} from '@/cars/upgrades/driveMultipliers';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import type { PlayerCar } from './PlayerCar';

/** A hypercar's, where a run allows it. */
export const HYPER_POWER: Readonly<DriveMultipliers> = {
  ...UNIT_MULTIPLIERS,
  cruise: 1.08,
  boostExtra: 1.3,
  accel: 1.35,
  boostAccel: 1.25,
  drain: 0.8,
  lateral: 1.1,
  nitroGain: 1.25,
};

const RUN_MOD_KEYS = ['cruise', 'boostExtra', 'boostAccel', 'drain', 'nitroGain', 'accel'] as const;
/** What a run's effects may change. */
export type RunModKey = (typeof RUN_MOD_KEYS)[number];
const RUN_MOD_LIMIT = 0.3;

/** The engine pulls hardest far below its target speed and eases off as it gets there. */
const ENGINE_PULL = { atTarget: 0.55, perShortfall: 0.9, least: 0.3, most: 1.45 } as const;
/** Steering moves the car less at a crawl and a little more at speed. */
const STEER_BY_SPEED = { atRest: 0.5, speedPerUnit: 55, most: 1.15 } as const;

export class CarPower {
  levels: CarPerf = STOCK_PERF;
  runMods: DriveMultipliers | null = null;
  perfNormal: DriveMultipliers = UNIT_MULTIPLIERS;
  perfHyper: DriveMultipliers = HYPER_POWER;
  /** The model is a hypercar. */
  hyper = false;
  /** This run allows hyper power. */
  perfOn = true;
}

export function setUpgrades(car: PlayerCar, levels: CarPerf): void {
  const { power } = car;
  const factors = applyMultipliers(perfMultipliers(levels), power.runMods ?? UNIT_MULTIPLIERS);
  power.levels = levels;
  power.perfNormal = factors;
  power.perfHyper = applyMultipliers(HYPER_POWER, factors);
}

/** Takes a run's effects as shares (0.1 is 10 % more); anything but a usable number leaves its key neutral. */
export function setRunMods(car: PlayerCar, effects: Readonly<Record<string, unknown>> | null): void {
  const mods = { ...UNIT_MULTIPLIERS };
  let changesSomething = false;
  for (const key of RUN_MOD_KEYS) {
    const share = effects?.[key];
    if (typeof share !== 'number' || !Number.isFinite(share) || share === 0) continue;
    mods[key] = 1 + clamp(share, -RUN_MOD_LIMIT, RUN_MOD_LIMIT);
    changesSomething = true;
  }
  car.power.runMods = changesSomething ? mods : null;
  setUpgrades(car, car.power.levels);
}

export function boostTarget(target: number, perf: DriveMultipliers, boosting: boolean): number {
  return boosting ? target + PLAYER_CAR_TUNING.boostExtra * perf.boostExtra : target;
}

export function driveAccel(perf: DriveMultipliers, speed: number, target: number, spoolK: number): number {
  const pull = ENGINE_PULL.atTarget + ENGINE_PULL.perShortfall * (1 - speed / target);
  const base = PLAYER_CAR_TUNING.accel * perf.accel * accelShape(perf, speed, spoolK);
  return base * clamp(pull, ENGINE_PULL.least, ENGINE_PULL.most);
}

export function boostAccel(perf: DriveMultipliers): number {
  return PLAYER_CAR_TUNING.boostAccel * perf.boostAccel;
}

export function brakeDecel(perf: DriveMultipliers): number {
  return PLAYER_CAR_TUNING.brakeDecel * perf.brake;
}

/** The lateral speed that full lock gives at this speed. */
export function fullSteerSpeed(perf: DriveMultipliers, speed: number): number {
  const { atRest, speedPerUnit, most } = STEER_BY_SPEED;
  return PLAYER_CAR_TUNING.lateralSpeed * perf.lateral * clamp(atRest + speed / speedPerUnit, atRest, most);
}
