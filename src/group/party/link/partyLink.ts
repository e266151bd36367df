/**
 * The party's socket: opened when it is needed, and restored for as long as there is a party to return to. Whatever
 * ends the party, nothing of it is left on the page or in the tab's memory.
 */
import type { RawRecord } from '@/base/fields';
import { numberOf, sentenceOf, wordOf } from '@/online/relay/frameFields';
import { relayBase } from '@/shell/buildSettings';
import { trServerPayload } from '@/shell/text/serverTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { readVoiceSignal } from '../../voice/voiceSignals';
import type { PartyClient, PartyClientFrame, PartyIdentity } from './PartyClient';
import { readPartyGo, readPartyState } from './partyRecords';
import { clearPartySession, loadPartySession, savePartySession } from './partySession';

registerTexts({
  'soc.net.partyNoServer': 'Não deu para falar com o servidor do grupo. Tente de novo.',
  'soc.net.partyFail': 'Não deu certo.',
  'soc.net.partyLeft': 'Você saiu do grupo.',
  'soc.cb.leftOf': 'Você saiu do comboio de {nome}.',
  'soc.net.partyDenied': 'Sem acesso ao online agora.',
});

const ROUTE = '?m=party';
const RETRY = { ms: [1000, 2000, 4000, 8000, 16_000], spread: 0.25 } as const;

/** What still matters when a lost line is back, and nobody would say again. */
const OUTLASTS_LOSS: readonly PartyClientFrame['t'][] = ['create', 'join', 'at', 'cancel'];

/** Sends now, or once the service has said hello. On a link that nobody wants it is dropped. */
export function send(party: PartyClient, frame: PartyClientFrame): void {
  if (party.ready && party.line.send(frame)) return;
  if (party.wantOpen && (!party.isLinkLost || OUTLASTS_LOSS.includes(frame.t))) party.pending.push(frame);
}

export function createParty(party: PartyClient): void {
  openLink(party);
  send(party, { t: 'create' });
}

export function joinParty(party: PartyClient, code: string): void {
  const kept = loadPartySession();
  openLink(party);
  send(party, { t: 'join', code, mk: kept?.code === code ? kept.mk : undefined });
}

/** Into the party to which a convoy's card in the chat leads. */
export function joinByCard(party: PartyClient, cardId: string): void {
  openLink(party);
  send(party, { t: 'join', cb: cardId });
}

/** Back into the party that this tab remembers. Answers whether there is one. */
export function resumeParty(party: PartyClient): boolean {
  const kept = loadPartySession();
  if (kept) joinParty(party, kept.code);
  return kept !== null;
}

export function leaveParty(party: PartyClient): void {
  send(party, { t: 'leave' });
  forgetParty(party);
}

/** There is no party any more, whoever has ended it. */
function forgetParty(party: PartyClient): void {
  clearPartySession();
  party.state = null;
  closeLink(party);
  party.events.onState?.(null);
}

/** Another player on this page leaves the last one's party; the same one, signed in anew, stays in it. */
export function identifyTo(party: PartyClient, identity: PartyIdentity): void {
  const { token, name, look } = party.hello;
  const isNewToken = identity.token !== token;
  const isSomebodyElse = !identity.token || (name !== '' && identity.name.toLowerCase() !== name.toLowerCase());
  const hasParty = party.inParty || party.wantOpen || loadPartySession() !== null;
  if (isNewToken && token && isSomebodyElse && hasParty) leaveParty(party);
  if (!party.line.socket) party.hello = identity;
  else if (isNewToken || identity.name !== name) {
    party.hello = identity;
    reconnect(party);
  } else party.hello = { ...identity, look };
}

function reconnect(party: PartyClient): void {
  closeLink(party);
  if (!party.code) return;
  party.isLinkLost = true;
  openLink(party);
}

function openLink(party: PartyClient): void {
  // Whoever asks for a party does not wait for the next try to get back into the last one.
  if (party.isLinkLost) party.line.close();
  party.line.open({
    address: relayBase() + ROUTE,
    retry: RETRY,
    hello: () => ({ t: 'hello', ...party.hello }),
    hear: (frame) => hear(party, trServerPayload(frame)),
    lost: () => onLost(party),
  });
}

function closeLink(party: PartyClient): void {
  party.line.close();
  party.ready = false;
  party.pending = [];
  party.isLinkLost = false;
}

function onLost(party: PartyClient): void {
  party.ready = false;
  if (party.inParty || loadPartySession()) {
    party.isLinkLost = true;
    party.events.onLink?.(true);
  } else {
    closeLink(party);
    party.events.onError?.(tr('soc.net.partyNoServer'));
  }
}

/** What the service says, by its `t`. */
const HEARD: Readonly<Record<string, (party: PartyClient, frame: RawRecord) => void>> = {
  hi: flush,
  party: adopt,
  perr: onRefused,
  // Whoever was cut off is told again how the trip went on, and may have heard it or been there.
  go({ events, pastGo }, frame) {
    const go = readPartyGo(frame);
    if (go && go.key !== pastGo) events.onGo?.(go);
  },
  gofail({ events, pastGo }, { text, key }) {
    if (!key || key !== pastGo) events.onGoFail?.(sentenceOf(text, tr('soc.net.partyFail')));
  },
  cancel: ({ events }, { by }) => events.onCancel?.(wordOf(by)),
  terms: ({ events }) => events.onTerms?.(),
  rtc({ events }, { from, data }) {
    const signal = readVoiceSignal(data);
    if (signal) events.onRtc?.(numberOf(from), signal);
  },
  kicked(party, { by, text }) {
    forgetParty(party);
    const nome = wordOf(by);
    party.events.onKicked?.(nome ? tr('soc.cb.leftOf', { nome }) : sentenceOf(text, tr('soc.net.partyLeft')));
  },
  denied(party, { text }) {
    forgetParty(party);
    party.events.onError?.(sentenceOf(text, tr('soc.net.partyDenied')));
  },
};

function hear(party: PartyClient, frame: RawRecord): void {
  const type = wordOf(frame.t);
  if (Object.hasOwn(HEARD, type)) HEARD[type](party, frame);
}

function flush(party: PartyClient): void {
  party.ready = true;
  const waiting = party.pending.splice(0);
  if (party.isLinkLost && !waiting.some(({ t }) => t === 'join' || t === 'create')) goBack(party);
  for (const frame of waiting) send(party, frame);
}

function goBack(party: PartyClient): void {
  const kept = loadPartySession();
  send(party, { t: 'join', code: party.code || kept?.code, mk: party.mk || kept?.mk });
}

function adopt(party: PartyClient, raw: RawRecord): void {
  const state = readPartyState(raw);
  party.state = state;
  if (state) {
    party.line.losses = 0;
    party.mk = wordOf(raw.mk, party.mk);
    savePartySession({ code: state.code, mk: party.mk });
    const wasLost = party.isLinkLost;
    party.isLinkLost = false;
    if (wasLost) party.events.onLink?.(false);
  } else clearPartySession();
  party.events.onState?.(state);
}

/** A party that is gone or full is not worth another try. */
function onRefused(party: PartyClient, raw: RawRecord): void {
  const code = wordOf(raw.code);
  // The card of a convoy has no code, and is never the way back.
  if ((raw.gone || raw.full) && code && loadPartySession()?.code === code) clearPartySession();
  if (!party.inParty) closeLink(party);
  // Another party was asked for while the line was lost.
  else if (party.isLinkLost) goBack(party);
  party.events.onError?.(sentenceOf(raw.text, tr('soc.net.partyFail')));
}
