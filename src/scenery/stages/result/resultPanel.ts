/** The page's side of the summary's backdrop: what the panel covers of it. */
import { screenBox } from '@/base/dom/screenBox';
import type { ScreenRect } from './resultFraming';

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

/** The panel's children. One without a box of its own stands for the children that it holds. */
export function coveringParts(panel: Element): Element[] {
  return [...panel.children].flatMap((child) =>
    getComputedStyle(child).display === 'contents' ? coveringParts(child) : child,
  );
}

export function coveredRects(panel: Element): ScreenRect[] {
  return coveringParts(panel).flatMap((part) => {
    const { left, top, width, height } = coveredBox(part, getComputedStyle(part));
    return width > 0 && height > 0 ? [{ x: left, y: top, w: width, h: height }] : [];
  });
}
