/** The detail at which cars are built, as chosen in the graphics options. */
import { setTrafficTier } from '@/cars/traffic/trafficLod';
import { AS_IS } from './asIsModels';
import type { CarTier } from './builtCar';

export type CarDetail = Exclude<CarTier, 'micro'>;

let detail: CarDetail = 'high';

export function carDetail(): CarDetail {
  return detail;
}

export function setCarDetail(tier: CarDetail): void {
  detail = tier;
  setTrafficTier(tier);
}

/** What the player's lighter race copy is built at; null when the car is light enough already. */
export function raceSpec(model: string): { lod: CarTier; density: CarTier } | null {
  if (AS_IS.has(model)) return carDetail() === 'high' ? { lod: 'mid', density: 'mid' } : null;
  return carDetail() === 'low' ? null : { lod: 'mid', density: 'low' };
}

/** The tier of every detailed car but the player's. */
export function otherCarLod(): CarTier {
  return detail === 'high' ? 'mid' : 'low';
}

/** Their shells are coarser still, except where a body is only right at its own density. */
export function otherCarDensity(model: string): CarTier | undefined {
  if (AS_IS.has(model)) return undefined;
  return detail === 'high' ? 'low' : 'micro';
}
