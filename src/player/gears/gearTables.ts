/** There is no drivetrain: gear and revs follow from the car's speed, through tables of each gear's top speed. */
import { RAINBOW_GEARS } from '@/cars/catalogue/modelIds';
import { PLAYER_CAR_TUNING } from '@/track/tuning';

export interface GearState {
  /** 0 is first gear. */
  gear: number;
  /** 1 at the gear's top speed. */
  rpm: number;
}

/** A gear is left at this share of its top speed. */
export const SHIFT_POINT = 0.94;

/** Top speeds of the manual gearbox, by gear count. */
const GEAR_TABLES = {
  6: [22, 35, 50, 67, 90, 120],
  8: [20, 30, 40, 50, 62, 78, 97, 121],
  10: [16, 25, 33, 41, 50, 59.5, 71, 84.5, 100.5, 120],
} as const;

/** The automatic's ratio between its two highest gears, and how much each step down widens it. */
const AUTO_RATIOS = {
  6: { top: 1.33, widening: 0.06 },
  8: { top: 1.26, widening: 0.04 },
  10: { top: 1.2, widening: 0.035 },
} as const;

/** Its top gear reaches the car's top speed a little below the red line, and never gets to it. */
const AUTO = { rpmAtTopSpeed: 0.93, mostRpmInTopGear: 0.96, leastTopSpeed: 40, topSpeedStep: 0.5 } as const;
const STOCK_TOP_SPEED = PLAYER_CAR_TUNING.cruiseEnd + PLAYER_CAR_TUNING.boostExtra;

const TEN_GEARS = new Set(['fulmine', 'fulmine_ouro', 'vento', 'furia', 'hiperion', 'sarthe', 'quaranta', 'fantasma']);
// biome-ignore format: one line for each maker
const EIGHT_GEARS = new Set([
  'aero', 'aero_ouro', 'aeroturbo', 'aerocay', 'aero930',
  'falke', 'falke12', 'falke8', 'falke9', 'falke2', 'falke4', 'falkee3',
  'vierrs', 'vierr8',
  'sterngt', 'stern63',
  'wolf7', 'wolf2',
  'corsario', 'galgo',
]);

/** Keyed by number: the engine sound asks on every frame. */
const autoTops = { 6: new Map<number, number[]>(), 8: new Map<number, number[]>(), 10: new Map<number, number[]>() };

function tabledCount(gearCount: number): keyof typeof GEAR_TABLES {
  if (gearCount <= 7) return 6;
  return gearCount >= 9 ? 10 : 8;
}

/** Reversing and junk count as standing still. */
export function forwardSpeed(speed: number): number {
  return Math.max(0, speed || 0);
}

export function gearCountOf(model: string): number {
  if (TEN_GEARS.has(model)) return 10;
  return EIGHT_GEARS.has(model) ? 8 : (RAINBOW_GEARS.get(model) ?? 6);
}

export function gearTable(gearCount = 8): readonly number[] {
  return GEAR_TABLES[tabledCount(gearCount)];
}

export function autoGearTops(gearCount = 8, topSpeed: number = STOCK_TOP_SPEED): readonly number[] {
  const count = tabledCount(gearCount);
  const steps = Math.round(Math.max(AUTO.leastTopSpeed, topSpeed) / AUTO.topSpeedStep);
  let tops = autoTops[count].get(steps);
  if (!tops) {
    const { top, widening } = AUTO_RATIOS[count];
    tops = [(steps * AUTO.topSpeedStep) / AUTO.rpmAtTopSpeed];
    for (let down = 0; down < count - 1; down++) tops.unshift(tops[0] / (top + widening * down));
    autoTops[count].set(steps, tops);
  }
  return tops;
}

function pickGear(speed: number, tops: readonly number[], mostRpmInTopGear: number, out: GearState): GearState {
  let gear = 0;
  while (gear < tops.length - 1 && tops[gear] * SHIFT_POINT <= speed) gear++;
  out.gear = gear;
  out.rpm = Math.min(forwardSpeed(speed) / tops[gear], mostRpmInTopGear);
  return out;
}

/** The gear in which the manual gearbox takes over a moving car. */
export function gearForSpeed(speed: number, gearCount = 8): GearState {
  return pickGear(speed, gearTable(gearCount), 1, { gear: 0, rpm: 0 });
}

/** Callers on the frame path pass a record of their own as `out`. */
export function autoGear(
  speed: number,
  gearCount = 8,
  topSpeed: number = STOCK_TOP_SPEED,
  out: GearState = { gear: 0, rpm: 0 },
): GearState {
  return pickGear(speed, autoGearTops(gearCount, topSpeed), AUTO.mostRpmInTopGear, out);
}
