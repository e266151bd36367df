// The pit of one room of the meet: who is there, on which place, and for which trial they wait.
import type { MeetTrial } from '@/group/meet/meetRecords';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import type { Entrant, Player } from '../../online/Player';
import { isEligible } from './meetBests';

export interface Guest {
  accountId: number;
  entrant: Entrant;
  /** The place in the pit. */
  slot: number;
  dev: string;
  elig: boolean;
  /** When the connection was lost, while it is. */
  lostAt: number | null;
  /** The trial for which they wait, and since when. */
  prova: MeetTrial | '';
  since: number;
  /** Calls in a row that they did not answer. */
  missed: number;
}

export class Pit {
  /** By account. */
  private readonly byAccount = new Map<number, Guest>();

  constructor(private readonly backEnd: BackEnd) {}

  get size(): number {
    return this.byAccount.size;
  }

  get guests(): Guest[] {
    return [...this.byAccount.values()];
  }

  guest(accountId: number): Guest | undefined {
    return this.byAccount.get(accountId);
  }

  guestOf(player: Player): Guest | undefined {
    return this.guests.find(({ entrant }) => entrant.player === player);
  }

  hasDevice(dev: string, accountId: number): boolean {
    return dev !== '' && this.guests.some((guest) => guest.dev === dev && guest.accountId !== accountId);
  }

  /** Whoever comes back finds their place, their turn in the queue, and a call that has gone out to them. */
  enter(entrant: Entrant, account: Account, dev: string): void {
    const { id: accountId } = account;
    const elig = isEligible(this.backEnd, account);
    const known = this.byAccount.get(accountId) ?? { slot: this.freeSlot(), prova: '', since: 0, missed: 0 };
    this.byAccount.set(accountId, Object.assign(known, { accountId, entrant, dev, elig, lostAt: null }));
  }

  leave(accountId: number): void {
    this.byAccount.delete(accountId);
  }

  /** Whoever has waited longest comes first. */
  get waiting(): Guest[] {
    return this.guests.filter(({ prova }) => prova).sort((a, b) => a.since - b.since);
  }

  private freeSlot(): number {
    const taken = new Set(this.guests.map(({ slot }) => slot));
    let slot = 0;
    while (taken.has(slot)) slot++;
    return slot;
  }
}
