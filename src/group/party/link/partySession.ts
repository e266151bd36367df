/** What a tab remembers of its party, so that a reload leads back into it. It also proves that the place is this player's. */
import { MINUTE_MS } from '@/base/durations';
import { asRecord, isFiniteNumber } from '@/base/fields';
import { readSessionJson, removeSessionKey, writeSessionText } from '@/base/storage';
import { PARTY_CODE } from '../partyCode';

const KEY = 'corvena.party';
const GOOD_FOR_MS = 30 * MINUTE_MS;
const MEMBER_KEY = /^[0-9a-f]{16}$/;

export interface PartySession {
  code: string;
  /** The key of the player's place in the party. */
  mk: string;
}

export function savePartySession({ code, mk }: PartySession): void {
  writeSessionText(KEY, JSON.stringify({ code, mk, at: Date.now() }));
}

export function loadPartySession(): PartySession | null {
  const { code, mk, at } = asRecord(readSessionJson(KEY));
  if (typeof code !== 'string' || typeof mk !== 'string' || !isFiniteNumber(at)) return null;
  return PARTY_CODE.test(code) && MEMBER_KEY.test(mk) && Date.now() - at <= GOOD_FOR_MS ? { code, mk } : null;
}

export function clearPartySession(): void {
  removeSessionKey(KEY);
}
