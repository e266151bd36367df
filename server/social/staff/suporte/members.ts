// The volunteers of Support, from their invitation on. The role rests while its member is silenced or suspended.
import type { SuporteState } from '@/social/staff/staffRecords';
import type { BackEnd } from '../../../BackEnd';
import { INVITATION_MS } from '../measureLetters';
import { silencesOf } from '../silences';
import { termsVersion } from './terms';

interface Member {
  accountId: number;
  /** The version of the terms that was accepted; null while the invitation waits. */
  terms: number | null;
}

/** With those whose invitation still stands. */
export const members = ({ store, clock }: BackEnd): Member[] =>
  store.all`
    SELECT account_id, terms FROM support_members
    WHERE terms IS NOT NULL OR invited_at > ${clock.now() - INVITATION_MS} ORDER BY invited_at`;

function memberOf({ store, clock }: BackEnd, accountId: number): Member | undefined {
  return store.get`
    SELECT account_id, terms FROM support_members
    WHERE account_id = ${accountId} AND (terms IS NOT NULL OR invited_at > ${clock.now() - INVITATION_MS})`;
}

/** Who has accepted any terms is of Support, also while the role rests. */
export const isMember = (backEnd: BackEnd, accountId: number): boolean =>
  typeof memberOf(backEnd, accountId)?.terms === 'number';

export function supportState(backEnd: BackEnd, accountId: number): SuporteState {
  const member = memberOf(backEnd, accountId);
  if (!member) return 'none';
  if (member.terms === null) return 'invited';
  if (member.terms !== termsVersion(backEnd)) return 'reaccept';
  return silencesOf(backEnd, accountId).length > 0 ? 'paused' : 'active';
}

export function invite({ store, clock }: BackEnd, accountId: number): void {
  store.run`INSERT OR REPLACE INTO support_members VALUES (${accountId}, ${clock.now()}, NULL)`;
}

export function acceptTerms(backEnd: BackEnd, accountId: number): void {
  backEnd.store.run`
    UPDATE support_members SET terms = ${termsVersion(backEnd)} WHERE account_id = ${accountId}`;
}

/** Answers whether they were in it, or invited. */
export function endMembership({ store }: BackEnd, accountId: number): boolean {
  return store.run`DELETE FROM support_members WHERE account_id = ${accountId}` > 0;
}
