/** Small drawings of the body parts: a faint car, and on it the part in the colour of the text around it. */
import { html, type Markup } from '@/base/dom/html';
import { type PartKey, UNICA } from '@/cars/parts/partSlots';
import { icon3dImg, registerIconFallback } from './icon3d';
import './icons.lazy.css';

/** Paths by their role: the car, the part's faces and lines, holes in it, flames, and a red line. */
type Drawing = Partial<Record<'car' | 'solid' | 'line' | 'dark' | 'flame' | 'accent', string>>;

/**
 * This is also the order of painting, and in an SVG later paths cover earlier ones. The car has to
 * come first to lie under the part, and `dark` after `solid`, or the holes would vanish beneath
 * the faces.
 */
const ROLES = ['car', 'solid', 'line', 'dark', 'flame', 'accent'] as const;

const box = (x: number, y: number, width: number, height: number) => `M${x} ${y}h${width}v${height}h${-width}z`;
/**
 * Two half arcs, out and back, since a single arc that ends where it starts draws nothing.
 * `oval(12, 25, 3.6)` starts at x 8.4, runs 7.2 to the right and returns.
 */
const oval = (x: number, y: number, rx: number, ry = rx) =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0`;
/**
 * Pipe ends at height 25, one for each x, with a hole that is smaller by 1 all round. Both radii
 * must therefore be above 1: 4.5 by 2.5 leaves a hole of 3.5 by 1.5.
 */
const tips = (xs: number[], rx: number, ry = rx): Drawing => ({
  solid: xs.map((x) => oval(x, 25, rx, ry)).join(''),
  dark: xs.map((x) => oval(x, 25, rx - 1, ry - 1)).join(''),
});

const WHEELS = oval(12, 25, 3.6) + oval(36, 25, 3.6);
/** The tail is on the left. */
const SIDE = `M8 25H3v-8h7l7-6h11l7 6 10 2.5V25h-5M16 25h16${WHEELS}`;
/**
 * The outline that both ends of the car share. The slanted strokes added for the front and the
 * flat boxes added for the rear are what tells the two apart.
 */
const END = 'M5 26v-9l4-3 4-8h22l4 8 4 3v9zM9 14h30';
const FRONT = `${END}M8 17.5l6 1M40 17.5l-6 1`;
const REAR = `${END}${box(8, 17, 6, 2)}${box(34, 17, 6, 2)}`;
/**
 * The mirrors' backdrop is a door seen from near, as a mirror on the whole car would be too small
 * to tell its variants apart.
 */
const DOOR = 'M4 29V18L16 5h26v24zM4 18h38M33 22h5';

const GRILLE = box(17, 18.5, 14, 4.5);
/**
 * The grille is already part of this path, so a bumper that uses the intakes must not add it
 * again.
 */
const INTAKES = GRILLE + box(7.5, 21, 6, 3) + box(34.5, 21, 6, 3);

// biome-ignore format: a table
const PART_DRAWERS: Readonly<Record<PartKey, { car: string; stock: Drawing; variants: Record<string, Drawing> }>> = {
  wing: { car: SIDE, stock: { solid: 'M3 17v-2l6 2z' }, variants: {
    none:     { line: 'M3 9l8 7' },
    duck:     { solid: 'M3 17l-1.5-5q4 4 9.5 5z' },
    lip:      { solid: 'M1.5 15h8l1 2H3z' },
    hoop:     { solid: box(2, 11.5, 9, 2), line: 'M3.5 13v4M9.5 13v4' },
    gt:       { solid: `M2 6l11 1.5v2L2 9z${box(1, 4, 2.5, 7)}`, line: 'M7 9v8' },
    sedan:    { solid: `M2 9l10 1v2H2z${box(1, 7, 2.5, 7)}`, line: 'M6 12l3 5' },
    swan:     { solid: 'M1 7.5l9 1.5v2l-9-.5z', line: 'M5 8q1-5 5-3.5T9 17' },
    pedestal: { solid: box(2, 12.5, 9, 2), line: 'M6.5 14v3' },
    roof:     { solid: 'M21 11l-11-2.5 2 3z' },
    roof2:    { solid: 'M21 11l-11-1.5 1 2.2zM20 7.5L9 5.5l1 2.3z', line: 'M16 7v4' },
    active:   { solid: 'M1 11l10 2v2l-10-1.5z', line: 'M4 14v3M8.5 15v2' },
    triple:   { solid: [3, 6.5, 10].map((y) => box(2, y, 10, 1.8)).join('') + box(1, 2, 2.5, 11), line: 'M7.5 4v13' },
  } },
  bumperF: { car: FRONT, stock: { solid: GRILLE }, variants: {
    sport:   { solid: INTAKES + box(6, 25.5, 36, 1.5) },
    track:   { solid: INTAKES + box(2, 25.5, 44, 2.5), line: 'M2 19l4 2.5M46 19l-4 2.5' },
    triple:  { solid: box(17, 18, 14, 7) + box(7, 20, 8, 5) + box(33, 20, 8, 5) },
    lipline: { solid: GRILLE + box(5, 25, 38, 1.6), accent: 'M5 28h38' },
    jdm:     { solid: box(13, 17, 22, 8) + box(4, 25.5, 40, 3), dark: box(15, 18.7, 18, 1.3) + box(15, 21.7, 18, 1.3) },
  } },
  skirts: { car: SIDE, stock: { line: 'M17 25h14' }, variants: {
    sport: { solid: box(16.5, 24, 15, 2.6) },
    kit:   { solid: 'M17 21.5h14l1 6.5H16z' },
  } },
  bumperR: { car: REAR, stock: { line: 'M7 25.5h34' }, variants: {
    sport: { solid: box(14, 22.5, 20, 3), line: 'M18 25v3M24 25v3M30 25v3' },
    track: { solid: box(7, 21.5, 34, 3.5), line: 'M10 25v4M17 25v4M24 25v4M31 25v4M38 25v4' },
  } },
  exhaust: { car: REAR, stock: tips([35], 2.6), variants: {
    dual:     tips([11, 37], 2.6),
    quad:     { ...tips([10, 15.5, 32.5, 38], 2.5), car: REAR + box(6.5, 21.5, 35, 7) },
    center:   tips([21, 27], 2.8),
    oval:     tips([13, 35], 4.5, 2.5),
    big:      tips([35], 4.6),
    hoodmini: { car: SIDE, solid: box(37.5, 14, 3, 4.5), flame: 'M39 13q-3-2 0-5.5q3 3.5 0 5.5' },
    hood:     { car: SIDE, solid: box(37.5, 11, 3, 7.5), flame: 'M39 10q-5.5-3-1-9q0 3 2.5 3.5q2.5 3.5-1.5 5.5' },
    side:     { car: SIDE, solid: 'M41 21h3v3h-3z', flame: 'M42.5 25q-4 2.5 1 6q3.5-4-1-6' },
  } },
  hood: { car: SIDE, stock: { line: 'M35 17l10 2.5' }, variants: {
    vents:  { line: 'M35 17l10 2.5M38 16l-1.5-3M42 17l-1.5-3' },
    scoop:  { solid: 'M35 17l3-3.5h4.5V19z' },
    open:   { line: 'M35 17L45 7M42 10.5V20' },
    engine: { solid: box(35, 15, 9, 5) + box(35.5, 12, 3.5, 2.3) + box(40, 12, 3.5, 2.3) },
    blower: { solid: box(36.5, 13, 6, 6) + box(35, 7, 9.5, 5.3), dark: oval(37.7, 9.6, 1.5) + oval(41.8, 9.6, 1.5) },
  } },
  mirrors: { car: DOOR, stock: { solid: oval(15, 15, 7, 4.6) }, variants: {
    race:   { solid: box(10, 11.5, 9, 4.5), line: 'M12 16v3' },
    aero:   { solid: oval(14, 15, 7, 2.4), line: 'M24 13.5h8M24 16h5' },
    chrome: { solid: oval(14, 11, 4.6), line: 'M14 15v5', dark: oval(14, 11, 2.6) },
  } },
  plates: { car: REAR, stock: { solid: box(16.5, 18, 15, 6) }, variants: {
    off: { line: `${box(16.5, 18, 15, 6)}M14 27l20-12` },
  } },
};

/** Factory parts are too many for a drawing each: they borrow one, and wear a star. */
const UNIQUE_PART_VARIANT: Readonly<Partial<Record<PartKey, string>>> = {
  wing: 'gt',
  bumperF: 'track',
  bumperR: 'track',
  skirts: 'kit',
  exhaust: 'quad',
  hood: 'scoop',
};
/**
 * It lies between x 38.4 and 47.6 and above y 9.3, in the top right corner. In the side view that
 * is the empty space over the nose, which starts to fall at y 17.
 */
const STAR = html`<path class="star" d="M43 .5l1.4 3 3.2.4-2.4 2.2.6 3.2L43 7.7l-2.8 1.6.6-3.2-2.4-2.2 3.2-.4z"/>`;

/** Every car's factory part is another one, so it is pictured by a part that all cars can wear. */
function picturedVariant(part: PartKey, variant: string): string {
  // A factory wing becomes `gt`. Mirrors and plates have no entry and become `stock`, which is no
  // key of their variants either, so partSvg draws their stock part.
  return variant === UNICA ? (UNIQUE_PART_VARIANT[part] ?? 'stock') : variant;
}

/**
 * Draws a part from the tables alone, without a picture file. The part must be a key of
 * PART_DRAWERS, while the variant may be any string.
 */
function partSvg(part: PartKey, variant: string): Markup {
  const { car, stock, variants } = PART_DRAWERS[part];
  const drawn = picturedVariant(part, variant);
  // A variant's own `car` replaces the part's usual one: exhausts are shown from the rear, but
  // `side` and the two hood pipes from the side. An unknown variant falls back to the stock
  // drawing, and the own-key test keeps inherited names out.
  const drawing: Drawing = { car, ...(Object.hasOwn(variants, drawn) ? variants[drawn] : stock) };
  const paths = ROLES.map((role) => drawing[role] && html`<path class="${role}" d="${drawing[role]}"/>`);
  // The star depends on the variant as it was asked for. After the mapping, a factory wing could
  // no longer be told from an ordinary `gt`.
  return html`<svg class="part-ico" viewBox="0 0 48 32" aria-hidden="true">${paths}${variant === UNICA && STAR}</svg>`;
}

// The name and the order of the arguments must match what partIcon hands to icon3dImg. They come
// as plain strings, so the cast checks nothing.
registerIconFallback('part', (part, variant) => partSvg(part as PartKey, variant));

export function partIcon(part: PartKey, variant: string): Markup {
  // The picture's id uses the borrowed variant, so a factory wing asks for `part-wing-gt`. The
  // call below still passes the real variant on, because the fallback needs it to add the star.
  const id = `part-${part}-${picturedVariant(part, variant)}`;
  return icon3dImg(id, 'part-ico', 'part', part, variant) ?? partSvg(part, variant);
}
