/** Measuring and moving what stands on the HUD. Everything is in screen pixels, whatever the HUD's zoom. */
import { isUnhidden } from '@/base/dom/elements';
import { screenBox, zoomOf } from '@/base/dom/screenBox';
import { ALERT_GAP, SHOWN_WHEN_ON } from './alertTable';
import type { Box } from './freePlaces';

const AT_REST = { x: 0, y: 0, zoom: 1 } as const;

const offsets = new WeakMap<Element, { x: number; y: number; zoom: number }>();
const zooms = new WeakMap<Element, number>();
/** How large each was when it was last measured. */
const sizes = new WeakMap<Element | Range, { width: number; height: number }>();

/** As far as the element itself says. It reads no styles, so it forces no layout. */
export function isRaised(element: HTMLElement): boolean {
  const { classList } = element;
  if (!isUnhidden(element) || element.style.display === 'none') return false;
  return classList.contains('on') || !SHOWN_WHEN_ON.some((name) => classList.contains(name));
}

/** Null for what takes no room. */
export function solidBox(of: Element | Range): Box | null {
  const { left, top, right, bottom, width, height } = screenBox(of);
  sizes.set(of, { width, height });
  return width < 1 || height < 1 ? null : { x: left, y: top, r: right, b: bottom };
}

/** A number that becomes a digit longer takes no more than the gap to its neighbours. */
export function hasOutgrown(element: Element): boolean {
  const before = sizes.get(element);
  const { width, height } = screenBox(element);
  return width > (before?.width ?? 0) + ALERT_GAP || height > (before?.height ?? 0) + ALERT_GAP;
}

/** Null also for what cannot be seen. Something that is only fading in counts already. */
export function seenBox(element: HTMLElement): Box | null {
  const box = isRaised(element) ? solidBox(element) : null;
  if (!box) return null;
  const { visibility, opacity } = getComputedStyle(element);
  const clear = opacity === '0' && !element.getAnimations().some(({ playState }) => playState === 'running');
  return visibility === 'hidden' || clear ? null : box;
}

/** Where the style sheet puts the element. With `carrier`, where it would be if that had not been moved. */
export function naturalBox(element: HTMLElement, carrier = element): Box | null {
  const box = solidBox(element);
  if (!box) return null;
  const zoom = zoomOf(element);
  zooms.set(element, zoom);
  // The translation is zoomed with its element, so it is another length on screen once the HUD's size has changed.
  const offset = offsets.get(carrier) ?? AT_REST;
  const grown = (zooms.get(carrier) ?? zoom) / offset.zoom;
  const [x, y] = [offset.x * grown, offset.y * grown];
  return { x: box.x - x, y: box.y - y, r: box.r - x, b: box.b - y };
}

export function setAlertOffset(element: HTMLElement, exactX: number, exactY: number): void {
  const [x, y, zoom] = [Math.round(exactX), Math.round(exactY), zooms.get(element) ?? 1];
  const before = offsets.get(element) ?? AT_REST;
  const atRest = x === 0 && y === 0;
  if (x === before.x && y === before.y && (atRest || zoom === before.zoom)) return;
  offsets.set(element, { x, y, zoom });
  element.style.translate = atRest ? '' : `${(x / zoom).toFixed(2)}px ${(y / zoom).toFixed(2)}px`;
}
