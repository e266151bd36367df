/**
 * Items that the server lends for a time. They join the user's owned list while they last. A clock that is set back keeps
 * nothing: the server goes by its own.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/base/durations';
import { asRecord } from '@/base/fields';
import { timeLeft } from '@/base/timeLeft';
import { registerTexts, tr } from '@/shell/text/texts';
import type { OwnedList } from './ownedItems';

registerTexts({
  'loan.endsDay': 'acaba em {n} dia',
  'loan.endsDays': 'acaba em {n} dias',
  'loan.endsHours': 'acaba em {n} h',
  'loan.endsMinutes': 'acaba em {n} min',
});

export interface LoanRecord {
  id: string;
  /** For how long it still runs, in ms from the arrival of the record. */
  left: number;
  /** Further items that are lent with it. */
  ids?: string[];
  /** 1 when it comes with a journey offer. */
  j?: number;
}

export interface Borrower {
  owned?: OwnedList;
  /** What is owned for good; `applyLoans` sets it. */
  ownedReal?: OwnedList;
  loans?: unknown;
}

interface RunningLoan {
  items: string[];
  leftMs: number;
  toldAt: number;
  journey: boolean;
}

let borrower: Borrower | null = null;
let running: RunningLoan[] = [];

function readLoan(entry: unknown): RunningLoan | null {
  const { id, left, ids, j } = asRecord(entry);
  const leftMs = Number(left);
  if (typeof id !== 'string' || !(leftMs > 0)) return null;
  const more = Array.isArray(ids) ? ids.filter((item) => typeof item === 'string') : [];
  return { items: [id, ...more], leftMs, toldAt: Date.now(), journey: j === 1 };
}

/** Adds the lent items to the user's `owned`. Answers the ms until the first loan ends, or 0 without one. */
export function applyLoans(user: Borrower): number {
  borrower = user;
  running = Array.isArray(user.loans) ? user.loans.flatMap((entry) => readLoan(entry) ?? []) : [];
  const own = user.ownedReal ?? [...(user.owned ?? [])];
  user.ownedReal = user.owned = own;
  if (running.length === 0) return 0;
  user.owned = [...new Set([...own, ...running.flatMap((loan) => loan.items)])];
  return Math.min(...running.map((loan) => loan.leftMs));
}

export function clearLoans(): void {
  borrower = null;
  running = [];
}

export function loanUser(): Borrower | null {
  return borrower;
}

function loansOf(item: string): RunningLoan[] {
  return running.filter((loan) => loan.items.includes(item));
}

/** In ms; 0 for an item that is not lent, or that is owned for good as well. */
export function loanLeft(user: Borrower | null, item: string): number {
  if (!user?.loans || user.ownedReal?.includes(item)) return 0;
  return Math.max(0, ...loansOf(item).map((loan) => timeLeft(loan.leftMs, loan.toldAt)));
}

export function loanLeftFor(item: string): number {
  return loanLeft(loanUser(), item);
}

export function isJourneyLoan(item: string): boolean {
  return loansOf(item).some((loan) => loan.journey);
}

export function ownedRealOf(user: Borrower | null): OwnedList {
  return user?.ownedReal ?? user?.owned ?? [];
}

export function loanLeftText(leftMs: number): string {
  if (leftMs < HOUR_MS) return tr('loan.endsMinutes', { n: Math.max(1, Math.ceil(leftMs / MINUTE_MS)) });
  if (leftMs < DAY_MS) return tr('loan.endsHours', { n: Math.ceil(leftMs / HOUR_MS) });
  const days = Math.ceil(leftMs / DAY_MS);
  return days === 1 ? tr('loan.endsDay', { n: days }) : tr('loan.endsDays', { n: days });
}
