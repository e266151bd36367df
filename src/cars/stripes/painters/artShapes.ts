/** The strokes of the free-hand stripes: a dry brush, a drop, a tapering line, a flower and a spark. */
import { clamp, lerp } from '@/base/maths';
import type { Coat } from '../FaixasMesher';
import { onCircle, type Point, Polyline, shifted } from '../Polyline';
import { type Frame, stepsOver, TURN } from '../stripePrimitives';
import type { BrushStroke, Dot, Taper } from './artTables';

const SPLINE_SAMPLES = 10;
/** Shares of a stroke's length, and the pressure that is left at its end. */
const BRUSH = { fullFrom: 0.12, liftsFrom: 0.5, endPressure: 0.42, roundedUntil: 0.03, overlap: 0.03 } as const;
/**
 * Length of a step, then the fewest and the most steps, in the order `stepsOver` takes them.
 */
const BRUSH_GRID = [0.025, 3, 48] as const;
/** Shares of a fibre's lane and of its length. */
const FIBRE = { margin: 0.08, narrowsFrom: 0.6, tip: 0.05 } as const;
const TAPER = { narrowsFrom: 0.85, tip: 0.25, leastSteps: 4, mostSteps: 40 } as const;

/** A smooth curve through the points. */
function catmullRom(points: readonly Point[]): readonly Point[] {
  // Two points give a straight line, which needs no samples between.
  if (points.length < 3) return points;
  const last = points.length - 1;
  const coordinate = (axis: number, segment: number, t: number) => {
    // At either end the outermost point stands in for the missing neighbour, so the curve still
    // starts and stops exactly on the given points.
    const [a, b, c, d] = [-1, 0, 1, 2].map((step) => points[clamp(segment + step, 0, last)][axis]);
    return 0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3);
  };
  // Four points make three segments and 31 samples; the last one falls on segment 3 with `t` at 0,
  // which is the final point itself.
  return Array.from({ length: last * SPLINE_SAMPLES + 1 }, (_, sample) => {
    const [segment, t] = [Math.floor(sample / SPLINE_SAMPLES), (sample % SPLINE_SAMPLES) / SPLINE_SAMPLES];
    return [coordinate(0, segment, t), coordinate(1, segment, t)];
  });
}

function strokeNoise(t: number, seed: number): number {
  // The weights add up to 1, so the result stays between −1 and 1. Being a pure function of place
  // and seed, it gives the outline and the paint the same wobble.
  return 0.6 * Math.sin(37 * t + 1.7 * seed) + 0.4 * Math.sin(89 * t + 3.1 * seed);
}

function pressureAt(t: number, first: number): number {
  // Rises quickly from `first` to full pressure: halfway through this part, at 0.06, about 71% of
  // the rise is done.
  if (t < BRUSH.fullFrom) return lerp(first, 1, Math.sin(((t / BRUSH.fullFrom) * Math.PI) / 2));
  // Full until 0.5, then falling slowly at first: about 0.78 at 0.75, and 0.42 at the end.
  return lerp(1, BRUSH.endPressure, (Math.max(0, t - BRUSH.liftsFrom) / (1 - BRUSH.liftsFrom)) ** 1.4);
}

/** 1 until the share `from`, then down to `tip`. */
function narrowing(share: number, from: number, tip: number): number {
  // From 0.6 down to a tip of 0.05, a share of 0.8 gives 0.525.
  return lerp(1, tip, Math.max(0, share - from) / (1 - from));
}

/** The share of the stroke at which a fibre runs dry: those in the middle hold the most paint. */
function fibreEnd({ fibers, dry, seed }: BrushStroke, fibre: number): number {
  const chance = 0.5 + 0.5 * Math.sin(12.9898 * fibre + 78.233 * seed);
  // With five fibres the middle one gets 1 and the outermost 0.2.
  const inMiddle = 1 - Math.abs((2 * fibre + 1) / fibers - 1);
  // The weights keep the share between 0.45 and 1, so a fibre ends after `dry` and never beyond
  // the stroke.
  return lerp(dry, 1, 0.45 + 0.35 * inMiddle + 0.2 * chance);
}

/** `grown`, here and below, is the outline in the design's units. */
export function brushStroke(coat: Coat, frame: Frame, stroke: BrushStroke, grown: number): void {
  const { w, p0, fibers, dry, seed } = stroke;
  const line = new Polyline(catmullRom(stroke.pts));
  const halfAt = (t: number) => (w * pressureAt(t, p0) * (1 + 0.06 * strokeNoise(t, seed))) / 2 + grown;
  const steps = (from: number, to: number) => stepsOver(coat, (to - from) * line.length, ...BRUSH_GRID);
  const place = (t: number, ahead: number, left: number) => {
    const { point, heading } = line.at(t * line.length);
    return frame(shifted(point, heading, ahead, left));
  };

  // The solid part runs a little past `dry`, where the fibres start, so no gap opens between them.
  // Without fibres it is the whole stroke.
  const wet = fibers > 0 ? dry + BRUSH.overlap : 1;
  coat.mesher.patch(coat, steps(0, wet), 2, (along, across) => {
    const [t, side] = [along * wet, 2 * across - 1];
    // Each edge has its own seed offset, or both would wobble alike.
    const half = halfAt(t) * (1 + 0.05 * strokeNoise(1.7 * t + side, seed + (side > 0 ? 5 : 11)));
    // Only the middle row is pushed back, by half of `half` at the very start and no more from
    // 0.03 on, which rounds the blunt end.
    const rounding = (1 - Math.abs(side)) * Math.max(0, 1 - t / BRUSH.roundedUntil);
    return place(t, (-rounding * half) / 2, side * half);
  });

  for (let fibre = 0; fibre < fibers; fibre++) {
    const end = fibreEnd(stroke, fibre);
    coat.mesher.patch(coat, steps(dry, end), 1, (along, across) => {
      const t = lerp(dry, end, along);
      // A fibre fills 84% of its lane at first and narrows to a twentieth of that at its tip.
      const inLane = (across - 0.5) * (1 - 2 * FIBRE.margin) * narrowing(along, FIBRE.narrowsFrom, FIBRE.tip);
      // Lanes are spread from −1 to 1 across the stroke: the first of five is centred on −0.8.
      return place(t, 0, ((2 * (fibre + 0.5 + inLane)) / fibers - 1) * halfAt(t));
    });
  }
}

/** A little wide and a little wobbly. */
export function dropPatch(coat: Coat, frame: Frame, [x, y, radius]: Dot, grown: number): void {
  coat.mesher.patch(coat, 16, 2, (round, inwards) => {
    const angle = TURN * round;
    // The grid is bent into a disc: one direction goes round, the other from the rim to the
    // centre. `x` shifts the wobble, so drops at different places differ in outline.
    const reach = (radius + grown) * (1 - inwards) * (1 + 0.08 * Math.sin(3 * angle + 9 * x));
    return frame([x + 1.1 * reach * Math.cos(angle), y + 0.9 * reach * Math.sin(angle)]);
  });
}

export function taperedRibbon(coat: Coat, frame: Frame, { pts, w0, w1 }: Taper, grown: number, step: number): void {
  const line = new Polyline(pts);
  const steps = stepsOver(coat, line.length, step, TAPER.leastSteps, TAPER.mostSteps);
  coat.mesher.patch(coat, steps, 1, (along, across) => {
    // Runs past the line by the outline's width, so `t` is clamped to keep the ribbon's width
    // within its own range.
    const walked = lerp(-grown, line.length + grown, along);
    const t = clamp(walked / line.length, 0, 1);
    const half = (lerp(w0, w1, t) * narrowing(t, TAPER.narrowsFrom, TAPER.tip)) / 2 + grown;
    const { point, heading } = line.at(walked);
    // Before the start `Polyline.at` still answers the start, so the move back by `grown` has to
    // be made here.
    return frame(shifted(point, heading, walked < 0 ? -grown : 0, (2 * across - 1) * half));
  });
}

function starPatch(coat: Coat, centre: Point, rotation: number, sides: number, reach: (angle: number) => number): void {
  // The inner row collapses onto the centre, so a single row of cells makes a fan.
  coat.mesher.patch(coat, sides, 1, (round, inwards) =>
    onCircle(centre, reach(TURN * round) * (1 - inwards), rotation + TURN * round),
  );
}

/** Five petals. Like the spark, in the surface's own coordinates. */
export function flowerPatch(coat: Coat, centre: Point, radius: number, rotation: number): void {
  // The cosine peaks every 72 degrees, three of the 15 steps, so the radius runs 1, 0.75, 0.75 and
  // back to 1. Another number of steps could miss the petals' tips.
  starPatch(coat, centre, rotation, 15, (angle) => radius * (0.5 + 0.5 * Math.abs(Math.cos(2.5 * angle))));
}

/** Four sharp points. */
export function sparkPatch(coat: Coat, centre: Point, radius: number, rotation: number): void {
  // The fifth power makes the points thin: one step of 22.5 degrees from a tip the reach is
  // already down to about 0.36, and between two points it is 0.22.
  starPatch(coat, centre, rotation, 16, (angle) => radius * (0.22 + 0.78 * Math.abs(Math.cos(2 * angle)) ** 5));
}
