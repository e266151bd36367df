/** The elements of the page that want a picture: which they are, whether the player sees them, and filling them. */
import { screenBox } from '@/base/dom/screenBox';
import type { Shot } from './thumbStore';

const DONE = { fresh: '1', stale: 'old' } as const;
const SMALLEST_PX = 2;

export function unpreparedUnder(root: ParentNode): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>('[data-thumb]:not([data-thumb-done])')];
}

export function keyOf(element: HTMLElement): string {
  return element.dataset.thumb ?? '';
}

export function showsStale(element: HTMLElement): boolean {
  return element.dataset.thumbDone === DONE.stale;
}

/** The element is in the page, and has no fresh picture yet. */
export function stillWants(element: HTMLElement): boolean {
  return element.isConnected && element.dataset.thumbDone !== DONE.fresh;
}

export function isLaidOut(element: HTMLElement): boolean {
  return element.getClientRects().length > 0;
}

function scrolls(element: Element): boolean {
  return element.scrollHeight > element.clientHeight || element.scrollWidth > element.clientWidth;
}

/** Some of it lies inside the window and inside every list that it scrolls in, and the lobby has not faded. */
export function isOnScreen(element: HTMLElement): boolean {
  const box = screenBox(element);
  if (box.width < SMALLEST_PX || box.height < SMALLEST_PX || element.closest('.menu-idle')) return false;
  const seen = { left: box.left, top: box.top, right: box.right, bottom: box.bottom };
  const leavesSome = (frame: typeof seen): boolean => {
    seen.left = Math.max(seen.left, frame.left);
    seen.top = Math.max(seen.top, frame.top);
    seen.right = Math.min(seen.right, frame.right);
    seen.bottom = Math.min(seen.bottom, frame.bottom);
    return seen.right > seen.left && seen.bottom > seen.top;
  };
  if (!leavesSome({ left: 0, top: 0, right: innerWidth, bottom: innerHeight })) return false;
  for (let list = element.parentElement; list && list !== document.body; list = list.parentElement) {
    if (scrolls(list) && !leavesSome(screenBox(list))) return false;
  }
  return true;
}

/** A fresh picture is final: a screen that shows another look replaces the element. */
export function showShot(element: HTMLElement, { url, fresh }: Shot): void {
  if (element.dataset.thumbDone === DONE.fresh) return;
  element.dataset.thumbDone = fresh ? DONE.fresh : DONE.stale;
  element.classList.add('has-shot');
  const image = [...element.children].find((child) => child.matches('img.car-shot')) ?? element.appendChild(newImage());
  if (image.getAttribute('src') !== url) image.setAttribute('src', url);
}

function newImage(): HTMLImageElement {
  return Object.assign(document.createElement('img'), { className: 'car-shot', alt: '', decoding: 'async' });
}

export function showEverywhere(key: string, shot: Shot): void {
  for (const element of document.querySelectorAll<HTMLElement>('[data-thumb]')) {
    if (keyOf(element) === key) showShot(element, shot);
  }
}
