// Who sets up a voice connection with whom: only those who are in one room or party, and only they themselves.
import { TERMS_VERSION } from '@/account/terms/terms';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import type { ServerFrame } from '../../online/frames/serverFrames';
import { strangersTo } from '../../social/blocks';
import { silencedUntil } from '../../social/staff/silences';
import type { Link } from '../../sockets/service';
import type { SignalAllowances } from './SignalAllowances';
import type { VoiceSignal } from './voiceSignals';

/** Somebody of a room or a party. */
interface End {
  /** As the others there know them. */
  id: number;
  accountId: number | null;
  /** Null while the connection is lost. */
  peer: { link: Link; voiceSignals: SignalAllowances } | null;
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
  // Only a hello is for all.
  if (to === 'all' && !('hi' in data)) return;
  const isMuzzled = offersVoice(data) && !mayTalk(backEnd, from.accountId);
  const heard = isMuzzled ? { ...data, v: 2, tx: 0 as const } : data;
  const lacksTerms = isMuzzled && 'hi' in data && !hasAccepted(backEnd, from.accountId);
  if (lacksTerms) from.peer?.link.send(JSON.stringify({ t: 'terms' } satisfies ServerFrame));

  const text = signalText(from, heard);
  const now = backEnd.clock.now();
  for (const { id, peer } of othersFor(backEnd, from, everybody)) {
    const isMeant = to === 'all' || to === id;
    if (isMeant && from.peer?.voiceSignals.take(id, now, text.length)) peer?.link.send(text, 'other');
  }
}

/** Of somebody who was silenced while talking: the others close their ears, and may still be heard by them. */
export function hushVoice(backEnd: BackEnd, from: End, everybody: Iterable<End>): void {
  const text = signalText(from, { hi: true, v: 2, tx: 0, rx: 1 });
  for (const { peer } of othersFor(backEnd, from, everybody)) peer?.link.send(text);
}

function signalText({ id }: End, data: VoiceSignal): string {
  return JSON.stringify({ t: 'rtc', from: id, data } satisfies ServerFrame);
}

function othersFor(backEnd: BackEnd, from: End, everybody: Iterable<End>): End[] {
  const strangers = from.accountId === null ? null : strangersTo(backEnd, from.accountId);
  return [...everybody].filter(
    ({ id, accountId }) => id !== from.id && !(accountId !== null && strangers?.has(accountId)),
  );
}

/** Games that tell no version always have a voice. */
function offersVoice(signal: VoiceSignal): boolean {
  return ('hi' in signal || 'sdp' in signal) && (!signal.v || signal.tx === 1);
}
