/** The course of a line along the flank: straight where it can be, round the wheel arches, broken where the skin is. */
import { clamp } from '@/base/maths';
import { between, direction, distance, onCircle, type Point } from '../Polyline';
import type { SideSurface } from '../paintingSurfaces';

const ARCH = { scanM: 0.005, leastRadiusM: 0.1, gapM: 0.02, leastSteps: 8 } as const;
const STEP_M = 0.02;
/** A line may rise this far over the flank's top to get round an arch. */
const OVER_TOP_M = 0.15;
const BRIDGED_M = 0.25;
const THINNING = { straightM: 0.04, bendM: 0.015, bendRad: 0.07 } as const;

interface Arch {
  centre: Point;
  radius: number;
}

/** From the rear to the front. */
function findArches({ rect: [uMin, uMax], arch }: SideSurface): Arch[] {
  const arches: Arch[] = [];
  const steps = Math.ceil((uMax - uMin) / ARCH.scanM);
  let run: number[] = [];
  for (let step = 0; step <= steps; step++) {
    const u = Math.min(uMin + step * ARCH.scanM, uMax);
    const open = arch(u) > -Infinity;
    if (open) run.push(u);
    if ((open && step < steps) || run.length === 0) continue;
    const radius = (run[run.length - 1] - run[0]) / 2;
    const middle = run[0] + radius;
    if (radius > ARCH.leastRadiusM) arches.push({ centre: [middle, arch(middle) - radius], radius });
    run = [];
  }
  return arches;
}

/** Without its end. */
function stepsUpTo(from: number, to: number): number[] {
  return Array.from({ length: Math.max(0, Math.ceil((to - from) / STEP_M)) }, (_, step) => from + step * STEP_M);
}

/** Up beside the arch, over it and down again to the height y. */
function roundArch(centre: Point, radius: number, y: number): Point[] {
  const [u, centreY] = centre;
  const start = Math.asin(clamp((y - centreY) / radius, 0, 1));
  const sweep = Math.PI - 2 * start;
  const steps = Math.max(ARCH.leastSteps, Math.ceil((radius * sweep) / STEP_M));
  return [
    ...stepsUpTo(y, centreY).map((v): Point => [u - radius, v]),
    ...Array.from({ length: steps + 1 }, (_, step) =>
      onCircle(centre, radius, Math.PI - start - (sweep * step) / steps),
    ),
    ...stepsUpTo(STEP_M, centreY - y).map((drop): Point => [u + radius, centreY - drop]),
  ];
}

function walkFlank(surface: SideSurface, y: number, clearance: number): Point[] {
  const points: Point[] = [];
  let [u] = surface.rect;
  const goOnTo = (end: number) => points.push(...stepsUpTo(u, end).map((station): Point => [station, y]));
  for (const arch of findArches(surface)) {
    const radius = arch.radius + ARCH.gapM + clearance;
    if (y >= arch.centre[1] + radius) continue;
    goOnTo(arch.centre[0] - radius);
    points.push(...roundArch(arch.centre, radius, y));
    u = Math.max(u, arch.centre[0] + radius + STEP_M);
  }
  goOnTo(surface.rect[1]);
  return points;
}

function hasRoom({ rect, hit }: SideSurface, [u, v]: Point, clearance: number): boolean {
  if (v + clearance > rect[3] + OVER_TOP_M) return false;
  return (
    hit(u, v) && hit(u, v + clearance / 2) && hit(u, v - clearance) && hit(u + clearance, v) && hit(u - clearance, v)
  );
}

/** The line goes on over a short gap, such as a door handle or a vent. A piece as short as that would be a mere speck. */
function usableRuns(points: readonly Point[], usable: (point: Point) => boolean): Point[][] {
  const runs: Point[][] = [];
  let gap: Point[] = [];
  for (const point of points) {
    if (!usable(point)) {
      gap.push(point);
      continue;
    }
    const run = runs.at(-1);
    if (run && distance(gap[0] ?? point, point) <= BRIDGED_M) run.push(...gap, point);
    else runs.push([point]);
    gap = [];
  }
  return runs.filter((run) => run.length * STEP_M > BRIDGED_M);
}

function cutCorners(path: readonly Point[]): Point[] {
  const cuts = path.slice(1).flatMap((end, i) => [between(path[i], end, 0.25), between(path[i], end, 0.75)]);
  return [path[0], ...cuts, path[path.length - 1]];
}

/** Few points on the straights, more in the bends. */
function thinned(path: readonly Point[], coarseness: number): Point[] {
  const kept = [path[0]];
  let heading = direction(path[0], path[1]);
  for (const point of path.slice(1, -1)) {
    const last = kept[kept.length - 1];
    const [gap, turned] = [distance(last, point) / coarseness, direction(last, point)];
    const bends = heading[0] * turned[0] + heading[1] * turned[1] < Math.cos(THINNING.bendRad);
    if (gap < (bends ? THINNING.bendM : THINNING.straightM)) continue;
    kept.push(point);
    heading = turned;
  }
  return [...kept, path[path.length - 1]];
}

/** Each runs from the rear to the front. `clearance` is half the width of what will be drawn along them. */
export function sidePaths(surface: SideSurface, y: number, clearance: number, coarseness: number): Point[][] {
  const runs = usableRuns(walkFlank(surface, y, clearance), (point) => hasRoom(surface, point, clearance));
  return runs.map((run) => thinned(cutCorners(cutCorners(run)), coarseness));
}
