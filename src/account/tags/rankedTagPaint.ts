/** Paints the three highest ranked tags on a name plate, where no style sheet can cut them. */
import { badgeGradient, gradientOver, strokePath, traceRounded } from '@/cars/effects/plateShapes';
import { type Context2d, fillRect, type Rect, tracePolygon } from '@/render/textures/brush';
import type { GradientStops } from '@/render/textures/GradTex';
import { type RankedLook, rankedLook } from './rankedTags';

type Challenger = Extract<RankedLook, { tier: 'c' }>;

const CROWN_SCALE = 0.62;
const CORNER = { bevel: 9, cut: 7, round: 8 } as const;
// biome-ignore format: one drawing a line
const GEM = {
  gloss: [[0, 'rgba(255,255,255,0.5)'], [0.49, 'rgba(255,255,255,0.08)'], [0.5, 'rgba(30,10,70,0.1)'], [1, 'rgba(30,10,70,0)']],
  shimmer: [[0, 'rgba(90,240,255,0)'], [0.35, 'rgba(90,240,255,0.45)'], [0.5, 'rgba(255,255,255,0.75)'], [0.65, 'rgba(255,130,220,0.45)'], [1, 'rgba(255,130,220,0)']],
} as const satisfies Record<string, GradientStops>;
// biome-ignore format: one drawing a line
const LINES = {
  /** Shares of the width, at the top and at the bottom. */
  streaks: [[0.3, 0.22], [0.72, 0.8]],
  crown: [[2, 18], [0.5, 5], [7, 10], [12, 1], [17, 10], [23.5, 5], [22, 18]],
} as const;

function fillGlowing(context: Context2d, fill: CanvasGradient, glow: string, blur: number): void {
  context.fillStyle = fill;
  context.shadowColor = glow;
  context.shadowBlur = blur;
  context.fill();
  context.shadowBlur = 0;
}

function traceGem(context: Context2d, { x, y, w, h }: Rect): void {
  const s = Math.min(CORNER.bevel, w / 6);
  // biome-ignore format: clockwise from the top left
  tracePolygon(context, [[s, 0], [w - s, 0], [w, h / 2], [w - s, h], [s, h], [0, h / 2]], [x, y]);
}

/** The light inside the gem, whose outline is the current path. */
function paintFacets(context: Context2d, { x, y, w, h }: Rect): void {
  context.save();
  context.clip();
  fillRect(context, gradientOver(context, { x, y, w: 0, h }, GEM.gloss), x, y, w, h);
  context.beginPath();
  for (const [top, bottom] of LINES.streaks) {
    context.moveTo(x + top * w, y);
    context.lineTo(x + bottom * w, y + h);
  }
  strokePath(context, 'rgba(255,255,255,0.4)', 1.2);
  fillRect(context, gradientOver(context, { x: x + 0.42 * w, y, w: 0.2 * w, h }, GEM.shimmer), x, y, w, h);
  context.restore();
}

function paintChallenger(context: Context2d, box: Rect, { stops, edge, crown }: Challenger): void {
  const spread = stops.map((color, index) => [index / (stops.length - 1), color] as const);
  traceGem(context, box);
  fillGlowing(context, gradientOver(context, box, spread), edge, 12);
  paintFacets(context, box);
  traceGem(context, box);
  strokePath(context, edge, 2);

  const [x, y] = [box.x + box.w / 2 - 12 * CROWN_SCALE, box.y - 13 * CROWN_SCALE];
  tracePolygon(context, LINES.crown, [x, y], CROWN_SCALE);
  // biome-ignore format: one gradient
  fillGlowing(context, gradientOver(context, { x, y, w: 0, h: 18 * CROWN_SCALE }, [[0, '#ffffff'], [1, stops[2]]]), edge, 6);
  strokePath(context, crown, 1.5);
}

function paintStone(context: Context2d, { x, y, w, h }: Rect, look: Exclude<RankedLook, Challenger>): void {
  const { cut } = CORNER;
  if (look.tier === 'g') {
    // biome-ignore format: clockwise from the top left
    tracePolygon(context, [[cut, 0], [w, 0], [w, h - cut], [w - cut, h], [0, h], [0, cut]], [x, y]);
  } else {
    traceRounded(context, { x, y, w, h }, CORNER.round);
  }
  context.fillStyle = badgeGradient(context, { x, y, w, h: 0 }, { from: look.a, to: look.b });
  context.fill();
  context.globalAlpha = look.tier === 'g' ? 0.9 : 0.55;
  strokePath(context, look.edge, 2);
}

/** Paints the face of the tag, and answers true, when it is one of the three. Any other is left to the caller. */
export function paintRankedTag(context: Context2d, id: string, box: Rect): boolean {
  const look = rankedLook(id);
  if (!look || look.tier === 'l') return false;
  context.save();
  if (look.tier === 'c') paintChallenger(context, box, look);
  else paintStone(context, box, look);
  context.restore();
  return true;
}
