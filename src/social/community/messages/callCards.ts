/** The chat's calls to a party, a queue and a convoy: each a card with the way there, for as long as it leads anywhere. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { MINUTE_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ChatMessage } from '../../chat/chatRecords';
import { cardModeName } from '../cardModes';
import { authorHtml } from './authorHtml';

registerTexts({
  'soc.cm.pCalling': 'está chamando para o grupo',
  'soc.cm.pLeft': 'vale por mais {n} min',
  'soc.cm.pEnded': 'convite encerrado',
  'soc.cm.join': 'Entrar',
  'soc.cm.yourInvite': 'Seu convite',
  'soc.cm.qInQueue': 'está na fila',
  'soc.cm.qStarted': 'Corrida começou',
  'soc.cm.qOnTrack': '{a} de {b} na pista',
  'soc.cm.qEnded': 'Convite encerrado',
  'soc.cm.joinQueue': 'Entrar na fila',
});

registerTexts({
  'soc.cb.calling': 'está montando um comboio',
  'soc.cb.free': { one: '{n} vaga', other: '{n} vagas' },
  'soc.cb.left': 'acaba em {n} min',
  'soc.cb.full': 'Comboio cheio',
  'soc.cb.go': 'Partida começou',
  'soc.cb.end': 'Comboio encerrado',
  'soc.cb.join': 'Entrar',
  'soc.cb.joinAria': 'Entrar no comboio de {nome}',
  'soc.cb.yours': 'Seu comboio',
});

interface Card {
  icon: 'party' | 'convoy';
  what: string;
  mode: string;
  /** How it stands. */
  status: string;
  /** The call still leads somewhere. */
  isOpen: boolean;
  /** The way there, or a word in its place. */
  way: HtmlValue;
}

const minutesLeft = (exp: number): number => Math.max(1, Math.ceil((exp - serverNow()) / MINUTE_MS));

/** A call that was ended ends with its own beginning, which holds on a device with a wrong clock too. */
const isRunning = (at: number, exp: number): boolean => exp > Math.max(at, serverNow());

/** Null for a message that is no call. */
export function callCardHtml(message: ChatMessage, isMine: boolean): Markup | null {
  const card = partyCard(message, isMine) ?? queueCard(message) ?? convoyCard(message, isMine);
  if (!card) return null;
  const { icon, what, mode, status, isOpen, way } = card;
  return html`<div class="cm-card ${!isOpen && 'is-off'}">
    <svg class="ico"><use href="#i-${icon}"/></svg>
    <p><button type="button" class="cm-author" data-cm="who">${authorHtml(message)}</button>
      <span>${[what, cardModeName(mode)].filter(Boolean).join(' · ')}</span><small>${status}</small></p>
    ${isOpen && way}
  </div>`;
}

function partyCard({ k, p, at }: ChatMessage, isMine: boolean): Card | null {
  if (k !== 'p' || !p) return null;
  const { mode, exp } = p;
  const isOpen = isRunning(at, exp);
  return {
    icon: 'party',
    what: tr('soc.cm.pCalling'),
    mode,
    isOpen,
    status: isOpen ? tr('soc.cm.pLeft', { n: minutesLeft(exp) }) : tr('soc.cm.pEnded'),
    way: isMine
      ? tr('soc.cm.yourInvite')
      : html`<button type="button" class="btn" data-cm="join">${tr('soc.cm.join')}</button>`,
  };
}

/** The caller too comes back to the queue by it. */
function queueCard({ k, fq, at }: ChatMessage): Card | null {
  if (k !== 'q' || !fq) return null;
  const { mode, size, n, exp, done = false } = fq;
  const isOpen = !done && isRunning(at, exp);
  const standing = isOpen ? tr('soc.cm.qOnTrack', { a: Math.min(n, size), b: size }) : tr('soc.cm.qEnded');
  return {
    icon: 'party',
    what: tr('soc.cm.qInQueue'),
    mode,
    isOpen,
    status: done ? tr('soc.cm.qStarted') : standing,
    way: html`<button type="button" class="btn" data-cm="join">${tr('soc.cm.joinQueue')}</button>`,
  };
}

function convoyCard({ k, cb, at, n: nome }: ChatMessage, isMine: boolean): Card | null {
  if (k !== 'c' || !cb) return null;
  const { mode, n, max, st, exp } = cb;
  const isOver = st === 'go' || st === 'end' || !isRunning(at, exp);
  const places = tr('soc.cb.free', { n: Math.max(0, max - n) });
  const label = tr('soc.cb.joinAria', { nome });
  return {
    icon: 'convoy',
    what: tr('soc.cb.calling'),
    mode,
    isOpen: !isOver && st !== 'full',
    status: isOver
      ? tr(st === 'go' ? 'soc.cb.go' : 'soc.cb.end')
      : st === 'full'
        ? tr('soc.cb.full')
        : `${places} · ${tr('soc.cb.left', { n: minutesLeft(exp) })}`,
    way: isMine
      ? tr('soc.cb.yours')
      : html`<button type="button" class="btn" data-cm="join" aria-label="${label}">${tr('soc.cb.join')}</button>`,
  };
}
