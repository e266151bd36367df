// Who has the game open, as their requests tell: pages for the online count, accounts for their friends.
import { MINUTE_MS } from '../time/calendar';

const MOST_KEPT = 10_000;
export const PAGE_LIFE_MS = 1.5 * MINUTE_MS;

class HeardLately<Key> {
  /** The one heard longest ago stands first. */
  private readonly heardAt = new Map<Key, number>();

  constructor(private readonly lifetimeMs: number) {}

  note(key: Key, now: number): void {
    this.heardAt.delete(key);
    this.heardAt.set(key, now);
    if (this.heardAt.size > MOST_KEPT) this.forgetOldest();
  }

  has(key: Key, now: number): boolean {
    return this.isLately(this.heardAt.get(key) ?? Number.NEGATIVE_INFINITY, now);
  }

  count(now: number): number {
    for (const at of this.heardAt.values()) {
      if (this.isLately(at, now)) break;
      this.forgetOldest();
    }
    return this.heardAt.size;
  }

  /** The clock may be set back. */
  private isLately(at: number, now: number): boolean {
    return Math.abs(now - at) < this.lifetimeMs;
  }

  private forgetOldest(): void {
    for (const key of this.heardAt.keys()) {
      this.heardAt.delete(key);
      return;
    }
  }
}

export class Presence {
  /** Each page asks for the online count now and then, with an id of its own. */
  readonly pages = new HeardLately<string>(PAGE_LIFE_MS);
  /** While driving alone, the game is silent for a while. */
  readonly players = new HeardLately<number>(3 * MINUTE_MS);
}
