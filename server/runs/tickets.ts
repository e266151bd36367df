// A run's ticket says who started it and when. It is signed, so the store learns of a ticket only when something is done
// with it; of the newest one of each account it keeps the time.
import { createHmac } from 'node:crypto';
import { TICKET_LIFE_MS } from '@/account/runs/runRules';
import type { BackEnd } from '../BackEnd';
import { ticketSeed } from '../live/legend/terrorStretches';
import { sameSecret, signingKey } from '../secrets';
import { MINUTE_MS } from '../time/calendar';

const RANDOM_DIGITS = 16;
const SIGNATURE_DIGITS = 32;
const GUEST_MARK = 'g';
/** How far to either side of a run its neighbours are counted. */
const AROUND_MS = 10 * MINUTE_MS;

/** An account, or the device of a guest. */
export type Holder = { accountId: number; dev: null } | { accountId: null; dev: string };

export interface Ticket {
  id: string;
  /** Of a guest's ticket, the first account that presented it. */
  accountId: number | null;
  dev: string | null;
  issuedAt: number;
  /** How far the run is known to have lasted. */
  endsAt: number;
  revives: number;
  reported: boolean;
  scored: boolean;
}

export const asAccount = (accountId: number): Holder => ({ accountId, dev: null });
export const asGuest = (dev: string): Holder => ({ accountId: null, dev });

function signed(backEnd: BackEnd, fields: readonly (string | number)[]): string {
  const text = fields.join('.');
  const signature = createHmac('sha256', signingKey(backEnd, 'tickets')).update(text).digest('hex');
  return `${text}.${signature.slice(0, SIGNATURE_DIGITS)}`;
}

export function issueTicket(backEnd: BackEnd, { accountId, dev }: Holder): string {
  const issuedAt = Math.floor(backEnd.clock.now());
  if (accountId !== null) backEnd.store.run`INSERT OR REPLACE INTO newest_tickets VALUES (${accountId}, ${issuedAt})`;
  const id = ticketSeed(backEnd, RANDOM_DIGITS, accountId, issuedAt);
  return signed(backEnd, [issuedAt, accountId ?? GUEST_MARK + dev, id]);
}

export function newestTicketAt({ store }: BackEnd, accountId: number): number | null {
  return store.column<number>`SELECT issued_at FROM newest_tickets WHERE account_id = ${accountId}`[0] ?? null;
}

/** Null for any text that this server has not signed. */
export function readTicket(backEnd: BackEnd, text: string): Ticket | null {
  const [issued = '', holder = '', id = ''] = text.split('.');
  if (!sameSecret(text, signed(backEnd, [issued, holder, id]))) return null;
  const known = backEnd.store.get<Ticket>`SELECT * FROM run_tickets WHERE id = ${id}`;
  if (known) return known;
  const issuedAt = Number(issued);
  const owner = holder.startsWith(GUEST_MARK) ? asGuest(holder.slice(1)) : asAccount(Number(holder));
  return { id, ...owner, issuedAt, endsAt: issuedAt, revives: 0, reported: false, scored: false };
}

export function saveTicket({ store }: BackEnd, ticket: Ticket): void {
  const { id, accountId, dev, issuedAt, endsAt, revives, reported, scored } = ticket;
  store.run`
    INSERT OR REPLACE INTO run_tickets
    VALUES (${id}, ${accountId}, ${dev}, ${issuedAt}, ${endsAt}, ${revives}, ${reported}, ${scored})`;
}

/** The longest time that the ticket's run shares with another run of the same holder. */
export function longestOverlapMs({ store }: BackEnd, { accountId, dev }: Holder, ticket: Ticket): number {
  const { id, issuedAt, endsAt } = ticket;
  return store.count`
    SELECT MAX(MIN(ends_at, ${endsAt}) - MAX(issued_at, ${issuedAt})) FROM run_tickets
    WHERE (account_id = ${accountId} OR dev = ${dev}) AND ends_at > ${issuedAt} AND id <> ${id}`;
}

/** By how much this run and its neighbours together outlast the time from their first start to their last end. */
export function overbookedMs({ store }: BackEnd, { accountId, dev }: Holder, ticket: Ticket): number {
  const { id, issuedAt, endsAt } = ticket;
  return store.count`
    SELECT SUM(ends_at - issued_at) - (MAX(ends_at) - MIN(issued_at)) FROM (
      SELECT issued_at, ends_at FROM run_tickets
      WHERE (account_id = ${accountId} OR dev = ${dev}) AND id <> ${id}
        AND ends_at > ${issuedAt - AROUND_MS} AND issued_at < ${endsAt + AROUND_MS}
      UNION ALL SELECT ${issuedAt}, ${endsAt})`;
}

/** These runs ended too long ago to be neighbours of one whose ticket is still good. */
export function forgetOldTickets({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM run_tickets WHERE ends_at < ${clock.now() - TICKET_LIFE_MS - AROUND_MS}`;
}
