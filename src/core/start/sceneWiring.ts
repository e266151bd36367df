/** Builds the scene graph, and lends the world and the car what they need of the renderer without knowing it. */

import type { Object3D } from 'three';
import { carBatcher, trafficBatcher, worldBatcher } from '@/render/batch/gameBatchers';
import { addBatch, batchesPending, batchPlaced } from '@/render/batch/hostedBatches';
import type { MeshBatcher } from '@/render/batch/MeshBatcher';
import { prepareObject } from '@/render/shaderWarmup';
import { cullBehind } from '@/road/world/chunkCulling';
import { wireEffects } from '../effects/RaceEffects';
import type { Game } from '../Game';
import { prepareBetweenRuns } from '../race/chaseAndRivals';
import { preparePlayerCar } from './bootWarm';
import { prepareInMenu } from './idleWarmups';

const PREPARE_LIMIT_MS = 3000;

/** What draws many things in few calls. */
export class Batches {
  readonly traffic: MeshBatcher;
  readonly world: MeshBatcher;
  readonly cars: MeshBatcher;

  constructor({ traffic, world, player, rivals }: Game) {
    const detailedCars: Object3D[] = [player.root];
    this.traffic = trafficBatcher(traffic.group);
    this.world = worldBatcher(world.group, () => world.offset);
    this.cars = carBatcher(() => {
      detailedCars.length = 1;
      for (const { group } of rivals.active) detailedCars.push(group);
      return detailedCars;
    });
  }
}

export function wireScene(game: Game): void {
  const { scene, renderer, batches } = game;
  game.player.root.add(game.vitrine.group);
  scene.add(
    game.env.group,
    game.world.group,
    game.specials.group,
    game.blitz.group,
    game.traffic.group,
    game.rivals.group,
    game.player.root,
  );
  wireEffects(game);
  for (const batcher of [batches.traffic, batches.world, batches.cars]) addBatch(renderer, batcher);
  hookWorld(game);
  hookPlayer(game);
  game.blitz.batchParent = game.traffic.group;
  game.rivals.prepare = (object) => prepareBetweenRuns(game, object);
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
  const { player, warm } = game;
  player.slot.prepare = (object) => preparePlayerCar(game, object);
  player.raceCopy.raceHold = (group) => !warm.raceCarWarmed.has(group);
  void player.slot.ready.then(() => {
    warm.firstCarIn = true;
  });
}
