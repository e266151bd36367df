/** What a factory bonnet has on top of the stock one: louvred vents, bulges with a mouth, and flush ducts. */
import { lerp, smoothstep } from '@/base/maths';
import { powerDomeOf } from '@/cars/body/hoodDome';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { HOOD_STRIPE } from '@/cars/fittings/decalStrips';
import { evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import type { BodyProbes } from '../BodyProbes';
import { BEHIND, column, DOWN, LEFT, moved, RIGHT, SIDES, UP } from '../shapes/PartMesh';
import { filletRect } from '../shapes/partShapes';
import { copiesAt, frameRing, patch, ridge, type Surface, slatShares } from '../shapes/surfacePatch';
import type { UniquePartBuilder } from '../UniquePartBuilder';

const VENT = { grilleM: 0.004, frameM: 0.012, fromDomeM: 0.05, fromNoseM: 0.03, fromSideM: 0.14 } as const;
/** A louvre leans towards the windscreen. */
// biome-ignore format: a drawing reads best with its points side by side
const LOUVRE: readonly Vec3[] = [[0, -0.006, -0.005], [0, 0.01, 0.012], [0, -0.006, 0.005]];
const BULGE_WALL_M = 0.012;
/** Clears the two stripes that some models wear from the factory. */
const OVER_STRIPES_M = 0.005;
const DUCT = { rimM: 0.003, rampM: 0.004, rampFrom: 0.62, lipM: 0.012 } as const;

/** The top of the body, with (0, 0) at a spot of it. */
function topSurface(body: BodyProbes, x: number, z: number, lift = 0): Surface {
  return { at: (u, v) => [x + u, body.topY(x + u, z + v) + lift, z + v], outwards: UP };
}

function hasStripes({ build }: UniquePartBuilder): boolean {
  return build.spec.decals?.includes('hoodStripes') ?? false;
}

/** Where a piece goes: its middle across the car, and how far behind the bonnet's front edge. */
interface BonnetSpot {
  cx: number;
  at: number;
  mirror?: boolean;
}

export interface VentKit extends BonnetSpot {
  w: number;
  l: number;
  slats: number;
  r?: number;
  frame?: number;
}

/** A pair of vents steps aside from a power dome, and a single one moves ahead of it. */
function clearOfDome(kit: UniquePartBuilder, [x, z]: Point2, [halfW, halfL]: Point2, paired: boolean): Point2 {
  const dome = powerDomeOf(kit.build.spec);
  if (!dome) return [x, z];
  const [from, to, width] = dome;
  const gap = VENT.fromDomeM;
  const [beside, ahead, behind] = [width / 2 + gap + halfW, -to - gap - halfL, -from + gap + halfL];
  if (Math.abs(x) >= beside || z <= ahead || z >= behind) return [x, z];
  return paired ? [beside, z] : [x, ahead];
}

/** `at` is the vent's middle. Where a dome leaves it no room, it lies on the dome; off the bonnet's flat it is left out. */
export function ventKit(kit: UniquePartBuilder, vent: VentKit): void {
  const { w, l, mirror = false, r = 0.25 * Math.min(w, l), frame = 0.018 } = vent;
  const { body } = kit;
  const nose = body.bonnetFront();
  const wanted: Point2 = [vent.cx, nose + vent.at];
  const fits = ([x, z]: Point2) => z - l / 2 >= nose + VENT.fromNoseM && x + w / 2 <= body.width / 2 - VENT.fromSideM;
  const spot = [clearOfDome(kit, wanted, [w / 2 + frame, l / 2 + frame], mirror), wanted].find(fits);
  if (!spot) return;
  const [cx, cz] = spot;
  const outline = filletRect(w, l, r, kit.n(4, 1));
  for (const x of copiesAt(cx, mirror)) {
    const surface = topSurface(body, x, cz, hasStripes(kit) ? OVER_STRIPES_M : 0);
    patch(kit.mesh('grille'), outline, surface, VENT.grilleM);
    frameRing(kit.mesh('paint*'), outline, surface, frame, VENT.frameM);
    for (const share of kit.low ? [] : slatShares(vent.slats)) {
      const line = evenly(-0.45 * w, 0.45 * w, kit.n(8)).map((u) => surface.at(u, share * 0.86 * l));
      ridge(kit.mesh('dark'), line, LOUVRE);
    }
  }
}

/** A piece that widens from `w0` at `at` to `w1`, `len` further back. */
interface Flared extends BonnetSpot {
  len: number;
  w0: number;
  w1: number;
}

export interface BulgeKit extends Flared {
  h: number;
  /** The share of its length over which it sinks back into the bonnet. */
  rise?: number;
}

function addMouth(kit: UniquePartBuilder, front: readonly Vec3[]): void {
  const floor = front.map(([x, , z]): Vec3 => [x, kit.body.topY(x, z) - 0.008, z + 0.004]);
  kit.mesh('grille').sheet([front, floor], [0, 0.2, -1]);
  const stepped = (step: Vec3) => front.map((point) => moved(point, step));
  const rolledLip = [front, stepped([0, 0.004, -0.006]), stepped([0, -0.006, 0.01])];
  kit.mesh('paint*').facets(rolledLip, [
    [0, 1, 0.5],
    [0, -1, -0.5],
  ]);
}

/** A scoop that stands at full height at its mouth. The model's own stripes climb over it. */
export function bulgeKit(kit: UniquePartBuilder, { cx, at, len, w0, w1, h, rise = 0.4, mirror }: BulgeKit): void {
  const { body } = kit;
  const frontZ = body.bonnetFront() + at;
  const shares = evenly(0, 1, kit.n(14, 6));
  const mesh = kit.mesh('paint*');
  for (const centre of copiesAt(cx, mirror)) {
    const pointAt = (x: number, along: number): Vec3 => {
      const across = Math.abs((2 * (x - centre)) / lerp(w0, w1, along));
      const z = frontZ + len * along;
      return [x, body.topY(x, z) + h * Math.max(0, 1 - across ** 2.2) * smoothstep(0, rise, 1 - along), z];
    };
    const skin = shares.map((v) => shares.map((u) => pointAt(centre + (u - 0.5) * lerp(w0, w1, v), v)));
    const wall = (edge: readonly Vec3[], hint: Vec3) =>
      mesh.sheet([edge, edge.map((point) => moved(point, DOWN, BULGE_WALL_M))], hint);
    mesh.sheet(skin, UP);
    wall(column(skin, 0), LEFT);
    wall(column(skin, -1), RIGHT);
    wall(skin[skin.length - 1], BEHIND);
    addMouth(kit, skin[0]);

    for (const side of hasStripes(kit) ? SIDES : []) {
      const xs = evenly(side * HOOD_STRIPE.innerM, side * HOOD_STRIPE.outerM, kit.n(12, 6));
      const band = shares.map((along) => xs.map((at) => moved(pointAt(at, along), UP, OVER_STRIPES_M)));
      kit.mesh('matte').sheet(band, UP);
    }
  }
}

/** A flush intake: a thin rim that flares quickly, a dark ramp in its wide end, and a lip behind that. */
export function naca(kit: UniquePartBuilder, { cx, at, len, w0, w1, mirror }: Flared): void {
  const { body } = kit;
  const frontZ = body.bonnetFront() + at;
  const outline = (scale: number, from: number): Outline => {
    const right = evenly(from, 1, kit.n(10, 4)).map(
      (along): Point2 => [(scale * lerp(w0, w1, 1 - (1 - along) ** 2.2)) / 2, (along - 0.5) * len],
    );
    return [...right, ...right.map(([u, v]): Point2 => [-u, v]).reverse()];
  };
  const ramp = { centre: [0, (DUCT.rampFrom / 2) * len], rings: [0, 0.6, 1], edge: 1 } as const;
  const lip = filletRect(1.06 * w1, 0.035, 0.012, kit.n(3, 1));
  for (const x of copiesAt(cx, mirror)) {
    const surface = topSurface(body, x, frontZ + len / 2);
    patch(kit.mesh('grille'), outline(1, 0), surface, DUCT.rimM, { rings: [0.86, 1], edge: 1 });
    patch(kit.mesh('grille'), outline(0.96, DUCT.rampFrom), surface, DUCT.rampM, ramp);
    patch(kit.mesh('paint*'), lip, topSurface(body, x, frontZ + len + 0.016), DUCT.lipM);
  }
}
