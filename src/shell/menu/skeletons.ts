/** What a screen shows while it waits for the server, and how the content then comes in. */
import { isLaidOut } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { registerTexts, tr } from '@/shell/text/texts';
import { markEntered } from './listEntrance';
import { MOTION_EASE, motionCalm } from './motionGates';
import { whileOpening } from './screenWatch';

registerTexts({ 'ui.waiting': 'Carregando…', 'ui.again': 'Tentar de novo' });

const ENTRANCE = { items: 10, ms: 220, calmMs: 140, stepMs: 22, maxDelayMs: 160, barsAfterMs: 120 } as const;
const GROWTH = { bars: 16, ms: 560, stepMs: 40, maxDelayMs: 240, afterMs: 90, watchMs: 1500 } as const;
const RISE = { opacity: [0, 1], translate: ['0 8px', '0 0'] };
const FADE = { opacity: [0, 1] };
const GROW = { scale: ['0 1', '1 1'], transformOrigin: ['0 50%', '0 50%'] };

/** The fill of every progress bar. */
const BAR_SELECTORS = '.bar > i, [role="progressbar"] > i';

/** A bar grows once, however often its screen is painted. */
const handledBars = new WeakSet<Element>();

export function skeletonHtml(
  count = 3,
  kind: 'row' | 'card' = 'row',
  tag: 'div' | 'li' = 'div',
  label = tr('ui.waiting'),
): Markup {
  const items = Array.from(
    { length: count },
    (_, index) => html`<div class="m-sk-${kind}" style="--i:${index}"><i></i><i></i></div>`,
  );
  return html`<${tag} class="m-skel m-skel-${kind}" data-spoken><span class="m-sk-label">${label}</span>${items}</${tag}>`;
}

export function hasSkeleton(element: Element | null | undefined): boolean {
  return Boolean(element?.querySelector('.m-skel'));
}

/** For a note that says that nothing came: it gets a button that asks again, as the return of the line does by itself. */
export function offerRetry(note: Element | null, again: () => unknown): void {
  if (!note) return;
  const button = mountMarkup(html`<button type="button" class="ghost">${tr('ui.again')}</button>`, note);
  button.addEventListener('click', again);
  window.addEventListener('online', () => note.isConnected && isLaidOut(note) && again(), { once: true });
}

/** Content that takes a placeholder's place slides in; content that replaces other content is simply there. */
export function fillAfterSkeleton(element: Element | null | undefined, markup: Markup): void {
  if (!element) return;
  const near = [element, ...element.children, ...[...element.children].flatMap((child) => [...child.children])];
  const waited = near.some(({ classList }) => classList.contains('m-skel'));
  setHtml(element, markup);
  if (waited) animateEntrance(element);
}

export function animateEntrance(element: Element): void {
  if (!element.animate) return;
  const only = element.childElementCount === 1 ? element.children[0] : undefined;
  const items = [...(only && only.childElementCount > 1 ? only : element).children];
  markEntered(items);
  const calm = motionCalm();
  // All places are read before the first item moves, so the page is laid out once.
  const inView = items.filter((item) => {
    const { width, top } = screenBox(item);
    return width > 0 && top <= innerHeight;
  });
  inView.slice(0, ENTRANCE.items).forEach((item, index) => {
    const delay = calm ? 0 : Math.min(ENTRANCE.stepMs * index, ENTRANCE.maxDelayMs);
    const duration = calm ? ENTRANCE.calmMs : ENTRANCE.ms;
    item.animate(calm ? FADE : RISE, { duration, delay, easing: MOTION_EASE, fill: 'backwards' });
  });
  growBars(element, ENTRANCE.barsAfterMs);
}

export function growBars(root: Element, afterMs: number = GROWTH.afterMs): void {
  if (!root.animate || motionCalm()) return;
  let grown = 0;
  for (const bar of root.querySelectorAll(BAR_SELECTORS)) {
    if (grown === GROWTH.bars) return;
    if (handledBars.has(bar)) continue;
    handledBars.add(bar);
    const { width, top, bottom } = screenBox(bar);
    if (width === 0 || bottom < 0 || top > innerHeight) continue;
    const delay = afterMs + Math.min(GROWTH.stepMs * grown++, GROWTH.maxDelayMs);
    bar.animate(GROW, { duration: GROWTH.ms, delay, easing: MOTION_EASE, fill: 'backwards' });
  }
}

/** For a screen that has just opened: its bars grow, also those that arrive in its first moments. */
export function growBarsOnOpening(screen: Element): void {
  whileOpening(screen, GROWTH.watchMs, () => growBars(screen));
}
