/**
 * The scene's first draws, long before it is seen: its shaders are compiled, and then it stands for a few frames before
 * the camera, as small as a grain of sand.
 */
import type { Object3D, PerspectiveCamera } from 'three';
import { fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { E5_RUN } from '../event500Records';
import type { Evento500Scene } from './Evento500Scene';
import { E5_SCENE } from './goldShapes';
import { setBannerText } from './overlay';
import { lookThrough } from './placement';

const GRAIN = { scale: 0.0001, aheadM: 30, frames: 4 } as const;

/** Compiles an object's shaders, and may take its time. */
export type Prepare = (object: Object3D) => Promise<void>;

export class WarmUp {
  warmBusy = false;
  warmDone = false;
  /** Frames that are still to be drawn, once the shaders exist. */
  warmFrames = 0;
  restoreWarm: (() => void) | null = null;
}

export function startWarm(scene: Evento500Scene, prepare: Prepare): void {
  const { warm, phase } = scene;
  if (warm.warmBusy || warm.warmDone || phase !== 'off') return;
  warm.warmBusy = true;
  warm.restoreWarm = showAsGrain(scene);
  // The formatter and the font's letters, too, cost the most at their first use.
  setBannerText(scene.overlay, tr('e5.banner', { n: fmtInt(E5_RUN.toM) }));
  void compile(scene, prepare);
}

/** Answers how everything is put back. */
function showAsGrain({ rock: { root }, night: { atmo }, particles: { debris } }: Evento500Scene): () => void {
  const hidden: Object3D[] = [];
  for (const group of [root, atmo]) {
    group.traverse((object) => {
      if (!object.visible) hidden.push(object);
    });
    group.scale.setScalar(GRAIN.scale);
  }
  for (const object of hidden) object.visible = true;
  debris.count = 1;
  return () => {
    for (const object of hidden) object.visible = false;
    debris.count = 0;
    root.scale.setScalar(E5_SCENE.scale);
    atmo.scale.setScalar(1);
  };
}

async function compile({ warm, rock, night }: Evento500Scene, prepare: Prepare): Promise<void> {
  for (const group of [rock.root, night.atmo]) {
    // What could not be prepared is compiled by the frames that follow.
    await prepare(group).catch(() => {});
  }
  warm.warmFrames = GRAIN.frames;
}

/** Answers whether the warm-up is still going on. An event that begins meanwhile waits for it. */
export function warmStep(scene: Evento500Scene, camera: PerspectiveCamera): boolean {
  const { warm, eye, heading, rock, night } = scene;
  if (!warm.warmBusy) return false;
  lookThrough(scene, camera);
  for (const { position } of [rock.root, night.atmo]) {
    position.set(eye.x + GRAIN.aheadM * Math.sin(heading), eye.y, eye.z - GRAIN.aheadM * Math.cos(heading));
  }
  if (warm.warmFrames === 0 || --warm.warmFrames > 0) return true;
  warm.restoreWarm?.();
  warm.restoreWarm = null;
  warm.warmBusy = false;
  warm.warmDone = true;
  return false;
}
