// The tuning of each of an account's cars.
import { type CarPerf, normalizePerf } from '@/cars/upgrades/carPerf';
import type { BackEnd } from '../BackEnd';

/** By model; stock cars are left out. */
export function perfByModel({ store }: BackEnd, accountId: number): Record<string, CarPerf> {
  const rows = store.all<{ model: string; perf: CarPerf }>`SELECT * FROM car_perf WHERE account_id = ${accountId}`;
  return Object.fromEntries(rows.map(({ model, perf }) => [model, perf]));
}

export function carPerfOf({ store }: BackEnd, accountId: number, model: string): CarPerf {
  const row = store.get<{ perf: unknown }>`SELECT * FROM car_perf WHERE account_id = ${accountId} AND model = ${model}`;
  return normalizePerf(row?.perf);
}

export function setCarPerf({ store }: BackEnd, accountId: number, model: string, perf: CarPerf): void {
  store.run`INSERT OR REPLACE INTO car_perf VALUES (${accountId}, ${model}, ${perf})`;
}
