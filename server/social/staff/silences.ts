// The table of silences: who may not write in the chat, talk over the radio or by voice, or play online, and until when.
import { type ActorRole, SILENCE_KINDS } from '@/social/staff/staffRecords';
import type { BackEnd } from '../../BackEnd';
import type { Actor } from './ranks';

/** What a player can be kept from: "online" is a suspension. */
const BARRED = [...SILENCE_KINDS, 'online'] as const;
export type Barred = (typeof BARRED)[number];

/** The end of a silence that lasts until it is lifted: a date that a game can still show. */
const FOR_GOOD = Date.UTC(9999, 0);

export interface Silence {
  kind: Barred;
  /** Null when it has no end. */
  until: number | null;
  at: number;
  byId: number | null;
  role: ActorRole;
}

/** Null when there is none, or it is over. */
export function silenceOf({ store, clock }: BackEnd, accountId: number, kind: Barred): Silence | null {
  const silence = store.get<Silence>`
    SELECT kind, until, at, by_id, role FROM silences WHERE account_id = ${accountId} AND kind = ${kind}`;
  return silence && endOf(silence) > clock.now() ? silence : null;
}

/** All that run. */
export function silencesOf(backEnd: BackEnd, accountId: number): Silence[] {
  return BARRED.flatMap((kind) => silenceOf(backEnd, accountId, kind) ?? []);
}

export const endOf = ({ until }: Pick<Silence, 'until'>): number => until ?? FOR_GOOD;

/** Until when the account is silenced, or 0 when it is not. */
export function silencedUntil(backEnd: BackEnd, accountId: number, kind: Barred): number {
  const silence = silenceOf(backEnd, accountId, kind);
  return silence ? endOf(silence) : 0;
}

export function isSuspended(backEnd: BackEnd, accountId: number | null): boolean {
  return accountId !== null && silencedUntil(backEnd, accountId, 'online') > 0;
}

/** Those who are suspended at the moment. */
export function suspendedIds({ store, clock }: BackEnd): number[] {
  return store.column`SELECT account_id FROM silences WHERE kind = 'online' AND until > ${clock.now()}`;
}

/** In the place of the one that was running. */
export function setSilence(
  { store, clock }: BackEnd,
  accountId: number,
  by: Actor,
  { kind, until, reason, at = clock.now() }: Pick<Silence, 'kind' | 'until'> & { reason: string; at?: number },
): void {
  store.run`DELETE FROM silences WHERE account_id = ${accountId} AND kind = ${kind}`;
  store.insert('silences', { accountId, kind, until, at, byId: by.id, reason, role: by.role });
}

/** The silence stays that of whoever gave it, who may have meant less: `shortenSilence` goes back to that. */
export function prolongSilence({ store }: BackEnd, accountId: number, kind: Barred, until: number): void {
  store.run`
    UPDATE silences SET until = ${until}, given_until = coalesce(given_until, until)
    WHERE account_id = ${accountId} AND kind = ${kind} AND until < ${until}`;
}

/** What has prolonged it counts no more, but for what still asks for it until then. Answers whether that changes its end. */
export function shortenSilence({ store }: BackEnd, accountId: number, kind: Barred, until: number): boolean {
  const changed = store.run`
    UPDATE silences SET until = max(given_until, ${until})
    WHERE account_id = ${accountId} AND kind = ${kind} AND until > max(given_until, ${until})`;
  return changed > 0;
}

export function endSilence({ store }: BackEnd, accountId: number, kind: Barred): void {
  store.run`DELETE FROM silences WHERE account_id = ${accountId} AND kind = ${kind}`;
}
