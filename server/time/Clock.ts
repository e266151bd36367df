// The one clock of the back end: the real time plus a stored offset, so that a day's end, a season or a wait can be
// tried on any date.
import type { Store } from '../store/Store';
import { storedValue, storeValue } from '../store/storedValues';

const OFFSET = 'clockOffset';

export class Clock {
  constructor(
    private readonly store: Store,
    private readonly realTime: () => number,
  ) {}

  get offsetMs(): number {
    return storedValue<number>(this.store, OFFSET) ?? 0;
  }

  set offsetMs(offsetMs: number) {
    storeValue(this.store, OFFSET, Math.round(offsetMs));
  }

  now(): number {
    return this.realTime() + this.offsetMs;
  }

  /** Sets the clock, which runs on from there. */
  set(time: number): void {
    this.offsetMs = time - this.realTime();
  }
}
