// A car for the instruments alone.
import type { updateHud } from '@/hud/race/RaceWidgets';

type MeasuredCar = Parameters<typeof updateHud>[1];

/** With a `boost2`, it has a second bottle. Speeds are in m/s. */
export function measuredCar(car: Pick<MeasuredCar, 'speed' | 'boost'> & Partial<MeasuredCar>): MeasuredCar {
  const rules = { dualNitro: car.boost2 !== undefined, infiniteBoost: false };
  return { boost2: 0, boosting: false, rules, ...car };
}
