/** The cars that a player may begin with. The page and the server read the same table. */
import { type CarPerf, type Induction, STOCK_PERF } from '@/cars/upgrades/carPerf';

export const STARTERS: readonly { readonly model: string; readonly ind: Induction }[] = [
  { model: 'quadrado', ind: 'turbo' },
  { model: 'duna', ind: 'na' },
  { model: 'stallion', ind: 'sc' },
  { model: 'aero', ind: 'turbo' },
  { model: 'falke8', ind: 'turbo' },
];

/** Null for a model that is no starter. */
export function starterInduction(model: string): Induction | null {
  return STARTERS.find((starter) => starter.model === model)?.ind ?? null;
}

/** The car with a starter's induction owned and in use. */
export function perfAsStarter(ind: Induction, perf: CarPerf = STOCK_PERF): CarPerf {
  return { ...perf, type: ind, aspOwn: [...new Set([...perf.aspOwn, ind])] };
}
