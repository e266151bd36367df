/**
 * The page's side of the summary's backdrop: what the panel covers, and the spacer that keeps room for the car in it.
 */
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import type { ScreenRect } from './resultFraming';

const SPACER_CLASS = 'go-palco';
const SPACER = { leastWindowPx: 740, share: 0.17, wantedFromPx: 110, wantedToPx: 170, leastPx: 64 } as const;
const NO_COLOUR = /^(transparent|rgba\(0, 0, 0, 0\)|)$/;

const pixels = (length: string): number => Number.parseFloat(length) || 0;

/** A bare line of text covers only its letters, however wide its box is. */
function coveredBox(element: Element, style: CSSStyleDeclaration): DOMRect {
  const isBare =
    element.tagName !== 'BUTTON' && pixels(style.borderTopWidth) === 0 && NO_COLOUR.test(style.backgroundColor);
  if (isBare) {
    const contents = document.createRange();
    contents.selectNodeContents(element);
    const text = screenBox(contents);
    if (text.width > 0 && text.height > 0) return text;
  }
  return screenBox(element);
}

export function coveredRects(panel: Element): ScreenRect[] {
  return [...panel.children].flatMap((child) => {
    if (child.classList.contains(SPACER_CLASS)) return [];
    const style = getComputedStyle(child);
    if (style.display === 'contents') return coveredRects(child);
    const { left, top, width, height } = coveredBox(child, style);
    return width > 0 && height > 0 ? [{ x: left, y: top, w: width, h: height }] : [];
  });
}

/** Only a tall upright window has height to spare for one. */
export function addSpacer(panel: HTMLElement): HTMLElement | null {
  if (innerWidth > innerHeight || innerHeight < SPACER.leastWindowPx) return null;
  const spacer = panel.appendChild(document.createElement('div'));
  spacer.className = SPACER_CLASS;
  spacer.setAttribute('aria-hidden', 'true');
  fitSpacer(spacer);
  return spacer;
}

export function fitSpacer(spacer: HTMLElement): void {
  const panel = spacer.parentElement;
  const screen = panel?.parentElement;
  if (!panel || !screen) return;
  // A hidden spacer would not tell how far the layout lets it stretch.
  spacer.hidden = false;
  const { paddingTop, paddingBottom } = getComputedStyle(screen);
  const available =
    screen.clientHeight - pixels(paddingTop) - pixels(paddingBottom) - (panel.offsetHeight - spacer.offsetHeight);
  const wanted = clamp(SPACER.share * innerHeight, SPACER.wantedFromPx, SPACER.wantedToPx);
  const height = Math.round(Math.min(wanted, available));
  spacer.hidden = height < SPACER.leastPx;
  spacer.style.height = `${spacer.hidden ? 0 : height}px`;
}
