/** What stands on the nose or the tail: panels, slats, canards, fences, fog lamps and the nudge bar. */
import { CircleGeometry, CylinderGeometry, SphereGeometry, TorusGeometry, Vector2 } from 'three';
import { clamp, lerp } from '@/base/maths';
import { surfaceZ } from '@/cars/build/buildContext';
import { evenly, rod, type Vec3 } from '@/cars/fittings/shapes/solids';
import { barOf, bladeOf, bumperReach } from '@/cars/fittings/wrapBumper';
import { NOSE } from '@/cars/geometry/SideProfile';
import { type BodyProbes, halfSpan, outermost, outwardsOf, zOn } from '../BodyProbes';
import { RIGHT, SIDES } from '../shapes/PartMesh';
import { extrudePlate, filletRect, upwardNormal } from '../shapes/partShapes';
import { copiesAt, frameRing, patch, ridge, type Surface, slatShares } from '../shapes/surfacePatch';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';

/** From a number plate's middle down to where a panel may begin. */
export const UNDER_PLATE_M = 0.088;
const SLAT = { halfM: 0.005, sunkM: 0.006 } as const;
/** A root lies `sunkM` inside the face; `steepest` is how far sideways the face may look there. */
const CANARD = { thickM: 0.012, sweep: 0.35, sunkM: 0.012, fromLampM: 0.014, steepest: 0.8, insideM: 0.006 } as const;
/** A canard that finds its place taken moves inwards by these shares of the face, and then up. */
const CANARD_SEARCH = { inwards: [0, 0.04, 0.08, 0.12, 0.16], tries: 10, upM: 0.015 } as const;
const FENCE = { thickM: 0.01, sunkM: 0.012 } as const;
const NUDGE_BAR = { postM: 0.016, railM: 0.012, leastRiseM: 0.13, mostRiseM: 0.26, overPlateM: 0.115 } as const;

/** A face, with (0, 0) at a spot of it. */
export function faceSurface(body: BodyProbes, front: boolean, x: number, y: number): Surface {
  return { at: (u, v) => [x + u, y + v, body.faceZ(front, x + u, y + v)], outwards: [0, 0, outwardsOf(front)] };
}

interface FaceArea {
  front: boolean;
  mat: Finish;
  x: number;
  y: number;
  w: number;
  h: number;
  out?: number;
  mirror?: boolean;
}

interface FacePanel extends FaceArea {
  r?: number;
  ring?: { w: number; mat: Finish; out: number };
}

export function face(kit: UniquePartBuilder, panel: FacePanel): void {
  const { front, mat, y, w, h, r = 0.2 * Math.min(w, h), out = 0.006, ring } = panel;
  const outline = filletRect(w, h, r, kit.n(5, 1));
  for (const x of copiesAt(panel.x, panel.mirror)) {
    const surface = faceSurface(kit.body, front, x, y);
    patch(kit.mesh(mat), outline, surface, out);
    if (ring) frameRing(kit.mesh(ring.mat), outline, surface, ring.w, ring.out);
  }
}

export function slats(kit: UniquePartBuilder, area: FaceArea & { n: number; vertical?: boolean }): void {
  if (kit.low) return;
  const { front, mat, y, w, h, vertical, out = 0.016 } = area;
  const outwards = outwardsOf(front);
  const [before, after] = [-SLAT.halfM, SLAT.halfM].map(
    (across): Vec3 => [vertical ? across : 0, vertical ? 0 : across, -outwards * SLAT.sunkM],
  );
  for (const x of copiesAt(area.x, area.mirror)) {
    const { at } = faceSurface(kit.body, front, x, y);
    for (const share of slatShares(area.n)) {
      const line = evenly(-0.5, 0.5, kit.n(8)).map((s) => (vertical ? at(share * w, s * h) : at(s * w, share * h)));
      ridge(kit.mesh(mat), line, [before, [0, 0, outwards * out], after]);
    }
  }
}

export interface Canard {
  y: number;
  /** Where it starts, as a share of the face's half-width. */
  at: number;
  span: number;
  chord: number;
  /** How far it climbs towards its outer end. */
  up: number;
}

/** The right canard's outline, root first; null where it would be too short, cross a lamp or sit on the flank. */
function canardPlan(kit: UniquePartBuilder, { y, at, span, chord, up }: Canard): Vec3[] | null {
  const { body } = kit;
  const contour = body.contour(NOSE, y);
  const half = halfSpan(contour);
  const [inner, outer] = [half * at, Math.min(0.99 * half, half * at + span)];
  if (outer - inner < 0.6 * span) return null;
  const [roots, tips]: Vec3[][] = [[], []];
  for (const share of evenly(0, 1, kit.n(5))) {
    const [x, rootY] = [lerp(inner, outer, share), y + up * share];
    const fallback = zOn(contour, Math.min(half, x + 0.02)) - zOn(contour, Math.max(0, x - 0.02));
    const normal = new Vector2(fallback, -0.04).normalize();
    if (body.busy(NOSE, x, rootY, CANARD.fromLampM) || Math.abs(normal.x) > CANARD.steepest) return null;
    const lead = new Vector2(0.35 * normal.x, 0.35 * normal.y - 0.65).normalize();
    const room = body.width / 2 - CANARD.insideM - x;
    const full = chord * (1 - CANARD.sweep * share) + CANARD.sunkM;
    const length = lead.x * full > room ? Math.max(0.02, room / Math.max(0.001, lead.x)) : full;
    const rootZ = zOn(contour, x) + CANARD.sunkM;
    roots.push([x, rootY, rootZ]);
    tips.unshift([x + lead.x * length, rootY + 0.35 * up + 0.18 * length, rootZ + lead.y * length]);
  }
  return [...roots, ...tips];
}

/** A pair of dive planes on the nose, at the first free place. Answers whether there was one. */
export function canard(kit: UniquePartBuilder, wanted: Canard, mat: Finish): boolean {
  for (let step = 0; step < CANARD_SEARCH.tries; step++) {
    for (const inwards of CANARD_SEARCH.inwards) {
      const plan = canardPlan(kit, { ...wanted, y: wanted.y + step * CANARD_SEARCH.upM, at: wanted.at - inwards });
      if (!plan) continue;
      for (const side of SIDES) {
        const points = plan.map(([x, y, z]): Vec3 => [side * x, y, z]);
        const normal = upwardNormal(points[0], points[points.length / 2 - 1], points[points.length - 1]);
        extrudePlate(kit.mesh(mat), points, normal, CANARD.thickM);
      }
      return true;
    }
  }
  return false;
}

export interface Fence {
  x: number;
  h: number;
  len: number;
}

/** A pair of upright plates that stand on a front lip whose top is at `y0`. */
export function fence(kit: UniquePartBuilder, { x, h, len }: Fence, y0: number, mat: Finish): void {
  const z = kit.body.faceZ(NOSE, x, y0 + h / 2) + FENCE.sunkM;
  // biome-ignore format: a drawing reads best with its points side by side
  const outline = [[-0.004, 0], [-0.004, len], [0.45 * h, 0.92 * len], [h, 0.35 * len], [h, 0]];
  for (const side of SIDES) {
    const points = outline.map(([up, ahead]): Vec3 => [side * x, y0 + up, z - ahead]);
    extrudePlate(kit.mesh(mat), points, RIGHT, FENCE.thickM);
  }
}

/** A pair of round lamps whose rims lie at `z`. */
export function fogLamps(kit: UniquePartBuilder, [x, y, z]: Vec3, r: number): void {
  const sides = kit.n(18, 10);
  for (const at of [x, -x]) {
    kit.put(new TorusGeometry(r, 0.16 * r, kit.n(6, 3), sides), 'chrome', [at, y, z]);
    kit.put(new CircleGeometry(0.95 * r, sides).rotateY(Math.PI), 'fogLens', [at, y, z - 0.004]);
    const housing = new CylinderGeometry(1.05 * r, 1.05 * r, 0.05, sides, 1, true).rotateX(Math.PI / 2);
    kit.put(housing, 'gloss', [at, y, z + 0.022]);
  }
}

/** How far the rail stands above the bumper's top: enough to clear the number plate. */
function nudgeBarRise(body: BodyProbes, front: boolean, barTop: number): number {
  const { overPlateM, leastRiseM, mostRiseM } = NUDGE_BAR;
  return clamp((body.plateY(front) ?? -Infinity) + overPlateM - barTop, leastRiseM, mostRiseM);
}

/** A chrome rail on two posts that grow out of a bolt-on bumper, at its guards. A car without guards gets none. */
export function bumperBar(kit: UniquePartBuilder, front: boolean): void {
  const { bumpers } = kit.build.spec;
  const guardX = bumpers?.guards?.[0];
  if (!bumpers || guardX === undefined) return;
  const { y, h } = barOf(bumpers, front);
  const { postM, railM } = NUDGE_BAR;
  const outwards = outwardsOf(front);
  const heights = [y - 0.4 * h, y, y + 0.4 * h];
  const faceAt = (x: number) =>
    outermost(
      front,
      heights.map((height) => surfaceZ(kit.build, front, x, height)),
    );
  const slope = (faceAt(guardX + 0.02) - faceAt(guardX - 0.02)) / 0.04;
  const standOff = new Vector2(-outwards * slope, outwards).setLength(
    bumperReach(bumpers) - 0.4 * bladeOf(bumpers).thick,
  );
  const [postX, z] = [guardX + standOff.x, faceAt(guardX) + standOff.y];
  const railY = y + h / 2 + nudgeBarRise(kit.body, front, y + h / 2);
  const sides = kit.n(10, 6);
  for (const x of [postX, -postX]) {
    kit.put(rod([x, y, z], [x, railY + railM, z], postM, sides, 0.85 * postM), 'chrome');
    kit.put(new SphereGeometry(1.15 * postM, sides, Math.max(4, Math.floor(sides / 2))), 'chrome', [x, railY, z]);
  }
  kit.put(rod([-postX, railY, z], [postX, railY, z], railM, sides), 'chrome');
}
