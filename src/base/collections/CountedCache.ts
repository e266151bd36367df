/** Shares costly things by key. Each lives while it has users; the few left last stay, in case they are wanted again. */
import { getOrMake } from '@/base/collections/getOrMake';

export class CountedCache<Value> {
  private readonly entries = new Map<string, { value: Value; users: number }>();
  /** The keys without users, left longest ago first. */
  private readonly idle = new Set<string>();

  constructor(
    private readonly idleKept: number,
    private readonly dispose: (value: Value) => void,
  ) {}

  acquire(key: string, make: () => Value): Value {
    const entry = getOrMake(this.entries, key, () => ({ value: make(), users: 0 }));
    this.idle.delete(key);
    entry.users++;
    return entry.value;
  }

  release(key: string): void {
    const entry = this.entries.get(key);
    if (!entry || entry.users === 0 || --entry.users > 0) return;
    this.idle.add(key);
    const [oldest] = this.idle;
    if (this.idle.size > this.idleKept) this.evict(oldest);
  }

  /** False once the value has been disposed. */
  holds(key: string, value: Value): boolean {
    return this.entries.get(key)?.value === value;
  }

  private evict(key: string): void {
    const entry = this.entries.get(key);
    this.entries.delete(key);
    this.idle.delete(key);
    if (entry) this.dispose(entry.value);
  }
}
