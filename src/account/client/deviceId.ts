/** What the device tells the server about itself: an id of its own, and whose invitation brought it here. */
import { DAY_MS } from '@/base/durations';
import { isFiniteNumber, textOr } from '@/base/fields';
import { readRecord, readText, writeJson, writeText } from '@/base/storage';
import { NICK_LENGTH, NICK_RULE, tidyNickname } from '../nickname';

const DEVICE = { key: 'corvena.dev', shape: /^[a-z0-9]{10,32}$/, length: 12 } as const;
const REFERRAL = { key: 'corvena.ref', lifetimeMs: 30 * DAY_MS } as const;

/** Lower-case letters and digits that nobody can guess. */
export function randomId(length: number): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => (byte % 36).toString(36)).join('');
}

/** Empty until something has needed one. */
export function storedDeviceId(): string {
  const stored = readText(DEVICE.key) ?? '';
  return DEVICE.shape.test(stored) ? stored : '';
}

/** Empty when the device cannot keep one. */
export function deviceId(): string {
  const stored = storedDeviceId();
  if (stored) return stored;
  const id = randomId(DEVICE.length);
  return writeText(DEVICE.key, id) ? id : '';
}

/** Empty when the link holds no invitation. */
export function inviterIn(query: URLSearchParams): string {
  const ref = tidyNickname(query.get('ref') ?? '');
  return NICK_RULE.test(ref) ? ref : '';
}

/** Keeps the nickname of an invitation link until an account is made. */
export function captureReferral(query = new URLSearchParams(location.search)): void {
  const ref = inviterIn(query);
  if (ref) writeJson(REFERRAL.key, { ref, at: Date.now() });
}

/** However long ago. */
export function wasInvited(): boolean {
  return textOr(readRecord(REFERRAL.key).ref, NICK_LENGTH.max, '') !== '';
}

export function referralCode(): string {
  const { ref, at } = readRecord(REFERRAL.key);
  return isFiniteNumber(at) && Date.now() - at < REFERRAL.lifetimeMs ? textOr(ref, NICK_LENGTH.max, '') : '';
}
