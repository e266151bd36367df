/** What the live view makes of a frame: the drivers in their order, and whom it follows. */
import { clamp } from '@/base/maths';
import type { TvCar } from './tournamentRecords';

export interface TvRow {
  id: number;
  name: string;
  d: number;
  x: number;
  v: number;
  state: string;
}

/** The strip shows so many metres before and behind the followed driver, and the road's middle 16 m. */
const STRIP = { reachM: 300, halfRoadM: 8, halfHeight: 40, most: 40 } as const;

/** The farthest first. */
export function tvRows(cars: readonly TvCar[], nameOf: (id: number) => string): TvRow[] {
  const rows = cars.map(([id, d, x, v, state]) => ({ id, name: nameOf(id), d, x, v, state }));
  return rows.sort((a, b) => b.d - a.d);
}

export interface Dot {
  id: number;
  /** Both in per cent, along the strip and across it. */
  along: number;
  across: number;
  runs: boolean;
}

export function stripDots(rows: readonly TvRow[], followed: TvRow): Dot[] {
  const near = rows.filter(({ d }) => Math.abs(d - followed.d) <= STRIP.reachM).slice(0, STRIP.most);
  return near.map(({ id, d, x, state }) => ({
    id,
    along: 50 + ((d - followed.d) / (2 * STRIP.reachM)) * 100,
    across: 50 + (clamp(x, -STRIP.halfRoadM, STRIP.halfRoadM) / STRIP.halfRoadM) * STRIP.halfHeight,
    runs: state === 'run',
  }));
}

/** One place up or down from the followed driver, and never beyond the ends. */
export function neighbour(rows: readonly TvRow[], focus: number, step: 1 | -1): number {
  const place = Math.max(
    0,
    rows.findIndex(({ id }) => id === focus),
  );
  return rows[clamp(place + step, 0, rows.length - 1)]?.id ?? focus;
}
