/** Hangs the two number plates where bumpers, kits, pipes and a spare wheel leave room for them. */
import type { Material } from 'three';
import { PLATE_POCKET, pipeAtPlate, plainPlateY } from '@/cars/body/regions/rearFaceRegions';
import { AS_IS } from '@/cars/build/asIsModels';
import type { BuildContext } from '@/cars/build/buildContext';
import { bumperLines } from '@/cars/catalogue/CarSpec';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import { addPlate } from '@/cars/geometry/shapes/plateAndReflection';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { acquirePlate } from '@/cars/paint/licencePlate';
import { kitFloorY, rearKitTop, replacesFrontBumper } from './bumperKits';
import { REAR_PLATE, rearTips } from './engine/exhaustOutlets';
import { addBox, faceOf } from './shapes/placing';
import { evenly } from './shapes/solids';
import { barOf, bumperReach } from './wrapBumper';

const PLATE = {
  halfHeightM: 0.08,
  overBumperM: 0.1,
  overKitM: 0.09,
  underSpareM: 0.095,
  lowestM: 0.1,
  frontM: 0.12,
} as const;
/** The black frame behind a plate, which bridges the gap to a round or leaning face. It ends just behind the plate. */
const HOLDER = { w: 0.54, h: 0.175, depth: 0.06, proudM: 0.009 } as const;
/** How far a muscle car's moulded rear bumper stands out of its tail. */
const PROUD_BUMPER_M = 0.022;

interface PlateSpot {
  y: number;
  z: number;
}

function rearPlateY(build: BuildContext): number {
  const { spec, look } = build;
  if (spec.bumpers && spec.plateHigh && spec.plateY) return spec.plateY;
  if (spec.bumpers) {
    const { y, h } = barOf(spec.bumpers, TAIL);
    return y + h / 2 + PLATE.overBumperM;
  }
  const pipe = pipeAtPlate(spec) ?? (look.exhaust === 'center' ? pipeAtPlate(spec, rearTips(build)) : undefined);
  let y = plainPlateY(spec, pipe);
  const kitTop = rearKitTop(build);
  if (y - PLATE.halfHeightM < kitTop) y = pipe ? pipe.y + pipe.r + PLATE.overBumperM : kitTop + PLATE.overKitM;
  const { spare } = spec;
  if (!spare || Math.abs(y - spare.y) > spare.r + PLATE.halfHeightM) return y;
  return Math.max(spec.clearance + PLATE.lowestM, spare.y - spare.r - PLATE.underSpareM);
}

/** The outermost z of an end behind a plate at height y. */
function tipBehind(build: BuildContext, front: boolean, y: number): number {
  const face = faceOf(build, front);
  const zs = evenly(y - PLATE.halfHeightM, y + PLATE.halfHeightM, 8).map((height) => face(0, height));
  return front ? Math.min(...zs) : Math.max(...zs);
}

function rearPlate(build: BuildContext): PlateSpot {
  const { spec, tier } = build;
  const y = rearPlateY(build);
  const z = tipBehind(build, TAIL, y);
  if (spec.bumpers) return { y, z: barOf(spec.bumpers, TAIL).y > y ? z + 0.05 : z };
  if (spec.pods) return { y, z };
  const seamY = bumperLines(spec).rear;
  const proud = AS_IS.has(spec.id) && !spec.chromeTrim && tier === 'high' && seamY > Math.max(y, spec.clearance + 0.5);
  const inPocket = y === plainPlateY(spec);
  return { y, z: z + (proud ? PROUD_BUMPER_M : 0) - (inPocket ? PLATE_POCKET.depth : 0) };
}

function frontPlate(build: BuildContext): PlateSpot {
  const { spec, look } = build;
  const floor = kitFloorY(build, NOSE);
  const spot = (y: number, ahead: number) => ({ y, z: tipBehind(build, NOSE, y) - ahead });
  if (replacesFrontBumper(look))
    return look.bumperF === 'jdm' ? spot(floor + 0.075, 0.07) : spot(floor + PLATE.frontM, 0.035);
  const y = (spec.plateFrontY ?? spec.bumpers?.y ?? floor + PLATE.frontM) + (look.bumperF === 'lipline' ? 0.03 : 0);
  return spot(y, spec.bumpers ? bumperReach(spec.bumpers) : 0.01);
}

export function plateHeight(build: BuildContext, front: boolean): number {
  return front ? frontPlate(build).y : rearPlateY(build);
}

/** Answers, for a point of the tail, the z of the rear plate's holder; null beside it, and on a car without plates. */
export function rearPlateCover(build: BuildContext): (x: number, y: number) => number | null {
  const plate = build.look.plates === 'off' ? null : rearPlate(build);
  return (x, y) => (plate && Math.abs(x) < HOLDER.w / 2 && Math.abs(y - plate.y) < HOLDER.h / 2 ? plate.z : null);
}

/** Most cars have one out of the common atlas. */
function plateOf({ look: { plateText, plateStyle }, borrowed }: BuildContext): Material {
  if (!plateText && plateStyle === 'mercosul') return CAR_MATS.plate;
  const { material, release } = acquirePlate(plateText, plateStyle);
  borrowed.push(release);
  return material;
}

export function addNumberPlates(build: BuildContext): void {
  if (build.look.plates === 'off') return;
  const material = plateOf(build);
  for (const { y, z } of [rearPlate(build), frontPlate(build)]) {
    addPlate(build.body, y, z, material);
    const holderZ = z + Math.sign(z) * (HOLDER.proudM - HOLDER.depth / 2);
    const holder = addBox(build, CAR_MATS.trimMatte, [HOLDER.w, HOLDER.h, HOLDER.depth], [0, y, holderZ]);
    if (z > 0) holder.name = REAR_PLATE;
  }
}
