// Models the prizes and what they come in, and writes the file that the game's stages fetch.
// Run with `npx tsx scripts/models/prizes.ts`.
import { writeModels } from './bench/writeModels';
import { cube, gift, parcel, pedestal } from './prizes/boxes';
import { coin, gem } from './prizes/money';
import { safes } from './prizes/safes';

const flying = [coin(), gem()].map((model) => ({ model, light: null }));
const standing = [pedestal(), ...safes(), gift(), parcel(), cube()].map((model) => ({ model, onFloor: true }));
await writeModels('src/scenery/stages/premios.glb', [...flying, ...standing]);
