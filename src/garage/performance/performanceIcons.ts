/** Line drawings of the parts, the inductions and the tyres' treads. */
import { type Markup, trustedMarkup } from '@/base/dom/html';
import type { InductionType, PerfPart, PerfTire } from '@/cars/upgrades/carPerf';
import { drawnIcon } from '@/shell/look/icon';

/**
 * Holds the vector shapes for tuning parts, inductions and tyres, and turns an id into an icon.
 * Shapes needed by more than one id stand first as constants, and the table below refers to them.
 * A lookup takes the string for the id and hands it on as markup to be drawn.
 */
const TURBO =
  '<circle class="f" cx="11" cy="13" r="7"/><path d="M21 6H11a7 7 0 1 0 6.3 4H21z"/><circle cx="11" cy="13" r="2.6"/>';
const ENGINE =
  '<path class="f" d="M6 9h9l2 2h3v7h-9l-2-2H6z"/><path d="M6 9h9l2 2h3v7h-9l-2-2H6zM8 6h6m-3 0v3M3 10v5m0-2.5h3"/>';
const TYRE =
  '<rect class="f" x="6" y="3" width="12" height="18" rx="3"/><rect x="6" y="3" width="12" height="18" rx="3"/>';

/**
 * Parts, inductions and tyres share one set of keys, so an id must be unique across all three.
 * Three tyres draw a tread over the common outline; 'slick' is the bare outline.
 */
const DRAWINGS: Readonly<Record<PerfPart | InductionType | PerfTire, string>> = {
  motor: ENGINE,
  ind: TURBO,
  tank: '<path class="f" d="M8 12h8v5H8z"/><path d="M8 21V10a4 4 0 0 1 8 0v11zM12 6V3M9.5 3h5M8 12h8m-8 5h8"/>',
  brakes:
    '<circle cx="11" cy="13" r="8"/><circle cx="11" cy="13" r="2"/><path class="f" d="M13 3a10.5 10.5 0 0 1 8 8l-5 1.2A6 6 0 0 0 12 8z"/><path d="M13 3a10.5 10.5 0 0 1 8 8l-5 1.2A6 6 0 0 0 12 8z"/>',
  susp: '<path d="M12 2v3m0 14v3M7 5h10L7 8.5l10 2.3-10 2.4 10 2.3L7 19h10"/>',
  stock: ENGINE,
  na: '<path class="f" d="M3 15h18v4H3z"/><path d="M3 15h18v4H3zM6 15V9L4 5h7L9 9v6m6 0V9l-2-4h7l-2 4v6"/>',
  turbo: TURBO,
  sc: '<path class="f" d="M4 11h16v8H4z"/><path d="M4 11h16v8H4zM7 11V5h10v6"/><circle cx="9.5" cy="15" r="1.5"/><circle cx="14.5" cy="15" r="1.5"/><path d="M10 8h4"/>',
  rua: `${TYRE}<path d="M12 3v18M6 8l3 1.5M6 13l3 1.5M18 8l-3 1.5m3 3.5-3 1.5"/>`,
  drift: `${TYRE}<path d="m9 9 3-2.5L15 9m-6 4 3-2.5 3 2.5m-6 4 3-2.5 3 2.5"/>`,
  semi: `${TYRE}<path d="M10 3v18m4-18v18"/>`,
  slick: TYRE,
};

/**
 * The string goes in as markup, not as text, so keep the drawings literal.
 */
export function perfIcon(id: keyof typeof DRAWINGS): Markup {
  return drawnIcon(trustedMarkup(DRAWINGS[id]));
}
