/** The cards of a shop pane pop up one after the other, once for each visit of the pane. */
import { screenBox } from '@/base/dom/screenBox';
import { weakStageDevice } from '@/scenery/stages/stageOptions';
import { isShown, motionCalm } from '@/shell/menu/motionGates';
import { currentShopPane } from './showcaseState';

const SHOP_CARD_SELECTOR =
  '.lj-card, .deal-mini, .coin-card, .vit-card, .rb-card, .sp-card, .lj-go, .coins-entry, .gps';
const SHOP_CARD_ANIM_MAX = 16;
/** A pane that is still empty after so many updates has no cards. */
const MOST_TRIES = 20;

const FADE = { cards: 8, from: 0.25, ms: 200, everyMs: 20 } as const;
const POP = { ms: 360, everyMs: 32, easing: 'cubic-bezier(0.2, 0.8, 0.3, 1)' } as const;
const POP_FRAMES: Keyframe[] = [
  { transform: 'translateY(10px) scale(0.92)', opacity: 0 },
  { offset: 0.62, transform: 'translateY(-2px) scale(1.025)', opacity: 1 },
  { transform: 'none', opacity: 1 },
];

let entrancePane = '';
let entranceTries = 0;

function popUp(cards: readonly HTMLElement[], list: DOMRect): void {
  let shown = 0;
  for (const card of cards) {
    const box = screenBox(card);
    const outside = box.right < list.left || box.left > list.right || box.bottom < list.top || box.top > list.bottom;
    if (!box.width || outside) continue;
    card.animate(POP_FRAMES, { duration: POP.ms, easing: POP.easing, delay: POP.everyMs * shown, fill: 'backwards' });
    if (++shown === SHOP_CARD_ANIM_MAX) return;
  }
}

function fadeUp(cards: readonly HTMLElement[]): void {
  for (const [nth, card] of cards.filter(isShown).slice(0, FADE.cards).entries()) {
    const timing = { duration: FADE.ms, easing: 'ease-out', delay: FADE.everyMs * nth, fill: 'backwards' } as const;
    card.animate([{ opacity: FADE.from }, { opacity: 1 }], timing);
  }
}

/** Answers how many cards the visible pane has, moved or not. */
export function animateShopCards(list: HTMLElement): number {
  const pane = list.querySelector('[data-pane]:not([hidden])');
  const found = [...(pane?.querySelectorAll<HTMLElement>(SHOP_CARD_SELECTOR) ?? [])];
  const cards = found.filter((card) => !card.parentElement?.closest(SHOP_CARD_SELECTOR));
  if (cards.length === 0 || motionCalm() || typeof cards[0].animate !== 'function') return cards.length;
  if (weakStageDevice()) fadeUp(cards);
  else popUp(cards, screenBox(list));
  return cards.length;
}

/** On every update of the shop: a pane that has just been opened may get its cards a little later. */
export function shopCardEntrance(shop: HTMLElement): void {
  const list = document.getElementById('shop-list');
  const pane = currentShopPane();
  if (!list || shop.classList.contains('showcase') || pane === entrancePane) return;
  if (animateShopCards(list) === 0 && ++entranceTries <= MOST_TRIES) return;
  entrancePane = pane;
  entranceTries = 0;
}

/** The next opening of the shop begins anew. */
export function forgetEntrance(): void {
  entrancePane = '';
  entranceTries = 0;
}
