/** The stripes proper: twin bands over the car, a line or a torn streak along its flank, and three slanted bars. */
import { clamp, lerp } from '@/base/maths';
import { type Point, Polyline } from '../Polyline';
import type { PaintingSurface, SideSurface } from '../paintingSurfaces';
import { bandPatch, isSide, type LayerPaint, layerSurfaces, ribbonAlong } from '../stripePrimitives';
import { sidePaths } from './sidePaths';

/** Sizes are in metres, from the smallest setting to the largest. */
const TWIN = { width: [0.08, 0.3], gap: [0.035, 0.075], travelM: 0.4 } as const;
const LINE_WIDTH = [0.025, 0.175] as const;
/** Lengths are shares of the line's, gaps and shear shares of its width. */
const STREAK = {
  width: [0.03, 0.17],
  shortestM: 0.3,
  shear: 0.45,
  head: 0.55,
  dashes: 5,
  firstDash: 0.11,
  nextDash: 0.66,
  firstGap: 0.5,
  gapGrowth: 0.12,
  fadedAt: 0.92,
} as const;
const BARS = { count: 3, width: [0.04, 0.14], gap: 0.55, sideSlant: 0.45, topSlant: 0.3, mostTopSlantM: 0.35 } as const;
/** A mirrored copy is drawn only when it stays this clear of the first. */
const APART_M = 0.02;

export function paintDupla(paint: LayerPaint): void {
  const [width, gap] = [lerp(...TWIN.width, paint.size), lerp(...TWIN.gap, paint.size)];
  const pairHalf = width + gap / 2;
  for (const surface of layerSurfaces(paint)) {
    if (isSide(surface)) continue;
    // On a surface narrower than the pair the room is 0, which holds the pair on the centre line.
    const room = Math.max(0, surface.rect[1] - pairHalf);
    const centre = clamp(TWIN.travelM * paint.offset, -room, room);
    // `pairHalf` reaches to the pair's outer edge, so the two pairs stand more than a band's width
    // apart. At the smallest size that takes a centre beyond 0.1575 m; at the largest it would
    // take 0.5075 m, more than the travel allows, so no twin is drawn.
    const twinned = paint.layer.mirror && Math.abs(centre) > pairHalf + width / 2 + APART_M;
    const pair = [centre - (gap + width) / 2, centre + (gap + width) / 2];
    for (const band of twinned ? [...pair, -pair[0], -pair[1]] : pair) {
      paint.outlined(surface, (coat, grown) => bandPatch(coat, band, width / 2 + grown));
    }
  }
}

/**
 * The outline counts towards the clearance, so that it too keeps off the arches and the flank's
 * edges.
 */
function flankPaths({ along, outlineM, mesher }: LayerPaint, surface: SideSurface, width: number): Point[][] {
  const [, , bottom, top] = surface.rect;
  const half = width / 2 + outlineM;
  return sidePaths(surface, clamp(lerp(bottom, top, along), bottom + half, top - half), half, mesher.coarseness);
}

export function paintLateral(paint: LayerPaint): void {
  const width = lerp(...LINE_WIDTH, paint.size);
  for (const surface of layerSurfaces(paint).filter(isSide)) {
    for (const path of flankPaths(paint, surface, width)) {
      // The outline runs the path's full length and the line itself stops short of it by the
      // outline's width at both ends, so the rim closes round the ends too.
      paint.outlined(surface, (coat, grown) => ribbonAlong(coat, path, width / 2 + grown, grown - paint.outlineM));
    }
  }
}

/** One long piece at the front, and ever shorter dashes behind it. */
function tornPieces(line: Polyline, width: number): Point[][] {
  // The line runs from the rear to the front, so the pieces are cut backwards from its end. With 3
  // m and a width of 0.1 m the head covers 1.35 to 3, the first dash 0.97 to 1.3 and the second
  // about 0.7 to 0.92.
  const { length } = line;
  const pieces = [line.piece((1 - STREAK.head) * length, length)];
  let front = (1 - STREAK.head) * length - STREAK.firstGap * width;
  let dash = STREAK.firstDash * length;
  // Stops early when the next dash would run past the rear end.
  for (let n = 0; n < STREAK.dashes && front > dash; n++) {
    pieces.push(line.piece(front - dash, front));
    front -= dash + width * (STREAK.firstGap + STREAK.gapGrowth * n);
    dash *= STREAK.nextDash;
  }
  return pieces;
}

export function paintRasgada(paint: LayerPaint): void {
  const { c1, c2 } = paint;
  const width = lerp(...STREAK.width, paint.size);
  for (const surface of layerSurfaces(paint).filter(isSide)) {
    const [longest] = flankPaths(paint, surface, width).sort((a, b) => b.length - a.length);
    const line = longest && new Polyline(longest);
    // A flank without any usable path, or with too short a one, gets no streak.
    if (!line || line.length < STREAK.shortestM) continue;
    const [frontU] = longest[longest.length - 1];
    // Goes from the first colour at the front to the second at 92% of the line's length behind it,
    // and stays there. The clone is needed because `lerp` changes the colour it is called on.
    const fading = ([u]: Point) =>
      c1.clone().lerp(c2, Math.min(1, Math.abs(frontU - u) / (STREAK.fadedAt * line.length)));
    for (const piece of tornPieces(line, width)) {
      paint.outlined(surface, (coat, grown) => {
        // The outline pass has `grown` above 0 and keeps its plain colour; only the shape fades.
        // Here the outline is lengthened instead of the shape being shortened, so the dashes keep
        // their lengths.
        ribbonAlong(grown ? coat : { ...coat, colour: fading }, piece, width / 2 + grown, grown, STREAK.shear * width);
      });
    }
  }
}

/** The middle of each group of bars, with the way that it leans. On a flank the bars lean back. */
function barGroups({ along, offset, layer }: LayerPaint, surface: PaintingSurface, span: number): [number, number][] {
  const [uMin, uMax] = surface.rect;
  // The span includes the lean, so the limits keep the slanted ends on the surface as well.
  const middle = clamp(isSide(surface) ? lerp(uMin, uMax, along) : offset * uMax, uMin + span / 2, uMax - span / 2);
  if (isSide(surface)) return [[middle, -1]];
  const twinned = layer.mirror && Math.abs(middle) > span / 2 + APART_M;
  return (twinned ? [1, -1] : [1]).map((sign) => [sign * middle, sign]);
}

export function paintDiagonal(paint: LayerPaint): void {
  const width = lerp(...BARS.width, paint.size);
  const pitch = (1 + BARS.gap) * width;
  for (const surface of layerSurfaces(paint)) {
    const height = surface.rect[3] - surface.rect[2];
    const slant = isSide(surface) ? BARS.sideSlant * height : Math.min(BARS.mostTopSlantM, BARS.topSlant * height);
    // With a width of 0.1 m the pitch is 0.155 m, and the three bars take 0.41 m plus the slant.
    const span = (BARS.count - 1) * pitch + width + slant;
    for (const [middle, sign] of barGroups(paint, surface, span)) {
      for (let bar = 0; bar < BARS.count; bar++) {
        // The first foot starts at one end of the span and the last bar's top, moved by the slant,
        // ends at the other. A sign of −1 mirrors both the order and the lean.
        const foot = middle + sign * (bar * pitch + width / 2 - span / 2);
        paint.outlined(surface, (coat, grown) => bandPatch(coat, foot, width / 2 + grown, sign * slant));
      }
    }
  }
}
