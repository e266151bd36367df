/** The cabin's light strips. Each lights what is near it, and the windscreen shows it again. */
import type { Vector3 } from 'three';
import { curvePoints, sweepSection } from '../../cabinShapes';
import type { InteriorContext } from '../interiorContext';
import { addPiece } from './pieces';

/**
 * Sweeps a thin tube along a line of points and records the strip twice for others: its path in
 * `ledLines`, and its two ends, raised by `layout.dy`, in `glows`.
 */
const STRIP = { radiusM: 0.0018, sides: 6, pointsPerMetre: 60, leastPoints: 8, reachM: 0.11, strength: 0.9 } as const;

export function addLedStrip(cabin: InteriorContext, line: readonly Vector3[], radius: number = STRIP.radiusM): void {
  if (line.length <= 2) return;
  const { inner, palette, glows, ledLines, ledColor, choice, layout } = cabin;
  const [first, last] = [line[0], line[line.length - 1]];
  // Measured straight between the ends, not along the bend: 1 m gives 60 points, while 0.1 m would
  // give 6 and gets 8.
  const count = Math.max(STRIP.leastPoints, Math.round(STRIP.pointsPerMetre * first.distanceTo(last)));
  const path = curvePoints(line, count);
  addPiece(
    inner,
    sweepSection(path, false, STRIP.sides, () => [radius, radius]),
    palette.led,
  );
  ledLines.push(path);
  const raised = (point: Vector3) => point.clone().setY(point.y + layout.dy);
  glows.push({
    a: raised(first),
    b: raised(last),
    radius: STRIP.reachM,
    color: ledColor,
    k: STRIP.strength * choice.ledK,
  });
}

/** From `from` on, in steps, as far as `to`. */
export function stepsBetween(from: number, to: number, step: number): number[] {
  // The small addend saves the last step from rounding: 0.3 / 0.1 falls just short of 3, yet 0 to
  // 0.3 must give 4 values.
  const count = Math.floor((to - from) / step + 1e-6) + 1;
  return Array.from({ length: Math.max(0, count) }, (_, i) => from + i * step);
}
