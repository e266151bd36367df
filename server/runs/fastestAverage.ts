// No run can be faster on average than its car is flat out.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { perfMultipliers } from '@/cars/upgrades/driveMultipliers';
import { topSpeed } from '@/garage/performance/perfStats';
import type { BackEnd } from '../BackEnd';
import { racePerfOf } from '../garage/perfExtras';

/** In m/s. A hypercar at full power is faster still, but no run can keep that up. */
export const FASTEST_OF_ALL = 110;

/** In m/s, for a run that began then. A guest's car is stock. */
export function fastestAverage(backEnd: BackEnd, accountId: number | null, model: string, startedAt: number): number {
  if (CAR_SPECS[model]?.perf === 'hyper') return FASTEST_OF_ALL;
  const perf = accountId === null ? STOCK_PERF : racePerfOf(backEnd, accountId, model, startedAt);
  return Math.min(FASTEST_OF_ALL, topSpeed(perfMultipliers(perf)));
}
