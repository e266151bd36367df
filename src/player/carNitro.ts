/** When the nitro burns, and how its two bottles empty and refill. */
import { clamp } from '@/base/maths';
import { NITRO_TUNING, RACHA_TUNING } from '@/track/tuning';
import { BURNOUT_REFILL } from './drift/driftTuning';
import type { PlayerCar } from './PlayerCar';

/** The two bottles, and the rules that they follow. */
export interface NitroBottles extends Readonly<Pick<PlayerCar, 'boost' | 'boost2'>> {
  readonly rules: Readonly<Pick<PlayerCar['rules'], 'dualNitro' | 'infiniteBoost'>>;
}

function holdsMoreThan(car: NitroBottles, amount: number): boolean {
  return car.rules.infiniteBoost || car.boost > amount || (car.rules.dualNitro && car.boost2 > amount);
}

/** Whether a burn could start now. One that has started goes on until the bottles are dry. */
export function canBoost(car: NitroBottles): boolean {
  return holdsMoreThan(car, NITRO_TUNING.minToActivate);
}

/** Pours a reward into the first bottle. */
export function addBoost(car: PlayerCar, amount: number): void {
  car.boost = Math.min(1, car.boost + amount);
}

export function switchNitro(car: PlayerCar, wanted: boolean): void {
  car.boosting = wanted && (car.boosting ? holdsMoreThan(car, 0) : canBoost(car));
}

export function isBurnoutRefilling(car: PlayerCar, nitroKey: boolean): boolean {
  return car.rules.burnoutRefill && car.braking && nitroKey && car.speed < BURNOUT_REFILL.maxSpeed;
}

export function updateBottles(car: PlayerCar, dt: number, controls: boolean, burnoutRefilling: boolean): void {
  const { dualNitro, infiniteBoost } = car.rules;
  const draining = car.boosting && !infiniteBoost;
  const onSecondBottle = dualNitro && car.boost <= 0;
  const drain = NITRO_TUNING.drainPerSec * car.perf.drain * dt;

  if (draining && !onSecondBottle) car.boost -= drain;
  else if (burnoutRefilling) car.boost += (NITRO_TUNING.passiveRegen + BURNOUT_REFILL.refill) * dt;
  // A trickle into the empty first bottle would take the burn off the second one on every other step.
  else if (controls && !draining) car.boost += NITRO_TUNING.passiveRegen * dt;
  car.boost = clamp(car.boost, 0, 1);

  if (!dualNitro) return;
  if (draining && onSecondBottle) car.boost2 -= drain;
  else if (controls) car.boost2 += RACHA_TUNING.boost2PerSec * dt;
  car.boost2 = clamp(car.boost2, 0, 1);
}
