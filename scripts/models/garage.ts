// Models the shop's showroom and what stands in it, bakes its light into vertex colours and writes the file that the
// game's stages fetch. Run with `npx tsx scripts/models/garage.ts`.
import type { Vector3 } from 'three';
import { Model } from './bench/Model';
import { writeModels } from './bench/writeModels';
import { addBays } from './garage/bays';
import { coveredCar } from './garage/coveredCar';
import { addHall, lightHall } from './garage/hall';
import { lift, memberSign, pallet, toolWall, turntable } from './garage/stands';

const hall = new Model('garagem');
addHall(hall);
addBays(hall);

/** The camera stays in the open half of the hall, above the floor. */
const isUnseen = (middle: Vector3, normal: Vector3) => normal.z < -0.3 || (normal.y < -0.9 && middle.y < 0.3);

const standing = [turntable(), coveredCar(), lift(), toolWall(), pallet(), memberSign()];
await writeModels('src/scenery/stages/garagem.glb', [
  { model: hall, light: lightHall(hall.fixedPieces()), isUnseen },
  ...standing.map((model) => ({ model, onFloor: true })),
]);
