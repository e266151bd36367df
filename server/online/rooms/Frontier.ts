// How far a free-roam road has been driven, as the relay saw it. Everybody starts behind the leader, so a made-up distance
// would take them all along. The store knows it too: whoever comes back to a room that is gone keeps the distance, and
// nobody takes their word for it.
import type { BackEnd } from '../../BackEnd';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { FASTEST_CAR } from '../race/Racer';

/** A phone that slept comes back later than one whose line was cut. */
const REMEMBERED_MS = HOUR_MS;
/** In metres, how far beyond the leader a car may turn up: its game drives on while the line is cut. */
const AHEAD = (FASTEST_CAR * MINUTE_MS) / SECOND_MS;
/** In metres, how far a car may turn up on a road that nobody has driven. */
const AHEAD_AT_FIRST = 1000;

export class Frontier {
  private metres = 0;
  /** Where a car can honestly be by now. */
  private reach = AHEAD_AT_FIRST;

  constructor(private seenAt: number) {}

  get driven(): number {
    return this.metres;
  }

  /** Somebody comes from a road that was driven so far, and goes on from there. */
  takeOver(metres: number): void {
    if (metres <= this.metres) return;
    this.metres = metres;
    this.reach = metres + AHEAD;
  }

  /** Answers whether a car can have got there. */
  admits(d: number, now: number): boolean {
    // The clock may be set back.
    const grown = (FASTEST_CAR * Math.abs(now - this.seenAt)) / SECOND_MS;
    this.reach = Math.min(this.reach + grown, this.metres + AHEAD);
    this.seenAt = now;
    if (d > this.reach) return false;
    this.metres = Math.max(this.metres, d);
    return true;
  }
}

export function rememberFrontiers(
  { store, clock }: BackEnd,
  rooms: Iterable<{ seed: number; frontier: Frontier }>,
): void {
  const now = clock.now();
  store.transaction(() => {
    store.run`DELETE FROM driven_roads WHERE ABS(${now} - at) > ${REMEMBERED_MS}`;
    for (const { seed, frontier } of rooms) {
      store.run`
        INSERT INTO driven_roads VALUES (${seed}, ${frontier.driven}, ${now})
        ON CONFLICT DO UPDATE SET metres = MAX(metres, excluded.metres), at = excluded.at`;
    }
  });
}

/** How far the road of that seed was driven lately. */
export function drivenOn({ store }: BackEnd, seed: number | undefined): number {
  return store.count`SELECT metres FROM driven_roads WHERE seed = ${seed}`;
}
