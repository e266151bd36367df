/** The template of the cab-over box truck, put together part by part. Its front is toward -z. */
import { CylinderGeometry, Group, PlaneGeometry } from 'three';
import { SideProfile } from '@/cars/geometry/SideProfile';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import type { Corner } from '@/cars/geometry/shapes/orientedGeometry';
import { addPlate } from '@/cars/geometry/shapes/plateAndReflection';
import { CAR_MATS, colorPaintMat } from '@/cars/paint/carMaterials';
import { headLightMat, markerLampMat, tailMat, truckRedTapeMat, truckWhiteTapeMat } from '@/cars/paint/lampMaterials';
import { trafficWheel } from '@/cars/wheels/trafficWheel';
import {
  addBox,
  addBoxPair,
  addFlankPlanes,
  addPair,
  addPart,
  lengthwiseCylinder,
  placedBox,
  SIDES,
  type Size,
} from './partPlacing';
import { extrudeSilhouette, extrudeSlab, type Outline } from './silhouetteSolids';
import {
  addBlinkers,
  addBlobShadow,
  addLampHousing,
  addTailGlow,
  addTrafficLod,
  type FarPart,
  type FarTail,
  LENS_DEPTH,
  liteAndMerge,
  type TrafficTemplate,
} from './trafficAssembly';
import { paintSlotMat, truckFrameMat, truckLiveryMat } from './trafficMaterials';

/**
 * Builds the near and far shapes of one box truck from fixed measurements, in a frame where y = 0
 * is the road and +x is the truck's right. `buildTruck` owns the group and hands it to one adder
 * after another; they add parts to it and otherwise share just the constants here. `liteAndMerge`
 * then works on the filled group, and `addTrafficLod` comes last with the boxes from `farParts`
 * and the lamps of `TAIL_LAMPS`. Flat details sit a few millimetres outside the surface behind
 * them, so a changed width, length or depth must be followed through the literal offsets in the
 * adders.
 */
const WIDTH = 2.45;
const LENGTH = 10.6;
const FLANK_X = WIDTH / 2;
const REAR_Z = LENGTH / 2;
/**
 * The cab outline ends at -4.1 - 1.2 = -5.3. `faceZ` lies 0.05 ahead of that, and the parts on the
 * nose are measured from it.
 */
const CAB = { z: -4.1, faceZ: -5.35 } as const;
/**
 * `z` and `length` belong together: 1.325 + 7.95 / 2 = 5.3 puts the doors at `REAR_Z`, and the
 * front wall at -2.65 leaves a gap of 0.25 behind the cab.
 */
const CARGO = { width: 2.5, height: 2.9, length: 7.95, y: 2.15, z: 1.325, paint: 0xd9dbe0 } as const;
const CARGO_SIZE: Size = [CARGO.width, CARGO.height, CARGO.length];
/**
 * The rear axles are 1.2 apart, which leaves 0.2 between tyres of diameter 1. The outer tyre face
 * is at 1.025 + 0.18 = 1.205, just inside the flank at 1.225.
 */
const WHEEL = { radius: 0.5, width: 0.36, x: FLANK_X - 0.2, axlesZ: [CAB.z, REAR_Z - 1.2, REAR_Z - 2.4] } as const;

// biome-ignore format: an outline reads best as one line
const CAB_OUTLINE: Outline = [[-1.2, 0.62], [-1.2, 2.85], [0.98, 2.85], [1.14, 2.55], [1.2, 1.6], [1.2, 0.62]];
// biome-ignore format: an outline reads best as one line
const FAIRING_OUTLINE: Outline = [[0, 0], [-1.7, 0], [-1.7, 0.78], [-1.5, 0.8]];
// biome-ignore format: one row for each lens
const TAIL_LAMPS: FarTail = {
  y: 0.97,
  z: 5.332,
  boxes: [[0.38 * WIDTH, 0, 0.42, 0.18], [0.38 * WIDTH - 0.34, 0, 0.18, 0.18]],
};

const { chrome, glass, grille, rubber, trimMatte } = CAR_MATS;

function addCab(truck: Group): void {
  const { faceZ } = CAB;
  addPart(truck, paintSlotMat, extrudeSilhouette(new SideProfile(CAB_OUTLINE, true).upper, WIDTH), [0, 0, CAB.z]);
  // A plane faces +z, so it is turned around to look ahead; the small tilt then moves its top edge
  // back, along the slope of the cab outline.
  addPart(truck, glass, new PlaneGeometry(0.86 * WIDTH, 0.8).rotateY(Math.PI).rotateX(0.07), [0, 2.08, faceZ + 0.01]);
  addFlankPlanes(truck, glass, 0.85, 0.62, [1.228, 2.12, -4.45]);
  addBox(truck, paintSlotMat, [0.9 * WIDTH, 0.06, 0.24], [0, 2.55, faceZ - 0.06]);
  addBox(truck, grille, [0.62 * WIDTH, 0.5, 0.04], [0, 1.38, faceZ - 0.005]);
  // The bars are at heights 1.2, 1.32, 1.44 and 1.56, within the grille's 1.13 to 1.63, and stand
  // 0.015 proud of it.
  for (let bar = 0; bar < 4; bar++)
    addBox(truck, chrome, [0.6 * WIDTH, 0.03, 0.03], [0, 1.2 + 0.12 * bar, faceZ - 0.025]);
  addBox(truck, trimMatte, [1.01 * WIDTH, 0.34, 0.18], [0, 0.78, faceZ - 0.06]);
  addBoxPair(truck, trimMatte, [0.26, 0.05, 0.4], [FLANK_X - 0.13, 0.55, -3.9]);
  // The mirror arm runs from the flank at 1.225 out to 1.545, where it enters the mirror housing
  // of the next line.
  addBoxPair(truck, trimMatte, [0.32, 0.04, 0.04], [1.385, 2.3, faceZ + 0.2]);
  addBoxPair(truck, trimMatte, [0.06, 0.48, 0.2], [1.555, 2.12, faceZ + 0.2]);
  addPart(truck, paintSlotMat, extrudeSlab(FAIRING_OUTLINE, 0.92 * WIDTH), [0, 2.87, -5]);
  addPair(truck, chrome, lengthwiseCylinder(0.03, 0.06, 0.4, 8), [0.35, 2.96, CAB.z]);
}

function addExhaust(truck: Group): void {
  // Within the gap between the cab's back at -2.9 and the cargo box at -2.65.
  const z = -2.74;
  addPart(truck, chrome, new CylinderGeometry(0.075, 0.075, 2.2, 10), [1.065, 1.9, z]);
  addPart(truck, trimMatte, new CylinderGeometry(0.11, 0.11, 0.9, 10), [1.065, 1.7, z]);
  // The negative turn leans the tip outward, to +x. Its centre is moved by 0.03 so that the lower
  // end still meets the pipe's top at y = 3.
  addPart(truck, chrome, new CylinderGeometry(0.06, 0.075, 0.14, 10).rotateZ(-0.5), [1.095, 3.05, z]);
}

function addChassis(truck: Group): void {
  addBox(truck, trimMatte, [0.6 * WIDTH, 0.26, 10], [0, 0.72, 0.1]);
  addPart(truck, chrome, lengthwiseCylinder(0.28, 0.28, 1.1, 12), [-0.925, 0.72, -2.1]);
  for (const y of [0.62, 0.86]) {
    // From -3.05 to 2.3, which is 0.1 short of the first rear tyre. The left rail is shorter but
    // ends at the same z.
    addBox(truck, chrome, [0.04, 0.07, 5.35], [FLANK_X - 0.05, y, -0.375]);
    // The left guard rails start behind the fuel tank.
    addBox(truck, chrome, [0.04, 0.07, 3.95], [0.05 - FLANK_X, y, 0.325]);
  }
  addBox(truck, trimMatte, [0.92 * WIDTH, 0.14, 0.1], [0, 0.62, REAR_Z - 0.2]);
  addBoxPair(truck, trimMatte, [0.06, 0.3, 0.06], [0.3 * WIDTH, 0.82, REAR_Z - 0.22]);
  // Each flap hangs 0.25 behind a tyre: the front one ends at -3.6, the last one at 4.6.
  for (const z of [-3.35, REAR_Z - 0.45]) addBoxPair(truck, rubber, [0.42, 0.55, 0.03], [WHEEL.x, 0.42, z]);
  for (const z of WHEEL.axlesZ) {
    for (const side of SIDES) {
      const wheel = trafficWheel(WHEEL.radius, WHEEL.width, 'steel', side);
      wheel.position.set(side * WHEEL.x, WHEEL.radius, z);
      truck.add(wheel);
    }
  }
}

function addCargoBox(truck: Group): void {
  const { y, z, length } = CARGO;
  addBox(truck, colorPaintMat(CARGO.paint), CARGO_SIZE, [0, y, z]);
  for (let rib = 0; rib < 9; rib++) {
    addBoxPair(truck, chrome, [0.03, 2.8, 0.06], [1.265, y, REAR_Z - 0.3 - (rib * length) / 9]);
  }
  addBox(truck, trimMatte, [0.03, 2.8, 0.02], [0, y, 5.306]);
  for (const rod of [0.25, 0.75]) addBoxPair(truck, chrome, [0.035, 2.6, 0.04], [rod * FLANK_X, y, 5.316]);
  // The posts and rails reach x = 1.285 and so frame the ribs, which end at 1.28.
  for (const postZ of [-2.6, REAR_Z - 0.05]) addBoxPair(truck, truckFrameMat, [0.1, 2.94, 0.1], [1.235, y, postZ]);
  for (const railY of [3.6, 0.7]) addBoxPair(truck, truckFrameMat, [0.09, 0.1, 7.97], [1.24, railY, z]);
  for (const railZ of [-2.63, REAR_Z - 0.02]) addBox(truck, truckFrameMat, [2.57, 0.1, 0.09], [0, 3.6, railZ]);
  // At 1.255 the livery clears the wall at 1.25, while the ribs still stand out through it.
  addFlankPlanes(truck, truckLiveryMat(), 7.35, 2.3, [1.255, 2.2, z]);
  // On the door and not under it, where the box would hide it.
  addPlate(truck, 0.97, 5.33);
}

/** Red and white reflective tape, beginning with red, along the edges that other drivers must see. */
function addTape(truck: Group): void {
  // Lays one row of tape: even segments are red, odd ones white. `turn` makes the plane face
  // outward, and `at` gives the centre of each segment.
  const strip = (count: number, width: number, height: number, turn: number, at: (segment: number) => Corner) => {
    // One plane serves the whole row, so a segment's position must not be written into it.
    const plane = new PlaneGeometry(width, height).rotateY(turn);
    for (let k = 0; k < count; k++) addPart(truck, k % 2 ? truckWhiteTapeMat : truckRedTapeMat, plane, at(k));
  };
  const doorZ = 5.314;
  const rearPitch = 2.35 / 8;
  const sidePitch = CARGO.length / 12;
  const guardPitch = (0.9 * WIDTH) / 6;
  // Subtracting half of (count - 1) centres the row: the 8 segments have their middles from -1.028
  // to 1.028.
  strip(8, rearPitch, 0.08, 0, (k) => [rearPitch * (k - 3.5), 0.77, doorZ]);
  // The guard bar's rear face is at 5.15, so this tape clears it by 0.005.
  strip(6, guardPitch, 0.1, 0, (k) => [guardPitch * (k - 2.5), 0.62, REAR_Z - 0.145]);
  for (const side of SIDES) {
    strip(6, 0.08, 0.38, 0, (k) => [side * (FLANK_X - 0.06), 1.07 + 0.4 * k, doorZ]);
    // Starts at the doors and runs forward. The factor 0.96 leaves a small gap between segments,
    // and the sign of `side` turns each row away from the box.
    strip(12, 0.96 * sidePitch, 0.07, (side * Math.PI) / 2, (k) => [
      side * 1.255,
      0.77,
      REAR_Z - sidePitch * (k + 0.5),
    ]);
  }
}

function addFrontLamps(truck: Group): void {
  const z = CAB.faceZ - 0.01;
  for (const side of SIDES) addLampHousing(truck, 0.36, 0.16, [side * 0.36 * WIDTH, 1.1, z]);
  addBoxPair(truck, headLightMat, [0.36, 0.16, LENS_DEPTH], [0.36 * WIDTH, 1.1, z]);
  addPair(truck, headLightMat, lengthwiseCylinder(0.07, 0.07, 0.04, 12), [0.33 * WIDTH, 0.78, CAB.faceZ - 0.16]);
  // The outer edge, 1.105 + 0.12, is flush with the flank.
  addBlinkers(truck, [0.24, 0.13, 0.06], [FLANK_X - 0.12, 1.1, z]);
}

function addMarkerLamps(truck: Group): void {
  addBoxPair(truck, markerLampMat, [0.06, 0.08, 0.06], [FLANK_X - 0.05, 3.66, -2.59]);
  for (let lamp = 0; lamp < 5; lamp++) {
    addBox(truck, markerLampMat, [0.1, 0.05, 0.06], [0.32 * (lamp - 2), 2.93, CAB.faceZ + 0.2]);
    // The step is (7.95 - 2 * 0.4) / 4 = 1.7875, so the first and last lamps are 0.4 from the ends
    // of the box. A different box length or lamp count needs a new step.
    addBoxPair(truck, markerLampMat, [0.03, 0.06, 0.1], [1.28, 0.71, REAR_Z - 0.4 - 1.7875 * lamp]);
  }
}

function addRearLamps(truck: Group): void {
  // The lamps come from the same table that the far model gets, so the two stay alike; only their
  // z differs.
  const { y, boxes } = TAIL_LAMPS;
  const lensZ = 5.322;
  for (const [x, , w, h] of boxes) {
    for (const side of SIDES) addLampHousing(truck, w, h, [side * x, y, lensZ - 0.01]);
    addBoxPair(truck, tailMat, [w, h, LENS_DEPTH], [x, y, lensZ]);
  }
  addTailGlow(truck, WIDTH, y, REAR_Z);
  addBlinkers(truck, [0.24, 0.13, 0.06], [0.38 * WIDTH, 0.77, lensZ], 1.1);
}

function farParts(): FarPart[] {
  // The far wheels are plain boxes, 0.85 long where the tyre's diameter is 1.
  const wheelSize: Size = [WHEEL.width, 2 * WHEEL.radius, 1.7 * WHEEL.radius];
  const wheels = WHEEL.axlesZ.flatMap((z) =>
    SIDES.map((side) => placedBox(wheelSize, [side * WHEEL.x, WHEEL.radius, z])),
  );
  // The cab box spans the heights of the cab outline, 0.62 to 2.85. The six wheels are joined into
  // one shape.
  return [
    [placedBox([WIDTH, 2.23, 2.4], [0, 1.735, CAB.z]), paintSlotMat],
    [placedBox(CARGO_SIZE, [0, CARGO.y, CARGO.z]), colorPaintMat(CARGO.paint)],
    [joinShapes(wheels), CAR_MATS.darkLite],
  ];
}

export function buildTruck(): TrafficTemplate {
  const truck = new Group();
  addCab(truck);
  addExhaust(truck);
  addChassis(truck);
  addCargoBox(truck);
  addTape(truck);
  addFrontLamps(truck);
  addMarkerLamps(truck);
  addRearLamps(truck);
  addBlobShadow(truck, 1.5 * WIDTH, 1.25 * LENGTH);
  // Has to follow every adder, since a part added later would miss this step.
  liteAndMerge(truck);
  addTrafficLod(truck, farParts(), TAIL_LAMPS);
  // These are the nominal body measurements: the mirrors reach x = 1.585 and the cargo box 1.25,
  // both beyond half of this width.
  return { group: truck, length: LENGTH, width: WIDTH };
}
