/** The shield of a ranked tier: its face and frame in the tier's colours, its sign, and a chevron for each step up. */
import { html, type Markup } from '@/base/dom/html';
import { knownTier, type RankTier } from './rankTiers';
import './rankEmblem.lazy.css';

/**
 * Draws a tier's shield as one inline SVG. `rankEmblemSvg` resolves the tier id, takes its palette
 * and stacks the layers from back to front: wings, frame, face, a band of light, the sign, a
 * moving shine and the chevrons; some of them belong to certain tiers only. The signs are
 * functions of the palette, so a changed colour reaches sign and shield together. A counter shared
 * by all calls keeps the ids inside each drawing apart.
 */
interface TierColors {
  /** The top of the face. */
  a: string;
  /** The foot of the face. */
  b: string;
  /** The light that falls on the face. */
  c: string;
  /** The sign. */
  ink: string;
  /** The frame and the chevrons. */
  edge: string;
}

/**
 * All five arguments are strings, so the compiler does not notice two that are swapped; the order
 * is that of the interface.
 */
const colors = (a: string, b: string, c: string, ink: string, edge: string): TierColors => ({ a, b, c, ink, edge });

const TIER_COLORS: Readonly<Record<RankTier, TierColors>> = {
  asfalto: colors('#4a4e55', '#15171a', '#8d9199', '#e9e4d8', '#6b6f77'),
  ignicao: colors('#f39a2a', '#4a1f04', '#ffd27a', '#fff4dc', '#ffb24a'),
  turbo: colors('#5d70a0', '#151b2e', '#a9c2ff', '#eef3ff', '#8ea6e0'),
  nitro: colors('#2ec8ff', '#052a40', '#c9f4ff', '#f0fcff', '#7fe0ff'),
  fantasma: colors('#8b3dff', '#1d0638', '#e2c9ff', '#ffffff', '#b690ff'),
  lenda: colors('#f3c552', '#3d2804', '#fff1c2', '#2a1a00', '#ffd978'),
  mestre: colors('#9d5cff', '#1a0a33', '#f3c552', '#fff6d8', '#f3c552'),
  graomestre: colors('#e3262f', '#2a0306', '#f3c552', '#fff2e0', '#f3c552'),
  challenger: colors('#14121c', '#050508', '#f3c552', '#ffe9a8', '#f3c552'),
};

/**
 * `stops` is split at its spaces into the frame's gradient and must keep three colours: each
 * offset is the index divided by 2, which gives 0, 0.5 and 1.
 */
const GOLD_TRIM = {
  tiers: ['mestre', 'graomestre', 'challenger'] as readonly RankTier[],
  stops: '#ffe9a8 #b8862a #f3c552',
};
/**
 * Read twice in the drawing, once to define the filter and once to refer to it, so both always
 * agree.
 */
const GLOWING: readonly RankTier[] = ['fantasma', 'nitro', 'challenger'];
const CHALLENGER_GEM = '#8b3dff';
/**
 * A single blade that starts at the centre, 50 52. The sign repeats it turned about that point,
 * 360 / 5 = 72 degrees apart.
 */
const TURBINE = { blades: 5, d: 'M50 52q2-9 10-11' } as const;
/**
 * Serves as the painted face and as the clip of the shine, which therefore cannot spill over the
 * frame.
 */
const FACE = 'M16 24 26 14h48l10 10v47L50 97 16 71z';
const WINGS = 'M10 30 0 22l2 22 8 8zM10 46 0 44l4 18 8 4zM90 30l10-8-2 22-8 8zM90 46l10-2-4 18-8 4z';
/**
 * `d` holds relative steps only, so the same shape can be set down at any height by the "M" put
 * before it.
 */
const CHEVRON = { top: 80, apart: 6.5, d: 'l12 5 12-5v3.4l-12 5-12-5z' } as const;

/** In the box of the shield, about the middle of its face. */
const SIGNS: Readonly<Record<RankTier, (tier: TierColors) => Markup>> = {
  asfalto: ({ ink }) => html`<path d="M44 33h12l14 41H30z" fill="${ink}" opacity="0.18"/>
    <path d="M44 33 30 74M56 33l14 41M50 37v6M50 49v8M50 63v10" fill="none" stroke="${ink}" stroke-width="3.4" stroke-linecap="round"/>`,
  ignicao: ({ ink }) => html`<path d="M56 27 34 56h13l-4 22 23-31H52z" fill="${ink}"/>`,
  turbo: ({ ink, b }) =>
    html`<g fill="none" stroke="${ink}" stroke-width="3.5" stroke-linecap="round"><circle cx="50" cy="52" r="17"/>${Array.from(
      { length: TURBINE.blades },
      (_, blade) => html`<path d="${TURBINE.d}" transform="rotate(${(360 / TURBINE.blades) * blade} 50 52)"/>`,
    )}</g><circle cx="50" cy="52" r="3.6" fill="${b}"/>`,
  nitro: ({
    ink,
    a,
  }) => html`<path d="M51 27c2 11 15 16 15 30a16 17 0 0 1-32 0c0-7 4-10 6-16 2 3 3 5 5 6 3-6 4-13 6-20z" fill="${ink}"/>
    <path d="M50 51c2 5 7 7 7 13a7 7 0 0 1-14 0c0-5 5-8 7-13z" fill="${a}"/>`,
  fantasma: ({
    ink,
    a,
  }) => html`<path d="M33 75V49a17 18 0 0 1 34 0v26l-5.7-5.5-5.6 5.5-5.7-5.5-5.7 5.5-5.6-5.5z" fill="${ink}"/>
    <path d="M41 46h6v7h-6zM53 46h6v7h-6z" fill="${a}"/>`,
  lenda: ({ ink }) => html`<path d="${starPath(50, 53, 22)}" fill="${ink}"/>`,
  mestre: ({ ink }) => html`<path d="M33 63 29 40l11 8 10-17 10 17 11-8-4 23zM33 67h34v5H33z" fill="${ink}"/>`,
  graomestre: ({
    ink,
    a,
  }) => html`<path d="M32 63 27 41l9 8 3-14 7 11 4-16 4 16 7-11 3 14 9-8-5 22zM32 67h36v5H32z" fill="${ink}"/>
    ${gem(56, a)}`,
  // Crown and star are one path: the crown closes with "z" and `starPath` begins with its own "M",
  // so the two strings can simply be joined.
  challenger: ({
    c,
  }) => html`<path d="M33 69 29 49l8 7 3-13 6 10 4-14 4 14 6-10 3 13 8-7-4 20zM33 72.5h34V77H33z${starPath(50, 28, 9)}" fill="${c}"/>
    ${gem(62, CHALLENGER_GEM)}`,
};

/** The gradients of every emblem on the page need names of their own. */
const drawn = { count: 0 };

/** @param division 1 to 3, or 0 for a tier without */
export function rankEmblemSvg(tierId: string, division = 0, size = 96): Markup {
  const tier = knownTier(tierId);
  const palette = TIER_COLORS[tier];
  const { a, b, c, ink, edge } = palette;
  // A `url(#…)` reference resolves across the whole page, so a repeated id would lend one emblem
  // the colours of another.
  const id = `rke${++drawn.count}`;
  const isGold = GOLD_TRIM.tiers.includes(tier);
  const frame = isGold ? GOLD_TRIM.stops.split(' ') : [edge, b, edge];
  const isTop = tier === 'challenger';
  // The factor 1.08 follows the view box, 112 / 104, so a size of 28 gives a height of 30. The
  // number of chevrons is 4 minus the division: division 3 has one, division 1 has three, and 0
  // draws none.
  return html`<svg class="rk-emb rk-emb-${tier} ${isTop && 'rk-emb-ch'}" viewBox="-2 0 104 112" width="${size}" height="${Math.round(1.08 * size)}" aria-hidden="true" style="--a:${a};--b:${b};--c:${c};--ink:${ink}">
    <defs>
      <linearGradient id="${id}f" x2="1" y2="1">${frame.map((color, stop) => html`<stop offset="${stop / 2}" stop-color="${color}"/>`)}</linearGradient>
      <linearGradient id="${id}b" x2="0.35" y2="1"><stop stop-color="${c}" stop-opacity="0.55"/><stop offset="0.18" stop-color="${a}"/><stop offset="1" stop-color="${b}"/></linearGradient>
      ${GLOWING.includes(tier) && html`<filter id="${id}g" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="2.2" result="glow"/><feMerge><feMergeNode in="glow"/><feMergeNode in="SourceGraphic"/></feMerge></filter>`}
      ${isTop && html`<clipPath id="${id}c"><path d="${FACE}"/></clipPath><linearGradient id="${id}s"><stop stop-color="#fff" stop-opacity="0"/><stop offset="0.5" stop-color="#fff" stop-opacity="0.45"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>`}
    </defs>
    ${isGold && html`<path d="${WINGS}" fill="${edge}"/>`}
    <path d="M10 20 22 8h56l12 12v54l-40 30-40-30z" fill="url(#${id}f)"/>
    <path d="${FACE}" fill="url(#${id}b)"/>
    <path d="M16 24 26 14h48l10 10v6H16z" fill="#fff" opacity="0.07"/>
    <g ${GLOWING.includes(tier) && html`filter="url(#${id}g)"`}>${SIGNS[tier](palette)}</g>
    ${isTop && html`<g clip-path="url(#${id}c)"><path class="rk-emb-shine" d="M-60 0h40v112h-40z" fill="url(#${id}s)"/></g>`}
    ${division > 0 && html`<path d="${chevrons(4 - division)}" fill="${edge}"/>`}
  </svg>`;
}

/**
 * Three chevrons start at the heights 80, 86.5 and 93, joined into one path.
 */
function chevrons(count: number): string {
  return Array.from({ length: count }, (_, nth) => `M38 ${CHEVRON.top + CHEVRON.apart * nth}${CHEVRON.d}`).join('');
}

/**
 * Ten corners, 36 degrees apart, alternate between the full radius and 0.42 of it. Angle 0 points
 * up, because the cosine is subtracted from y. For (50, 53, 22) the first corner is "50.0 31.0"
 * and the second "55.4 45.5".
 */
function starPath(x: number, y: number, radius: number): string {
  const corners = Array.from({ length: 10 }, (_, nth) => {
    const reach = nth % 2 === 0 ? radius : radius * 0.42;
    const angle = (Math.PI * nth) / 5;
    return `${(x + reach * Math.sin(angle)).toFixed(1)} ${(y - reach * Math.cos(angle)).toFixed(1)}`;
  });
  return `M${corners.join('L')}z`;
}

/**
 * A diamond on the shield's middle line, 9 wide and 11 high, from `y` - 5 down to `y` + 6.
 */
function gem(y: number, color: string): Markup {
  return html`<path d="M50 ${y - 5}l4.5 5.5-4.5 5.5-4.5-5.5z" fill="${color}"/>`;
}
