/**
 * Decides which cars are see-through: those that overlap the player's, as cars online may, and the one right behind
 * it that the camera looks through.
 */
import { approach } from '@/base/maths';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import type { RemoteCar } from '../RemoteCar';
import type { RemoteCars } from '../RemoteCars';
import { OPAQUE, setBatchedFadeStep, syncFadedMaterials } from './fadedMaterials';
import { wearStep } from './seeThrough';
import { warmFade } from './warmFades';

const PLAYER = { width: 1.9, length: 4.6 } as const;
/** A faded car stays so a little longer, or one at the limit would flicker. */
const MARGIN_M = { clear: 0.2, faded: 0.6 } as const;
const SECONDS = { transition: 0.15, renew: 0.5, betweenPrunes: 2 } as const;
const LEAST_CHANGE = 0.25;

export class FadeState {
  /** Cars in the way fade at all; and the step at which they come to rest. */
  active = false;
  restStep: number = OPAQUE;
  /** In this frame a car has begun to compile its materials. */
  isTaken = false;
  /** Some car was faded in the last frame. */
  any = false;
  pruneIn: number = SECONDS.betweenPrunes;
}

/** Before the cars of a frame. While the player watches somebody, nobody is in the way. */
export function beginFades({ fades, fadeLevel, watchId }: RemoteCars): void {
  fades.active = fadeLevel < 1 && watchId === null;
  fades.restStep = Math.max(1, Math.round(fadeLevel * OPAQUE));
  fades.isTaken = false;
  if (fades.active) setBatchedFadeStep(fades.restStep);
}

/** For every drawn car, once it is placed. Answers whether it is see-through. */
export function fadeCar(remotes: RemoteCars, car: RemoteCar, dt: number): boolean {
  const { fades, fadeLevel, rc } = remotes;
  const { fade } = car;
  fade.isIn = fades.active && isInTheWay(remotes, car);
  // Asked of every car, so that its materials are ready by the time that it comes close.
  const mayFade = fades.active && (warmFade(remotes, car) || fade.step < OPAQUE);
  const target = fade.isIn && mayFade ? fadeLevel : 1;
  const pace = Math.max(LEAST_CHANGE, 1 - fadeLevel) / SECONDS.transition;
  fade.level = trafficTierLow() ? target : approach(fade.level, target, pace * dt);

  const step = Math.max(1, Math.round(fade.level * OPAQUE));
  const isStale = step < OPAQUE && rc.t - fade.wornAt > SECONDS.renew;
  if (step !== fade.step || isStale) wearStep(car, step, rc.t);
  return step < OPAQUE;
}

export function endFades({ fades }: RemoteCars, dt: number, any: boolean): void {
  if (any || fades.any) {
    fades.pruneIn -= dt;
    syncFadedMaterials(performance.now() / 1000, fades.pruneIn <= 0);
    if (fades.pruneIn <= 0) fades.pruneIn = SECONDS.betweenPrunes;
  }
  fades.any = any;
}

function isInTheWay({ myX, camera }: RemoteCars, { fade, group: { position }, model }: RemoteCar): boolean {
  const margin = fade.isIn ? MARGIN_M.faded : MARGIN_M.clear;
  if (Math.abs(position.x - myX) >= (model.width + PLAYER.width) / 2 + margin) return false;
  if (Math.abs(position.z) < (model.length + PLAYER.length) / 2 + margin) return true;
  return position.z > 0 && camera !== null && position.z - model.length / 2 < camera.position.z;
}
