// Who sets up a voice connection with whom: only those who are in one room or party, and only they themselves.
import { TERMS_VERSION } from '@/account/terms/terms';
import { accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import type { VoiceSignal } from './voiceSignals';

/** Somebody of a room or a party. */
interface End {
  /** As the others there know them. */
  id: number;
  accountId: number | null;
  send(frame: { t: 'rtc'; from: number; data: VoiceSignal } | { t: 'terms' }): void;
}

/** Nobody talks before accepting the terms. A guest's acceptance is kept on the guest's device. */
export function mayTalk(backEnd: BackEnd, accountId: number | null): boolean {
  return accountId === null || accountById(backEnd, accountId)?.terms === TERMS_VERSION;
}

/**
 * Whoever may not talk still listens: their games connect, but their voice is announced to nobody, and no game plays a
 * voice that was not announced.
 */
export function passSignal(
  backEnd: BackEnd,
  from: End,
  everybody: Iterable<End>,
  { to, data }: { to: number | 'all'; data: VoiceSignal },
): void {
  const isMuzzled = offersVoice(data) && !mayTalk(backEnd, from.accountId);
  const heard = isMuzzled ? { ...data, v: 2, tx: 0 as const } : data;
  if (isMuzzled && 'hi' in data) from.send({ t: 'terms' });
  for (const other of everybody) {
    if (other.id !== from.id && (to === 'all' || to === other.id)) other.send({ t: 'rtc', from: from.id, data: heard });
  }
}

/** Games that tell no version always have a voice. */
function offersVoice(signal: VoiceSignal): boolean {
  return ('hi' in signal || 'sdp' in signal) && (!signal.v || signal.tx === 1);
}
