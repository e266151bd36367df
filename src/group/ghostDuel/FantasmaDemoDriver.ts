/** For development: a ghost that asks once in every solo run, and wants nothing from a server. */
import { DUEL } from './duelView';
import type { FantasmaDuel } from './FantasmaDuel';

const OFFERED_AFTER_S = 10;

export class FantasmaDemoDriver {
  private fired = false;

  constructor(private readonly duel: FantasmaDuel) {}

  /** At every start of a run. */
  reset(): void {
    this.fired = false;
  }

  update(raceTime: number): void {
    if (this.fired || this.duel.phase !== 'idle' || raceTime < OFFERED_AFTER_S) return;
    this.fired = true;
    this.duel.onMsg({ a: 'approach', ms: DUEL.offerMs });
  }
}
