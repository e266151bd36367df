/** The compilation of the whole scene at once: at the start, and again after a change of tier. */
import { Light, type Object3D } from 'three';
import { sleep } from '@/base/frames';
import { prewarmAsync } from '@/render/warmup/shaderWarmup';
import { drawAhead } from '../frame/coveredScene';
import type { Game } from '../Game';
import { warmGroupOfParts } from './warmParts';

const PATIENCE_MS = 6000;

/** Compiles everything that a race can show, whether it is visible now or not. */
export async function prewarm(game: Game): Promise<void> {
  const { scene, renderer, garage } = game;
  await sleep(0);
  const parts = warmGroupOfParts();
  await sleep(0);
  scene.add(parts);
  const hidden: Object3D[] = [];
  // A light that is off must stay off: the number of lights is part of every program.
  const isLight = (object: Object3D) => object instanceof Light || object === garage.lamps.group;
  scene.traverse((object) => !object.visible && !isLight(object) && hidden.push(object));
  for (const object of hidden) object.visible = true;

  try {
    await prewarmAsync(renderer, scene, PATIENCE_MS);
    drawAhead(game);
  } finally {
    for (const object of hidden) object.visible = false;
    scene.remove(parts);
  }
}
