/** For development: a ghost that asks once in every solo run, and wants nothing from a server. */
import type { FantasmaDuel } from './FantasmaDuel';

const OFFER = { afterS: 10, ms: 15_000 } as const;

export class FantasmaDemoDriver {
  private fired = false;

  constructor(private readonly duel: FantasmaDuel) {}

  /** At every start of a run. */
  reset(): void {
    this.fired = false;
  }

  update(raceTime: number): void {
    if (this.fired || this.duel.phase !== 'idle' || raceTime < OFFER.afterS) return;
    this.fired = true;
    this.duel.onMsg({ a: 'approach', ms: OFFER.ms });
  }
}
