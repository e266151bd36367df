// Models what lies in a car's trunk, and writes the file that the trunk's interior fetches. The trunk has no lamps: the
// light that these things carry in their colours is all that shapes them. Run with `npx tsx scripts/models/trunk.ts`.
import type { Vector3 } from 'three';
import { BakedLight } from './bench/BakedLight';
import type { Model } from './bench/Model';
import { writeModels } from './bench/writeModels';
import { bag, extinguisher, fuelCan, toolBox, warningTriangle } from './trunk/carGear';
import { crate, neonTube, numberPlate, paintCan, partsBox, rim, trophy } from './trunk/collection';
import { key, keyBoard, lamp } from './trunk/onTheWall';

const REACH_M = 0.09;
const AMBIENT = 0.5;

/** Lit from behind the car, where the viewer stands, and from high above. */
function litFromBehind(model: Model, faces: 1 | -1, onFloor: boolean): BakedLight {
  const shapes = model.fixedPieces().map(({ shape }) => shape);
  const light = new BakedLight(shapes, REACH_M, AMBIENT, onFloor);
  light.lamps.push(
    { at: [-0.5, 1.2, 0.5 * faces], colour: 0xfff0dc, power: 1.25 },
    { at: [0.7, 0.5, 1.1 * faces], colour: 0xb9b4ff, power: 0.6 },
  );
  return light;
}

const isUnderneath = (middle: Vector3, normal: Vector3) => normal.y < -0.9 && middle.y < 0.01;
const isBehind = (middle: Vector3, normal: Vector3) => normal.z > 0.9 && middle.z > -0.006;

const things = [
  ...[bag(), fuelCan(), toolBox(), extinguisher(), warningTriangle()],
  ...[rim(), paintCan(), partsBox(), neonTube(), numberPlate(), trophy(), crate()],
];
await writeModels('src/economy/trunk/model/portamalas.glb', [
  ...things.map((model) => ({ model, light: litFromBehind(model, 1, true), isUnseen: isUnderneath })),
  ...[keyBoard(), lamp()].map((model) => ({ model, light: litFromBehind(model, -1, false), isUnseen: isBehind })),
  { model: key(), light: litFromBehind(key(), -1, false) },
]);
