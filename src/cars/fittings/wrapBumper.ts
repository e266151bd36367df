/** The bolt-on bumpers of older cars: straight bars, or blades swept round the corners with guards and lamps. */
import { CapsuleGeometry, type Material } from 'three';
import { clamp } from '@/base/maths';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import type { BumperBars, Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { tailMat } from '@/cars/paint/lampMaterials';
import { replacesFrontBumper } from './bumperKits';
import { addBox, addFacePiece, type Face, faceOf, onBothSides } from './shapes/placing';
import { evenly, sharp, solid, type Vec3 } from './shapes/solids';

/**
 * Both the straight bar's depth and the reach reported for it, so the two stay in step.
 */
const BAR_DEPTH_M = 0.1;
const BAR_BOW_M = 0.18;
const BLADE = { chrome: { out: 0.035, thick: 0.06 }, plastic: { out: 0.015, thick: 0.07 }, behindM: 0.025 } as const;
const PATH = { fromArchM: 0.03, spanShare: 0.985, steepest: 2.2, thinning: 0.55 } as const;
const PATH_STEPS = { fine: { face: 18, sideM: 0.06 }, coarse: { face: 8, sideM: 0.12 } } as const;
const STRIP = { heightShare: 0.3, proudM: 0.005 } as const;
/** The pair of lamps in a plastic rear bumper, at this share of its half-width. */
const BUMPER_LAMP = { across: 0.72, w: 0.13, h: 0.026, lowestBarM: 0.11, dropShare: 0.22 } as const;

/** The outer side of a blade, as shares of its depth and of its height. */
// biome-ignore format: one section a line
const SECTIONS = {
  coarse: [[0.75, 0.5], [1, 0], [0.75, -0.5]],
  chrome: [[0.5, 0.5], [0.86, 0.4], [1, 0.16], [1, -0.12], [0.88, -0.38], [0.55, -0.5]],
  plastic: [[0.7, 0.5], [0.95, 0.4], [1, 0.2], [1, -0.22], [0.9, -0.42], [0.6, -0.5]],
} as const satisfies Record<string, Outline>;

/** A point of the body in plan view, its outward normal, and the share of its depth that the blade has there. */
interface PathPoint {
  x: number;
  z: number;
  nx: number;
  nz: number;
  weight: number;
}

/**
 * The rear falls back to the front's height and position field by field, so a car may set only one
 * of `rearY` and `rearH`.
 */
export function barOf(bumpers: BumperBars, front: boolean): { y: number; h: number } {
  return front ? bumpers : { y: bumpers.rearY ?? bumpers.y, h: bumpers.rearH ?? bumpers.h };
}

/**
 * Every style but chrome takes the plastic measures. An explicit 0 is kept, since only a missing
 * value falls back.
 */
export function bladeOf({ style, out, thick }: BumperBars): { out: number; thick: number } {
  const usual = style === 'chrome' ? BLADE.chrome : BLADE.plastic;
  return { out: out ?? usual.out, thick: thick ?? usual.thick };
}

/** How far a bumper stands out of the body. */
export function bumperReach(bumpers: BumperBars): number {
  const { out, thick } = bladeOf(bumpers);
  return bumpers.wrap === undefined ? BAR_DEPTH_M : out + thick;
}

/** The right half of an end's outline over the given heights: across the face, then `wrap` along the side. */
function bumperWrapPath(build: BuildContext, front: boolean, heights: readonly number[], wrap: number): PathPoint[] {
  const outwards = front ? -1 : 1;
  const arch = build.measures.arches[front ? 0 : 1];
  // Counted outwards from the car's middle, so one comparison serves both ends. An arch at z =
  // -1.3 with r = 0.33 gives a front stop of 1.66, and the blade never runs closer to the wheel
  // than that.
  const stop = outwards * arch.z + arch.r + PATH.fromArchM;
  const steps = PATH_STEPS[build.tier === 'low' ? 'coarse' : 'fine'];
  const face = faceOf(build, front);
  const halfWidth = (z: number) => Math.max(...heights.map((y) => build.entry.shell.halfWidth(y, z)));

  const points: { x: number; z: number; weight: number }[] = [];
  const span = PATH.spanShare * halfWidth(outwards * stop);
  // Even angles crowd the points towards the corner, where the face curves most: the steps in x
  // shrink as the sine levels off.
  for (const angle of evenly(0, Math.PI / 2, steps.face)) {
    const x = span * Math.sin(angle);
    // Takes whichever of the heights stands furthest out, so that the blade clears the body over
    // its full height.
    const z = outwards * Math.max(stop, ...heights.map((y) => outwards * face(x, y)));
    const last = points.at(-1);
    // Once z changes by more than 2.2 times the step in x, the face has turned into the side. The
    // side loop takes over from the last point kept, and the centre point is always kept.
    if (last && Math.abs(z - last.z) > PATH.steepest * (x - last.x)) break;
    points.push({ x, z, weight: 1 });
  }
  const corner = points[points.length - 1];
  // Zero or less when the corner already lies at the stop, or when `wrap` is 0; the path then ends
  // at the corner.
  const length = Math.min(wrap, outwards * corner.z - stop);
  const shares = length > 0 ? evenly(0, 1, Math.max(2, Math.round(length / steps.sideM))).slice(1) : [];
  for (const share of shares) {
    const z = corner.z - outwards * length * share;
    // The fading first term keeps the blade from jumping inwards where the body is narrower than
    // the corner just reached. The weight falls slowly at first: about 0.81 halfway along the side
    // and 0.45 at its end.
    points.push({ x: Math.max(corner.x * (1 - share), halfWidth(z)), z, weight: 1 - PATH.thinning * share ** 1.5 });
  }
  return points.map((point, i) => {
    const [before, after] = [points[Math.max(0, i - 1)], points[Math.min(points.length - 1, i + 1)]];
    // The centre gets a tangent straight across, because its left neighbour exists only after
    // mirroring. `outwards` in the scale then turns the normal away from the car at either end.
    const [dx, dz] = i === 0 ? [1, 0] : [after.x - before.x, after.z - before.z];
    const scale = outwards / Math.hypot(dx, dz);
    return { ...point, nx: -dz * scale, nz: dx * scale };
  });
}

/** A spot `distance` out of the body, less where the blade thins out. */
function outFrom({ x, z, nx, nz, weight }: PathPoint, distance: number, y: number): Vec3 {
  // Only distances out of the body shrink. A reach of 0.085 becomes 0.038 at weight 0.45, while
  // the back edge stays 0.025 deep and no gap opens behind the tip.
  const out = distance > 0 ? distance * weight : distance;
  return [x + nx * out, y, z + nz * out];
}

/**
 * Snaps to an existing path point, so a piece may sit slightly off the x asked for. On a tie the
 * point nearer the centre of the path wins.
 */
function nearest(path: readonly PathPoint[], x: number): PathPoint {
  return path.reduce((best, point) => (Math.abs(point.x - x) < Math.abs(best.x - x) ? point : best));
}

function addBumperLamps(build: BuildContext, path: readonly PathPoint[], reach: number, y: number): void {
  const { across, w, h } = BUMPER_LAMP;
  const spot = nearest(path, across * path[path.length - 1].x);
  const turn = [0, Math.atan2(spot.nx, spot.nz), 0] as const;
  onBothSides(addBox(build, CAR_MATS.lensHousing, [w + 0.024, h + 0.018, 0.01], outFrom(spot, reach, y), turn));
  // The lens lies further out than its housing, so the two don't share a front face. Only lenses
  // join the tail lights.
  build.tailLights.push(...onBothSides(addBox(build, tailMat, [w, h, 0.012], outFrom(spot, reach + 0.004, y), turn)));
}

function stripSection(bumperHeight: number, root: number, tip: number): Point2[] {
  // A bar 0.1 high gets a strip 0.03 high; from about 0.133 upwards it stays at 0.04.
  const half = Math.min(0.02, (STRIP.heightShare * bumperHeight) / 2);
  return sharp<Point2>([
    [root, half],
    [tip, half],
    [tip, -half],
    [root, -half],
  ]);
}

function addGuard(build: BuildContext, spot: PathPoint, reach: number, y: number, h: number, finish: Material): void {
  const capsule = sharedPiece('bumperGuard', () => new CapsuleGeometry(0.024, 1, 2, 8).scale(1, 1, 1.25));
  const guard = addMesh(build, capsule, finish, ...outFrom(spot, reach, y + 0.12 * h));
  guard.rotation.y = Math.atan2(spot.nx, spot.nz);
  // The capsule is shared, so its height is set on the mesh. For h = 0.12 the guard is about 0.21
  // tall and overlaps the blade above and below.
  guard.scale.y = h + 0.08;
  onBothSides(guard);
}

function buildWrapBumper(build: BuildContext, bumpers: BumperBars, front: boolean, wrap: number): void {
  const { y, h } = barOf(bumpers, front);
  const { out, thick } = bladeOf(bumpers);
  const chrome = bumpers.style === 'chrome';
  const bare = chrome ? CAR_MATS.chrome : CAR_MATS.trimMatte;
  const path = bumperWrapPath(build, front, [y - h / 2, y, y + h / 2], wrap);
  // Runs from the left tip through the centre to the right tip. The mirrored half leaves out the
  // first point, or the centre would appear twice.
  const whole = [
    ...path
      .slice(1)
      .map((point) => ({ ...point, x: -point.x, nx: -point.nx }))
      .reverse(),
    ...path,
  ];
  const sweep = (section: Outline, material: Material) =>
    addMesh(build, solid(whole.map((point) => section.map(([depth, up]) => outFrom(point, depth, y + up)))), material);

  const profile = SECTIONS[build.tier === 'low' ? 'coarse' : chrome ? 'chrome' : 'plastic'];
  const outer = profile.map(([depth, up]): Point2 => [out + depth * thick, up * h]);
  // Starts at the bottom, where the outer profile ends, so the joined section runs round in one
  // direction.
  const back = sharp<Point2>([
    [-BLADE.behindM, -h / 2],
    [-BLADE.behindM, h / 2],
  ]);
  sweep([...outer, ...back], bumpers.painted ? build.finishes[front ? 'bumperF' : 'bumperR'] : bare);

  if (bumpers.strip) {
    const finish = { chrome: CAR_MATS.chrome, grey: CAR_MATS.darkChrome, black: CAR_MATS.trimMatte }[bumpers.strip];
    sweep(stripSection(h, out, out + thick + STRIP.proudM), finish);
  }
  for (const x of bumpers.guards ?? []) addGuard(build, nearest(path, Math.abs(x)), out + thick, y, h, bare);
  if (!front && !chrome && !bumpers.strip && h >= BUMPER_LAMP.lowestBarM) {
    // The drop grows with the bar: at h = 0.12 the lamps sit almost at its middle, at 0.2 they sit
    // 0.018 below.
    addBumperLamps(build, path, out + thick, y - BUMPER_LAMP.dropShare * h + BUMPER_LAMP.h);
  }
}

function addStraightBar(build: BuildContext, bumpers: BumperBars, front: boolean): void {
  const { planEnds, width } = build.spec;
  const { y, h } = barOf(bumpers, front);
  const span = width * (planEnds ? Math.min(0.96, planEnds.nose + 0.16) : 0.97);
  const finish = bumpers.style === 'chrome' ? CAR_MATS.chrome : CAR_MATS.trimMatte;
  const face = faceOf(build, front);
  // Bowed like the end behind it, or its tips would stand in the air off a round nose.
  const fallback = clamp(face(span / 2, y) - face(0, y), -BAR_BOW_M, BAR_BOW_M);
  // A parabola that leaves the middle in place and reaches the full offset at the tips; halfway
  // out it is a quarter of that. It ignores the height, so the bar and its chrome line share one
  // curve.
  const bow: Face = (x) => face(0, y) + fallback * ((2 * x) / span) ** 2;
  addFacePiece(build, bow, finish, [span, h, BAR_DEPTH_M], [0, y, 0.04]);
  if (bumpers.style === 'trim') addFacePiece(build, bow, CAR_MATS.chrome, [span, 0.018, 0.02], [0, y + 0.2 * h, 0.085]);
}

/**
 * Yields after each end, so the caller can spread the work.
 */
export function* addBumperBars(build: BuildContext): Generator<void, void> {
  const { bumpers } = build.spec;
  if (!bumpers) return;
  for (const front of replacesFrontBumper(build.look) ? [false] : [true, false]) {
    // A `wrap` of 0 still builds a blade, one without sides; only a missing value means a straight
    // bar.
    if (bumpers.wrap === undefined) addStraightBar(build, bumpers, front);
    else buildWrapBumper(build, bumpers, front, bumpers.wrap);
    yield;
  }
}
