/** The search for a match: who has come so far, and whether they want to wait for more. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { modeName } from '../modeTexts';
import type { RoomPrefs } from '../screens/roomPrefs';
import '../screens/onlineTexts';

export interface Search {
  /** Players in the queue, the own one included. */
  n: number;
  size: number;
  /** How many of them have confirmed to start with those present, and whether this player has. */
  ready: number;
  meReady: boolean;
  mode: RoomPrefs['mode'];
  /** In place of the usual line, for a private room. */
  text?: string;
}

const SMALL_SLOTS_FROM = 9;

interface Ways {
  /** Into the bar at the top of the page. */
  canMinimize: boolean;
  /** Into the global chat, to call others. */
  canCall: boolean;
}

export function paintSearch(search: Search, { canMinimize, canCall }: Ways): void {
  const { size, meReady, mode, text } = search;
  const n = Math.max(1, search.n);
  const isFree = mode === 'free';
  const waiting = tr('online.searchText', { mode: modeName(mode) });

  setText(elById('mp-count'), isFree ? tr('online.joining') : tr('online.count', { n, size }));
  setText(elById('mp-search-text'), text ?? (isFree ? tr('online.connecting') : waiting));
  const slots = elById('mp-slots');
  slots.classList.toggle('many', size >= SMALL_SLOTS_FROM);
  setHtml(slots, html`${Array.from({ length: size }, (_, index) => slotHtml(index < n))}`);

  const readyButton = elById('mp-ready');
  readyButton.classList.toggle('on', meReady);
  readyButton.ariaPressed = String(meReady);
  setText(readyButton, tr(meReady ? 'online.readyOn' : 'online.readyOff'));
  setText(elById('mp-ready-text'), n === 1 ? tr('online.readySolo') : tr('online.readyN', { ready: search.ready, n }));
  for (const id of ['mp-ready', 'mp-ready-text']) setShown(elById(id), !isFree);
  setShown(elById('mp-min'), !isFree && canMinimize);
  setShown(elById('mp-call-global'), !isFree && canCall);
}

const slotHtml = (isTaken: boolean) => html`<li class="${isTaken && 'on'}">${icon('car')}</li>`;
