/** How nitro and a burnout strain tyres, the player's and everybody else's. All is 0 to 1, but for the smoke. */
import { clamp } from '@/base/maths';

/** Speeds in m/s. Nitro spins the tyres less the faster the car is. */
const NITRO_SPIN = { goneAt: 58, over: 38, least: 0.06, marksFrom: 0.3 } as const;
const BURNOUT_SMOKE = { hold: 1.4, launch: 1.2 } as const;
/** Against the marks of a drift. */
export const STRAIGHT_MARKS = { darkness: 0.35, life: 0.5 } as const;

export function nitroSpin(speed: number): number {
  return clamp((NITRO_SPIN.goneAt - speed) / NITRO_SPIN.over, NITRO_SPIN.least, 1);
}

/** Only real wheelspin leaves rubber. */
export function nitroMarks(spin: number): number {
  return spin > NITRO_SPIN.marksFrom ? spin : 0;
}

export function burnoutSmoke(hold: number, launch: number): number {
  return Math.max(BURNOUT_SMOKE.hold * hold, BURNOUT_SMOKE.launch * launch);
}
