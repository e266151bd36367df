// The sessions that pair a streamer's game with a bridge and an overlay: one for each streamer, kept through a restart.
// Codes and bridges' tokens are known here only by their hashes; an overlay's token is signed, so that the game can show
// its link again.
import { createHmac } from 'node:crypto';
import { PAIRING_CODE_MS } from '@/site/stream/streamProtocol';
import type { BackEnd } from '../../BackEnd';
import { LEGIBLE } from '../../Random';
import { sameSecret, sha256, signingKey } from '../../secrets';
import { HOUR_MS } from '../../time/calendar';
import type { TallySnapshot } from './StreamTally';

const SID_DIGITS = 16;
const TOKEN_DIGITS = 48;
const CODE_LENGTH = 8;
/** A session that nobody uses ends after so long. */
const UNUSED_MS = 12 * HOUR_MS;

export interface SessionRow {
  accountId: number;
  sid: string;
  bridgeHash: string | null;
  tally: TallySnapshot | null;
}

export function sessionBySid({ store, clock }: BackEnd, sid: string): SessionRow | undefined {
  const since = clock.now() - UNUSED_MS;
  return store.get<SessionRow>`SELECT * FROM stream_sessions WHERE sid = ${sid} AND used_at > ${since}`;
}

/** The streamer's session id. */
export function sidOf({ store, clock }: BackEnd, accountId: number): string | undefined {
  const since = clock.now() - UNUSED_MS;
  return store.column<string>`
    SELECT sid FROM stream_sessions WHERE account_id = ${accountId} AND used_at > ${since}`[0];
}

/** Opens the session if there is none. A new code takes the place of the last one. */
export function newCode(backEnd: BackEnd, accountId: number): { code: string; codeUntil: number } {
  const { store, random, clock } = backEnd;
  const now = clock.now();
  if (!sidOf(backEnd, accountId)) {
    endSession(backEnd, accountId);
    store.insert('stream_sessions', { accountId, sid: random.hex(SID_DIGITS), usedAt: now });
  }
  const code = random.code(LEGIBLE, CODE_LENGTH);
  const codeUntil = now + PAIRING_CODE_MS;
  store.run`
    UPDATE stream_sessions SET code_hash = ${sha256(code)}, code_until = ${codeUntil}, used_at = ${now}
    WHERE account_id = ${accountId}`;
  return { code, codeUntil };
}

/** Trades a code for a bridge's token. It is good once, and ends the token of the bridge before. */
export function pairBridge({ store, random, clock }: BackEnd, code: string): { sid: string; token: string } | null {
  const sid = store.column<string>`
    SELECT sid FROM stream_sessions WHERE code_hash = ${sha256(code)} AND code_until > ${clock.now()}`[0];
  if (!sid) return null;
  const token = random.hex(TOKEN_DIGITS);
  store.run`UPDATE stream_sessions SET code_hash = NULL, bridge_hash = ${sha256(token)} WHERE sid = ${sid}`;
  return { sid, token };
}

export function isBridgeToken({ bridgeHash }: SessionRow, token: string): boolean {
  return bridgeHash !== null && sameSecret(bridgeHash, sha256(token));
}

export function overlayToken(backEnd: BackEnd, sid: string): string {
  return createHmac('sha256', signingKey(backEnd, 'overlay')).update(sid).digest('hex').slice(0, TOKEN_DIGITS);
}

export function forgetBridge({ store }: BackEnd, accountId: number): void {
  store.run`UPDATE stream_sessions SET bridge_hash = NULL, code_hash = NULL WHERE account_id = ${accountId}`;
}

export function endSession({ store }: BackEnd, accountId: number): void {
  store.run`DELETE FROM stream_sessions WHERE account_id = ${accountId}`;
}

export function saveTally({ store, clock }: BackEnd, sid: string, tally: TallySnapshot): void {
  store.run`UPDATE stream_sessions SET tally = ${tally}, used_at = ${clock.now()} WHERE sid = ${sid}`;
}

/** A daily sweep. */
export function forgetOldStreams({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM stream_sessions WHERE used_at <= ${clock.now() - UNUSED_MS}`;
}
