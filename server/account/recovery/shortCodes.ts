// Codes that are good for minutes: six digits by e-mail, or a long one from support. Six digits could be found from
// a plain hash in no time, so they are kept like passwords, and each bears only a few tries. Nobody guesses a long one.
import { MAIL_CODE, SUPPORT_CODE } from '@/account/recovery/codeRules';
import type { BackEnd } from '../../BackEnd';
import { type Caller, type Compare, hashPassword } from '../../secrets';
import { MINUTE_MS } from '../../time/calendar';
import type { Account } from '../accounts';
import { bareCode, hashOfLongCode, isRecoveryCode, longCode } from './recoveryCodes';

const MOST_TRIES = 5;
const DIGITS = '0123456789';

/** `reset` and `support` replace a password; `verify` confirms an address; `remove` and `change` let go of one. */
export type CodePurpose = 'reset' | 'support' | 'verify' | 'remove' | 'change';

export interface NewCode {
  code: string;
  hash: string;
}

export async function newMailCode(caller: Caller): Promise<NewCode> {
  const code = caller.backEnd.random.code(DIGITS, MAIL_CODE.digits);
  return { code, hash: await hashPassword(caller, code) };
}

/** Whether what was typed looks like a code from an e-mail, not like a long one. */
export function isMailCode(typed: string): boolean {
  const code = bareCode(typed);
  return code.length === MAIL_CODE.digits && [...code].every((letter) => DIGITS.includes(letter));
}

/** For a player whose claim to the account support has checked. */
export function issueSupportCode(backEnd: BackEnd, accountId: number): string {
  const code = longCode(backEnd);
  keepCode(backEnd, accountId, 'support', hashOfLongCode(accountId, code));
  return code;
}

/** Whether a long code that somebody typed opens the account: one of the player's own, or support's. */
export function isLongCode(backEnd: BackEnd, account: Account | null, typed: string): boolean {
  if (!account) return false;
  const fromSupport = backEnd.store.count`
    SELECT COUNT(*) FROM short_codes
    WHERE account_id = ${account.id} AND purpose = 'support' AND code_hash = ${hashOfLongCode(account.id, typed)}
      AND ends_at > ${backEnd.clock.now()}`;
  return fromSupport > 0 || isRecoveryCode(backEnd, account.id, typed);
}

/** Replaces the account's earlier code of that purpose. */
export function keepCode({ store, clock }: BackEnd, accountId: number, purpose: CodePurpose, hash: string): void {
  const endsAt = clock.now() + (purpose === 'support' ? SUPPORT_CODE : MAIL_CODE).minutes * MINUTE_MS;
  store.run`INSERT OR REPLACE INTO short_codes VALUES (${accountId}, ${purpose}, ${hash}, ${endsAt}, 0)`;
}

export function codeWaits({ store, clock }: BackEnd, accountId: number, purpose: CodePurpose): boolean {
  const waiting = store.count`
    SELECT COUNT(*) FROM short_codes WHERE account_id = ${accountId} AND purpose = ${purpose} AND ends_at > ${clock.now()}`;
  return waiting > 0;
}

/**
 * Counts a try and checks it, taking as long without an account or a code as with them. Answers what `spendCode` needs,
 * or null.
 */
export async function tryMailCode(
  { store, clock }: BackEnd,
  accountId: number | null,
  purpose: CodePurpose,
  typed: string,
  matches: Compare,
): Promise<string | null> {
  const [hash] = store.column<string>`
    UPDATE short_codes SET tries = tries + 1
    WHERE account_id = ${accountId} AND purpose = ${purpose} AND ends_at > ${clock.now()} AND tries < ${MOST_TRIES}
    RETURNING code_hash`;
  return (await matches(bareCode(typed), hash)) ? hash : null;
}

/** Of two requests with the same right code, only one gets true. */
export function spendCode({ store }: BackEnd, accountId: number, hash: string | null): boolean {
  return store.run`DELETE FROM short_codes WHERE account_id = ${accountId} AND code_hash = ${hash}` > 0;
}

export function dropCodes({ store }: BackEnd, accountId: number, ...purposes: CodePurpose[]): void {
  for (const purpose of purposes)
    store.run`DELETE FROM short_codes WHERE account_id = ${accountId} AND purpose = ${purpose}`;
}
