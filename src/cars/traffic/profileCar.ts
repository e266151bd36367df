/** Generates the template of a traffic car or police cruiser from its profile. */
import { BODY_BEVEL } from '@/cars/geometry/SideProfile';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { orientedGeometry, quadCorners } from '@/cars/geometry/shapes/orientedGeometry';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { trafficWheel } from '@/cars/wheels/trafficWheel';
import { addPart, placedBox, SIDES } from './partPlacing';
import { addPoliceExtras } from './policeExtras';
import { BodyPlan } from './profile/BodyPlan';
import { addCabin } from './profile/cabin';
import { addFrontLamps, addRearLamps } from './profile/lamps';
import { addBed, addBumpers, addCladding, addSideTrim } from './profile/trim';
import { extrudeSilhouette, extrudeSlab, shapeWidth } from './silhouetteSolids';
import { addBlobShadow, addTrafficLod, type FarPart, liteAndMerge, type TrafficTemplate } from './trafficAssembly';
import { paintSlotMat } from './trafficMaterials';
import { type ProfileKind, TRAFFIC_PROFILES } from './trafficProfiles';

const ARCH = { steps: 14, linerSteps: 10, linerInset: 0.07, linerGap: 0.008 } as const;
/**
 * The inset runs from the flank to the wheel's middle: with half of 0.24 beyond that, the tyre
 * ends 0.03 inside half the car's width.
 */
const WHEEL = { width: 0.24, inset: 0.15 } as const;

function addShell(plan: BodyPlan): void {
  // Each arch runs from front to back and the front axle comes first, so the points continue from
  // the nose to the tail along the underside. Changing the order of `axlesZ` would make the
  // outline cross itself.
  const arches = plan.axlesZ.flatMap((axleZ) => plan.archPoints(axleZ, plan.archRadius(axleZ), ARCH.steps));
  const shell = extrudeSilhouette([...plan.side.upper, ...arches], plan.profile.width);
  // `flankX` uses the same factor, which is why lamps and trim placed with it meet this shell.
  addPart(plan.group, paintSlotMat, shapeWidth(shell, plan.widthFactor.bind(plan)));
}

/** Without it the inside of the arch would shine in the car's paint. */
function addArchLiner(plan: BodyPlan, axleZ: number): void {
  const x = plan.profile.width / 2 - ARCH.linerInset;
  // The extruded shell reaches one bevel into the arch, so the liner's radius gives up that bevel
  // and a small gap to stay clear of the paint.
  const arc = plan.archPoints(axleZ, plan.archRadius(axleZ) - BODY_BEVEL - ARCH.linerGap, ARCH.linerSteps);
  // `slice(1)` shifts the index, so `arc[i]` is the point before (u, v); each pair spans one flat
  // strip across the car.
  const corners = arc.slice(1).flatMap(([u, v], i) => {
    const [lastU, lastV] = arc[i];
    return quadCorners([-x, lastV, -lastU], [x, lastV, -lastU], [x, v, -u], [-x, v, -u]);
  });
  // Faces the strips toward the wheel's centre, the side they are seen from.
  const liner = orientedGeometry(corners, ({ y, z }) => [0, plan.profile.wheelR - y, axleZ - z]);
  addPart(plan.group, CAR_MATS.trimMatte, liner);
}

function addWheels({ group, profile: { wheelR, width, rim } }: BodyPlan, axleZ: number): void {
  for (const side of SIDES) {
    const wheel = trafficWheel(wheelR, WHEEL.width, rim, side);
    wheel.position.set(side * (width / 2 - WHEEL.inset), wheelR, axleZ);
    group.add(wheel);
  }
}

/** From afar a car is two slabs on four blocks. */
function farParts({ profile, cabinWidth, axlesZ }: BodyPlan): FarPart[] {
  // The far model skips `widthFactor` and `tumble`, and makes up for it with slabs a little
  // narrower than the car.
  const { wheelR, width } = profile;
  const wheels = axlesZ.flatMap((z) =>
    SIDES.map((side) =>
      placedBox([WHEEL.width, 2 * wheelR, 1.7 * wheelR], [side * (width / 2 - WHEEL.inset), wheelR, z]),
    ),
  );
  return [
    [extrudeSlab(profile.body, 0.97 * width), paintSlotMat],
    [extrudeSlab(profile.cabin, 0.92 * cabinWidth), profile.panelCabin ? paintSlotMat : CAR_MATS.glassLite],
    [joinShapes(wheels), CAR_MATS.darkLite],
  ];
}

/**
 * Pauses twice so that the caller can spread the work. The template is the generator's return
 * value, which a `for...of` loop would drop, and the group is unfinished until then.
 */
export function* profileCarSteps(
  kind: ProfileKind,
  profile = TRAFFIC_PROFILES[kind],
): Generator<void, TrafficTemplate> {
  const plan = new BodyPlan(kind, profile);
  const { group } = plan;
  const { length, width, bed } = profile;

  addShell(plan);
  yield;
  for (const axleZ of plan.axlesZ) {
    addArchLiner(plan, axleZ);
    addWheels(plan, axleZ);
  }
  addCabin(plan);
  const noseZ = addBumpers(plan);
  addSideTrim(plan);
  if (bed) addBed(plan, bed.from, bed.to);
  if (profile.cladding) addCladding(plan);
  const farTail = addRearLamps(plan);
  addFrontLamps(plan);
  addBlobShadow(group, 1.45 * width, 1.2 * length);
  if (kind === 'police') addPoliceExtras(plan, noseZ);
  yield;

  // Near parts have to be in the group by now. The far ones follow afterwards, so this step
  // doesn't touch them.
  liteAndMerge(group);
  addTrafficLod(group, farParts(plan), farTail);
  return { group, length, width };
}
