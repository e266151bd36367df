/** Where compiling blocks the page, the boot shows the menu early and leaves most shaders to its idle time. */
import type { Object3D } from 'three';
import { sleep } from '@/base/frames';
import { preparoActive, startPreparo } from '@/render/warmup/preparo';
import {
  compileNow,
  parallelShaders,
  prepareNow,
  prepareObject,
  programCount,
  touchPrograms,
  uploadTextures,
} from '@/render/warmup/shaderWarmup';
import type { Game } from '../Game';
import { warmParts } from './warmParts';

const CAR = { prepareMs: 3000, waitsAtMostMs: 14_000, pollMs: 200 } as const;

export function startBootWarm(game: Game): void {
  const { renderer, scene } = game;
  const { post } = renderer;
  startPreparo({
    scene,
    parts: post ? [...warmParts(), () => post.warmGroup()] : warmParts(),
    compile(object) {
      uploadTextures(renderer, object);
      compileNow(renderer, object);
    },
    touch: (level) => touchPrograms(renderer, Infinity, level),
    ready: () => game.state === 'menu' && !game.garage.garageOpen && !game.graphics.qualitySwitching,
    programs: () => programCount(renderer),
  });
}

/** Completes when the player's car may be shown. */
export async function preparePlayerCar(game: Game, car: Object3D): Promise<void> {
  const { renderer, warm } = game;
  if (warm.firstCarIn || game.state !== 'menu' || parallelShaders(renderer)) {
    return prepareObject(renderer, car, CAR.prepareMs, { level: 0, framewise: true });
  }
  // The menu stands empty until the first car is in: better to block once than to compile it in idle slices.
  prepareNow(renderer, car);
  // It would stutter in between the other shaders, so it arrives when they are done. In the garage they rest.
  const deadline = performance.now() + CAR.waitsAtMostMs;
  const waits = () => preparoActive() && game.state === 'menu' && !game.garage.garageOpen;
  while (waits() && performance.now() < deadline) await sleep(CAR.pollMs);
}
