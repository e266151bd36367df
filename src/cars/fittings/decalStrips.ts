/** The strips that a model wears from the factory: side stripe, molding, rocker, checker and hood stripes. */
import type { BufferGeometry, Material } from 'three';
import { LruMap } from '@/base/collections/LruMap';
import { floorProfile } from '@/cars/body/regions/doorCuts';
import { addMesh, type BuildContext, surfaceY } from '@/cars/build/buildContext';
import type { CarSpec, Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { isHoodBusy } from './shapes/hoodState';
import { nearOnly, onBothSides } from './shapes/placing';
import { evenly, sharp, sheet, solid, type Vec3 } from './shapes/solids';
import { type SideMap, sideMapOf } from './sideMap';

/** How far a strip may cut a corner of the body, and its finest step along the car. */
const SAMPLING = {
  high: { tolerance: 0.0006, step: 0.02 },
  mid: { tolerance: 0.001, step: 0.03 },
  low: { tolerance: 0.0018, step: 0.045 },
  micro: { tolerance: 0.0018, step: 0.045 },
} as const;
const RUN = { shortestM: 0.06, longestStraightM: 0.6, fromEndsM: 0.12, flatFromArchM: 0.02, overFloorM: 0.01 } as const;
const FLAT_PROUD_M = 0.0022;
/**
 * The keys double as the list of decals laid along the side. The molding and rocker figures must
 * match the full height of their drawings in SECTIONS, ±0.035 and ±0.0175, because the free runs
 * are worked out from this table and the mesh from the drawing.
 */
const HEIGHTS = { sideStripe: 0.035, molding: 0.07, chromeRocker: 0.035, checker: 0.05 } as const;
const CHECKER = { squareM: 0.065, columns: 12, columnsPerRow: 3, overStripM: 0.06 } as const;
/**
 * Mirrored, the two stripes leave 2 × 0.06 = 0.12 m bare along the middle. `steepest` is a slope,
 * height over length, not an angle.
 */
export const HOOD_STRIPE = {
  innerM: 0.06,
  outerM: 0.32,
  columns: 4,
  fromGlassM: 0.07,
  steepest: 0.9,
  proudM: 0.003,
} as const;

/** Cross-sections as (distance out of the side, height). */
// biome-ignore format: one section a line
const SECTIONS = {
  molding: [[-0.001, -0.035], [0.008, -0.029], [0.008, 0.029], [-0.001, 0.035]],
  insert: [[0.007, -0.006], [0.012, -0.0035], [0.012, 0.0035], [0.007, 0.006]],
  rocker: [[-0.001, -0.0175], [0.00825, -0.011], [0.011, 0], [0.00825, 0.011], [-0.001, 0.0175]],
} as const satisfies Record<string, Outline>;

type SideDecal = keyof typeof HEIGHTS;
/** From one z to a larger one. */
type Run = Point2;

const hoodStripes = new LruMap<string, BufferGeometry>(8);

/**
 * The side stripe hangs 0.1 m under the lowest point of the cabin outline; the others are measured
 * up from the clearance, unless the model sets its own molding height.
 */
function centreY(spec: CarSpec, decal: SideDecal): number {
  if (decal === 'sideStripe') return Math.min(...spec.cabin.map(([, y]) => y)) - 0.1;
  if (decal === 'molding') return spec.moldingY ?? spec.clearance + 0.36;
  return spec.clearance + (decal === 'checker' ? 0.3 : 0.13);
}

/**
 * Two-tone paint gets no strip here, and hood stripes do not run along the side, so neither may
 * reach the lookup in HEIGHTS.
 */
function sideDecals({ decals = [] }: CarSpec): SideDecal[] {
  return decals.filter((decal) => decal !== 'twoTone' && decal !== 'hoodStripes');
}

function bandOf(spec: CarSpec, decal: SideDecal): Point2 {
  return [centreY(spec, decal) - HEIGHTS[decal] / 2, centreY(spec, decal) + HEIGHTS[decal] / 2];
}

/** The heights between which the side carries a strip. */
export function decalBands(spec: CarSpec): Point2[] {
  return sideDecals(spec).map((decal) => bandOf(spec, decal));
}

/** As few positions along a run as keep straight lines between them within `tolerance` of every sampled value. */
export function sampleStrip(
  [z0, z1]: Run,
  step: number,
  tolerance: number,
  valuesAt: (z: number) => number[],
): number[] {
  // Rounding up keeps the real step at or under the wanted one, and a very short run still gets
  // both its ends.
  const zs = evenly(z0, z1, Math.max(1, Math.ceil((z1 - z0) / step)));
  const values = zs.map(valuesAt);
  // Compares each skipped sample with the chord between two kept ones. The samples are evenly
  // spaced, so an index gives the share of the way: from 0 to 4, sample 2 lies at 0.5. The length
  // cap splits even a dead straight side; at steps of 0.045 m a chord spans at most 13 of them,
  // 0.585 m.
  const isStraight = (from: number, to: number) =>
    zs[to] - zs[from] <= RUN.longestStraightM &&
    values.slice(from + 1, to).every((sample, k) => {
      const share = (k + 1) / (to - from);
      return sample.every(
        (value, i) => Math.abs(values[from][i] * (1 - share) + values[to][i] * share - value) <= tolerance,
      );
    });
  const kept = [0];
  // Greedy: a chord grows until it fails, then the sample before the failure is kept and the next
  // chord starts there. The last sample is not pushed in this loop, so adding z1 afterwards makes
  // no duplicate.
  for (let next = 2; next < zs.length; next++) if (!isStraight(kept[kept.length - 1], next)) kept.push(next - 1);
  return [...kept.map((at) => zs[at]), z1];
}

/** Where a band can run: between the car's ends, above a raised floor, and round its arches and vents. */
function freeRuns({ spec, measures }: BuildContext, side: SideMap, [low, high]: Point2, flat: boolean): Run[] {
  const { profile, arches } = measures;
  const floorAt = floorProfile(spec, -arches[0].z, -arches[1].z, arches[0].r, arches[1].r);
  // The floor profile works in the catalogue's x, which runs against z, hence the changed signs. A
  // strip hangs when its lower edge is less than 1 cm above the floor; without a profile nothing
  // hangs.
  const hangs = (z: number) => floorAt !== undefined && low < floorAt(-z) + RUN.overFloorM;
  let start = profile.frontZ((low + high) / 2) + RUN.fromEndsM;
  let end = profile.rearZ((low + high) / 2) - RUN.fromEndsM;
  while (start < end && hangs(start)) start += 0.01;
  while (end > start && hangs(end)) end -= 0.01;

  const atArches = side.arches.flatMap(({ z, y, r, open }): Run[] => {
    // Half the width of the arch circle at the band's lower edge, where the cut is widest. With r
    // = 0.4, y = 0.3 and low = 0.6 it is √(0.16 − 0.09) ≈ 0.26 m. An edge below the centre takes
    // the full radius, and one above the circle gives no cut.
    const halfChordSq = (flat ? open + RUN.flatFromArchM : r) ** 2 - Math.max(0, low - y) ** 2;
    return halfChordSq > 0 ? [[z - Math.sqrt(halfChordSq), z + Math.sqrt(halfChordSq)]] : [];
  });
  // Blocks are stored in x, so changing the sign also swaps front and rear to keep the smaller z
  // first.
  const atVents = side.blocks.flatMap(([rear, bottom, front, top]): Run[] =>
    bottom < high && top > low ? [[-front, -rear]] : [],
  );
  const runs: Run[] = [];
  // Sweeps from nose to tail, which needs the obstacles sorted by their start. Overlaps give runs
  // of negative length that the last filter drops: from −2 to 2 with cuts [−1.6, −0.9] and [−1,
  // −0.7], the pieces are [−2, −1.6], [−0.9, −1] and [−0.7, 2], and the middle one goes.
  for (const [from, to] of [...atArches, ...atVents].sort(([a], [b]) => a - b)) {
    runs.push([start, Math.min(from, end)]);
    start = Math.max(start, to);
  }
  return [...runs, [start, end] as const].filter(([from, to]) => to - from >= RUN.shortestM);
}

interface Strip {
  y: number;
  section: Outline;
  material: Material;
  runs: readonly Run[];
}

/**
 * Lays one mesh per free run and yields after each, so that the caller can spread the work.
 */
function* addStrip(build: BuildContext, side: SideMap, { y, section, material, runs }: Strip): Generator<void, void> {
  const { step, tolerance } = SAMPLING[build.tier];
  for (const run of runs) {
    const zs = sampleStrip(run, step, tolerance, (z) => section.map(([, dy]) => side.x(y + dy, z)));
    const rows = zs.map((z) => {
      // The side's slope along the car, taken over 1 cm, turns "out" into the direction square to
      // the side as seen from above. At a slope of 0.75 `across` is 0.8, so a point 10 mm proud
      // moves 8 mm in x and −6 mm in z.
      const slope = (side.x(y, z + 0.005) - side.x(y, z - 0.005)) / 0.01;
      const across = 1 / Math.hypot(1, slope);
      return section.map(([out, dy]): Vec3 => [side.x(y + dy, z) + out * across, y + dy, z - out * slope * across]);
    });
    // A section of two points is an open band and becomes a single sheet; the longer ones are
    // closed bodies whose back edge lies 1 mm inside the skin or, for the insert, inside the
    // molding.
    const strip = section.length > 2 ? solid(rows.map(sharp)) : sheet(rows, [1, 0, 0]);
    onBothSides(nearOnly(addMesh(build, strip, material)));
    yield;
  }
}

/** A flag that grows out of the strip, taller towards the nose. */
function checkerFlag({ spec, measures }: BuildContext, side: SideMap, stripY: number): BufferGeometry {
  const { squareM, columns, columnsPerRow, overStripM } = CHECKER;
  const squares: BufferGeometry[] = [];
  for (let column = 0; column < columns; column++) {
    const z = measures.rearZ - spec.wheelR - 0.2 - squareM * column;
    // Starting at the column's parity and stepping by two makes the chequer. Columns count from
    // the rear: column 0 has row 0, column 1 has none, column 3 has row 1, and column 11 has rows
    // 1 and 3.
    for (let row = column % 2; row <= column / columnsPerRow; row += 2) {
      const y = stripY + overStripM + squareM * row;
      const edge = (atZ: number) =>
        [y - squareM / 2, y + squareM / 2].map((atY): Vec3 => [side.x(atY, atZ) + FLAT_PROUD_M, atY, atZ]);
      squares.push(sheet([edge(z - squareM / 2), edge(z + squareM / 2)], [1, 0, 0]));
    }
  }
  return joinShapes(squares);
}

function* addSideDecal(build: BuildContext, side: SideMap, decal: SideDecal): Generator<void, void> {
  const { spec, measures } = build;
  const { trimMatte, chrome } = CAR_MATS;
  const y = centreY(spec, decal);
  // Flat strips keep clear of an arch's `open` radius plus a margin, raised ones of its `r`.
  const runs = freeRuns(build, side, bandOf(spec, decal), decal === 'sideStripe' || decal === 'checker');
  const flat: Outline = [
    [FLAT_PROUD_M, -HEIGHTS[decal] / 2],
    [FLAT_PROUD_M, HEIGHTS[decal] / 2],
  ];
  if (decal === 'sideStripe') yield* addStrip(build, side, { y, section: flat, material: trimMatte, runs });
  if (decal === 'chromeRocker') yield* addStrip(build, side, { y, section: SECTIONS.rocker, material: chrome, runs });
  if (decal === 'molding') {
    // The chrome insert stops 5 mm short of the molding at both ends. Runs are at least 0.06 m
    // long, so the inset cannot turn one round.
    const inset = runs.map(([from, to]): Run => [from + 0.005, to - 0.005]);
    yield* addStrip(build, side, { y, section: SECTIONS.molding, material: trimMatte, runs });
    yield* addStrip(build, side, { y: y + 0.01, section: SECTIONS.insert, material: chrome, runs: inset });
  }
  if (decal === 'checker') {
    // Clips the strip to the stretch between the wheels. A run wholly outside comes out reversed
    // and is filtered away.
    const [first, last] = [measures.frontZ + spec.wheelR + 0.3, measures.rearZ - spec.wheelR - 0.15];
    const onDoors = runs
      .map(([from, to]): Run => [Math.max(from, first), Math.min(to, last)])
      .filter(([from, to]) => to > from);
    yield* addStrip(build, side, { y, section: flat, material: trimMatte, runs: onDoors });
    onBothSides(nearOnly(addMesh(build, checkerFlag(build, side, y), trimMatte)));
  }
}

/** The right-hand stripe over hood, roof and deck. It leaves out the glass, and ends where the body falls away. */
function hoodStripe(build: BuildContext): BufferGeometry {
  const { innerM, outerM, columns, fromGlassM, steepest, proudM } = HOOD_STRIPE;
  const { step, tolerance } = SAMPLING[build.tier];
  const { cabinMin, cabinMax, roofFront, roofRear } = build.entry.shell;
  const xs = evenly(innerM, outerM, columns);
  const edgeFrom = (start: number, stride: number) => {
    let z = start;
    // The limit scales with the sampling step: at 0.02 m the height may change by less than 0.018
    // m. One column that is too steep ends the whole stripe, which keeps its end square.
    const goesOn = (x: number) => Math.abs(surfaceY(build, x, z + stride) - surfaceY(build, x, z)) < steepest * step;
    while (Math.abs(z) < build.spec.length / 2 && xs.every(goesOn)) z += stride;
    return z;
  };
  const [hoodZ, deckZ] = [-cabinMax - fromGlassM, -cabinMin + fromGlassM];
  const runs: Run[] = [[-roofFront + fromGlassM, -roofRear - fromGlassM]];
  if (!build.spec.bed) runs.push([deckZ, edgeFrom(deckZ, step)]);
  // The search runs forward, so its result is the smaller z and must come first. It starts 0.07 m
  // ahead of hoodZ, which gives the piece at least that length.
  if (!isHoodBusy(build.look)) runs.push([edgeFrom(hoodZ - fromGlassM, -step), hoodZ]);
  const pieces = runs.map((run) => {
    const zs = sampleStrip(run, step, tolerance, (z) => xs.map((x) => surfaceY(build, x, z)));
    // A chord may dip under a curved panel by up to the tolerance, so that much is added to the
    // lift: 3.6 mm in the high tier, 4.8 mm in the low one.
    return sheet(
      zs.map((z) => xs.map((x): Vec3 => [x, surfaceY(build, x, z) + proudM + tolerance, z])),
      [0, 1, 0],
    );
  });
  return joinShapes(pieces);
}

export function* buildDecalStrips(build: BuildContext): Generator<void, void> {
  const { spec, look } = build;
  if (!spec.decals) return;
  const side = sideMapOf(build);
  for (const decal of sideDecals(spec)) yield* addSideDecal(build, side, decal);
  if (!spec.decals.includes('hoodStripes')) return;
  // The hood's state belongs in the key because a busy hood leaves out the front piece. The cached
  // geometry outlives this build and must not be altered in place.
  const key = `${build.key}|${Number(isHoodBusy(look))}`;
  const stripe = hoodStripes.get(key) ?? hoodStripe(build);
  hoodStripes.set(key, stripe);
  onBothSides(addMesh(build, stripe, CAR_MATS.trimMatte));
}
