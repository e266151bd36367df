// Counts what happened lately under a key (an address, a name), so that floods and guessing can be slowed down.
import type { Clock } from '../time/Clock';

export interface Limit {
  max: number;
  perMs: number;
  /** It is an address that is counted. The stand-ins lift that: whoever tries the game has several players behind one. */
  ofAddress?: true;
}

/** What is counted under a key, and how much of it may be. */
export type Count = readonly [key: string, limit: Limit];

/** Beyond this the keys that were quiet longest are forgotten, so that a flood cannot fill the memory. */
const MOST_KEYS = 100_000;

export class Tally {
  /** Key → the times at which it was counted; the key counted longest ago stands first. */
  private readonly times = new Map<string, number[]>();

  constructor(
    private readonly clock: Clock,
    private readonly liftsByAddress: boolean,
  ) {}

  /** When the key was counted within the last span of time, oldest first. */
  recent(key: string, spanMs: number): number[] {
    const now = this.clock.now();
    return (this.times.get(key) ?? []).filter((at) => at <= now && now - at < spanMs);
  }

  add(key: string, spanMs: number): void {
    const times = [...this.recent(key, spanMs), this.clock.now()];
    this.times.delete(key);
    this.times.set(key, times);
    if (this.times.size > MOST_KEYS) this.times.delete(this.times.keys().next().value ?? '');
  }

  isSpent(key: string, { max, perMs, ofAddress }: Limit): boolean {
    return !(ofAddress && this.liftsByAddress) && this.recent(key, perMs).length >= max;
  }

  isAnySpent(counts: readonly Count[]): boolean {
    return counts.some(([key, limit]) => this.isSpent(key, limit));
  }

  /** Counts one more and answers true, unless the limit is spent. */
  take(key: string, limit: Limit): boolean {
    if (this.isSpent(key, limit)) return false;
    this.add(key, limit.perMs);
    return true;
  }

  /** How long until the key may be counted again; 0 when it may be now. */
  waitMs(key: string, limit: Limit): number {
    if (!this.isSpent(key, limit)) return 0;
    const { max, perMs } = limit;
    return (this.recent(key, perMs).at(-max) ?? 0) + perMs - this.clock.now();
  }

  /**
   * Checks a guess at a secret; the check answers something false for a wrong one. The guess counts as wrong from before
   * the check until it is known to be right, or many at once would all be free.
   */
  async guess<Verdict>(counts: readonly Count[], check: () => Promise<Verdict>): Promise<Verdict> {
    for (const [key, { perMs }] of counts) this.add(key, perMs);
    let isWrong = false;
    try {
      const verdict = await check();
      isWrong = !verdict;
      return verdict;
    } finally {
      if (!isWrong) for (const [key] of counts) this.giveBack(key);
    }
  }

  /** Takes back the last count: a try that turned out right. */
  giveBack(key: string): void {
    this.times.get(key)?.pop();
  }

  forget(key: string): void {
    this.times.delete(key);
  }
}
