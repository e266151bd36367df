/**
 * Keeps long names and translations inside their chips and cards. A label with `data-fit` shrinks until it fits, down
 * to that many pixels, and then takes more lines if its style clamps them.
 */
import { screenBox } from '@/base/dom/screenBox';
import { once } from '@/base/loading/once';

const FIT = { leastPx: 10, assumedPx: 14, mostSteps: 20, mostLines: 4 } as const;
/** Tall letters reach past their line by about this much of the font's size without being cut off. */
const TOLERATED_HEIGHT = 0.3;
const LINE_CLAMP = '-webkit-line-clamp';
const BADGES = '.dev-selo, .cv-count';

/** The content width at which each label was last fitted. Fitting changes only its height, so that cannot loop. */
const fittedWidths = new WeakMap<Element, number>();

const sizeWatcher = once(
  () =>
    new ResizeObserver((entries) => {
      const resized = entries.filter(({ target, contentRect }) => {
        const [before, now] = [fittedWidths.get(target), Math.round(contentRect.width)];
        fittedWidths.set(target, now);
        return now !== before;
      });
      refitTexts(resized.map(({ target }) => target as HTMLElement));
    }),
);

const fontSizeOf = (label: Element): number => Number.parseFloat(getComputedStyle(label).fontSize) || FIT.assumedPx;
const labelsIn = (container: Element): HTMLElement[] => [...container.querySelectorAll<HTMLElement>('[data-fit]')];

export function textOverflows(label: HTMLElement, sizePx = fontSizeOf(label)): boolean {
  if (label.scrollWidth > label.clientWidth) return true;
  return label.scrollHeight - label.clientHeight > Math.max(1, TOLERATED_HEIGHT * sizePx);
}

function clearFit({ style }: HTMLElement): void {
  style.removeProperty('font-size');
  style.removeProperty(LINE_CLAMP);
}

export function fitText(label: HTMLElement): void {
  clearFit(label);
  if (label.clientWidth === 0) return;
  const showBadges = hideBadges(label);
  const leastPx = Number(label.dataset.fit) || FIT.leastPx;
  let sizePx = fontSizeOf(label);
  for (let step = 0; step < FIT.mostSteps && sizePx > leastPx && textOverflows(label, sizePx); step++) {
    sizePx = Math.max(leastPx, sizePx - 1);
    label.style.fontSize = `${sizePx}px`;
  }
  let lines = Number(getComputedStyle(label).getPropertyValue(LINE_CLAMP));
  while (lines > 0 && lines < FIT.mostLines && textOverflows(label, sizePx)) {
    label.style.setProperty(LINE_CLAMP, String(++lines));
  }
  showBadges();
}

/** A badge on a corner sticks out on purpose. Answers the function that brings them back. */
function hideBadges(label: HTMLElement): () => void {
  const isBadge = (child: Element): child is HTMLElement =>
    child.matches(BADGES) || ['absolute', 'fixed'].includes(getComputedStyle(child).position);
  const hidden = [...label.children].filter(isBadge).map(({ style }) => ({ style, display: style.display }));
  for (const { style } of hidden) style.display = 'none';
  return () => {
    for (const { style, display } of hidden) style.display = display;
  };
}

/** All are cleared before any is measured, so that the labels that fit cost one layout together. */
export function refitTexts(labels: readonly HTMLElement[]): void {
  labels.forEach(clearFit);
  labels.filter((label) => label.clientWidth > 0 && textOverflows(label)).forEach(fitText);
}

function contentWidth(label: HTMLElement): number {
  const { paddingLeft, paddingRight, borderLeftWidth, borderRightWidth } = getComputedStyle(label);
  const edges = [paddingLeft, paddingRight, borderLeftWidth, borderRightWidth];
  const outerPx = screenBox(label).width;
  return Math.round(edges.reduce((width, edge) => width - (Number.parseFloat(edge) || 0), outerPx));
}

/** Fits the labels now, and again when the fonts arrive or a label's width changes. */
export function fitTexts(container: Element): void {
  const labels = labelsIn(container);
  refitTexts(labels);
  if (document.fonts?.status === 'loading') void document.fonts.ready.then(() => refitTexts(labelsIn(container)));
  if (typeof ResizeObserver !== 'function') return;
  for (const label of labels) {
    if (label.clientWidth > 0 && !fittedWidths.has(label)) fittedWidths.set(label, contentWidth(label));
    sizeWatcher().observe(label);
  }
}

/** `fitTexts` for a container that is drawn again and again. Call it once: it follows the changes by itself. */
export function autoFitTexts(container: Element, selector: string, leastPx: number): void {
  let isDue = false;
  const fitAll = (): void => {
    isDue = false;
    for (const label of container.querySelectorAll<HTMLElement>(selector)) label.dataset.fit ??= String(leastPx);
    fitTexts(container);
  };
  fitAll();
  // A translation rewrites a text in place, without touching the children.
  new MutationObserver(() => {
    if (!isDue) requestAnimationFrame(fitAll);
    isDue = true;
  }).observe(container, { childList: true, characterData: true, subtree: true });
}
