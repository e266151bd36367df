/** The first time that a screen opens, the items of its lists come in one after the other. */
import { screenBox } from '@/base/dom/screenBox';
import { MOTION_EASE, motionCalm, raceHudLive } from './motionGates';
import { whileOpening } from './screenWatch';

// biome-ignore format: a list of selectors reads better in rows
const LIST_ITEM = [
  '#mail-list', '#shop-list', '.car-grid', '.deal-grid', '.market-grid', '.pass-missions > ul', '.p2-list > ul',
  '.track-cols', '#rank-list', '#fr-list', '#mproom-list', '#mode-list', '#preset-list', '.gift-list', '.news-list',
  '.gfx-opts', '.set-column',
].map((list) => `${list} > *`).join();
const ENTRANCE = { mostItems: 12, stepMs: 12, maxDelayMs: 60, ms: 190, calmMs: 160, watchMs: 700 } as const;
const RISE = { opacity: [0, 1], translate: ['0 10px', '0 0'] };
const FADE = { opacity: [0, 1] };

const visited = new WeakSet<Element>();
/** A list that showed a single item may have shown only its placeholder, and gets another turn. */
const enteredLists = new WeakSet<Element>();

/** These come in by themselves. */
export function markEntered(items: readonly Element[]): void {
  for (const item of items) visited.add(item);
}

export function enterLists(screen: Element): void {
  if (!screen.animate) return;
  whileOpening(screen, ENTRANCE.watchMs, () => {
    if (!raceHudLive()) start(pickItems(screen));
  });
}

/** Every place is read before the first item moves, so the page is laid out once. */
function pickItems(screen: Element): Element[] {
  const picked: Element[] = [];
  for (const item of screen.querySelectorAll(LIST_ITEM)) {
    if (visited.has(item)) continue;
    visited.add(item);
    if (picked.length === ENTRANCE.mostItems || enteredLists.has(item.parentElement ?? item)) continue;
    if (!picked.some((outer) => outer.contains(item)) && isInView(item)) picked.push(item);
  }
  return picked;
}

function isInView(item: Element): boolean {
  const { width, top, bottom, left, right } = screenBox(item);
  return width > 0 && bottom >= 0 && top <= innerHeight && right >= 0 && left <= innerWidth;
}

function start(items: readonly Element[]): void {
  const [frames, duration] = motionCalm() ? [FADE, ENTRANCE.calmMs] : [RISE, ENTRANCE.ms];
  items.forEach((item, index) => {
    const delay = Math.min(ENTRANCE.stepMs * index, ENTRANCE.maxDelayMs);
    item.animate(frames, { duration, delay, easing: MOTION_EASE, fill: 'backwards' });
    const list = item.parentElement;
    if (list && items.some((other) => other !== item && other.parentElement === list)) enteredLists.add(list);
  });
}
