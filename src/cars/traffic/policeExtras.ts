/** What makes a black sedan a cruiser: white doors and roof, lettering, the light bar, a push bar and aerials. */
import { AdditiveBlending, Color, CylinderGeometry, PlaneGeometry, Sprite, SpriteMaterial } from 'three';
import { lerp } from '@/base/maths';
import { BODY_BEVEL } from '@/cars/geometry/SideProfile';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { type Corner, quadCorners } from '@/cars/geometry/shapes/orientedGeometry';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { sirenMats } from '@/cars/paint/lampMaterials';
import { glowTexture } from '@/render/textures/glowTextures';
import {
  addBox,
  addBoxPair,
  addFlankPlanes,
  addPair,
  addPart,
  lengthwiseCylinder,
  placedBox,
  type Size,
} from './partPlacing';
import type { BodyPlan } from './profile/BodyPlan';
import { onBothFlanks } from './silhouetteSolids';
import { trafficMarks } from './trafficAssembly';
import { policeLampMat, policeLetterMat, policeStripeMat, policeWhiteMat } from './trafficMaterials';

/**
 * The door panel is a grid because the flank's x changes with height and length, and a single quad
 * would cut through the curve. Its lift is the smallest of the three layers: doors 0.022, stripe
 * 0.027, lettering 0.028.
 */
const DOORS = { rows: 4, columns: 6, lift: 0.022 } as const;
const LIGHT_BAR = { widthShare: 0.8, depth: 0.3, cells: 7, cellHeight: 0.085, glowSize: 3.2 } as const;

/** Red on the car's left, blue on its right. */
const SIREN_HALVES = [
  { side: -1, unlit: sirenMats.redOff, lampMark: 'sirenRed', glowMark: 'glowRed', glow: new Color(3, 0.15, 0.1) },
  { side: 1, unlit: sirenMats.blueOff, lampMark: 'sirenBlue', glowMark: 'glowBlue', glow: new Color(0.2, 0.5, 3.5) },
] as const;

function addLivery(plan: BodyPlan): void {
  const { group, frontAxleZ, rearAxleZ } = plan;
  const { clearance, pillars, plateY } = plan.profile;
  const frontArch = plan.archRadius(frontAxleZ);
  const bottom = clearance + 0.2;
  const top = plan.beltY(0) - 0.04;
  // The front is towards −z, so the panel runs from behind the front arch to ahead of the rear
  // one, reaching 2 cm past each arch radius.
  const frontZ = frontAxleZ + frontArch - 0.02;
  const rearZ = rearAxleZ - plan.archRadius(rearAxleZ) + 0.02;
  const onFlank = (y: number, z: number, lift: number): Corner => [plan.flankX(y, z) + lift, y, z];
  const doorAt = (row: number, column: number) =>
    onFlank(lerp(bottom, top, row / DOORS.rows), lerp(frontZ, rearZ, column / DOORS.columns), DOORS.lift);

  const doors: Corner[] = [];
  for (let row = 0; row < DOORS.rows; row++) {
    for (let col = 0; col < DOORS.columns; col++) {
      doors.push(
        ...quadCorners(doorAt(row, col), doorAt(row, col + 1), doorAt(row + 1, col + 1), doorAt(row + 1, col)),
      );
    }
  }
  addPart(group, policeWhiteMat, onBothFlanks(doors));

  // `pillars.b` is negated because the profile counts forwards while z grows towards the rear. The
  // flat plane takes its x from the flank at this one point.
  const lettering = onFlank((bottom + top) / 2 + 0.04, (frontAxleZ + frontArch - pillars.b) / 2 + 0.05, 0.028);
  addFlankPlanes(group, policeLetterMat(), 1, 0.25, lettering);
  const stripe = onFlank(clearance + 0.28, (frontAxleZ + rearAxleZ) / 2, 0.027);
  addFlankPlanes(group, policeStripeMat, rearAxleZ - frontAxleZ - 2 * frontArch, 0.07, stripe);
  // A plane faces +z as built, which is the rear here, so the boot lettering needs no turn.
  const bootY = plateY + 0.3;
  addPart(group, policeLetterMat('#e8ebf0'), new PlaneGeometry(0.62, 0.16), [0, bootY, plan.side.rearZ(bootY) + 0.03]);
}

/**
 * Starts at opacity 0, so nothing shows until that is raised. Each sprite has a material of its
 * own, which lets red and blue fade separately.
 */
function sirenGlow(color: Color, at: Corner): Sprite {
  const settings = { color, opacity: 0, transparent: true, blending: AdditiveBlending, depthWrite: false };
  const sprite = new Sprite(new SpriteMaterial({ map: glowTexture(), ...settings }));
  sprite.scale.setScalar(LIGHT_BAR.glowSize);
  sprite.position.set(...at);
  // After the haze on the horizon, which would otherwise cut the glow in two.
  sprite.renderOrder = 3;
  return sprite;
}

/** The bar on the roof. Each colour is one mesh together with its lamps in the grille and on the boot. */
function addLightBar(plan: BodyPlan, z: number): void {
  const { group, side: outline } = plan;
  const { width, head, plateY } = plan.profile;
  const { depth, cellHeight } = LIGHT_BAR;
  const y = plan.roofY + BODY_BEVEL + 0.075;
  // The straight part leaves out the two round ends, each half a depth long. For a car 1.8 m wide
  // it is 0.8 × 1.8 − 0.3 = 1.14 m, the whole bar 1.44 m, and each of the seven cells gets about
  // 0.163 m.
  const length = LIGHT_BAR.widthShare * width - depth;
  const pitch = length / LIGHT_BAR.cells;
  const cell: Size = [0.86 * pitch, cellHeight, 0.84 * depth];
  const cellY = y + 0.07;

  // The brackets reach from 1 cm below the roof's top up into the bar, so no gap shows at either
  // end.
  addBoxPair(group, CAR_MATS.trimMatte, [0.07, 0.07, 0.2], [0.38 * length, y - 0.05, z]);
  addBox(group, CAR_MATS.trimGloss, [length, 0.055, depth], [0, y, z]);
  addPair(group, CAR_MATS.trimGloss, new CylinderGeometry(depth / 2, depth / 2, 0.055, 14), [length / 2, y, z]);
  addBox(group, CAR_MATS.chrome, [length, 0.012, 0.9 * depth], [0, y + 0.03, z]);
  // The middle cell belongs to neither colour; the other six are split three to a side in the loop
  // below.
  addBox(group, policeLampMat, cell, [0, cellY, z]);

  for (const { side, unlit, lampMark, glowMark, glow } of SIREN_HALVES) {
    const endRadius = 0.42 * depth;
    // The cylinder's angle starts at +z and turns towards +x, so a half turn from 0 makes the
    // right end and one from π the left.
    const end = new CylinderGeometry(endRadius, endRadius, cellHeight, 12, 1, false, side > 0 ? 0 : Math.PI, Math.PI);
    // The boxes carry their places in their vertices, since the joined mesh stays at the group's
    // origin. One material then serves the roof, grille and boot lamps of a colour.
    const lamps = joinShapes([
      ...[1, 2, 3].map((place) => placedBox(cell, [side * place * pitch, cellY, z])),
      end.translate((side * length) / 2, cellY, z),
      placedBox([0.16, 0.05, 0.03], [side * 0.22, head.y - 0.06, outline.frontZ(head.y) - 0.02]),
      placedBox([0.2, 0.04, 0.03], [side * 0.3, plateY + 0.17, outline.rearZ(plateY + 0.17) + 0.02]),
    ]);
    trafficMarks(addPart(group, unlit, lamps))[lampMark] = true;
    const sprite = sirenGlow(glow, [side * 0.24 * width, y + 0.1, z]);
    trafficMarks(sprite)[glowMark] = true;
    group.add(sprite);
  }
}

function addPushBar({ group, bumperY: { low, high } }: BodyPlan, z: number): void {
  const { trimMatte, rubber } = CAR_MATS;
  // The uprights run from 6 cm below the bumper's low edge to 30 cm above its high one.
  addBoxPair(group, trimMatte, [0.06, high - low + 0.36, 0.06], [0.42, (low + high) / 2 + 0.12, z]);
  // These arms reach from the bar's z to 0.2 behind it. With the bar 0.16 ahead of the nose, they
  // end 4 cm inside the bumper.
  addBoxPair(group, trimMatte, [0.05, 0.05, 0.2], [0.42, low + 0.1, z + 0.1]);
  addBox(group, trimMatte, [1, 0.05, 0.05], [0, high + 0.24, z]);
  addBox(group, rubber, [1, 0.07, 0.07], [0, low + 0.16, z - 0.01]);
}

/** `noseZ` is the face of the front bumper. */
export function addPoliceExtras(plan: BodyPlan, noseZ: number): void {
  const { group, roofU, roofY, mirror } = plan;
  const roofLength = roofU.front - roofU.rear;
  // `roofU` grows towards the front and z towards the rear, hence the minus sign.
  const roofZ = -(roofU.rear + roofU.front) / 2;
  const roofTop = roofY + BODY_BEVEL;
  addLivery(plan);
  // The white slab is mostly sunk: of its 4.5 cm only 1.25 cm stands above the roof's top.
  addBox(group, policeWhiteMat, [2 * (plan.cabinX(roofY) - BODY_BEVEL), 0.045, roofLength], [0, roofTop - 0.01, roofZ]);
  addLightBar(plan, roofZ);
  addPushBar(plan, noseZ - 0.16);
  const aerial = new CylinderGeometry(0.004, 0.008, 0.38, 5);
  // Half the aerial's height is added so that its foot, not its middle, rests on the roof. The
  // pair stands behind the light bar, still short of the roof's rear edge at half its length.
  addPair(group, CAR_MATS.trimMatte, aerial, [0.32, roofTop + 0.19, roofZ + 0.38 * roofLength]);
  const spotlight = lengthwiseCylinder(0.06, 0.07, 0.16, 10);
  addPart(group, CAR_MATS.chrome, spotlight, [-(mirror.x + 0.08), mirror.y + 0.2, mirror.z + 0.1]);
}
