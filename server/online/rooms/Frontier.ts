// How far a free-roam road has been driven, as the relay saw it. Everybody starts behind the leader, so a made-up distance
// would take them all along. The store knows it too: whoever comes back to a room that is gone keeps the distance, and
// nobody takes their word for it.
import type { BackEnd } from '../../BackEnd';
import { FASTEST_CAR } from '../../runs/fastestCar';
import { DAY_MS, MINUTE_MS, SECOND_MS } from '../../time/calendar';

/** A game drives on without a line until the device notices, which can take a quarter of an hour, and finds its way back. */
const LONGEST_ALONE_MS = 16 * MINUTE_MS;
/** How far beyond the leader a car may turn up: what a stalled line held back comes all at once. */
const AHEAD_M = metresIn(MINUTE_MS);
/** How far a car may turn up on a road that nobody has driven. */
const AHEAD_AT_FIRST_M = 1000;
/** Some come only to hang up. */
const MOST_LOST = 500;
/** A computer may sleep for weeks on the road, and its game drives on from there. */
const REMEMBERED_MS = 30 * DAY_MS;

/** How far a road was driven, or a car had come, when it was last seen. */
interface Sighting {
  metres: number;
  at: number;
}

/** The clock may be set back. */
function metresIn(ms: number): number {
  return (FASTEST_CAR * Math.min(Math.abs(ms), LONGEST_ALONE_MS)) / SECOND_MS;
}

export class Frontier {
  private metres: number;
  /** Where a car can honestly be by now. */
  private reach = AHEAD_AT_FIRST_M;
  /** Cars whose line was lost. Their games drive on. */
  private lost: Sighting[];

  /** @param before how far the road was driven, if it is brought back. All who were on it then are lost. */
  constructor(
    private at: number,
    before?: Sighting,
  ) {
    this.metres = before?.metres ?? 0;
    this.lost = before ? [before] : [];
  }

  get driven(): Sighting {
    return { metres: this.metres, at: this.at };
  }

  noteLost(car: Sighting): void {
    const lately = this.lost.filter(({ at }) => car.at - at < LONGEST_ALONE_MS);
    this.lost = [...lately, car].slice(-MOST_LOST);
  }

  /** Somebody is back who may have been any of the lost. */
  welcomeBack(now: number): void {
    this.reach = Math.max(this.reach, ...this.lost.map(({ metres, at }) => metres + metresIn(now - at)));
  }

  /** Answers whether a car can have got there. */
  admits(d: number, now: number): boolean {
    // What was granted to somebody on the way back stays theirs, however far the others are behind.
    this.reach = Math.max(this.reach, Math.min(this.reach + metresIn(now - this.at), this.metres + AHEAD_M));
    this.at = now;
    if (d > this.reach) return false;
    this.metres = Math.max(this.metres, d);
    return true;
  }
}

export function rememberFrontier({ store }: BackEnd, seed: number, { driven: { metres, at } }: Frontier): void {
  store.run`
    INSERT INTO driven_roads (seed, metres, at) VALUES (${seed}, ${metres}, ${at})
    ON CONFLICT DO UPDATE SET metres = MAX(metres, excluded.metres), at = excluded.at`;
}

/** How far the road of that seed was driven lately. */
export function drivenOn({ store }: BackEnd, seed: number): Sighting | undefined {
  return store.get<Sighting>`SELECT metres, at FROM driven_roads WHERE seed = ${seed}`;
}

export function forgetOldRoads({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM driven_roads WHERE at < ${clock.now() - REMEMBERED_MS}`;
}
