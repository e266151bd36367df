/** A cache of bounded size that forgets the entry used longest ago. */
export class LruMap<Key, Value> {
  /** A `Map` keeps insertion order, so its first key is always the oldest. */
  private readonly entries = new Map<Key, Value>();

  /** `onEvict` gets each value that is pushed out, for caches whose values must be released. */
  constructor(
    private readonly max: number,
    private readonly onEvict?: (value: Value) => void,
  ) {}

  get size(): number {
    return this.entries.size;
  }

  /** A hit becomes the newest entry. */
  get(key: Key): Value | undefined {
    const value = this.entries.get(key);
    if (value !== undefined) this.makeNewest(key, value);
    return value;
  }

  set(key: Key, value: Value): void {
    this.makeNewest(key, value);
    if (this.entries.size <= this.max) return;
    const [[oldestKey, oldest]] = this.entries;
    this.entries.delete(oldestKey);
    this.onEvict?.(oldest);
  }

  /** Hands an entry over to the caller, and forgets it. */
  take(key: Key): Value | undefined {
    const value = this.entries.get(key);
    this.entries.delete(key);
    return value;
  }

  private makeNewest(key: Key, value: Value): void {
    this.entries.delete(key);
    this.entries.set(key, value);
  }
}
