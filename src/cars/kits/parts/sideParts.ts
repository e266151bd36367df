/** What runs along the sills, between the wheel arches: skirts with their blades, and running boards. */
import { lerp, smoothstep } from '@/base/maths';
import { evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import { AHEAD, BEHIND, column, DOWN, SIDES, UP } from '../shapes/PartMesh';
import { ridge } from '../shapes/surfacePatch';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';

/**
 * Kept free ahead of a side pipe's front edge, so that the sill part ends before the pipe.
 */
const FROM_SIDE_EXIT_M = 0.05;
/** A skirt stands `skinM` off the body everywhere, and fairs into it over `endRoundM`. */
const SKIRT = { footM: 0.008, fromArchM: 0.03, leastM: 0.4, skinM: 0.004, sunkM: 0.014, endRoundM: 0.07 } as const;
/**
 * The blade tapers over a longer stretch than the panel above it: 1.4 × 0.07 = 0.098 m.
 */
const BLADE = { thickM: 0.016, sunkM: 0.02, endRoundM: 1.4 * SKIRT.endRoundM } as const;
const BOARD = { thickM: 0.035, fromArchM: 0.06, leastM: 0.6, sunkM: 0.02, ribs: [0.28, 0.5, 0.72] } as const;
// biome-ignore format: a drawing reads best with its points side by side
const RIB: readonly Vec3[] = [[-0.012, -0.002, 0], [0, 0.007, 0], [0.012, -0.002, 0]];

/** The free stretch of the sill at a height. */
interface Sill {
  /**
   * Negative when the arches or a side pipe leave no room, so check it before using the rest.
   */
  length: number;
  zs: number[];
  /** From a z to the nearer end. */
  fromEnd(z: number): number;
}

/**
 * Pipes set on the kit win, and those with a `dir` are the ones that leave at the side. Otherwise
 * only the stock exhaust counts; the spec's x runs against the body's z, hence the sign.
 */
function sideExits({ pipes, build: { spec, look } }: UniquePartBuilder): { z: number; r: number }[] {
  if (pipes) return pipes.filter(({ dir }) => dir);
  return look.exhaust === 'stock' ? spec.pipes.filter(({ side }) => side).map(({ x, r }) => ({ z: -x, r })) : [];
}

/**
 * Pipes ahead of `from` change nothing. One at z 0.6 with r 0.04 ends the stretch at 0.6 - 0.04 -
 * 0.05 = 0.51. The result can fall short of `from`.
 */
function beforeSideExits(kit: UniquePartBuilder, from: number, to: number): number {
  return Math.min(to, ...sideExits(kit).map(({ z, r }) => (z > from ? z - r - FROM_SIDE_EXIT_M : to)));
}

/**
 * The arches are measured at `y`, so the stretch holds for that height only. Both sides share it:
 * a pipe on one side shortens the other too.
 */
function sillAt(kit: UniquePartBuilder, y: number, fromArch: number, segments: number): Sill {
  const { frontZ, rearZ } = kit.build.measures;
  const from = frontZ + kit.body.archHalf(NOSE, y) + fromArch;
  const to = beforeSideExits(kit, from, rearZ - kit.body.archHalf(TAIL, y) - fromArch);
  return { length: to - from, zs: evenly(from, to, segments), fromEnd: (z) => Math.min(z - from, to - z) };
}

/** A flat bar out of the sill, between two distances from the centre line and two heights. */
function shelf(kit: UniquePartBuilder, mat: Finish, edges: readonly ShelfEdge[], bottom: number, top: number): void {
  const mesh = kit.mesh(mat);
  for (const side of SIDES) {
    const row = (edge: 'inner' | 'outer', y: number) => edges.map((at): Vec3 => [side * at[edge], y, at.z]);
    // The rows go round the bar from the inner top edge to the inner bottom one. The inner face
    // stays open, as callers sink it into the body.
    const rows = [row('inner', top), row('outer', top), row('outer', bottom), row('inner', bottom)];
    mesh.facets(rows, [UP, [side, 0, 0], DOWN]);
    mesh.caps(rows, BEHIND);
  }
}

/**
 * Distances are unsigned; `shelf` mirrors them for each side.
 */
interface ShelfEdge {
  z: number;
  inner: number;
  outer: number;
}

export interface SkirtKit {
  h: number;
  /** How far the panel's foot bulges out. */
  out: number;
  /** How far a blade under it reaches beyond that. */
  blade?: number;
  panel?: Finish;
  bladeMat?: Finish;
}

export function skirtKit(kit: UniquePartBuilder, options: SkirtKit): void {
  const { h, out, blade, panel = 'gloss*', bladeMat = 'carbon' } = options;
  const { body } = kit;
  const foot = body.clearance + SKIRT.footM;
  const { length, zs, fromEnd } = sillAt(kit, foot + h / 2, SKIRT.fromArchM, kit.n(26, 8));
  if (length < SKIRT.leastM) return;
  // Full up to 15% of the height, then fading to nothing at the top: at `up` 0.575 half of `out`
  // is left. It also dies away at both ends.
  const bulge = (up: number, z: number) =>
    out * (1 - smoothstep(0.15, 1, up)) * smoothstep(0, SKIRT.endRoundM, fromEnd(z));
  const grid = evenly(0, 1, kit.n(5, 3)).map((up) => zs.map((z) => ({ up, z, x: body.side(foot + up * h, z) })));

  const mesh = kit.mesh(panel);
  for (const side of SIDES) {
    const skin = (offset: typeof bulge) =>
      grid.map((row) => row.map(({ up, z, x }): Vec3 => [side * (x + offset(up, z)), foot + up * h, z]));
    // The outer skin stands off the body and the inner one lies within it. The inner is never
    // drawn itself; it only gives the four closing strips an edge to run to.
    const [outer, inner] = [skin((up, z) => SKIRT.skinM + bulge(up, z)), skin(() => -SKIRT.sunkM)];
    mesh.sheet(outer, [side, 0, 0]);
    mesh.sheet([outer[0], inner[0]], DOWN);
    mesh.sheet([outer[grid.length - 1], inner[grid.length - 1]], UP);
    mesh.sheet([column(outer, 0), column(inner, 0)], AHEAD);
    mesh.sheet([column(outer, -1), column(inner, -1)], BEHIND);
  }
  // A blade of 0 still gets built, level with the panel's bulge.
  if (blade === undefined) return;
  const edges = zs.map((z) => {
    const x = body.side(foot + 0.01, z);
    const reach = (bulge(0, z) + blade) * smoothstep(0, BLADE.endRoundM, fromEnd(z));
    return { z, inner: x - BLADE.sunkM, outer: x + SKIRT.skinM + reach + 0.002 };
  });
  // Centred on the foot, its underside comes to 0.008 - 0.016 / 2 = 0 above the body's clearance.
  shelf(kit, bladeMat, edges, foot - BLADE.thickM / 2, foot + BLADE.thickM / 2);
}

/** A matte step with a chrome edge and ribs, `y` above the underside. */
export function runningBoard(kit: UniquePartBuilder, { y, out }: { y: number; out: number }): void {
  const { body } = kit;
  const middle = body.clearance + y;
  const [bottom, top] = [middle - BOARD.thickM / 2, middle + BOARD.thickM / 2];
  const { length, zs, fromEnd } = sillAt(kit, middle, BOARD.fromArchM, kit.n(20, 8));
  if (length < BOARD.leastM) return;
  const corner = Math.min(0.08, 0.6 * out);
  const edges = zs.map((z) => {
    const x = Math.max(body.side(top + 0.02, z), body.side(bottom, z));
    // Rounds the outer corners in plan. With `out` 0.1 the radius is 0.06: the cut is 0.06 at the
    // very end, about 0.008 at 0.03 from it, and none from 0.06 on.
    const cut = corner - Math.sqrt(Math.max(0, corner ** 2 - Math.max(0, corner - fromEnd(z)) ** 2));
    return { z, inner: x - BOARD.sunkM, outer: x + out - cut };
  });
  shelf(kit, 'matte', edges, bottom, top);

  const ribbed = edges.filter(({ z }) => fromEnd(z) >= 0.05);
  for (const side of SIDES) {
    const row = (beyond: number, height: number) =>
      edges.map(({ outer, z }): Vec3 => [side * (outer + beyond), height, z]);
    // The chrome stands 3 mm proud of the board's top and outer face, so that the surfaces don't
    // coincide.
    const trim = [row(-0.024, top + 0.003), row(0.003, top + 0.003), row(0.003, bottom + 0.006)];
    kit.mesh('chrome').facets(trim, [UP, [side, 0, 0]]);
    kit.mesh('chrome').caps(trim, BEHIND);
    for (const share of kit.low ? [] : BOARD.ribs) {
      // The 0.03 inset clears the 0.024 wide trim outside, and the 0.02 sunk into the body inside.
      const line = ribbed.map(({ inner, outer, z }): Vec3 => [side * lerp(inner + 0.03, outer - 0.03, share), top, z]);
      ridge(kit.mesh('gloss'), line, RIB);
    }
  }
}
