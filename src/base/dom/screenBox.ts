/**
 * Where things stand on the screen. Under CSS `zoom`, as on the HUD and in the lobby, browsers measure in two ways: new
 * ones in the screen's pixels, older Safaris and Chromes in the element's own. Whoever measures asks here instead, and
 * always gets the screen's.
 */

const PROBE_PX = 10;

let measuresOwnPixels: boolean | undefined;

/** Asks the browser itself, once: its name would not tell. */
function probe(): boolean {
  const element = document.createElement('i');
  element.style.cssText = `position:fixed;visibility:hidden;width:${PROBE_PX}px;height:1px;zoom:2`;
  document.documentElement.append(element);
  const { width } = element.getBoundingClientRect();
  element.remove();
  return Math.round(width) === PROBE_PX;
}

/** By how much an element is magnified, all that its ancestors do included. */
export function zoomOf(element: Element | null): number {
  if (!element) return 1;
  const { currentCSSZoom } = element as { currentCSSZoom?: number };
  return currentCSSZoom ?? (Number(getComputedStyle(element).zoom) || 1) * zoomOf(element.parentElement);
}

function toScreen(box: DOMRect, measured: Element | Range): DOMRect {
  measuresOwnPixels ??= probe();
  if (!measuresOwnPixels) return box;
  const node = 'commonAncestorContainer' in measured ? measured.commonAncestorContainer : measured;
  const zoom = zoomOf(node instanceof Element ? node : node.parentElement);
  return new DOMRect(zoom * box.x, zoom * box.y, zoom * box.width, zoom * box.height);
}

export function screenBox(of: Element | Range): DOMRect {
  return toScreen(of.getBoundingClientRect(), of);
}

/** A box for each line of a text. */
export function screenBoxes(of: Range): DOMRect[] {
  return Array.from(of.getClientRects(), (box) => toScreen(box, of));
}
