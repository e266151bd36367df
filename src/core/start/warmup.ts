/** From a constructed game to a running menu: the first frame is shown only when its shaders are compiled. */

import { type Group, Light, type Object3D } from 'three';
import { bootMark } from '@/base/perfLog';
import { warmGateStart } from '@/base/warmGate';
import { setBuildPace } from '@/player/carModelSlot';
import { renderFrame } from '@/render/GameRenderer';
import { parallelShaders, prepareObject, prewarmAsync, touchPrograms, warmDraw } from '@/render/shaderWarmup';
import { settledWithin } from '@/render/timeLimit';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { startFrames } from '../frame/frameLoop';
import type { Game } from '../Game';
import { step } from '../step/step';
import { startBootWarm } from './bootWarm';
import { batchesReady, startIdleWarmups } from './idleWarmups';
import { warmGroupOfParts } from './warmParts';

/** The longest that the boot screen waits for each. */
const PATIENCE_MS = { car: 300, carShaders: 2500, scene: 6000 } as const;

export class WarmState {
  /** The environment map has been baked. */
  envReady: Promise<void> = Promise.resolve();
  firstCarIn = false;
  /** When the frame loop started. */
  bootAt = 0;
  /** The road of the next solo run, generated in idle time. */
  nextSolo: RouteGenerator | null = null;
  /** The race copies of the player's car whose shaders are compiled. */
  readonly raceCarWarmed = new WeakSet<Group>();
  raceCarWarmBusy = false;
  /** The helicopter's module is on its way. */
  heliLoading = false;
  /** The look whose lite materials are compiled. */
  liteSampleKey = '';
  liteSampleBusy = false;
}

export async function warmup(game: Game): Promise<void> {
  const { player, renderer } = game;
  void player.slot.ready.then(() => bootMark('carro'));
  await game.warm.envReady;
  bootMark('reflexos');

  // Without parallel compilation the whole scene would hold the boot screen for long: idle time does the rest.
  const slow = !parallelShaders(renderer);
  if (!slow) await prewarm(game);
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

/** Compiles everything that a race can show, whether it is visible now or not. */
export async function prewarm({ scene, renderer }: Game): Promise<void> {
  const parts = warmGroupOfParts();
  scene.add(parts);
  const hidden: Object3D[] = [];
  // A light that is off must stay off: the number of lights is part of every program.
  scene.traverse((object) => !object.visible && !(object instanceof Light) && hidden.push(object));
  for (const object of hidden) object.visible = true;

  try {
    await prewarmAsync(renderer, scene, PATIENCE_MS.scene);
    bootMark('shaders-cena');
    warmDraw(renderer, scene);
  } finally {
    for (const object of hidden) object.visible = false;
    scene.remove(parts);
  }
}

async function drawFirstFrame(game: Game, slow: boolean): Promise<void> {
  try {
    step(game, 0);
    if (slow) await batchesReady(game);
    renderFrame(game.renderer);
  } catch (error) {
    console.warn('[1o-quadro]', error);
  }
}

/** Called once, after `warmup`. */
export function start(game: Game): void {
  game.warm.bootAt = performance.now();
  warmGateStart();
  setBuildPace(game.player, true);
  startFrames(game);
  startIdleWarmups(game);
}
