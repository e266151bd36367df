// Counts what happened lately under a key (an address, a name), so that floods and guessing can be slowed down.
import type { Clock } from '../time/Clock';
import { MINUTE_MS } from '../time/calendar';
import { sharesOf } from './callerAddress';
import type { Refusal } from './reasons';

export interface Limit {
  max: number;
  perMs: number;
  /** Beyond `max` comes a wait of a minute, and of twice as long after each further one, up to this. */
  longestWaitMs?: number;
  /** It is an address that is counted. The stand-ins lift that: whoever tries the game has several players behind one. */
  ofAddress?: true;
}

/** What is counted under a key, and how much of it may be. */
export type Count = readonly [key: string, limit: Limit];

/** Where a wrong guess at a secret is counted. */
export interface Misses {
  /** Of the one who guesses: an account, or the networks of an address. */
  own: readonly Count[];
  /** Of all together who guess there. It holds only for whoever has missed, or a few could shut everybody out. */
  ofAll: Count | null;
}

/** The counts of something done from an address: one for each network that it belongs to, the narrowest first. */
export function countsFrom(address: string, limit: Limit, keyOf: (network: string) => string): Count[] {
  return sharesOf(address, limit.max).map(([network, max]) => [keyOf(network), { ...limit, max }]);
}

/** Spent by one miss: then the limit of all holds too. */
function firstMisses({ own, ofAll }: Misses): Count[] {
  if (!ofAll) return [];
  const [place, { perMs }] = ofAll;
  return own.map(([key]) => [`${place}, ${key}`, { max: 1, perMs }]);
}

function countsOf(misses: Misses): Count[] {
  return [...misses.own, ...(misses.ofAll ? [misses.ofAll] : []), ...firstMisses(misses)];
}

/** Beyond this the keys that were quiet longest are forgotten, so that a flood cannot fill the memory. */
const MOST_KEYS = 100_000;

export class Tally {
  /** Key → the times at which it was counted; the key counted longest ago stands first. */
  private readonly times = new Map<string, number[]>();
  /** Guesses that are being checked. */
  private readonly checks = new Set<Promise<unknown>>();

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

  addAll(counts: readonly Count[]): void {
    for (const [key, { perMs }] of counts) this.add(key, perMs);
  }

  /** How long until the key may be counted again; 0 when it may be now. */
  waitMs(key: string, { max, perMs, longestWaitMs, ofAddress }: Limit): number {
    const times = this.recent(key, perMs);
    if (times.length < max || (ofAddress && this.liftsByAddress)) return 0;
    const freeAt =
      longestWaitMs === undefined
        ? times[times.length - max] + perMs
        : times[times.length - 1] + Math.min(MINUTE_MS * 2 ** (times.length - max), longestWaitMs);
    return Math.max(0, freeAt - this.clock.now());
  }

  isSpent(key: string, limit: Limit): boolean {
    return this.waitMs(key, limit) > 0;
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

  /** The same for something done from an address, in each of its networks: a customer of IPv6 has thousands. */
  takeFrom(address: string, limit: Limit, what: string): boolean {
    const counts = countsFrom(address, limit, (network) => `${what} ${network}`);
    if (this.isAnySpent(counts)) return false;
    this.addAll(counts);
    return true;
  }

  /** How long whoever guesses there has to wait; 0 when they may guess now. */
  guessWaitMs(misses: Misses): number {
    return Math.max(...this.countsHolding(misses).map((count) => this.waitMs(...count)));
  }

  addMiss(misses: Misses): void {
    this.addAll(countsOf(misses));
  }

  /**
   * Checks a guess at a secret. The check answers something false for a wrong one, and only those are counted. At the edge
   * of a limit a guess first waits for those that are being checked: many at once are not free, and whoever is right is
   * never turned away for them. So whoever calls this lets only a few in at a time.
   * @param whenSpent makes the refusal that is thrown after too many wrong ones
   */
  async guess<Verdict>(
    misses: Misses,
    check: () => Promise<Verdict>,
    whenSpent: (waitMs: number) => Refusal,
  ): Promise<Verdict> {
    if (this.guessWaitMs(misses) === 0 && this.isAtEdge(misses)) await Promise.allSettled(this.checks);
    const waitMs = this.guessWaitMs(misses);
    if (waitMs > 0) throw whenSpent(waitMs);
    const verdict = check();
    this.checks.add(verdict);
    try {
      if (!(await verdict)) this.addMiss(misses);
      return verdict;
    } finally {
      this.checks.delete(verdict);
    }
  }

  private countsHolding(misses: Misses): readonly Count[] {
    const { own, ofAll } = misses;
    return ofAll && this.isAnySpent(firstMisses(misses)) ? [...own, ofAll] : own;
  }

  /** Whether those that are being checked could use a limit up. */
  private isAtEdge(misses: Misses): boolean {
    const { size } = this.checks;
    return size > 0 && countsOf(misses).some(([key, { max, perMs }]) => this.recent(key, perMs).length + size >= max);
  }

  /** Takes back the last counts: tries that turned out to be honest. */
  giveBack(key: string, count: number): void {
    const times = this.times.get(key);
    times?.splice(Math.max(0, times.length - count));
  }

  forget(key: string): void {
    this.times.delete(key);
  }
}
