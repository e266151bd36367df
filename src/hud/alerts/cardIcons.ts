/** The line drawings of the alert strip and the captions, on the icons' 24-unit grid. */
import { html, type Markup } from '@/base/dom/html';

/**
 * Shared by two icons. `police` appends its light to the end of this path, which works because the
 * added part starts with its own absolute `M`.
 */
const CAR_FRONT = 'M3.5 18v-4l2.5-5.5h12l2.5 5.5v4zM4 13.5h16M6 18v2.5M18 18v2.5M7 15.8h1.5M15.5 15.8H17';

/** A path, or `#id` for one of the page's own icons. */
const CARD_ICONS = {
  police: `${CAR_FRONT}M9.5 8.5V6h5v2.5M12 2v1.5M6 3.5 7 4.7M18 3.5l-1 1.2`,
  rival: CAR_FRONT,
  heli: 'M3 5h16M11 5v3.5c-4 0-7 2-7 5 0 1.7 1.3 2.5 3 2.5h5c2 0 3-2 4-3.5l6-1V8M16 12.5c-.7-2.6-2-4-5-4M8 16v3M12 16v3M4.5 19H15',
  heat: 'M12 3c.5 4 6 6 6 11.5a6 6 0 0 1-12 0c0-2 1-3.5 2.3-4.8.4 1.4 1 2 1.7 2.3C9.5 8.5 10 5.5 12 3z',
  siren: '#i-siren',
  radar: 'M12 3.5a8.5 8.5 0 1 0 .01 0zM12 8a4 4 0 1 0 .01 0zM12 12l6-6',
  fork: 'M12 21v-8L5 5M12 13l7-8M5 10V5h5M19 10V5h-5',
  road: 'M8.5 3.5 4 20.5M15.5 3.5l4.5 17M12 4v2.5M12 10v3.5M12 17v3.5',
  bolt: '#i-bolt',
  combo: 'm3.5 6 5 6-5 6M9.5 6l5 6-5 6M15.5 6l5 6-5 6',
  trophy: '#i-cup',
  flag: '#i-flag',
  bell: '#i-bell',
  ghost: 'M5 20.5v-10a7 7 0 0 1 14 0v10L15.5 18 12 20.5 8.5 18zM9.5 10v1.5M14.5 10v1.5',
  ok: 'M12 3 4.5 6v6c0 4.5 3 7.5 7.5 9 4.5-1.5 7.5-4.5 7.5-9V6zM8.5 12l2.5 2.5 4.5-5',
  radio: 'M7 8h10v13H7zM9.5 8V2.5M10 12h4M10 15h4M14.5 8V6',
  arrow: 'M12 20V4.5M5.5 11 12 4.5l6.5 6.5',
} as const;

/**
 * Taken from the keys of the table, so a new drawing there is at once a valid name here, and a
 * misspelt one does not compile.
 */
export type CardIcon = keyof typeof CARD_ICONS;

/**
 * The first character decides: `siren` is "#i-siren" and becomes a `use` of a symbol that the page
 * must already hold, while `rival` starts with "M" and is drawn as a path. The drawing is hidden
 * from screen readers, so any meaning it carries has to be given in words beside it.
 */
export function cardIconHtml(icon: CardIcon, className = ''): Markup {
  const drawing = CARD_ICONS[icon];
  const shape = drawing.startsWith('#') ? html`<use href="${drawing}"/>` : html`<path d="${drawing}"/>`;
  return html`<svg class="ico ${className}" viewBox="0 0 24 24" aria-hidden="true">${shape}</svg>`;
}
