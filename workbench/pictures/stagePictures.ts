// Pictures of what the stages show in 3D, for devices that get a picture instead; and the shop's piles of gems.
import {
  type BufferGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  type Vector3Tuple,
} from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { isGlowMesh, loadModel, meshesOf } from '@/render/stage/modelFiles';
import { PRIZES_MODEL_URL } from '@/scenery/stages/stageOptions';
import { type PictureStudio, wholeView } from './PictureStudio';

const STILL_SIZE = { width: 420, height: 420 };
const PILE_SIZE = { width: 176, height: 176 };
const FROM: Vector3Tuple = [0.42, 0.32, 1];
/** The studio's white light would leave little of the gems' own blue. */
const STONE = new MeshStandardMaterial({
  color: 0x4db4f5,
  vertexColors: true,
  flatShading: true,
  metalness: 0.55,
  roughness: 0.14,
});
const SOLID = new MeshStandardMaterial({ vertexColors: true, flatShading: true, metalness: 0.2, roughness: 0.3 });

/** What lies in each pile; the dearer ones spill out of a safe. */
// biome-ignore format: a table
const PILES = [
  { gems: 3 },
  { gems: 7 },
  { gems: 14 },
  { gems: 26 },
  { gems: 16, safe: 'cofre_p', glow: 0x5fe3ff },
  { gems: 26, safe: 'cofre_g', glow: 0x5fe3ff },
  { gems: 38, safe: 'cofre_l', glow: 0xffb02e },
] as const;
const OPEN_DOOR = -1.95;
const GEM = { scale: 0.62, perPile: 0.075, beforeSafe: 0.3 } as const;

/** A copy of one model of a file, its lamps in the colour. */
export async function stagePiece(url: string, name: string, glow: number): Promise<Object3D> {
  const model = (await loadModel(url)).getObjectByName(name);
  if (!model) throw new Error(`There is no "${name}"`);
  const lamps = new MeshBasicMaterial({ color: glow, vertexColors: true, toneMapped: false });
  for (const mesh of meshesOf(model)) mesh.material = isGlowMesh(mesh) ? lamps : SOLID;
  return model;
}

const prize = (name: string, glow: number) => stagePiece(PRIZES_MODEL_URL, name, glow);

async function safe(name: string, glow: number): Promise<Object3D> {
  const model = await prize(name, glow);
  model.getObjectByName(`${name}_porta`)?.rotation.set(0, OPEN_DOOR, 0);
  return model;
}

const isSafe = (name: string) => name.startsWith('cofre');

async function prizeStill(studio: PictureStudio, name: string, glow: number): Promise<HTMLCanvasElement> {
  const model = await (isSafe(name) ? safe(name, glow) : prize(name, glow));
  return studio.photograph(model, wholeView(model, FROM, STILL_SIZE), STILL_SIZE);
}

/** Gems dropped on a heap: the later ones lie higher and nearer to the middle. */
function heap(shape: BufferGeometry, count: number): Group {
  const random = seededRandom(count);
  const radius = GEM.perPile * Math.sqrt(count);
  const gems = new Group();
  for (let nth = 0; nth < count; nth++) {
    const height = nth / count;
    const reach = radius * (1 - height) ** 0.8 * (0.35 + 0.65 * Math.sqrt(random()));
    const gem = new Mesh(shape, STONE);
    gem.scale.setScalar(GEM.scale);
    gem.position.set(reach * Math.cos(2.4 * nth), 0.05 + 0.85 * radius * height, reach * Math.sin(2.4 * nth));
    gem.rotation.set(1.6 * (random() - 0.5), 6 * random(), 1.6 * (random() - 0.5));
    gems.add(gem);
  }
  return gems;
}

async function gemPile(studio: PictureStudio, tier: number): Promise<HTMLCanvasElement> {
  const pile: { gems: number; safe?: string; glow?: number } = PILES[tier];
  const [stone] = meshesOf(await prize('diamante', 0));
  const scene = new Group().add(heap(stone.geometry, pile.gems));
  if (pile.safe) {
    const box = await safe(pile.safe, pile.glow ?? 0);
    box.position.z = -GEM.beforeSafe - GEM.perPile * Math.sqrt(pile.gems);
    scene.add(box);
  }
  return studio.photograph(scene, wholeView(scene, FROM, PILE_SIZE), PILE_SIZE);
}

type Take = (studio: PictureStudio) => Promise<HTMLCanvasElement>;

/** By the file's path under public/, without its ending. */
export const STAGE_TAKES = new Map<string, Take>([
  ...PILES.map((_, tier): [string, Take] => [`shop/gempack-${tier}`, (studio) => gemPile(studio, tier)]),
  ...['cofre_p', 'cofre_m', 'cofre_g'].map((name): [string, Take] => [
    `loja3d/${name}`,
    (studio) => prizeStill(studio, name, 0x5fe3ff),
  ]),
  ['loja3d/cofre_l', (studio) => prizeStill(studio, 'cofre_l', 0xffb02e)],
  ['loja3d/presente', (studio) => prizeStill(studio, 'presente', 0xffd98a)],
  ['loja3d/cubo', (studio) => prizeStill(studio, 'cubo', 0xb46cff)],
]);
