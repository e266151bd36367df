/** Everything above a traffic car's belt line: the cabin shell, its glass, the mirrors and the roof rails. */
import { CylinderGeometry, PlaneGeometry } from 'three';
import { BODY_BEVEL } from '@/cars/geometry/SideProfile';
import { type Corner, orientedGeometry, quadCorners } from '@/cars/geometry/shapes/orientedGeometry';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { addBox, addBoxPair, addPair, addPart } from '@/cars/traffic/partPlacing';
import {
  clipPolygon,
  extrudeSilhouette,
  flankPanes,
  insetPolygon,
  type Outline,
  shapeWidth,
} from '@/cars/traffic/silhouetteSolids';
import { paintSlotMat } from '@/cars/traffic/trafficMaterials';
import type { BodyPlan } from './BodyPlan';

const B_PILLAR_HALF_WIDTH = 0.0375;
/** How far glass stands off the shell, so that the two never flicker. */
const GLASS_LIFT = { side: 0.004, pillar: 0.005, screen: BODY_BEVEL + 0.006 } as const;
const SCREEN_INSETS = { front: { side: 0.05, top: 0.05 }, rear: { side: 0.07, top: 0.06 } } as const;

/** All side glass as one outline, before the B pillar divides it. */
function windowOutline(plan: BodyPlan): Outline {
  // The cabin points run from the rear base over the roof to the front base, so with four points
  // the edges 0 to 3 get the insets c, top, a and 0. The closing edge along the base needs none,
  // because the belt cut below replaces it.
  const { cabin, pillars } = plan.profile;
  const last = cabin.length - 1;
  const insets = cabin.map((_, edge) => {
    if (edge === 0) return pillars.c;
    if (edge === last) return 0;
    return edge === last - 1 ? pillars.a : pillars.top;
  });
  // Keeps the points with v ≥ beltY(u). Two samples describe the whole belt because it is
  // straight: with 0.95 at u = 0 and 0.93 at u = 1 the test reads 0.02u + v - 0.95 ≥ 0.
  return clipPolygon(insetPolygon(cabin, insets), plan.beltY(0) - plan.beltY(1), 1, -plan.beltY(0));
}

function addSideGlass(plan: BodyPlan): void {
  const { group, profile } = plan;
  const pillarU = profile.pillars.glassFrom ?? profile.pillars.b;
  const ahead = (outline: Outline, u: number) => clipPolygon(outline, 1, 0, -u);
  const behind = (outline: Outline, u: number) => clipPolygon(outline, -1, 0, u);
  // The half width comes from `cabinX`, which uses the same tumble as the shell, so the panes lean
  // in with it at a constant lift.
  const panes = (outline: Outline, lift: number) => flankPanes(outline, (y) => plan.cabinX(y) + lift);
  const window = windowOutline(plan);

  addPart(group, CAR_MATS.glass, panes(ahead(window, pillarU + B_PILLAR_HALF_WIDTH), GLASS_LIFT.side));
  // A panel cabin has side glass ahead of the pillar only; behind it the painted shell stays
  // whole.
  if (profile.panelCabin) return;
  addPart(group, CAR_MATS.glass, panes(behind(window, pillarU - B_PILLAR_HALF_WIDTH), GLASS_LIFT.side));
  const pillar = ahead(behind(window, pillarU + B_PILLAR_HALF_WIDTH), pillarU - B_PILLAR_HALF_WIDTH);
  addPart(group, CAR_MATS.trimMatte, panes(pillar, GLASS_LIFT.pillar));
}

/** The windscreen or the rear screen, from just above the body to just below the roof. */
function addScreen(plan: BodyPlan, end: 'front' | 'rear'): void {
  // `reverse` works in place, so it gets a copy; the profile itself must keep its order from rear
  // to front. Either way the first two points are now the base and the roof end of this screen.
  const [[baseU, baseV], [topU, topV]] = end === 'front' ? [...plan.profile.cabin].reverse() : plan.profile.cabin;
  const outward = end === 'front' ? 1 : -1;
  const insets = SCREEN_INSETS[end];
  const du = topU - baseU;
  const dv = topV - baseV;
  const length = Math.hypot(du, dv);
  // The slope turned by a right angle, pointing out of the cabin and up. For a windscreen with du
  // = -0.6 and dv = 0.8 it is (0.8, 0.6).
  const normalU = (outward * dv) / length;
  const normalV = (-outward * du) / length;
  const sillY = plan.side.topY(baseU + 0.05 * outward) + BODY_BEVEL + 0.03;
  // Solves the height in `corner` for the share of the slope at which the glass reaches `sillY`.
  // The lift already raises the glass by its v part, so that is taken off first.
  const from = Math.max(0.02, (sillY - baseV - normalV * GLASS_LIFT.screen) / dv);
  const to = 1 - insets.top / length;
  const corner = (side: number, along: number): Corner => {
    const y = baseV + along * dv + GLASS_LIFT.screen * normalV;
    const x = (plan.cabinWidth / 2 - BODY_BEVEL - insets.side) * plan.tumble(y);
    return [side * x, y, -(baseU + along * du + GLASS_LIFT.screen * normalU)];
  };
  const corners = quadCorners(corner(-1, from), corner(1, from), corner(1, to), corner(-1, to));
  // The normal's u part changes sign here because z = -u.
  addPart(
    plan.group,
    CAR_MATS.glass,
    orientedGeometry(corners, () => [0, normalV, -normalU]),
  );
}

/** Two rear doors with a window each, and the rails of the sliding doors. */
function addVanDoors(plan: BodyPlan): void {
  const { group, cabinWidth } = plan;
  const { glass, trimMatte } = CAR_MATS;
  // One z serves the whole height, taken from the cabin's rear base, so these parts fit only a
  // back that stands nearly upright. Their heights are fixed in metres and don't follow the
  // profile.
  const backZ = -plan.cabinU.rear + GLASS_LIFT.screen;
  addPair(group, glass, new PlaneGeometry(0.36 * cabinWidth, 0.48), [0.215 * cabinWidth, 1.62, backZ]);
  addBox(group, trimMatte, [0.02, 0.58, 0.02], [0, 0.93, plan.side.rearZ(0.82) + 0.002]);
  addBox(group, trimMatte, [0.02, 0.82, 0.02], [0, 1.6, backZ + 0.004]);
  addBoxPair(group, trimMatte, [0.025, 0.03, 1.9], [plan.cabinX(1.5) + 0.012, 1.5, 0.55]);
}

function addRoofRails(plan: BodyPlan): void {
  // The shell is one bevel larger than its outline, so the rails are raised by that bevel to clear
  // the roof.
  const { roofU, roofY } = plan;
  const at: Corner = [
    plan.cabinX(roofY) - BODY_BEVEL - 0.1,
    roofY + BODY_BEVEL + 0.03,
    -(roofU.rear + roofU.front) / 2,
  ];
  addBoxPair(plan.group, CAR_MATS.trimMatte, [0.035, 0.05, 0.86 * (roofU.front - roofU.rear)], at);
}

function addMirrors({ group, mirror: { x, y, z } }: BodyPlan): void {
  // Lays the cylinder along x with its narrower end toward +x, then flattens it from front to
  // back.
  const head = new CylinderGeometry(0.045, 0.055, 0.19, 7).rotateZ(-Math.PI / 2).scale(1, 1, 0.75);
  addPair(group, paintSlotMat, head, [x + 0.11, y, z]);
  addBoxPair(group, CAR_MATS.trimMatte, [0.1, 0.03, 0.06], [x + 0.03, y - 0.04, z + 0.02]);
}

export function addCabin(plan: BodyPlan): void {
  const { group, profile } = plan;
  const shell = extrudeSilhouette(profile.cabin, plan.cabinWidth);
  // `shapeWidth` calls the factor as a bare function, so `tumble` has to be bound to the plan it
  // reads.
  addPart(group, paintSlotMat, shapeWidth(shell, plan.tumble.bind(plan)));
  addSideGlass(plan);
  addScreen(plan, 'front');
  if (profile.panelCabin) addVanDoors(plan);
  else addScreen(plan, 'rear');
  if (profile.rails) addRoofRails(plan);
  addMirrors(plan);
}
