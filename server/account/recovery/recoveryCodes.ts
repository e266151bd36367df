// The set of codes that a player keeps somewhere safe. Each replaces a forgotten password once.
import type { BackEnd } from '../../BackEnd';
import { LEGIBLE } from '../../Random';
import { sha256 } from '../../secrets';

const CODES_IN_A_SET = 8;

/** "K7PQ-2MXA-9RTE", which has 59 bits. */
export function longCode({ random }: BackEnd): string {
  return [0, 1, 2].map(() => random.code(LEGIBLE, 4)).join('-');
}

/** A code as it is compared, however it was typed. */
export function bareCode(typed: string): string {
  return typed.toUpperCase().replace(/[^A-Z0-9]/g, '');
}

export const hashOfLongCode = (accountId: number, code: string) => sha256(`${accountId}:${bareCode(code)}`);

/** Replaces the account's set. The codes are in the clear in this answer, and nowhere else. */
export function makeRecoveryCodes(backEnd: BackEnd, accountId: number, validFrom: number) {
  const { store, clock } = backEnd;
  const madeAt = clock.now();
  const codes = Array.from({ length: CODES_IN_A_SET }, () => longCode(backEnd));
  dropRecoveryCodes(backEnd, accountId);
  for (const code of codes)
    store.insert('recovery_codes', { accountId, codeHash: hashOfLongCode(accountId, code), madeAt, validFrom });
  return { codes, codesFrom: validFrom };
}

export function dropRecoveryCodes({ store }: BackEnd, accountId: number): void {
  store.run`DELETE FROM recovery_codes WHERE account_id = ${accountId}`;
}

/** Whether it is an unused code of the account that is valid by now. */
export function isRecoveryCode({ store, clock }: BackEnd, accountId: number, typed: string): boolean {
  const fitting = store.count`
    SELECT COUNT(*) FROM recovery_codes
    WHERE account_id = ${accountId} AND code_hash = ${hashOfLongCode(accountId, typed)} AND used_at IS NULL
      AND valid_from <= ${clock.now()}`;
  return fitting > 0;
}

/** Answers whether it could be used. */
export function spendRecoveryCode(backEnd: BackEnd, accountId: number, typed: string): boolean {
  if (!isRecoveryCode(backEnd, accountId, typed)) return false;
  backEnd.store.run`
    UPDATE recovery_codes SET used_at = ${backEnd.clock.now()}
    WHERE account_id = ${accountId} AND code_hash = ${hashOfLongCode(accountId, typed)}`;
  return true;
}

export function recoveryCodeCounts({ store }: BackEnd, accountId: number) {
  const unused = store.column<number>`
    SELECT made_at FROM recovery_codes WHERE account_id = ${accountId} AND used_at IS NULL`;
  return { codesLeft: unused.length, codesTotal: CODES_IN_A_SET, codesAt: unused.at(0) ?? 0 };
}
