// The e-mail address that can recover an account, and how far a change of it has come.
import type { BackEnd } from '../../BackEnd';

interface RecoveryMail {
  /** Confirmed by a code. */
  email: string | null;
  /** Its owner wants news of the game. */
  news: boolean;
  /** An address that was sent a code, and what its owner said about news. */
  pendingEmail: string | null;
  pendingNews: boolean;
  /** Until when another address may take the place of the confirmed one. */
  changeOpen: number;
  /** When the address leaves the account without a code from its mailbox. */
  rmWaitUntil: number | null;
}

export const NO_RECOVERY_MAIL: RecoveryMail = {
  email: null,
  news: false,
  pendingEmail: null,
  pendingNews: false,
  changeOpen: 0,
  rmWaitUntil: null,
};

/** An address whose wait is over is gone from that moment, whether or not its row has been swept. */
export function recoveryMailOf({ store, clock }: BackEnd, accountId: number): RecoveryMail {
  const kept = store.get<RecoveryMail>`
    SELECT email, news, pending_email, pending_news, change_open, rm_wait_until FROM recovery_mail
    WHERE account_id = ${accountId} AND (rm_wait_until IS NULL OR rm_wait_until > ${clock.now()})`;
  return kept ?? NO_RECOVERY_MAIL;
}

export function updateRecoveryMail(backEnd: BackEnd, accountId: number, changes: Partial<RecoveryMail>): void {
  const { store } = backEnd;
  const next = { ...recoveryMailOf(backEnd, accountId), ...changes };
  store.run`DELETE FROM recovery_mail WHERE account_id = ${accountId}`;
  if (next.email || next.pendingEmail) store.insert('recovery_mail', { accountId, ...next });
}

export function isAddressTaken({ store, clock }: BackEnd, email: string): boolean {
  store.run`DELETE FROM recovery_mail WHERE email = ${email} AND rm_wait_until <= ${clock.now()}`;
  return store.count`SELECT COUNT(*) FROM recovery_mail WHERE email = ${email}` > 0;
}

export function forgetRemovedAddresses({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM recovery_mail WHERE rm_wait_until <= ${clock.now()}`;
}
