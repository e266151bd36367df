/**
 * The changes that the server has not answered yet, one entry for each car. Each is sent a moment after the last pick,
 * and again until there is an answer. Whoever keeps them learns of every change of the list, so that a closed page loses
 * none.
 */
import type { InteriorPick } from '../interior/interiorChoice';

export type InteriorsByModel = ReadonlyMap<string, InteriorPick>;

const SEND = { afterMs: 450, retryMs: 4000, slowestMs: 60_000 } as const;

export interface Change {
  /** The car went back to the factory first. */
  readonly reset: boolean;
  readonly part: InteriorPick;
}

interface Entry {
  change: Change;
  timer: ReturnType<typeof setTimeout> | undefined;
  isSending: boolean;
  retryMs: number;
}

export class UnsentPicks {
  private readonly entries = new Map<string, Entry>();

  /**
   * @param send answers whether the server has
   * @param keep gets what is waiting, by model
   */
  constructor(
    private readonly send: (model: string, change: Change) => Promise<boolean>,
    private readonly keep: (waiting: ReadonlyMap<string, Change>) => void,
  ) {}

  has(model: string): boolean {
    return this.entries.has(model);
  }

  add(model: string, part: InteriorPick): void {
    const before = this.entries.get(model)?.change;
    this.put(model, { reset: before?.reset ?? false, part: { ...before?.part, ...part } });
  }

  /** For picks that are older than any that wait here: what has been chosen since holds over them. */
  addOlder(model: string, part: InteriorPick): void {
    const since = this.entries.get(model)?.change;
    if (!since?.reset) this.put(model, { reset: false, part: { ...part, ...since?.part } });
  }

  reset(model: string): void {
    this.put(model, { reset: true, part: {} });
  }

  /** Goes on with what an earlier page could not send. */
  resume(waiting: ReadonlyMap<string, Change>): void {
    for (const [model, change] of waiting) this.put(model, change);
  }

  /** Forgets all of it, also what is on its way: the next answers are about somebody else's cars. */
  clear(): void {
    for (const { timer } of this.entries.values()) clearTimeout(timer);
    this.entries.clear();
    this.keepAll();
  }

  /** What the server has, as it will be once it knows all of this. */
  layOver(record: InteriorsByModel): Map<string, InteriorPick> {
    const result = new Map(record);
    for (const [model, { change }] of this.entries) {
      const pick = { ...(!change.reset && record.get(model)), ...change.part };
      if (Object.keys(pick).length > 0) result.set(model, pick);
      else result.delete(model);
    }
    return result;
  }

  private put(model: string, change: Change): void {
    const entry = this.entries.get(model) ?? { change, timer: undefined, isSending: false, retryMs: SEND.retryMs };
    entry.change = change;
    this.entries.set(model, entry);
    this.keepAll();
    if (!entry.isSending) this.sendAfter(SEND.afterMs, model, entry);
  }

  private keepAll(): void {
    this.keep(new Map([...this.entries].map(([model, { change }]) => [model, change])));
  }

  private sendAfter(delayMs: number, model: string, entry: Entry): void {
    clearTimeout(entry.timer);
    entry.timer = setTimeout(() => void this.deliver(model, entry), delayMs);
  }

  private async deliver(model: string, entry: Entry): Promise<void> {
    const { change } = entry;
    entry.isSending = true;
    const isAnswered = await this.send(model, change);
    entry.isSending = false;
    if (this.entries.get(model) !== entry) return;
    if (!isAnswered) {
      this.sendAfter(entry.retryMs, model, entry);
      entry.retryMs = Math.min(2 * entry.retryMs, SEND.slowestMs);
    } else if (entry.change === change) {
      this.entries.delete(model);
      this.keepAll();
    } else this.sendAfter(SEND.afterMs, model, entry);
  }
}
