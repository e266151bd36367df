/** Fetches the pole camera, its code and its model, when the first car that wears one is drawn. */
import type { Object3D } from 'three';
import { LazyModule } from '@/base/loading/LazyModule';
import type { Game } from '@/core/Game';

const RETRY_MS = 30_000;

/** Compiles what it is handed. The game sets it, so that no pole is first compiled while it is seen. */
export const gapcamShaders = { prepare: async (_samples: Object3D): Promise<unknown> => null };

/** Its module is there once the model is, and the shaders are compiled. */
export const gapcam = new LazyModule(async () => {
  const door = await import('./gapcamDoor');
  await door.loadGapcamParts();
  await gapcamShaders.prepare(door.gapcamWarmMeshes());
  return door;
});

let nextTryAt = 0;

/** For every frame in which a car should wear one. A download that has failed is not asked for again at once. */
export function neededGapcam(): typeof gapcam.module {
  if (!gapcam.module && performance.now() >= nextTryAt) {
    nextTryAt = performance.now() + RETRY_MS;
    void gapcam.load();
  }
  return gapcam.module;
}

/** Its lens bends the whole picture, which takes the post effects. */
export function canFisheye({ renderer, graphics }: Game): boolean {
  return renderer.post !== undefined && !graphics.micro;
}
