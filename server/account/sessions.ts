// Who is signed in where. A token is known only to its device; the store keeps its hash.
import type { BackEnd } from '../BackEnd';
import { sha256 } from '../secrets';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../time/calendar';

const SESSIONS = {
  tokenDigits: 64,
  perAccount: 10,
  /** So long after a sign-in, the player need not prove again who they are. */
  freshMs: 15 * MINUTE_MS,
  oldSessionWaitMs: DAY_MS,
  /** "Last seen" is no finer, so that reading does not mean writing. */
  seenStepMs: HOUR_MS,
  /** An ended session is remembered for longer than a device keeps a queued result. */
  endedKeptMs: DAY_MS,
} as const;

export interface Session {
  tokenHash: string;
  accountId: number;
  dev: string;
  createdAt: number;
  seenAt: number;
  /** When it was signed out. */
  endedAt: number | null;
}

/** Answers the token. The sessions that were unused longest make room. */
export function openSession({ store, clock, random }: BackEnd, accountId: number, dev: string): string {
  const token = random.hex(SESSIONS.tokenDigits);
  const now = clock.now();
  store.run`
    UPDATE sessions SET ended_at = ${now} WHERE token_hash IN (
      SELECT token_hash FROM sessions WHERE account_id = ${accountId} AND ended_at IS NULL
      ORDER BY seen_at DESC, rowid DESC LIMIT -1 OFFSET ${SESSIONS.perAccount - 1})`;
  store.insert('sessions', { tokenHash: sha256(token), accountId, dev, createdAt: now, seenAt: now });
  return token;
}

export function sessionOf({ store }: BackEnd, token: string, { endedToo = false } = {}): Session | null {
  const session = store.get<Session>`SELECT * FROM sessions WHERE token_hash = ${sha256(token)}`;
  return session && (endedToo || session.endedAt === null) ? session : null;
}

export function noteSeen({ store }: BackEnd, session: Session, now: number): void {
  if (now - session.seenAt < SESSIONS.seenStepMs) return;
  store.run`UPDATE sessions SET seen_at = ${now} WHERE token_hash = ${session.tokenHash}`;
}

export function isFresh(session: Session, now: number): boolean {
  return now - session.createdAt < SESSIONS.freshMs;
}

/** When a way to recover the account, made now, may be used: whoever found an old session open has to wait. */
export function trustedFrom(session: Session, now: number): number {
  return isFresh(session, now) ? now : now + SESSIONS.oldSessionWaitMs;
}

/** A sign-out. Results of runs that began before it may still come in under this session. */
export function endSession({ store, clock }: BackEnd, session: Session): void {
  store.run`UPDATE sessions SET ended_at = ${clock.now()} WHERE token_hash = ${session.tokenHash}`;
}

/** After a new password: the account's sessions, but for the one kept, are good for nothing any more. */
export function revokeSessions({ store }: BackEnd, accountId: number, kept?: Session): void {
  store.run`DELETE FROM sessions WHERE account_id = ${accountId} AND token_hash IS NOT ${kept?.tokenHash}`;
}

/** On any device; 0 for an account without a session. */
export function lastSeen({ store }: BackEnd, accountId: number): number {
  return store.count`SELECT MAX(seen_at) FROM sessions WHERE account_id = ${accountId}`;
}

export function forgetEndedSessions({ store, clock }: BackEnd): void {
  store.run`DELETE FROM sessions WHERE ended_at < ${clock.now() - SESSIONS.endedKeptMs}`;
}
