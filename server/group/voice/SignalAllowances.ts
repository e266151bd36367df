// How much one player's game may tell each of the others to set up a voice. A full room is told a lot at once, but nobody in
// it more than a connection takes: more would only keep a rival from hearing of the race.
import { Allowance } from '../../sockets/Allowance';

/** In letters: a description, the ways to its sender, and the same again when it fails. */
const FOR_EACH = { perSecond: 1000, burst: 32_000 } as const;

export class SignalAllowances {
  /** By the other's id. */
  private readonly allowances = new Map<number, Allowance>();

  take(otherId: number, now: number, letters: number): boolean {
    const allowance = this.allowances.get(otherId) ?? new Allowance(FOR_EACH);
    this.allowances.set(otherId, allowance);
    return allowance.take(now, letters);
  }
}
