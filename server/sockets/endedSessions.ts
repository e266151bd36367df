// A session ends by a sign-out, a new password, one device too many, or with its account, and its open sockets with it.
import type { BackEnd } from '../BackEnd';
import { SECOND_MS } from '../time/calendar';

/** A page that signs out by itself leaves what it was in, or goes on there as a guest, within moments. */
const GRACE_MS = 5 * SECOND_MS;

export function noteEnded({ endedSessions, clock }: BackEnd, accountId: number): void {
  endedSessions.set(accountId, clock.now());
}

/** Whose sockets are to be tested now. Each account is named once. */
export function endedAccounts({ endedSessions, clock }: BackEnd): number[] {
  // The clock may be set back.
  const due = [...endedSessions].filter(([, endedAt]) => Math.abs(clock.now() - endedAt) >= GRACE_MS);
  for (const [accountId] of due) endedSessions.delete(accountId);
  return due.map(([accountId]) => accountId);
}
