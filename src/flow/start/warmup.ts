/** From a constructed game to a running menu: the first frame is shown only when its shaders are compiled. */
import { warmGateStart } from '@/base/loading/warmGate';
import { bootMark } from '@/base/perfLog';
import type { Game } from '@/core/Game';
import { startBootWarm } from '@/core/start/bootWarm';
import { firstFrameReady, startIdleWarmups } from '@/core/start/idleWarmups';
import { prewarm } from '@/core/start/prewarm';
import { pickLobby } from '@/lobby/scenes/sceneSwitch';
import { setBuildPace } from '@/player/model/carModelSlot';
import { renderFrame } from '@/render/GameRenderer';
import { parallelShaders, prepareObject, touchPrograms } from '@/render/warmup/shaderWarmup';
import { settledWithin } from '@/render/warmup/timeLimit';
import { startFrames } from '../frame/frameLoop';
import { step } from '../step/step';
import {
  warmCareer,
  warmGarage,
  warmLive,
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
  // The bar counts these three also where the scene was left out.
  bootMark('shaders-cena');
  bootMark('desenho-teste');
  bootMark('shaders');

  await settledWithin(player.slot.ready, PATIENCE_MS.car);
  if (!player.slot.building) await prepareObject(renderer, player.root, PATIENCE_MS.carShaders);
  bootMark('carro-shaders');

  await drawFirstFrame(game, slow);
  bootMark('1o-quadro');
  touchPrograms(renderer);
  bootMark('programas');
  if (slow) startBootWarm(game);
}

async function drawFirstFrame(game: Game, slow: boolean): Promise<void> {
  try {
    step(game, 0);
    if (slow) await firstFrameReady(game);
    renderFrame(game.renderer);
  } catch (error) {
    console.warn('[1o-quadro]', error);
  }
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
  warmLive(game);
  warmCareer(game);
  warmPass(game);
  warmPeople(game);
  warmRoadmap(game);
  warmOffers(game);
  warmShowroom(game);
}
