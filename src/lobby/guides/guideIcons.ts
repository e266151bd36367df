/** The guides' drawings, in the manner of the page's icons. Those that the page has already are borrowed. */
import { html, type Markup } from '@/base/dom/html';
import { drawnIcon } from '@/shell/look/icon';

/** One soft fill under its outline, and further lines. */
const drawn = (shape: string, lines: string): Markup =>
  html`<path class="f" d="${shape}"/><path d="${shape}${lines}"/>`;
/**
 * Points at a symbol by its id, so nothing is drawn unless the page holds `#i-` plus this name.
 */
const borrowed = (name: string): Markup => html`<use href="#i-${name}"/>`;

/**
 * In a `drawn` entry the second string is appended straight to the first to make one outline path,
 * so it has to begin with its own absolute `M`; otherwise its strokes would carry on from the
 * shape. The first string is also filled by itself, so it should be a closed figure.
 */
const ICONS = {
  graze: drawn(
    'M4 20v-8.5L5.5 9h3l1.5 2.5V20z',
    'M14 15V6.5L15.5 4h3L20 6.5V15zM4 13.5h6M14 8.5h6M9 5.5 7.5 3.5M14.5 18.5l1.5 2',
  ),
  combo: drawn('M3 6h3.5l5 6-5 6H3l5-6z', 'M11.5 6l5 6-5 6M16.5 6l5 6-5 6'),
  nitro: borrowed('bolt'),
  draft: drawn(
    'M9 11V4.5L10.5 2.5h3L15 4.5V11z',
    'M9 21.5v-5l1.5-2h3l1.5 2v5zM5.5 8c-1 4-1 8-.5 12M18.5 8c1 4 1 8 .5 12',
  ),
  curve: drawn(
    'M4 21C4 10 10 4 21 4v8c-6 0-9 3-9 9z',
    'M8 19c.1-1 .2-1.8.5-2.7M10.3 12.5c.6-.8 1.3-1.5 2.2-2.2M16.3 8.5c.9-.3 1.7-.4 2.7-.5',
  ),
  traffic: drawn('M2.5 6h11v10.5h-11z', 'M13.5 9.5H18l3.5 3.5v3.5h-8M5 17a2 2 0 0 0 4 0M15.5 17a2 2 0 0 0 4 0'),
  again: drawn('M10 8.5v7l5.5-3.5z', 'M20.4 12a8.4 8.4 0 1 1-2.7-6.2M18.5 2.5v4h-4'),
  daily: drawn('M4 5.5h16V10H4z', 'M4 10v10.5h16V10M8 3v4M16 3v4M9 15l2.2 2.2L15.5 13'),
  police: borrowed('siren'),
  slow: drawn('M3 17a9 9 0 1 1 18 0v1.5H3z', 'M12 15l-5-2.5M12 8.5V10M17 11l-1 1'),
  gap: drawn('M2.5 7h3v10h-3zM18.5 7h3v10h-3z', 'M8 12h8M10 9.5 8 12l2 2.5M14 9.5l2 2.5-2 2.5'),
  timer: borrowed('clock'),
  tunnel: drawn('M7 20v-7a5 5 0 0 1 10 0v7z', 'M3 20v-7a9 9 0 0 1 18 0v7zM12 14v1.5M12 18v2'),
  dark: borrowed('moon'),
  chase: borrowed('siren'),
} as const;

/**
 * Derived from the table, so an item that names a drawing without an entry here fails to compile.
 */
export type GuideIcon = keyof typeof ICONS;

export function guideIcon(name: GuideIcon): Markup {
  // The inner markup is built once, when the module loads; the wrapping is done anew for each
  // call.
  return drawnIcon(ICONS[name]);
}
