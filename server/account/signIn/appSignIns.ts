// Sign-ins that were made in the phone's browser for the app. The page names a challenge; only the app knows the
// verifier whose digest that is.
import { createHash } from 'node:crypto';
import type { BackEnd } from '../../BackEnd';
import { MINUTE_MS } from '../../time/calendar';

/** One proof of who somebody is would do for any number of them. */
const KEPT = { ms: 5 * MINUTE_MS, ofAccount: 5 } as const;

interface AppSignIn {
  accountId: number;
  dev: string;
}

/** Answers false when the challenge waits for another account already. */
export function keepAppSignIn({ store, clock }: BackEnd, challenge: string, { accountId, dev }: AppSignIn): boolean {
  const now = clock.now();
  store.run`DELETE FROM app_sign_ins WHERE ends_at <= ${now} OR (challenge = ${challenge} AND account_id = ${accountId})`;
  const isKept =
    store.run`INSERT OR IGNORE INTO app_sign_ins VALUES (${challenge}, ${accountId}, ${dev}, ${now + KEPT.ms})` > 0;
  store.keepNewest(KEPT.ofAccount)`DELETE FROM app_sign_ins WHERE account_id = ${accountId}`;
  return isKept;
}

/** Gives it out once. */
export function takeAppSignIn({ store, clock }: BackEnd, verifier: string): AppSignIn | undefined {
  const challenge = createHash('sha256').update(verifier).digest('base64url');
  return store.get<AppSignIn>`
    DELETE FROM app_sign_ins WHERE challenge = ${challenge} AND ends_at > ${clock.now()} RETURNING account_id, dev`;
}
