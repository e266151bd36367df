/** Builds the scene graph, and lends the world and the car what they need of the renderer without knowing it. */
import { carBatcher, trafficBatcher, worldBatcher } from '@/render/batch/gameBatchers';
import { addBatch, batchesPending, batchPlaced } from '@/render/batch/hostedBatches';
import type { MeshBatcher } from '@/render/batch/MeshBatcher';
import { parallelShaders, prepareNow, prepareObject } from '@/render/shaderWarmup';
import { cullBehind } from '@/road/world/chunkCulling';
import type { Game } from '../Game';
import { prepareInMenu } from './idleWarmups';

const PREPARE_LIMIT_MS = 3000;

/** What draws many things in few calls. */
export class Batches {
  readonly traffic: MeshBatcher;
  readonly world: MeshBatcher;
  readonly cars: MeshBatcher;

  constructor({ traffic, world, player }: Game) {
    const detailedCars = [player.root];
    this.traffic = trafficBatcher(traffic.group);
    this.world = worldBatcher(world.group, () => world.offset);
    this.cars = carBatcher(() => detailedCars);
  }
}

export function wireScene(game: Game): void {
  const { scene, renderer, batches } = game;
  game.player.root.add(game.vitrine.group);
  scene.add(game.env.group, game.world.group, game.traffic.group, game.player.root);
  for (const batcher of [batches.traffic, batches.world, batches.cars]) addBatch(renderer, batcher);
  hookWorld(game);
  hookPlayer(game);
}

function hookWorld(game: Game): void {
  const { world, renderer } = game;
  renderer.beforeMatrices = (camera) => cullBehind(world, camera);
  Object.assign(world.hooks, {
    uploadTexture: (texture) => renderer.renderer.initTexture(texture),
    warmPending: () => batchesPending(renderer),
    drawnFrames: () => renderer.drawn,
    warmPlaced: (mesh) => batchPlaced(renderer, mesh),
    inMenu: () => game.state === 'menu',
    prepareLoose: (object) =>
      game.state === 'countdown' ? prepareObject(renderer, object, PREPARE_LIMIT_MS, 1) : prepareInMenu(game, object),
  } satisfies typeof world.hooks);
}

function hookPlayer(game: Game): void {
  const { player, renderer, warm } = game;
  player.slot.prepare = async (object) => {
    // The menu stands empty until the first car is in: better to block once than to compile it in idle slices.
    const awaited = !warm.firstCarIn && game.state === 'menu' && !parallelShaders(renderer);
    if (awaited) prepareNow(renderer, object);
    else await prepareObject(renderer, object, PREPARE_LIMIT_MS, 0);
  };
  player.raceCopy.raceHold = (group) => !warm.raceCarWarmed.has(group);
  void player.slot.ready.then(() => {
    warm.firstCarIn = true;
  });
}
