// Models the containers that are won in races, the hall in which they are opened and a bay of it, and writes the file
// that the game's stages fetch. Run with `npx tsx scripts/models/containers.ts`.
import { writeModels } from './bench/writeModels';
import { backpack } from './containers/backpack';
import { badge } from './containers/badge';
import { bay } from './containers/bay';
import { crate } from './containers/crate';
import { freight } from './containers/freight';
import { isUnseenInHall, lightWarehouse, warehouse } from './containers/warehouse';
import { coin } from './prizes/money';

const hall = warehouse();
const standing = [bay(), backpack(), crate(), ...freight()].map((model) => ({ model, onFloor: true }));
await writeModels('src/scenery/stages/containers.glb', [
  { model: hall, light: lightWarehouse(hall.fixedPieces()), isUnseen: isUnseenInHall },
  ...standing,
  { model: coin(), light: null },
  { model: badge() },
]);
