/** From a constructed game to a running menu: the first frame is shown only when its shaders are compiled. */
import { sleep } from '@/base/frames';
import { warmGateStart } from '@/base/loading/warmGate';
import { bootMark } from '@/base/perfLog';
import type { Game } from '@/core/Game';
import { startBootWarm } from '@/core/start/bootWarm';
import { firstShadersReady, layFirstRoad, openRoadBatches } from '@/core/start/firstFrame';
import { startIdleWarmups } from '@/core/start/idleWarmups';
import { prewarm } from '@/core/start/prewarm';
import { pickLobby } from '@/lobby/scenes/sceneSwitch';
import { setBuildPace } from '@/player/model/carModelSlot';
import { prepareBatches } from '@/render/batch/hostedBatches';
import { renderFrame } from '@/render/GameRenderer';
import { parallelShaders, prepareObject, touchPrograms } from '@/render/warmup/shaderWarmup';
import { settledWithin } from '@/render/warmup/timeLimit';
import { startFrames } from '../frame/frameLoop';
import { step } from '../step/step';
import {
  warmCareer,
  warmGarage,
  warmLookModules,
  warmOffers,
  warmOnline,
  warmPass,
  warmPeople,
  warmRoadmap,
  warmShowroom,
  warmStarter,
} from './idleDownloads';

/** The longest that the boot screen waits for each. */
const PATIENCE_MS = { car: 300, carShaders: 2500 } as const;

/** What could not be prepared is no reason not to start: it stutters once, or its paint reflects nothing. */
const attempted = (work: Promise<void>) => work.catch((error) => console.warn('[aquecimento]', error));

export async function warmup(game: Game): Promise<void> {
  const { player, renderer } = game;
  void player.slot.ready.then(() => bootMark('carro'));
  await attempted(game.warm.envReady);
  bootMark('reflexos');

  // Without parallel compilation the whole scene would hold the boot screen for long: idle time does the rest.
  const slow = !parallelShaders(renderer);
  if (!slow) await attempted(prewarm(game));
  bootMark('shaders-cena');
  await attempted(layFirstRoad(game));
  bootMark('desenho-teste');
  await attempted(fillFirstBatches(game));
  await firstShadersReady(game, slow);
  bootMark('shaders');

  // A body that is still being cut comes later than that.
  if (player.slot.job) await settledWithin(player.slot.ready, PATIENCE_MS.car);
  if (!player.slot.building) await prepareObject(renderer, player.root, PATIENCE_MS.carShaders);
  bootMark('carro-shaders');

  await attempted(drawFirstFrame(game));
  bootMark('1o-quadro');
  touchPrograms(renderer);
  bootMark('programas');
  if (slow) startBootWarm(game);
}

async function fillFirstBatches(game: Game): Promise<void> {
  await sleep(0);
  step(game, 0);
  await sleep(0);
  await openRoadBatches(game);
  prepareBatches(game.renderer);
}

async function drawFirstFrame(game: Game): Promise<void> {
  await sleep(0);
  renderFrame(game.renderer);
  await sleep(0);
}

/** Called once, after `warmup`. */
export function start(game: Game): void {
  game.warm.bootAt = performance.now();
  warmGateStart();
  pickLobby(game);
  setBuildPace(game.player, true);
  startFrames(game);
  startIdleWarmups(game);
  warmStarter(game);
  warmLookModules(game);
  warmGarage();
  warmOnline(game);
  warmCareer(game);
  warmPass(game);
  warmPeople(game);
  warmRoadmap(game);
  warmOffers(game);
  warmShowroom(game);
}
