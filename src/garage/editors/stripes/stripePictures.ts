/** A small drawing of each kind of stripe, in a layer's two colours. */
import { html, type Markup } from '@/base/dom/html';

/**
 * These outlines and the shapes below share one grid, the 76 by 44 of the `viewBox` in `picture`.
 * Moving an outline means moving the stripes that lie on it.
 */
const CAR_SIDE = 'M4 32v-8l4-3 13-2 8-8h19l10 8 12 3 2 3v7h-6a6 6 0 0 0-12 0H23a6 6 0 0 0-12 0zM25 19l5-5.5h17l7 5.5z';
const CAR_ABOVE =
  'M12 7h48q11 1 11 15T60 37H12q-7 0-7-15t7-15zM44 10l8-1q4 13 0 26l-8-1q3-12 0-24zM25 11l-7-1q-3 12 0 24l7-1q-2-11 0-22z';
const WINDSCREEN = 'M17 7h42l11 30q-32 5-64 0z';
/**
 * Used twice, for type `c` and for the entry's picture.
 */
const TORN = 'M9 23h24l-2 4H7zM36 23h10l-2 4H34zM49 23h6l-2 4h-6zM58 23h3l-2 4h-3z';

/**
 * A circle as path data, so that it can be joined to other shapes in one `d`. It takes two half
 * arcs, since a single arc that ends where it starts draws nothing. `disc(52, 29, 2.5)` starts at
 * 49.5, goes 5 to the right and 5 back.
 */
const disc = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;

/** Shapes evenly around a point; each is given its angle's way to find a place at some distance. */
function around(x: number, y: number, count: number, shape: (at: (r: number, turn?: number) => number[]) => string) {
  // Angle 0 points up and angles grow clockwise, as y runs downwards. Around (38, 22) with eight
  // shapes, a distance of 20 gives (38, 2) for index 0 and (58, 22) for index 2.
  const place = (angle: number, r: number) =>
    [x + r * Math.sin(angle), y - r * Math.cos(angle)].map((v) => +v.toFixed(1));
  // `turn` is in radians and is added to the shape's own angle. The sun's rays use it to span 0.15
  // to either side at their foot and 0.2 at their tip.
  const nth = (_: unknown, index: number) => shape((r, turn = 0) => place((2 * Math.PI * index) / count + turn, r));
  return Array.from({ length: count }, nth).join('');
}

/**
 * Five petals of radius 2, with centres 2.6 from the middle; the first petal of the blossom at
 * (17, 26) sits at (17, 23.4).
 */
const blossom = ([x, y]: number[]) => around(x, y, 5, (at) => disc(at(2.6)[0], at(2.6)[1], 2));
// biome-ignore format: a list of points
const BLOSSOMS = [[17, 26], [29, 13], [41, 31], [50, 11], [65, 17]];

interface Drawing {
  /** A line drawing of what it lies on. */
  readonly on?: string;
  /** Filled with the first colour and edged with the second. */
  readonly shape: string;
  /** Lines in the second colour. */
  readonly lines?: string;
}

/**
 * Keyed by the type's code. A code without an entry would make `picture` fail as it takes the
 * drawing apart, so a new type needs its drawing here.
 */
const DRAWINGS: Readonly<Record<string, Drawing>> = {
  a: { on: CAR_ABOVE, shape: 'M5 16h66v4.5H5zM5 23.5h66V28H5z' },
  b: { on: CAR_SIDE, shape: 'M6 22.5h63V26H6z' },
  c: { on: CAR_SIDE, shape: TORN },
  d: {
    shape:
      disc(38, 22, 8) +
      around(38, 22, 8, (at) => `M${at(10.5, -0.15)}L${at(20, -0.2)} ${at(20, 0.2)} ${at(10.5, 0.15)}z`),
  },
  e: { shape: `M7 32q16-22 58-23l-9 4 13 1-14 4 7 2Q32 20 10 37z${disc(52, 29, 2.5)}${disc(61, 27, 1.6)}` },
  f: { on: CAR_SIDE, shape: 'M30 20h5l-5 12h-5zM39 20h5l-5 12h-5zM48 20h5l-5 12h-5z' },
  g: { shape: disc(38, 22, 17), lines: 'M28 18c0-6 9-6 8 0l-8 11h9M40 14h9l-6 15' },
  h: { on: WINDSCREEN, shape: 'M17 7h42l3.7 10H13.3z', lines: 'M26 12h24' },
  i: { shape: BLOSSOMS.map(blossom).join(''), lines: 'M6 38q22-16 54-20M26 27l2-9M34 24l4 3M46 20l2-4' },
  j: {
    shape: `M22 18q-9-10 3-6 4-10 9-2 9-7 9 2 13-2 6 7 9 7-3 8-1 14-6 3-4-2-5 5-4 6-5-5-15 3-8-12z${disc(60, 14, 3)}${disc(59, 31, 2)}`,
  },
  k: { shape: 'M45 3L24 25h12l-6 16 23-23H40z' },
};

/**
 * Colours come as hex digits without the hash. `paint-order` puts the edge beneath the fill, so
 * just the outer half of its width shows and small shapes are not swallowed by it.
 */
function picture({ on, shape, lines }: Drawing, c1: string, c2: string): Markup {
  return html`<svg viewBox="0 0 76 44" aria-hidden="true" fill="none" stroke-linecap="round" stroke-linejoin="round">
    ${on && html`<path d="${on}" stroke="#fff" stroke-opacity=".6" stroke-width="1.2"/>`}
    <path d="${shape}" fill="#${c1}" stroke="#${c2}" stroke-width="1.6" paint-order="stroke"/>
    ${lines && html`<path d="${lines}" stroke="#${c2}" stroke-width="2.4"/>`}</svg>`;
}

export const stripePicture = (code: string, c1: string, c2: string): Markup => picture(DRAWINGS[code], c1, c2);

/**
 * Made once on loading, in fixed colours, since it belongs to no layer.
 */
export const ENTRY_PICTURE = picture({ on: CAR_SIDE, shape: TORN + disc(66, 9, 5) }, 'e11d48', 'f3efe6');
