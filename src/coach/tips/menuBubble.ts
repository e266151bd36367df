/** The speech bubble of the lobby: which buttons it points at, and where it stands so as to stay on the screen. */
import { elById, setShown } from '@/base/dom/elements';
import { type Markup, setHtml } from '@/base/dom/html';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import type { TextEnd } from '@/shell/text/texts';

export interface MenuTip {
  id: TextEnd<'dica.'>;
  /** Finished races. */
  after: number;
  /** The id of the button. A tip whose button is not in the page is passed over. */
  anchor: string;
  guestsOnly?: boolean;
}

/** Tried in this order. */
export const MENU_TIPS: readonly MenuTip[] = [
  { id: 'm-online', after: 1, anchor: 'btn-multiplayer' },
  { id: 'm-garage', after: 1, anchor: 'btn-garage' },
  { id: 'm-settings', after: 1, anchor: 'btn-settings' },
  { id: 'm-pass', after: 2, anchor: 'btn-pass' },
  { id: 'm-chase', after: 3, anchor: 'btn-start' },
  { id: 'm-account', after: 3, anchor: 'btn-account', guestsOnly: true },
  { id: 'm-music', after: 4, anchor: 'btn-music' },
  { id: 'm-shop', after: 5, anchor: 'btn-shop' },
];

const PX = { widest: 300, sideMargin: 12, endMargin: 8, gap: 10, roomBelow: 12, arrowInset: 18 } as const;

export function showBubble(text: Markup, anchor: HTMLElement): void {
  setHtml(elById('tip-bubble-text'), text);
  setShown(elById('tip-bubble'), true);
  anchor.classList.add('tip-target');
  placeBubble();
  addEventListener('resize', followAnchor);
}

export function hideBubble(): void {
  setShown(elById('tip-bubble'), false);
  document.querySelector('.tip-target')?.classList.remove('tip-target');
  removeEventListener('resize', followAnchor);
}

/** A phone was turned. The lobby lays itself out first. */
function followAnchor(): void {
  requestAnimationFrame(placeBubble);
}

function placeBubble(): void {
  const target = document.querySelector('.tip-target');
  if (!target) return;
  const anchor = screenBox(target);
  const bubble = elById('tip-bubble');
  const width = Math.min(PX.widest, innerWidth - 2 * PX.sideMargin);
  bubble.style.width = `${width}px`;
  const height = bubble.offsetHeight;
  const centre = anchor.left + anchor.width / 2;
  const left = clamp(centre - width / 2, PX.sideMargin, innerWidth - width - PX.sideMargin);
  const below = anchor.bottom + PX.roomBelow + height < floorUnder(anchor, left, width);
  bubble.style.left = `${left}px`;
  bubble.style.top = `${Math.max(PX.endMargin, below ? anchor.bottom + PX.gap : anchor.top - height - PX.gap)}px`;
  bubble.style.setProperty('--arrow-x', `${clamp(centre - left, PX.arrowInset, width - PX.arrowInset)}px`);
  bubble.classList.toggle('from-below', !below);
}

/** The bubble never lies on "Jogar": a thumb on its way to the next race would switch the tips off. */
function floorUnder(anchor: DOMRect, left: number, width: number): number {
  const play = screenBox(elById('btn-start'));
  const inTheWay = play.top >= anchor.bottom && play.left < left + width && play.right > left;
  return inTheWay ? play.top : innerHeight - PX.endMargin;
}
