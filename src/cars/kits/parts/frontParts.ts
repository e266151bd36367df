/** What hangs along the lower edge of a bumper: lips, air dams and skid plates, at the nose or at the tail. */
import { lerp, smoothstep } from '@/base/maths';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { NOSE } from '@/cars/geometry/SideProfile';
import { halfSpan, outermost, outwardsOf, zOn } from '../BodyProbes';
import { column, DOWN, RIGHT, UP } from '../shapes/PartMesh';
import { flatSlab } from '../shapes/partShapes';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';
import { type Canard, canard, type Fence, face, fence, UNDER_PLATE_M } from './faceParts';

const LEAST_HALF_WIDTH_M = 0.25;
/** A kit's dam begins this far above the underside, and its rim is this deep. */
const DAM = { footM: 0.03, bandM: 0.035, underBarM: 0.012, leastM: 0.045, barRake: 0.6 } as const;
/** Between these two distances from the centre line a dam's top climbs from under the plate to its full height. */
const NOTCH = { fromM: 0.28, toM: 0.36, underPlateM: 0.092, leastM: 0.022 } as const;
const SKID = { footM: 0.02, leastM: 0.04 } as const;

interface LipShape {
  /** How far it stands out of the face. */
  out: number;
  t?: number;
  /** Its share of the face's width. */
  frac?: number;
  /** How far it reaches back under the car. */
  depth?: number;
  /** More reach in the middle, and just before the ends. */
  mid?: number;
  endOut?: number;
}

export interface Lip extends LipShape {
  front: boolean;
  mat: Finish;
  /** The height of its top; at the face's lower edge unless given. */
  y?: number;
}

/** A flat blade that follows the face in plan view. Answers the height of its top. */
export function lip(kit: UniquePartBuilder, options: Lip): number {
  const { front, mat, out, t = 0.024, frac = 0.96, depth = 0.16, mid = 0, endOut = 0 } = options;
  const y = options.y ?? kit.body.faceBottom(front) + 0.012;
  const contours = [0.006, 0.03].map((up) => kit.body.contour(front, y + up));
  const half = Math.max(LEAST_HALF_WIDTH_M, frac * Math.min(...contours.map(halfSpan)));
  const edge = (reach: (share: number) => number) =>
    evenly(-half, half, kit.n(30, 10)).map((x): Point2 => {
      const zs = contours.map((contour) => zOn(contour, x));
      return [x, outermost(front, zs) + outwardsOf(front) * reach(Math.abs(x) / half)];
    });
  const outer = edge(
    (r) => out * (1 - r ** 7) + mid * (1 - smoothstep(0, 0.6, r)) + endOut * smoothstep(0.75, 1, r) * (1 - r ** 12),
  );
  const bevel = kit.low ? 0 : Math.min(0.006, 0.3 * t);
  kit.put(flatSlab([...outer, ...edge(() => -depth).reverse()], t, bevel, kit.hi ? 2 : 1), mat, [0, y, 0]);
  return y;
}

export interface LipKit extends LipShape {
  mat?: Finish;
  /** Their heights count from the lip's top. */
  canards?: readonly Canard[];
  fences?: Fence;
}

export function lipKit(kit: UniquePartBuilder, { canards = [], fences, mat = 'carbon*', ...shape }: LipKit): number {
  const top = lip(kit, { front: true, mat, frac: 0.94, t: 0.022, depth: 0.15, ...shape });
  for (const pair of canards) canard(kit, { ...pair, y: top + pair.y }, mat);
  if (fences) fence(kit, fences, top, mat);
  return top;
}

/** A coloured line right under a front lip. */
export function lipLine(kit: UniquePartBuilder, line: Omit<Lip, 'front'>): void {
  lip(kit, { front: true, depth: 0.02, t: 0.007, ...line });
}

export function lineLipKit(kit: UniquePartBuilder, options: LipKit & { frac: number; line: 'chrome' | 'red' }): void {
  const { line, t = 0.024, ...shape } = options;
  const top = lipKit(kit, { mat: 'gloss*', t, ...shape });
  lipLine(kit, { mat: line, out: shape.out + 0.006, frac: 0.95 * shape.frac, y: top - t });
}

interface Dam {
  front: boolean;
  mat: Finish;
  /** The height of its top. */
  y1: number;
  out: number;
  frac?: number;
  /** The share of `out` by which its top is set back. */
  rake?: number;
}

/** A dam as it was built, for the lamps that go on it. */
export interface DamFace {
  y0: number;
  y1: number;
  half: number;
  z(x: number, y: number): number;
}

/** The height of a dam's top across the car: it drops under the number plate, unless that hangs on a bumper bar. */
function damTop({ body, build }: UniquePartBuilder, front: boolean, y0: number, y1: number): (x: number) => number {
  const plateY = build.spec.bumpers ? null : body.plateY(front);
  const notch = plateY === null ? y1 : Math.max(y0 + NOTCH.leastM, plateY - NOTCH.underPlateM);
  return (x) => (notch < y1 - 0.005 ? lerp(notch, y1, smoothstep(NOTCH.fromM, NOTCH.toM, Math.abs(x))) : y1);
}

/** A wall that hangs from the bumper down to just above the underside. Its back is open, inside the body. */
export function dam(kit: UniquePartBuilder, { front, mat, y1, out, frac = 0.97, rake = 0 }: Dam): DamFace {
  const y0 = kit.body.clearance + DAM.footM;
  const outwards = outwardsOf(front);
  const contour: Outline = kit.body.contour(front, y1 + 0.01);
  const half = Math.max(LEAST_HALF_WIDTH_M, frac * halfSpan(contour));
  const topAt = damTop(kit, front, y0, y1);
  const chamfer = kit.low ? 0.001 : 0.007;
  const z = (x: number, y: number) =>
    zOn(contour, x) + outwards * out * (1 - (x / half) ** 8) * (1 - (rake * (y - y0)) / (y1 - y0));

  const sections = evenly(-half, half, kit.n(30, 12)).map((x): Vec3[] => {
    const [top, zTop] = [topAt(x), z(x, y1)];
    const inner = zTop - outwards * (DAM.bandM + 0.03 * (x / half) ** 4 + 0.012);
    // biome-ignore format: a drawing reads best with its points side by side
    return [[x, y0, z(x, y0)], [x, top - chamfer, zTop], [x, top, zTop - outwards * chamfer], [x, top, inner], [x, y0, inner]];
  });
  const rows = sections[0].map((_, place) => column(sections, place));
  const mesh = kit.silhouette(() => kit.mesh(mat));
  mesh.facets(rows, [[0, 0, outwards], [0, 1, outwards], UP, null, DOWN]);
  mesh.caps(rows, RIGHT);
  return { y0, y1, half, z };
}

export interface DamKit {
  h: number;
  out: number;
  mat?: Finish;
}

export function damKit(kit: UniquePartBuilder, { h, out, mat = 'matte*' }: DamKit): DamFace {
  return dam(kit, { front: true, mat, y1: kit.body.clearance + DAM.footM + h, out, frac: 0.95 });
}

/** A raked dam under a bolt-on bumper; null where that leaves no room for one. */
export function barDamKit(kit: UniquePartBuilder, { h, out, mat = 'matte*' }: DamKit): DamFace | null {
  const y0 = kit.body.clearance + DAM.footM;
  const y1 = Math.min(y0 + h, (kit.body.bumperBottom(NOSE) ?? Infinity) - DAM.underBarM);
  return y1 - y0 < DAM.leastM ? null : dam(kit, { front: true, mat, y1, out, frac: 0.93, rake: DAM.barRake });
}

interface SkidPlate {
  front: boolean;
  w: number;
  h: number;
  lipOut: number;
  lipT?: number;
}

/** An off-roader's metal guard: a panel, where the number plate leaves room for one, over a lip. */
export function skidPlateKit(kit: UniquePartBuilder, { front, w, h, lipOut, lipT = 0.022 }: SkidPlate): void {
  const { body } = kit;
  const bottom = body.faceBottom(front);
  const foot = bottom + SKID.footM;
  const height = Math.min(h, (body.plateY(front) ?? Infinity) - UNDER_PLATE_M - foot);
  if (height >= SKID.leastM) {
    const [r, ring] = [Math.min(0.05, 0.35 * height), { w: 0.014, mat: 'gloss', out: 0.016 } as const];
    face(kit, { front, mat: 'metal', x: 0, y: foot + height / 2, w, h: height, r, out: 0.012, ring });
  }
  const frac = Math.min(0.9, w / body.width + 0.1);
  lip(kit, { front, mat: 'metal', out: lipOut, depth: 0.2, t: lipT, frac, y: bottom + 0.006 + lipT });
}
