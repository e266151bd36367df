// Who supports which partner, and what tells the server whom a player may want to support: a visit of the partner's
// link from the same network, unless the player said no.
import { LINK_REMEMBERED } from '@/account/creator/creatorCode';
import type { BackEnd } from '../BackEnd';
import { sha256, signingKey } from '../secrets';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import type { Closing } from '../time/closings';
import { CREATOR_RULES } from './creators';

/** The player is promised that the address is gone after this. */
const VISIT_KEPT_MS = LINK_REMEMBERED.hours * HOUR_MS;

export const SUPPORT_WAYS = ['manual', 'ip', 'link', 'pend'] as const;

export interface Support {
  creatorId: number;
  until: number;
  bonusUsed: boolean;
  pickTaken: boolean;
}

/** The account's last support of a creator, which may be over. */
export function lastSupportOf({ store }: BackEnd, accountId: number): Support | undefined {
  return store.get<Support>`SELECT * FROM supports WHERE account_id = ${accountId}`;
}

export function supportOf(backEnd: BackEnd, accountId: number): Support | undefined {
  const support = lastSupportOf(backEnd, accountId);
  return support && support.until > backEnd.clock.now() ? support : undefined;
}

export function beginSupport(
  { store, clock }: BackEnd,
  accountId: number,
  creatorId: number,
  way: (typeof SUPPORT_WAYS)[number],
): void {
  const until = clock.now() + CREATOR_RULES.linkDays * DAY_MS;
  store.run`
    INSERT OR REPLACE INTO supports (account_id, creator_id, until, way)
    VALUES (${accountId}, ${creatorId}, ${until}, ${way})`;
}

export function markPickTaken({ store }: BackEnd, accountId: number): void {
  store.run`UPDATE supports SET pick_taken = 1 WHERE account_id = ${accountId}`;
}

const addressHash = (backEnd: BackEnd, address: string) => sha256(signingKey(backEnd, 'visits') + address);

export function noteVisit(backEnd: BackEnd, address: string, creatorId: number): void {
  const { store, clock } = backEnd;
  store.run`INSERT OR REPLACE INTO creator_visits VALUES (${addressHash(backEnd, address)}, ${creatorId}, ${clock.now()})`;
}

/** The partner whose link was last opened on that network. */
export function visitedFrom(backEnd: BackEnd, address: string): number | undefined {
  return backEnd.store.column<number>`
    SELECT creator_id FROM creator_visits WHERE address_hash = ${addressHash(backEnd, address)}`[0];
}

export function decline({ store }: BackEnd, accountId: number, creatorId: number): void {
  store.run`INSERT OR IGNORE INTO declined_creators VALUES (${accountId}, ${creatorId})`;
}

export function hasDeclined({ store }: BackEnd, accountId: number, creatorId: number): boolean {
  return (
    store.count`
    SELECT COUNT(*) FROM declined_creators WHERE account_id = ${accountId} AND creator_id = ${creatorId}` > 0
  );
}

/** Its period is the moment at which old visits were found. */
export const visitExpiry: Closing = {
  what: 'creator-visits',
  due: ({ store }, now) =>
    store.count`SELECT COUNT(*) FROM creator_visits WHERE at <= ${now - VISIT_KEPT_MS}` > 0 ? [String(now)] : [],
  close({ store }, now) {
    store.run`DELETE FROM creator_visits WHERE at <= ${Number(now) - VISIT_KEPT_MS}`;
  },
};
