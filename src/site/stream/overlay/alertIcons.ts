/** The line drawing of each alert, in a box of 24 by 24. */
import { type Markup, trustedMarkup } from '@/base/dom/html';

/**
 * Turns an alert's key into an inline SVG: the part before the first hyphen picks the shapes from
 * a map, and a fixed wrapper adds the viewBox. The fireworks stand apart because they serve both
 * as an entry and as the fallback.
 */
const FIREWORKS =
  '<path d="M10 21c2-3 2.5-6 2.5-9M12.5 7V2M15.5 8.5 19 5M16 12l4.5 1.5M9.5 8.5 6 5M9 12l-4.5 1.5"/><path d="M4 19v2M3 20h2M19 18v2M18 19h2"/>';

const DRAWINGS: ReadonlyMap<string, string> = new Map([
  [
    'galaxia',
    '<circle cx="12" cy="12" r="4"/><path d="M5 16c-4 4-2 6 5 3s13-9 11-12c-1-1-3 0-5 1M4 3v3M2.5 4.5h3M20 18v3M18.5 19.5h3"/>',
  ],
  ['policia', '<path d="M5 20v-6a7 7 0 0 1 14 0v6M3 20h18M12 14v2M12 3V2M4.5 6 3.5 5M19.5 6l1-1"/>'],
  [
    'viewer',
    '<path d="M3 16v-3l2.5-1L8 7h8l2.5 5 2.5 1v3zM6 12h12"/><circle cx="7.5" cy="17" r="2"/><circle cx="16.5" cy="17" r="2"/>',
  ],
  [
    'heli',
    '<path d="M4 4h14M11 4v4M3 10h4M7 10c0-1 1-2 4-2 5 0 9 3 9 6 0 2-1 3-3 3h-5c-3 0-5-3-5-7zM8 21h10M11 17v4M15 17v4M14 8v5h6"/>',
  ],
  ['rastro', '<path d="M2 7h9M2 12h6M2 17h9M12 17l3-5-3-5h4l5 5-5 5z"/>'],
  ['fogos', FIREWORKS],
  ['meta', '<path d="M5 22V3M5 4h14l-3 4.5L19 13H5M9.5 4v9M14 4v9M5 8.5h11"/>'],
]);

/** A key may go into detail: "rastro-neon" is drawn as "rastro". */
export function alertIcon(key: string): Markup {
  // A Map finds nothing for a key such as "constructor", where a plain object would answer from
  // its prototype, so it ends at the fallback too.
  const drawing = DRAWINGS.get(key.split('-')[0]) ?? FIREWORKS;
  return trustedMarkup(`<svg viewBox="0 0 24 24" aria-hidden="true">${drawing}</svg>`);
}
