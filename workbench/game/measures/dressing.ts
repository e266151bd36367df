// What a car costs that wears everything: factory kit, stripes, stickers and tow straps.
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { loadLookModules } from '@/cars/build/lookModules';
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { openGarage } from '@/garage/garageEntry';
import { flushLook, setLook } from '@/player/model/carModelSlot';
import { compactBatches } from '@/render/batch/hostedBatches';
import type { SceneParams } from '../../scene';
import type { Drive } from '../Drive';
import { dressedLook } from './dressedLook';
import { MENU_WARM_S, shaderTour } from './measurements';

/** In a race only an owned strap is shown. */
const OWNED = ['tow:red'];
/** Both counts end on the same model in the same kit. */
const CHANGES = { settling: 36, counted: 108 } as const;
/** The warm-up's batches are given back a few at a time, which would hide a leak of the same size. */
const SAMPLES_GONE_S = 12;

async function wear(drive: Drive, look: CarLook): Promise<void> {
  const { player } = drive.game;
  await loadLookModules(look);
  replaceLook(drive.game.look, look);
  setLook(player, look);
  flushLook(player);
  const stickers = player.model?.decals;
  if (!stickers) throw new Error('The car wears no stickers.');
  await drive.clock.runUntil(stickers.ready);
  await drive.frame(true);
}

/** The shader tour in a dressed car, and the draws that its stripes take. */
export async function dressedShaders(drive: Drive, params: SceneParams) {
  const { account, player } = drive.game;
  Object.defineProperty(account, 'owned', { value: OWNED });
  await wear(drive, dressedLook(0));
  const { late } = await shaderTour(drive, params);
  const stripes = player.model?.faixas?.mesh;
  if (!stripes?.visible || !player.root.getObjectByName('towstrap')) throw new Error('The car raced undressed.');
  return { late, stripeDraws: stripes.geometry.groups.length };
}

/** What the GPU holds once the caches have filled, and again a hundred changes later. */
export async function resourcesOverDressing(drive: Drive) {
  const { game } = drive;
  let worn = 0;
  const heldAfter = async (changes: number) => {
    for (let change = 0; change < changes; change++) await wear(drive, dressedLook(worn++));
    finishAllJobs();
    return { ...game.renderer.renderer.info.memory };
  };
  drive.stopRoad();
  await drive.advance(MENU_WARM_S);
  await drive.clock.runUntil(openGarage(game));
  await drive.draw();
  await drive.play(SAMPLES_GONE_S);
  await heldAfter(CHANGES.settling);
  compactBatches(game.renderer);
  return { before: await heldAfter(CHANGES.settling), after: await heldAfter(CHANGES.counted) };
}
