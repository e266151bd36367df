/** What holds a factory wing over the deck: pedestals, blades, swan necks or a pair of struts in a V. */
import { BoxGeometry, CubicBezierCurve, CylinderGeometry, Vector2, Vector3 } from 'three';
import { lerp, smoothstep } from '@/base/maths';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { evenly, pointAlong } from '@/cars/fittings/shapes/solids';
import type { BodyProbes } from '../BodyProbes';
import { SIDES } from '../shapes/PartMesh';
import { crease, filletPolygon, sidePlate } from '../shapes/partShapes';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';

export const FOOT_SUNK_M = 0.012;
const FROM_DECK_EDGE_M = 0.03;
const NECK_WIDTH_M = 0.06;
const STRUT = { footM: 0.03, topM: 0.022, stretch: 1.8, apartM: 0.06 } as const;

/** A wing's main plane; `y` and `z` are those of its mid-chord. */
export type WingPlane = Readonly<Record<'y' | 'z' | 'span' | 'chord' | 'thick' | 'aoa', number>>;

export interface Mounts {
  /** A blade is a pedestal to which its recipe gives a longer foot. */
  mount: 'pedestal' | 'blade' | 'swan' | 'v';
  mountMat: Finish;
  /** From the centre line to each mount; or, as `inset`, from the body's side. */
  mx: number | { inset: number };
  /** The thickness of a mount, and the length of its foot. */
  mountW?: number;
  mountLen?: number;
}

/** The two ends of a foot, low enough to be in the deck all along. */
function footOn(body: BodyProbes, x: number, from: number, to: number): [Point2, Point2] {
  const y = Math.min(...evenly(from, to, 6).map((z) => body.topY(x, z))) - FOOT_SUNK_M;
  return [
    [from, y],
    [to, y],
  ];
}

function pedestalOutline(kit: UniquePartBuilder, { y, z, chord, thick }: WingPlane, x: number, length = 0.18): Outline {
  const edge = kit.body.deckEdge(x);
  const to = Math.min(edge.z - FROM_DECK_EDGE_M, z + 0.15 * chord);
  const from = Math.max(to - length, edge.z - kit.body.deckRoom(x, edge, 0.08) + 0.02);
  const top = y + 0.35 * thick;
  const corners: Outline = [...footOn(kit.body, x, from, to), [z + 0.12 * chord, top], [z - 0.22 * chord, top]];
  return filletPolygon(corners, 0.02, kit.n(3, 1));
}

/** Rises from the deck ahead of the wing, bends over it and holds it from above. */
function swanOutline(kit: UniquePartBuilder, plane: WingPlane, x: number, length = 0.12): Outline {
  const { z, chord } = plane;
  const edge = kit.body.deckEdge(x);
  const from = Math.max(edge.z - kit.body.deckRoom(x, edge, 0.09) + 0.06, z - chord / 2 - 0.14);
  const to = Math.min(edge.z - FROM_DECK_EDGE_M, from + length);
  const [toe, heel] = footOn(kit.body, x, from, to);
  const [footZ, footY] = [(from + to) / 2, toe[1]];
  const grip = plane.y + plane.thick + Math.sin(plane.aoa) * chord * 0.1;
  const segments = kit.n(14, 6);
  const spine = new CubicBezierCurve(
    new Vector2(footZ, footY),
    new Vector2(footZ - 0.01, lerp(footY, grip, 0.75)),
    new Vector2(z - 0.1 * chord, grip + 0.09),
    new Vector2(z + 0.05 * chord, grip - 0.005),
  ).getPoints(segments);
  const flank = (side: number) =>
    spine.slice(1).map((point, before): Point2 => {
      const width = lerp(to - from, NECK_WIDTH_M, smoothstep(0, 0.5, (before + 1) / segments));
      const along = (spine[before + 2] ?? point)
        .clone()
        .sub(spine[before])
        .setLength((side * width) / 2);
      return [point.x + along.y, point.y - along.x];
    });
  return [toe, ...flank(-1), ...flank(1).reverse(), heel];
}

function addStruts(kit: UniquePartBuilder, plane: WingPlane, x: number, mat: Finish): void {
  const z = Math.min(kit.body.deckEdge(x).z - 0.06, plane.z + 0.02);
  const y = kit.body.topY(0, z) - FOOT_SUNK_M;
  for (const side of SIDES) {
    const foot = new Vector3(side * STRUT.apartM, y, z);
    const span = new Vector3(side * x, plane.y + 0.3 * plane.thick, plane.z).sub(foot);
    const bar = new CylinderGeometry(STRUT.topM, STRUT.footM, span.length(), kit.n(10, 6)).scale(1, 1, STRUT.stretch);
    kit.put(pointAlong(bar, span), mat, foot.addScaledVector(span, 0.5).toArray());
  }
  kit.put(new BoxGeometry(0.2, 0.05, 0.16), mat, [0, y + 0.02, z]);
}

export function addMounts(kit: UniquePartBuilder, plane: WingPlane, mounts: Mounts): void {
  const { mount, mountMat, mx, mountW = 0.022, mountLen } = mounts;
  const x = typeof mx === 'number' ? mx : kit.body.width / 2 - mx.inset;
  if (mount === 'v') {
    addStruts(kit, plane, x, mountMat);
    return;
  }
  const outline = (mount === 'swan' ? swanOutline : pedestalOutline)(kit, plane, x, mountLen);
  const plate = crease(sidePlate(outline, mountW, kit.low ? 0 : 0.004), 0.35);
  for (const side of SIDES) kit.put(plate.clone(), mountMat, [side * x, 0, 0]);
}
