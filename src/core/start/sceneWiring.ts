/** Builds the scene graph, and lends the world and the car what they need of the renderer without knowing it. */
import type { Object3D } from 'three';
import { setDecalPrepare } from '@/cars/decals/decalPrepare';
import { isMicroShown } from '@/player/model/raceCopy';
import { carBatcher, trafficBatcher, worldBatcher } from '@/render/batch/gameBatchers';
import { addBatch, batchesPending, batchPlaced } from '@/render/batch/hostedBatches';
import type { MeshBatcher } from '@/render/batch/MeshBatcher';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { cullBehind } from '@/road/world/chunkCulling';
import { showsLite } from '@/traffic/rivals/rivalDetail';
import { wireEffects } from '../effects/RaceEffects';
import type { Game } from '../Game';
import { prepareBetweenRuns } from '../race/chaseAndRivals';
import { preparePlayerCar } from './bootWarm';
import { prepareRemoteCar, warmCarGroup } from './carWarmup';
import { prepareInMenu } from './idleWarmups';

const PREPARE_LIMIT_MS = 3000;

/** What draws many things in few calls. */
export class Batches {
  readonly traffic: MeshBatcher;
  readonly world: MeshBatcher;
  readonly cars: MeshBatcher;

  /**
   * The traffic and the world must exist by now, since their groups are read here. The rivals,
   * remotes and career run are read only when a batcher asks for its cars.
   */
  constructor(game: Game) {
    const { traffic, world } = game;
    this.traffic = trafficBatcher(traffic.group, carsOnTheRoad(game, true));
    this.world = worldBatcher(world.group, () => world.offset);
    this.cars = carBatcher(carsOnTheRoad(game, false));
  }
}

/** The detailed cars: those in lite materials, which are drawn with the traffic, or all others. */
function carsOnTheRoad(game: Game, lite: boolean): () => Object3D[] {
  // One array for each batcher, filled again from index 0 at every call and then cut to length,
  // which spares an allocation. After a call with five cars, one with three overwrites the first
  // three and drops the other two. The caller gets the same array each time, so a list kept from
  // an earlier call changes under it.
  const cars: Object3D[] = [];
  return () => {
    const { player, rivals, remotes, careerRun } = game;
    let count = 0;
    // Comparing with `lite` puts a car into exactly one of the two lists, so it moves to the other
    // batcher as soon as its materials change, and is not collected twice.
    if (isMicroShown(player) === lite) cars[count++] = player.root;
    if (rivals.group.visible) {
      for (const rival of rivals.active) if (showsLite(rival) === lite) cars[count++] = rival.group;
    }
    for (const car of remotes.cars) if (car.lite === lite) cars[count++] = car.group;
    // The career opponents go into the full list only; for the lite one this is undefined and the
    // loop ends at once.
    const opponents = lite ? undefined : careerRun.crStart?.run.entradaCars;
    for (let i = 0; opponents && i < opponents.length; i++) cars[count++] = opponents[i].group;
    cars.length = count;
    return cars;
  };
}

export function wireScene(game: Game): void {
  const { scene, renderer, batches } = game;
  // Hangs below the car's root, not in the scene, so it moves with the car.
  game.player.root.add(game.vitrine.group);
  scene.add(
    game.env.group,
    game.world.group,
    game.specials.group,
    game.blitz.group,
    game.traffic.group,
    game.rivals.group,
    game.remotes.group,
    game.player.root,
    game.weather.rain.group,
  );
  wireEffects(game);
  for (const batcher of [batches.traffic, batches.world, batches.cars]) addBatch(renderer, batcher);
  hookWorld(game);
  hookPlayer(game);
  game.blitz.batchParent = game.traffic.group;
  game.traffic.roadblocks = [game.blitz, game.specials.touge.block];
  hookRivals(game);
  hookRemotes(game);
}

function hookRivals(game: Game): void {
  const { rivals } = game;
  // Asked before every turn of the warm-up. Once the menu is left or the showroom opens,
  // warmCarGroup gives up and answers false, so the group does not count as warmed.
  const stillWanted = () => game.state === 'menu' && !game.rig.showroom.on;
  rivals.prepare = (object) => prepareBetweenRuns(game, object);
  rivals.detail.camera = game.rig.camera;
  rivals.detail.warmLite = (group) => warmCarGroup(game, group, { asTraffic: true, stillWanted, level: 1 });
}

function hookRemotes(game: Game): void {
  const { remotes, rig } = game;
  remotes.camera = rig.camera;
  remotes.prepare = (parts, lite) => prepareRemoteCar(game, parts, lite);
}

function hookWorld(game: Game): void {
  const { world, renderer } = game;
  renderer.beforeMatrices = (camera) => cullBehind(world, camera);
  // Fills the existing hooks object instead of replacing it, so code that already holds it sees
  // the functions. `satisfies` checks the literal against the type of the hooks, which
  // Object.assign alone would not do.
  Object.assign(world.hooks, {
    uploadTexture: (texture) => renderer.renderer.initTexture(texture),
    warmPending: () => batchesPending(renderer),
    drawnFrames: () => renderer.drawn,
    warmPlaced: (mesh) => batchPlaced(renderer, mesh),
    inMenu: () => game.state === 'menu',
    prepareLoose: (object) =>
      game.state === 'countdown' ? prepareObject(renderer, object, PREPARE_LIMIT_MS) : prepareInMenu(game, object),
  } satisfies typeof world.hooks);
}

function hookPlayer(game: Game): void {
  const { player, warm } = game;
  player.slot.prepare = (object) => preparePlayerCar(game, object);
  setDecalPrepare((mesh) => prepareObject(game.renderer, mesh, PREPARE_LIMIT_MS, { level: 0 }));
  // Holds a race copy back until warmSpare or warmRaceCarNow has entered it in raceCarWarmed. A
  // warm-up that was given up enters nothing, so the copy stays held until a later attempt
  // completes.
  player.raceCopy.raceHold = (group) => !warm.raceCarWarmed.has(group);
  // Not awaited, so the wiring goes on. Until the flag is set, preparePlayerCar may block to
  // compile the car at once; afterwards it prepares every car frame by frame.
  void player.slot.ready.then(() => {
    warm.firstCarIn = true;
  });
}
