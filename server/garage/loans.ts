// Items that are lent for a time. They end by the server's clock, and never join what is owned for good.
import type { LoanRecord } from '@/cars/owned/itemLoans';
import type { BackEnd } from '../BackEnd';

interface Loan {
  items: string[];
  endsAt: number;
  /** The loan comes with a journey offer. */
  journey: boolean;
}

export function lend({ store, clock }: BackEnd, accountId: number, items: string[], forMs: number, journey = false) {
  store.insert('loans', { accountId, items, endsAt: clock.now() + forMs, journey });
}

function runningLoans({ store }: BackEnd, accountId: number, now: number): Loan[] {
  return store.all<Loan>`SELECT * FROM loans WHERE account_id = ${accountId} AND ends_at > ${now} ORDER BY id`;
}

export function lentItems(backEnd: BackEnd, accountId: number): string[] {
  return runningLoans(backEnd, accountId, backEnd.clock.now()).flatMap((loan) => loan.items);
}

/** As the user record carries them. */
export function loansOf(backEnd: BackEnd, accountId: number): LoanRecord[] {
  const now = backEnd.clock.now();
  return runningLoans(backEnd, accountId, now).map(({ items: [id, ...ids], endsAt, journey }) => ({
    id,
    left: endsAt - now,
    ...(ids.length > 0 && { ids }),
    ...(journey && { j: 1 }),
  }));
}

export function forgetEndedLoans({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM loans WHERE ends_at <= ${clock.now()}`;
}
