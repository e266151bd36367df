/** What every animation of the interface asks before it plays, and what the player last pressed. */
import { isLaidOut } from '@/base/dom/elements';
import { mediaMatches } from '@/shell/device';

/** The style sheets' `--ease`. */
export const MOTION_EASE = 'cubic-bezier(0.16, 1, 0.3, 1)';

/** Times are on the page's clock. The menu motion writes these. */
export const inputMarks = {
  /** A key, or a press outside a race. */
  lastInputAt: -Infinity,
  lastPressRect: null as DOMRect | null,
  /** A press on something that leads back. */
  lastBackAt: -Infinity,
};

const rootHas = (className: string): boolean => document.documentElement.classList.contains(className);

/** Things may fade, but nothing travels, grows or counts. */
export function motionCalm(): boolean {
  return mediaMatches('(prefers-reduced-motion: reduce)') || rootHas('a11y-calm');
}

/** Nothing may flash or change its brightness quickly. */
export function uiPhotoSafe(): boolean {
  return rootHas('a11y-photo');
}

export function uiLowQuality(): boolean {
  return rootHas('q-low');
}

/** A filter costs a weak device too much, and hurts a photosensitive player. */
export function mayBrighten(): boolean {
  return !uiLowQuality() && !uiPhotoSafe();
}

/** A race is being driven, and every frame belongs to it. */
export function raceHudLive(): boolean {
  const classes = document.getElementById('hud')?.classList;
  return classes !== undefined && !classes.contains('hidden') && !classes.contains('is-paused');
}

export function isShown(element: Element): boolean {
  return element.isConnected && isLaidOut(element);
}
