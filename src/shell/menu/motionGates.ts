/** What every animation of the interface asks before it plays. */
import { mediaMatches } from '@/shell/device';

/** Things may fade, but nothing travels, grows or counts. */
export function motionCalm(): boolean {
  return mediaMatches('(prefers-reduced-motion: reduce)') || document.documentElement.classList.contains('a11y-calm');
}

/** Nothing may flash or change its brightness quickly. */
export function uiPhotoSafe(): boolean {
  return document.documentElement.classList.contains('a11y-photo');
}
