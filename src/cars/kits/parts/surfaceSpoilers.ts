/** The spoilers that grow out of the body instead of standing on mounts: over a hatch, and along the deck's edge. */
import { smoothstep } from '@/base/maths';
import { evenly, type Rings, type Vec3 } from '@/cars/fittings/shapes/solids';
import { AHEAD, BEHIND, column, DOWN, LEFT, type PartMesh, RIGHT, UP } from '../shapes/PartMesh';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';

/** A spoiler's underside lies this far inside the body, so that no gap shows. */
export const SUNK_M = 0.012;
const ROOF = { leastHalfM: 0.3, liftM: 0.006, edgeM: 0.02 } as const;
const DUCKTAIL = { skinM: 0.002, edgeM: 0.012 } as const;

/** A closed body between two grids, whose rows run from left to right and follow each other towards the tail. */
export function closeBetween(mesh: PartMesh, top: Rings, bottom: Rings): void {
  mesh.sheet(top, UP);
  mesh.sheet(bottom, DOWN);
  mesh.sheet([top[0], bottom[0]], AHEAD);
  mesh.sheet([top[top.length - 1], bottom[top.length - 1]], BEHIND);
  mesh.sheet([column(top, 0), column(bottom, 0)], LEFT);
  mesh.sheet([column(top, -1), column(bottom, -1)], RIGHT);
}

export interface RoofSpoiler {
  mat: Finish;
  /** How far it reaches ahead of the roof's end, and behind it. */
  len: number;
  over: number;
  t: number;
  frac: number;
  /** How far its tip falls, and its ends rise. */
  drop: number;
  cheek: number;
}

export function roofSpoiler(kit: UniquePartBuilder, { mat, len, over, t, frac, drop, cheek }: RoofSpoiler): void {
  const { body } = kit;
  const { shell } = kit.build.entry;
  const end = -shell.roofRear;
  const half = Math.max(ROOF.leastHalfM, frac * shell.slice(shell.roofRear + 0.15).topHalf);
  const pointsAt = (x: number, along: number): [top: Vec3, bottom: Vec3] => {
    const across = Math.abs(x) / half;
    const z = end - len + (len + over) * along;
    const beyond = z - end + ROOF.edgeM;
    const edgeY = body.topY(x, end - 0.03);
    const y = beyond <= 0 ? (body.hitY(x, z) ?? edgeY) : edgeY - (drop * beyond) / (over + ROOF.edgeM);
    const thick = t * (0.35 + 0.65 * smoothstep(0, 0.6, along)) * (1 - 0.4 * smoothstep(0.85, 1, across));
    const raised = cheek * smoothstep(0.82, 1, across) * smoothstep(0.2, 0.8, along);
    return [
      [x, y + ROOF.liftM + thick + raised, z],
      [x, y - (beyond <= 0 ? SUNK_M : 0) + (z > end ? ROOF.liftM : 0), z],
    ];
  };
  const xs = evenly(-half, half, kit.n(20, 8));
  const grid = evenly(0, 1, kit.n(5, 3)).map((along) => xs.map((x) => pointsAt(x, along)));
  const [top, bottom] = [0, 1].map((skin) => grid.map((row) => column(row, skin)));
  kit.silhouette(() => closeBetween(kit.mesh(mat), top, bottom));
}

export interface Ducktail {
  mat?: Finish;
  len: number;
  h: number;
  frac: number;
  /** How far its edge leans back beyond the deck's. */
  kick: number;
  /** The spoiler stands where the deck is flatter than this. */
  slope: number;
}

/** A lip that rises ever more steeply to the deck's edge, and dies away towards its ends. */
export function ducktailKit(kit: UniquePartBuilder, { mat = 'paint*', len, h, frac, kick, slope }: Ducktail): void {
  const { body } = kit;
  const centre = body.deckEdge(0);
  const half = frac * Math.min(body.width / 2, body.side(centre.y - 0.05, centre.z - 0.1));
  const shares = evenly(0, 1, kit.n(6, 3));
  const sections = evenly(-half, half, kit.n(24, 8)).map((x) => {
    const edge = body.deckEdge(x, slope);
    const height = h * (1 - 0.85 * smoothstep(0.78, 1, Math.abs(x) / half));
    const line = (lift: (share: number) => number) =>
      shares.map((share): Vec3 => {
        const z = edge.z - len + len * share + kick * share ** 2;
        return [x, body.topY(x, Math.min(z, edge.z)) + lift(share), z];
      });
    const back: Vec3[] = [
      [x, edge.y + height + DUCKTAIL.skinM - DUCKTAIL.edgeM, edge.z + kick + DUCKTAIL.skinM],
      [x, edge.y - SUNK_M, edge.z],
    ];
    return { top: line((share) => height * share ** 1.7 + DUCKTAIL.skinM), bottom: line(() => -SUNK_M), back };
  });

  const mesh = kit.silhouette(() => kit.mesh(mat));
  const [tops, backs] = [sections.map(({ top }) => top), sections.map(({ back }) => back)];
  mesh.sheet(tops, UP);
  mesh.facets([column(tops, -1), column(backs, 0), column(backs, 1)], [BEHIND, [0, -0.3, 1]]);
  for (const [{ top, bottom, back }, hint] of [
    [sections[0], LEFT],
    [sections[sections.length - 1], RIGHT],
  ] as const) {
    mesh.sheet([top, bottom], hint);
    mesh.polygon([top[shares.length - 1], ...back, bottom[shares.length - 1]], hint);
  }
}
