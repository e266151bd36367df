// Who is signed in where. A token is known only to its device; the store keeps its hash.
import { FRESH_SIGN_IN, RECOVERY_WAIT } from '@/account/recovery/codeRules';
import type { BackEnd } from '../BackEnd';
import { removeSubscriptions } from '../push/pushStore';
import { sha256 } from '../secrets';
import { noteEnded } from '../sockets/endedSessions';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../time/calendar';

/** On which an account is signed in at a time. On as many sockets it reads one channel, or watches one race. */
export const MOST_DEVICES = 10;
const SESSIONS = {
  tokenDigits: 64,
  /** "Last seen" is no finer, so that reading does not mean writing. */
  seenStepMs: HOUR_MS,
  /** Ended sessions are remembered for the results that their devices still hold, and for the devices themselves. */
  endedKeptMs: 30 * DAY_MS,
  endedPerAccount: 30,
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
export function openSession(backEnd: BackEnd, accountId: number, dev: string): string {
  const { store, clock, random } = backEnd;
  const token = random.hex(SESSIONS.tokenDigits);
  const now = clock.now();
  const ended = store.run`
    UPDATE sessions SET ended_at = ${now} WHERE token_hash IN (
      SELECT token_hash FROM sessions WHERE account_id = ${accountId} AND ended_at IS NULL
      ORDER BY seen_at DESC, rowid DESC LIMIT -1 OFFSET ${MOST_DEVICES - 1})`;
  if (ended > 0) noteEnded(backEnd, accountId);
  store.run`
    DELETE FROM sessions WHERE token_hash IN (
      SELECT token_hash FROM sessions WHERE account_id = ${accountId} AND ended_at NOT NULL
      ORDER BY ended_at DESC, rowid DESC LIMIT -1 OFFSET ${SESSIONS.endedPerAccount})`;
  store.insert('sessions', { tokenHash: sha256(token), accountId, dev, createdAt: now, seenAt: now });
  return token;
}

export function sessionOf({ store }: BackEnd, token: string, { endedToo = false } = {}): Session | null {
  const session = store.get<Session>`SELECT * FROM sessions WHERE token_hash = ${sha256(token)}`;
  return session && (endedToo || session.endedAt === null) ? session : null;
}

/** On that device. A page that cannot keep an id has none. */
export function wasSignedIn({ store }: BackEnd, accountId: number, dev: string): boolean {
  return dev !== '' && store.count`SELECT COUNT(*) FROM sessions WHERE account_id = ${accountId} AND dev = ${dev}` > 0;
}

export function noteSeen({ store }: BackEnd, session: Session, now: number): void {
  if (now - session.seenAt < SESSIONS.seenStepMs) return;
  store.run`UPDATE sessions SET seen_at = ${now} WHERE token_hash = ${session.tokenHash}`;
}

export function isFresh(session: Session, now: number): boolean {
  return now - session.createdAt < FRESH_SIGN_IN.minutes * MINUTE_MS;
}

/** When a way to recover the account, made now, may be used: whoever found an old session open has to wait. */
export function trustedFrom(session: Session, now: number): number {
  return isFresh(session, now) ? now : now + RECOVERY_WAIT.hours * HOUR_MS;
}

/** A sign-out. Results of runs that began before it may still come in under this session. */
export function endSession(backEnd: BackEnd, { tokenHash, accountId }: Session): void {
  const { store, clock } = backEnd;
  store.run`UPDATE sessions SET ended_at = ${clock.now()} WHERE token_hash = ${tokenHash}`;
  noteEnded(backEnd, accountId);
}

/**
 * After a new password: the account's sessions, but for the one kept, are good for nothing any more, and their browsers
 * hear nothing more of it. The player's own subscribes again at its next start.
 */
export function revokeSessions(backEnd: BackEnd, accountId: number, kept?: Session): void {
  backEnd.store.run`DELETE FROM sessions WHERE account_id = ${accountId} AND token_hash IS NOT ${kept?.tokenHash}`;
  removeSubscriptions(backEnd, accountId);
  noteEnded(backEnd, accountId);
}

/** On any device; 0 for an account without a session. */
export function lastSeen({ store }: BackEnd, accountId: number): number {
  return store.count`SELECT MAX(seen_at) FROM sessions WHERE account_id = ${accountId}`;
}

export function forgetEndedSessions({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM sessions WHERE ended_at < ${clock.now() - SESSIONS.endedKeptMs}`;
}
