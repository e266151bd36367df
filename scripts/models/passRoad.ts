// Models the night road that lies under the season pass: the land, the wall, and what stands at every level. Writes the
// file that the game's stage fetches. Run with `npx tsx scripts/models/passRoad.ts`.
import type { Vector3 } from 'three';
import { BakedLight } from './bench/BakedLight';
import { Model } from './bench/Model';
import { writeModels } from './bench/writeModels';
import { coupe } from './passRoad/coupe';
import { addLand, addWall } from './passRoad/land';
import { billboard, markerPost, moon, panel } from './passRoad/stands';

const SHADE_REACH_M = 2.2;

const land = new Model('mundo');
addLand(land);
const wall = new Model('mureta');
addWall(wall);

const shadeOf = (model: Model) =>
  new BakedLight(
    model.fixedPieces().flatMap(({ shape, surface }) => (surface ? shape : [])),
    SHADE_REACH_M,
  );

/** The road is looked at from its near side, or along it; always from above. */
const isUnseen = (middle: Vector3, normal: Vector3) => normal.y < -0.5 || (normal.z < -0.3 && middle.z < 0);

await writeModels('src/progress/pass/road/estrada.glb', [
  { model: land, light: shadeOf(land), isUnseen },
  { model: wall, light: null },
  { model: billboard() },
  { model: panel() },
  { model: markerPost(), light: null },
  { model: coupe(), onFloor: true },
  { model: moon(), light: null },
]);
