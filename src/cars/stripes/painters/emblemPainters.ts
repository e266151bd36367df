/** What is read rather than followed: the rising sun, the race number and the windscreen banner. */
import { clamp, lerp } from '@/base/maths';
import { BANNER_ASPECT } from '../bannerText';
import type { Coat } from '../FaixasMesher';
import type { Point } from '../Polyline';
import { cellsOver, type LayerPaint, localFrame, quadPatch, ringPatch, spotsOf, TURN } from '../stripePrimitives';

/** A mirrored twin needs this many times its own extent from the centre line. */
const TWIN_FROM = 1.1;
/** Radii are in metres, from the smallest setting to the largest; the rest are shares of the radius. */
const SUN = { radius: [0.08, 0.45], withRays: 1, hollow: 2, hole: 0.55 } as const;
/**
 * Twelve rays stand 30° apart and are 13.5° wide; the first covers 7.5° to 21°. They begin at 0.95
 * of the radius, so their inner ends are tucked under the disc and no gap shows at its rim.
 */
const RAYS = { count: 12, from: 0.95, to: 1.75, firstRad: Math.PI / 24, wideRad: (0.9 * Math.PI) / 12 } as const;
const ROUNDEL = { radius: [0.12, 0.4], digitHeight: 1.05 } as const;

/** In a digit's widths. */
const DIGIT = { height: 1.6, gap: 0.28, slant: 0.12 } as const;
/** Left, bottom, right, top. */
const SEGMENTS: Readonly<Record<string, readonly number[]>> = {
  a: [0.14, 1.4, 0.86, 1.6],
  b: [0.8, 0.82, 1, 1.56],
  c: [0.8, 0.04, 1, 0.78],
  d: [0.14, 0, 0.86, 0.2],
  e: [0, 0.04, 0.2, 0.78],
  f: [0, 0.82, 0.2, 1.56],
  g: [0.14, 0.7, 0.86, 0.9],
};
/**
 * The index is the digit and the letters are keys of SEGMENTS: a 1 is drawn with b and c alone.
 */
const DIGIT_SEGMENTS = ['abcdef', 'bc', 'abged', 'abgcd', 'fgbc', 'afgcd', 'afgedc', 'abc', 'abcdefg', 'abcdfg'];

const BANNER = { height: [0.07, 0.2], leastHalfM: 0.05, insetM: 0.002, leastCells: 8, mostCells: 48 } as const;
/** The shares of the band that the lettering may fill, and its grid. */
const LETTERING = { height: 0.86, width: 0.94, columns: 16, rows: 2 } as const;

export function paintSol(paint: LayerPaint): void {
  const { layer, outlineM, c1, c2 } = paint;
  const wanted = lerp(...SUN.radius, paint.size);
  // The extent must take in the rays, as it decides how far the design shrinks and when it gets a
  // twin.
  const extent = layer.x === SUN.withRays ? RAYS.to * wanted : wanted + outlineM;
  for (const { surface, centre, fit } of spotsOf(paint, extent, TWIN_FROM * extent)) {
    const radius = wanted * fit;
    const hole = layer.x === SUN.hollow ? SUN.hole * radius : 0;
    for (let ray = 0; layer.x === SUN.withRays && ray < RAYS.count; ray++) {
      const from = RAYS.firstRad + (TURN * ray) / RAYS.count;
      ringPatch(paint.coat(surface, 0, c2), centre, RAYS.from * radius, RAYS.to * radius, from, from + RAYS.wideRad);
    }
    // Level 0.5 puts the outline over the rays, which lie at 0, and under the disc at 1. It also
    // rims the hole from within; without a hole the inner radius stays at 0.
    if (outlineM > 0) ringPatch(paint.coat(surface, 0.5, c2), centre, Math.max(0, hole - outlineM), radius + outlineM);
    ringPatch(paint.coat(surface, 1, c1), centre, hole, radius);
  }
}

/**
 * Expects a whole number that is not negative, since each character of it must be a digit to find
 * its segments.
 */
function paintDigits(coat: Coat, centre: Point, heightM: number, number: number): void {
  const digits = [...String(number)].map(Number);
  const frame = localFrame(coat.surface, centre, heightM / DIGIT.height);
  const pitch = 1 + DIGIT.gap;
  digits.forEach((digit, place) => {
    // Centres the row, whose last digit has no gap after it: two digits take 2.28 widths and start
    // at −1.14 and 0.14.
    const start = place * pitch - (digits.length * pitch - DIGIT.gap) / 2;
    const corner = (x: number, y: number) => {
      const up = y - DIGIT.height / 2;
      // The lean is measured from mid-height, so the top moves right as far as the foot moves left
      // and the digit stays centred.
      return frame([start + x + DIGIT.slant * up, up]);
    };
    for (const segment of DIGIT_SEGMENTS[digit]) {
      const [left, bottom, right, top] = SEGMENTS[segment];
      quadPatch(coat, [corner(left, bottom), corner(right, bottom), corner(right, top), corner(left, top)]);
    }
  });
}

export function paintNumero(paint: LayerPaint): void {
  const wanted = lerp(...ROUNDEL.radius, paint.size);
  const extent = wanted + paint.outlineM;
  for (const { surface, centre, fit } of spotsOf(paint, extent, TWIN_FROM * extent)) {
    const radius = wanted * fit;
    paint.outlined(surface, (coat, grown) => ringPatch(coat, centre, 0, radius + grown));
    // Here `layer.x` is the number itself, not a variant as in `paintSol`. Level 2 lifts the
    // digits off the disc.
    paintDigits(paint.coat(surface, 2, paint.c2), centre, ROUNDEL.digitHeight * radius, paint.layer.x);
  }
}

/** `lettered`: the look has a text for it. */
export function paintBanner(paint: LayerPaint, lettered: boolean): void {
  const { mesher, c1, c2 } = paint;
  const { glass } = paint.surfaces;
  if (!glass) return;
  const height = Math.min(glass.rect[3], lerp(...BANNER.height, paint.size));
  // The two edges together take at most half of the band, which leaves room for the lettering.
  const edge = Math.min(paint.outlineM, height / 4);
  // The width is taken anew at each height, so the band follows the slanting sides of the glass.
  // The inset keeps its ends off the very border, beyond which the glass gives no points.
  const halfAt = (v: number) => Math.max(BANNER.leastHalfM, glass.halfAt(v) - BANNER.insetM);
  const strip = (coat: Coat, from: number, to: number) => {
    const columns = cellsOver(coat, 2 * halfAt(0), BANNER.leastCells, BANNER.mostCells);
    mesher.patch(coat, columns, cellsOver(coat, to - from), (along, down) => {
      const v = lerp(from, to, down);
      return [(2 * along - 1) * halfAt(v), v];
    });
  };
  strip(paint.coat(glass, 0, c1), 0, height);
  if (edge > 0) for (const from of [0, height - edge]) strip(paint.coat(glass, 1, c2), from, from + edge);
  if (!lettered) return;

  const room = Math.min(halfAt(edge), halfAt(height - edge));
  // The lettering keeps its proportions: either the height between the edges or the narrower end
  // of the band sets its width.
  const width = Math.min(BANNER_ASPECT * LETTERING.height * (height - 2 * edge), 2 * LETTERING.width * room);
  // The width is at most 1.88 times `room`, so the lower limit cannot pass the upper one.
  const u = clamp(paint.offset * room, width / 2 - room, room - width / 2);
  // One unit is the whole width of the lettering, hence the height of 1 / BANNER_ASPECT below.
  const frame = localFrame(glass, [u, height / 2], width);
  mesher.patch({ ...paint.coat(glass, 2, c2), lettered }, LETTERING.columns, LETTERING.rows, (along, up) =>
    frame([along - 0.5, (up - 0.5) / BANNER_ASPECT]),
  );
}
