/** The exhausts that do not leave at the tail: stacks and stubs through the hood, and exits ahead of the front wheels. */
import { CylinderGeometry, SphereGeometry, Vector3 } from 'three';
import { powerDomeOf } from '@/cars/body/hoodDome';
import { addMesh, type BuildContext, surfaceY } from '@/cars/build/buildContext';
import type { HoodVent } from '@/cars/catalogue/CarSpec';
import { hoodObstacles } from '@/cars/fittings/factory/hoodFittings';
import { isHoodOpen } from '@/cars/fittings/shapes/hoodState';
import { layOnTop, onBothSides, undersideY } from '@/cars/fittings/shapes/placing';
import { rod, type Vec3 } from '@/cars/fittings/shapes/solids';
import { boxAt, cylinderX } from '@/cars/geometry/shapes/strippedShapes';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import type { BayExtent } from './engineBay';
import { addOutletPair, SIDE_DIRECTION } from './exhaustOutlets';

/**
 * The direction is close to unit length, so `bendM` is a true distance along it: 0.15 m takes the
 * outlet about 0.12 m up and 0.09 m back from the top of the riser.
 */
const STACK = { r: 0.055, sides: 14, heightM: 0.14, bendM: 0.15, direction: [0, 0.79, 0.61] } as const;
/**
 * `outletR` is less than `r`, so a pipe drawn at the outlet fits inside the chrome stub that it
 * shares an axis with.
 */
const STUB = { r: 0.038, outletR: 0.034, lengthM: 0.15, outM: 0.13, direction: [0.2, 0.662, 0.722] } as const;
/** The room that a stub keeps round an obstacle, and the slope across the hood that it will not stand on. */
const STUB_ROOM = { acrossM: 0.075, alongM: 0.105, fromScreenM: 0.18, steepRiseM: 0.045, passes: 3 } as const;
const SIDE_EXIT = { aheadOfWheelM: 0.16, heightM: 0.17, r: 0.06, discR: 0.09 } as const;
/** Without a hood, a pipe comes up from this far down in the bay. */
const RISER_M = 0.3;

/**
 * The ball on top has the pipe's own radius, so it fills the gap where a pipe of another direction
 * goes on from the upright one.
 */
function addRiser(build: BuildContext, [x, y, z]: Vec3, fromY: number, r: number): void {
  for (const piece of [
    rod([x, fromY, z], [x, y, z], r, STACK.sides),
    new SphereGeometry(r, STACK.sides, 6).translate(x, y, z),
  ]) {
    onBothSides(addMesh(build, piece, CAR_MATS.chrome));
  }
}

function addStacks(build: BuildContext, { frontZ, rearZ }: BayExtent): void {
  const { spec, look } = build;
  const { r, heightM, bendM, direction } = STACK;
  // A blower takes up the middle of the hood, so the stacks move outwards: at a width of 1.9 m
  // from 0.323 to 0.38 m, and never nearer than 0.36 m.
  const x = look.hood === 'blower' ? Math.max(0.36, 0.2 * spec.width) : 0.17 * spec.width;
  const z = rearZ + 0.4 * (frontZ - rearZ);
  const hoodY = surfaceY(build, x, z);
  // Under a closed hood 3 cm are enough to hide the pipe's foot. An open bay shows the foot, so
  // there it starts 0.3 m down.
  addRiser(build, [x, hoodY + heightM, z], hoodY - (isHoodOpen(look) ? RISER_M : 0.03), r);
  if (!isHoodOpen(look)) {
    const spot = { x, z, length: 0.16, width: 0.16, lift: 0.005 };
    onBothSides(layOnTop(build, new CylinderGeometry(0.085, 0.085, 0.02, 18), CAR_MATS.grille, spot));
  }
  addOutletPair(build, [x, hoodY + heightM + direction[1] * bendM, z + direction[2] * bendM], r, direction);
}

/** Behind or beside every vent, scoop and dome, and in from where the hood falls away. */
function stubSpot(build: BuildContext, { frontZ, rearZ }: BayExtent): { x: number; z: number } {
  const { acrossM, alongM, fromScreenM, steepRiseM, passes } = STUB_ROOM;
  const dome = powerDomeOf(build.spec);
  const domes: HoodVent[] = dome ? [[(dome[0] + dome[1]) / 2, 0, dome[1] - dome[0] + 0.2, dome[2] + 0.18]] : [];
  const obstacles = [...hoodObstacles(build), ...domes];
  // `innermost` is the limit for the inward walk at the end. It starts at a share of the width and
  // moves out whenever an obstacle pushes the stub sideways, or the walk would lead back into that
  // obstacle.
  let [x, z, innermost] = [0.21 * build.spec.width, rearZ + 0.3 * (frontZ - rearZ), 0.13 * build.spec.width];
  // Stepping clear of one obstacle can lead into another, so the whole list is tried again with
  // the new spot.
  for (let pass = 0; pass < passes; pass++) {
    for (const [station, lateral, length, width] of obstacles) {
      // Stations count forwards while z grows backwards, so an obstacle's centre is at z =
      // -station, and `z + station` is the distance from it.
      if (Math.abs(x - lateral) >= width / 2 + acrossM || Math.abs(z + station) >= length / 2 + alongM) continue;
      // An obstacle at station 1.0 that is 0.4 m long gives -1.0 + 0.2 + 0.105 + 0.02 = -0.675.
      // The last 0.02 keeps the next pass from finding the same overlap.
      const behind = -station + length / 2 + alongM + 0.02;
      // Only an obstacle off the centre line is passed behind, and only if that leaves 0.18 m to
      // the bay's rear end. Otherwise the stub goes beside it, on its outer side.
      if (lateral !== 0 && behind <= rearZ - fromScreenM) z = behind;
      else x = innermost = lateral + width / 2 + acrossM + 0.005;
    }
  }
  // Compares heights 14 cm apart across the hood, and steps inwards by 2 cm while they differ by
  // more than 4.5 cm.
  while (x > innermost && Math.abs(surfaceY(build, x + 0.07, z) - surfaceY(build, x - 0.07, z)) > steepRiseM) x -= 0.02;
  return { x, z };
}

function addStubs(build: BuildContext, extent: BayExtent): void {
  const { r, outletR, lengthM, outM, direction } = STUB;
  const { x, z } = stubSpot(build, extent);
  const hoodY = surfaceY(build, x, z);
  // Distances count from the hood's surface along the stub, so a negative one lies beneath it.
  const along = (distance: number) =>
    new Vector3(...direction).multiplyScalar(distance).add({ x, y: hoodY, z }).toArray();
  // This is 0.13 - 0.15 = -0.02, so the stub begins 2 cm below the surface and leaves no gap on a
  // sloping hood.
  const root = along(outM - lengthM);
  if (isHoodOpen(build.look)) addRiser(build, root, hoodY - RISER_M, r);
  else {
    const spot = { x, z, length: 0.18, width: 0.12, lift: 0.004 };
    onBothSides(layOnTop(build, boxAt(0.13, 0.014, 0.19), CAR_MATS.grille, spot));
    // The collar is lifted further than the grille plate, by 15 mm against 4 mm, so that it shows
    // on top of it.
    onBothSides(
      layOnTop(build, new CylinderGeometry(0.052, 0.052, 0.012, 14), CAR_MATS.darkChrome, { ...spot, lift: 0.015 }),
    );
  }
  onBothSides(addMesh(build, rod(root, along(outM), r, 12), CAR_MATS.chrome));
  addOutletPair(build, root, outletR, direction);
}

function addSideExits(build: BuildContext): void {
  const { spec, measures, entry } = build;
  const { aheadOfWheelM, heightM, r, discR } = SIDE_EXIT;
  const z = measures.frontZ - spec.wheelR - aheadOfWheelM;
  // The higher of two limits wins. With a clearance of 0.15 m the first gives 0.32 m; an underside
  // at 0.25 m gives 0.36 m, which keeps the whole disc above the floor.
  const y = Math.max(spec.clearance + heightM, undersideY(build, 0, z) + discR + 0.02);
  const sideX = (dz: number) => entry.shell.halfWidth(y, z + dz);
  const disc = addMesh(build, cylinderX(discR, 0.03, 0, 0, 0, 18), CAR_MATS.darkChrome, sideX(0) + 0.002, y, z);
  // Turns the disc to lie along the flank, by the change in half width from its front edge to its
  // rear edge. A flank 2 cm wider at the rear gives atan(0.02 / 0.18), about 0.11 rad.
  disc.rotation.y = Math.atan2(sideX(discR) - sideX(-discR), 2 * discR);
  onBothSides(disc);
  addOutletPair(build, [sideX(0) - 0.04, y, z - 0.01], r, SIDE_DIRECTION);
}

/**
 * Must run before `addExhaustOutlets`, which adds no rear pipes once it finds an outlet in the
 * list. Other exhausts add nothing here and so leave the tail to it.
 */
export function addFrontExhaust(build: BuildContext, extent: BayExtent): void {
  if (build.look.exhaust === 'hood') addStacks(build, extent);
  else if (build.look.exhaust === 'hoodmini') addStubs(build, extent);
  else if (build.look.exhaust === 'side') addSideExits(build);
}
