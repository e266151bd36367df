/** What is bolted onto a traffic car's lower body: bumpers, plates, door seams, cladding and a pickup's bed. */
import { ExtrudeGeometry, type Material, Shape, Vector2 } from 'three';
import { BODY_BEVEL, type ProfilePoint } from '@/cars/geometry/SideProfile';
import { type Corner, quadCorners } from '@/cars/geometry/shapes/orientedGeometry';
import { addPlate } from '@/cars/geometry/shapes/plateAndReflection';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { tailDimMat } from '@/cars/paint/lampMaterials';
import { addBox, addBoxPair, addPart, lengthwiseCylinder } from '@/cars/traffic/partPlacing';
import { onBothFlanks, smoothSolid } from '@/cars/traffic/silhouetteSolids';
import { paintSlotMat } from '@/cars/traffic/trafficMaterials';
import type { BodyPlan } from './BodyPlan';

interface Bumper {
  /** +1 at the rear, -1 at the front. */
  end: number;
  low: number;
  high: number;
  /** How far it stands off the body. */
  out: number;
  /** How far it reaches along the flanks. */
  depth: number;
}

/** With a wider corner the body's own would show through. */
const BUMPER = { cornerRadius: 0.08, thickness: 0.12, steps: 4 } as const;
const FLARE = { width: 0.075, lift: 0.012, steps: 10 } as const;

/** A band that wraps around one end of the body. Answers the z of its face. */
function addBumper(plan: BodyPlan, material: Material, { end, low, high, out, depth }: Bumper): number {
  const { cornerRadius, thickness, steps } = BUMPER;
  const middle = (low + high) / 2;
  const reachAt = (y: number) => (end > 0 ? plan.side.rearZ(y) : -plan.side.frontZ(y));
  // A valance is measured up to the bumper's top too, or the bumper would bury it.
  const faceZ = end * (Math.max(...[low, middle, high, plan.bumperY.high].map(reachAt)) + out - 0.012);
  const tipZ = faceZ - end * depth;
  const cornerZ = faceZ - end * cornerRadius;
  const cornerX = plan.flankX(middle, cornerZ) + out - cornerRadius;

  // The right half in plan as (x, z): along the inside to the tip, then around the outside to the face.
  const right = [
    new Vector2(cornerX, faceZ - end * thickness),
    new Vector2(plan.flankX(middle, tipZ) - thickness, tipZ),
  ];
  for (let step = 0; step <= steps; step++) {
    const z = tipZ + ((cornerZ - tipZ) * step) / steps;
    right.push(new Vector2(plan.flankX(middle, z) + out, z));
  }
  for (let step = 1; step <= steps; step++) {
    const angle = (step / steps) * (Math.PI / 2);
    right.push(new Vector2(cornerX + cornerRadius * Math.cos(angle), cornerZ + end * cornerRadius * Math.sin(angle)));
  }
  const outline = new Shape([...right, ...right.map(({ x, y }) => new Vector2(-x, y)).reverse()]);
  const band = new ExtrudeGeometry(outline, { depth: high - low, bevelEnabled: false }).rotateX(Math.PI / 2);
  addPart(plan.group, material, smoothSolid(band), [0, high, 0]);
  return faceZ;
}

/** The player looks at this end all night: the plate in its recess, the lid's shut line, reflectors and an exhaust. */
function addTailTrim(plan: BodyPlan, bumperZ: number): void {
  const { group, side, profile } = plan;
  const { plateY, tails, width } = profile;
  const { low, high } = plan.bumperY;
  const { trimMatte, chrome } = CAR_MATS;
  const plateZ = plateY < high ? bumperZ : side.rearZ(plateY);
  addBox(group, trimMatte, [0.6, 0.2, 0.03], [0, plateY, plateZ - 0.01]);
  addPlate(group, plateY, plateZ);

  const lidX = tails.x - tails.w / 2 - (tails.h > tails.w ? 0.06 : -0.1);
  const lidHeight = tails.y - high;
  const lidY = high + lidHeight / 2;
  addBoxPair(group, trimMatte, [0.012, lidHeight, 0.03], [lidX, lidY, side.rearZ(lidY) - 0.022]);
  addBox(group, trimMatte, [0.9 * width, 0.014, 0.03], [0, high + 0.007, bumperZ - 0.022]);

  // A plate on the bumper leaves no room for a diffuser.
  if (plateY >= high) addBox(group, trimMatte, [0.56 * width, 0.09, 0.03], [0, low + 0.08, bumperZ + 0.008]);
  addBoxPair(group, tailDimMat, [0.17, 0.035, 0.02], [0.36 * width, low + 0.14, bumperZ]);
  addPart(group, chrome, lengthwiseCylinder(0.035, 0.035, 0.1, 8), [-0.27 * width, low + 0.01, bumperZ]);
}

/** Bumpers, valances, intake and plates. Answers the z of the front bumper's face. */
export function addBumpers(plan: BodyPlan): number {
  const { group, profile } = plan;
  const { clearance } = profile;
  const { low, high } = plan.bumperY;
  const { trimMatte, grille } = CAR_MATS;
  const skin = profile.darkBumpers ? trimMatte : paintSlotMat;
  const tailZ = addBumper(plan, skin, { end: 1, low, high, out: 0.014, depth: 0.34 });
  const noseZ = addBumper(plan, skin, { end: -1, low: low + 0.02, high, out: 0.014, depth: 0.32 });
  addBumper(plan, trimMatte, { end: 1, low: clearance, high: low + 0.06, out: 0.035, depth: 0.22 });
  addBumper(plan, trimMatte, { end: -1, low: clearance + 0.02, high: low + 0.08, out: 0.035, depth: 0.22 });
  addBox(group, grille, [0.46 * profile.width, 0.09, 0.03], [0, low + 0.1, noseZ - 0.008]);
  // The rear plate goes on first: it draws the number that the front one repeats.
  addTailTrim(plan, tailZ);
  addPlate(group, (low + high) / 2 + 0.03, noseZ - 0.014);
  return noseZ;
}

/** Door seams with their handles, the sill and the belt moulding. */
export function addSideTrim(plan: BodyPlan): void {
  const { group, profile } = plan;
  const { trimMatte, trimGloss, chrome } = CAR_MATS;
  const x = 0.485 * profile.width;
  const top = plan.beltY(0) - 0.06;
  const bottom = profile.clearance + 0.12;
  const fromZ = plan.frontAxleZ + profile.wheelR + 0.12;
  const length = plan.rearAxleZ - profile.wheelR - 0.12 - fromZ;
  const middleZ = fromZ + length / 2;
  for (const u of [plan.cabinU.front - (profile.panelCabin ? 0.15 : 0.1), profile.pillars.b]) {
    addBoxPair(group, trimMatte, [0.012, top - bottom - 0.056, 0.012], [x + 0.004, (top + bottom) / 2, -u]);
    addBoxPair(group, chrome, [0.02, 0.03, 0.16], [x + 0.012, top - 0.1, -u + 0.35]);
  }
  addBoxPair(group, trimGloss, [0.05, 0.09, length], [x - 0.005, bottom, middleZ]);
  addBoxPair(group, trimGloss, [0.03, 0.035, 0.62 * length], [x - 0.035, top, middleZ + 0.02 * length]);
}

/** A dark cover over the bed, and a strip across the tailgate. */
export function addBed({ group, side, profile }: BodyPlan, from: number, to: number): void {
  const middle = (from + to) / 2;
  const y = side.topY(middle) + BODY_BEVEL + 0.012;
  addBox(group, CAR_MATS.trimMatte, [0.9 * profile.width, 0.035, to - from], [0, y, -middle]);
  addBox(group, CAR_MATS.trimMatte, [0.62 * profile.width, 0.025, 0.02], [0, y - 0.2, side.rearZ(y - 0.2) + 0.006]);
}

/** Dark flares over the wheels, joined by a dark sill. */
export function addCladding(plan: BodyPlan): void {
  const { group, frontAxleZ, rearAxleZ } = plan;
  const onFlank = ([u, v]: ProfilePoint): Corner => [plan.flankX(v, -u) + FLARE.lift, v, -u];
  for (const axleZ of plan.axlesZ) {
    const radius = plan.archRadius(axleZ) - 0.01;
    const inner = plan.archPoints(axleZ, radius, FLARE.steps).map(onFlank);
    const outer = plan.archPoints(axleZ, radius + FLARE.width, FLARE.steps, radius).map(onFlank);
    const corners = inner.slice(1).flatMap((next, i) => quadCorners(inner[i], outer[i], outer[i + 1], next));
    addPart(group, CAR_MATS.trimMatte, onBothFlanks(corners));
  }
  const y = plan.profile.clearance + 0.12;
  const length = rearAxleZ - frontAxleZ - 2 * plan.archRadius(frontAxleZ) - 0.05;
  const at: Corner = [plan.flankX(y, 0) + 0.006, y, (frontAxleZ + rearAxleZ) / 2];
  addBoxPair(group, CAR_MATS.trimMatte, [0.03, 0.16, length], at);
}
