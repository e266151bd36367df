/** A thin piece that lies on the body however that curves: most panels, vents and frames are one. */
import { clamp } from '@/base/maths';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import type { Vec3 } from '@/cars/fittings/shapes/solids';
import { moved, type PartMesh } from './PartMesh';

/** A piece of the body, in the coordinates that an outline is drawn in. */
export interface Surface {
  at(u: number, v: number): Vec3;
  outwards: Vec3;
}

export interface PatchOptions {
  /** The outline is repeated at these shares of its size. Without a ring at 0 the patch is a frame round a hole. */
  rings?: readonly number[];
  /** The outermost ring stands at this share of the thickness, which softens the edge. */
  edge?: number;
  centre?: Point2;
}

/** The wall goes this far under the surface, and so hides the gap where the body curves away. */
const EMBED_M = 0.008;
const FRAME = { edge: 0.8, leastHole: 0.5, mostHole: 0.97 } as const;

export function patch(mesh: PartMesh, outline: Outline, surface: Surface, thickness: number, options?: PatchOptions) {
  const { rings = [0, 0.55, 0.88, 1], edge = 0.65, centre: [cu, cv] = [0, 0] } = options ?? {};
  const { outwards } = surface;
  const middle = surface.at(cu, cv);
  const lifted = (points: readonly Vec3[], lift: number) => points.map((point) => moved(point, outwards, lift));
  const closed = <Item>(ring: readonly Item[]) => [...ring, ring[0]];

  const shares = rings.filter((share) => share > 0);
  const feet = shares.map((share) => outline.map(([u, v]) => surface.at(cu + (u - cu) * share, cv + (v - cv) * share)));
  const tops = feet.map((foot, j) => lifted(foot, shares[j] >= 1 ? thickness * edge : thickness));
  const rows = tops.map((top) => closed(mesh.row(top)));
  for (let j = 1; j < rows.length; j++) mesh.strip(rows[j - 1], rows[j], outwards);

  const wall = (ring: number, away: number) => {
    const foot = closed(feet[ring]);
    const hint = (k: number) => moved([0, 0, 0], moved(moved(foot[k], foot[k + 1]), middle, -2), away);
    mesh.sheet([closed(tops[ring]), lifted(foot, -EMBED_M)], hint);
  };
  wall(shares.length - 1, 1);
  if (rings[0] > 0) {
    wall(0, -1);
  } else {
    const hub = mesh.vertex(moved(middle, outwards, thickness));
    for (let k = 0; k < outline.length; k++) mesh.tri(hub, rows[0][k], rows[0][k + 1], outwards);
  }
}

/** A frame of this width round a patch of the same outline. */
export function frameRing(mesh: PartMesh, outline: Outline, surface: Surface, width: number, thickness: number): void {
  const pushed = outline.map(([u, v]): Point2 => {
    const scale = 1 + width / (Math.hypot(u, v) || 1);
    return [u * scale, v * scale];
  });
  const nearest = (points: Outline) => Math.min(...points.map((point) => Math.hypot(...point)));
  const hole = clamp(nearest(outline) / Math.max(0.001, nearest(pushed)), FRAME.leastHole, FRAME.mostHole);
  patch(mesh, pushed, surface, thickness, { rings: [hole, 1], edge: FRAME.edge });
}

/** A slat along a line: up from one foot to its crest and down to the other, each given as a step from that line. */
export function ridge(mesh: PartMesh, line: readonly Vec3[], [foot, crest, otherFoot]: readonly Vec3[]): void {
  const rows = [foot, crest, otherFoot].map((step) => line.map((point) => moved(point, step)));
  mesh.facets(rows, [moved(crest, otherFoot, -1), moved(crest, foot, -1)]);
}

/** Where the copies of a piece stand: at x, and with `mirror` across the car as well. */
export function copiesAt(x: number, mirror = false): number[] {
  return mirror ? [x, -x] : [x];
}

/** The middles of `count` equal shares, from −½ to ½. */
export function slatShares(count: number): number[] {
  return Array.from({ length: count }, (_, i) => (i + 0.5) / count - 0.5);
}
