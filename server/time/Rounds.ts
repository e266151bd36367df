/** Something that is done again and again, and asked for more often. */
export class Rounds {
  private lastAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly everyMs: number) {}

  /** Begins another round and answers true, unless the last one began too lately. */
  begin(now: number): boolean {
    // The clock may be set back.
    if (Math.abs(now - this.lastAt) < this.everyMs) return false;
    this.lastAt = now;
    return true;
  }
}
