// Who sets up a voice connection with whom: only those who are in one room or party, and only they themselves.
import { TERMS_VERSION } from '@/account/terms/terms';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { strangersTo } from '../../social/blocks';
import { silencedUntil } from '../../social/staff/silences';
import type { VoiceSignal } from './voiceSignals';

/** Somebody of a room or a party. */
interface End {
  /** As the others there know them. */
  id: number;
  accountId: number | null;
  send(frame: { t: 'rtc'; from: number; data: VoiceSignal } | { t: 'terms' }): void;
}

/** Nobody talks before accepting the terms. A guest's acceptance is kept on the guest's device. */
function hasAccepted(backEnd: BackEnd, accountId: number | null): boolean {
  return accountId === null || findAccountById(backEnd, accountId)?.terms === TERMS_VERSION;
}

/** Nor while the staff has silenced them. */
export function mayTalk(backEnd: BackEnd, accountId: number | null): boolean {
  const isSilenced = accountId !== null && silencedUntil(backEnd, accountId, 'voz') > 0;
  return !isSilenced && hasAccepted(backEnd, accountId);
}

/**
 * Whoever may not talk still listens: their games connect, but their voice is announced to nobody, and no game plays a
 * voice that was not announced. Nothing passes between two of whom one has blocked the other.
 */
export function passSignal(
  backEnd: BackEnd,
  from: End,
  everybody: Iterable<End>,
  { to, data }: { to: number | 'all'; data: VoiceSignal },
): void {
  const isMuzzled = offersVoice(data) && !mayTalk(backEnd, from.accountId);
  const heard = isMuzzled ? { ...data, v: 2, tx: 0 as const } : data;
  if (isMuzzled && 'hi' in data && !hasAccepted(backEnd, from.accountId)) from.send({ t: 'terms' });
  const strangers = from.accountId === null ? null : strangersTo(backEnd, from.accountId);
  for (const other of everybody) {
    const isMeant = other.id !== from.id && (to === 'all' || to === other.id);
    const isStranger = other.accountId !== null && strangers?.has(other.accountId);
    if (isMeant && !isStranger) other.send({ t: 'rtc', from: from.id, data: heard });
  }
}

/** Of somebody who was silenced while talking: the others close their ears, and may still be heard by them. */
export function hushVoice(backEnd: BackEnd, from: End, everybody: Iterable<End>): void {
  passSignal(backEnd, from, everybody, { to: 'all', data: { hi: true, v: 2, tx: 0, rx: 1 } });
}

/** Games that tell no version always have a voice. */
function offersVoice(signal: VoiceSignal): boolean {
  return ('hi' in signal || 'sdp' in signal) && (!signal.v || signal.tx === 1);
}
