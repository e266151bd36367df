/** How much of a remote car is drawn: its level of detail, its stand-in from afar, and what only shows from near. */
import { screenScaleAt, setModelLod } from '@/cars/build/carLod';
import { livery } from '@/cars/build/liveryLoader';
import { laserLod } from '@/cars/effects/laserBeam';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import { a11yState } from '@/shell/a11y/a11yState';
import type { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';

const NEAREST_M = 0.5;
/** The stand-in takes over beyond `on`, and the full car returns within `off`. */
const STAND_IN_M = { lite: { on: 30, off: 20 }, low: { on: 40, off: 34 } } as const;
const LASER_LITE_M = 15;
const TOW_M = { full: 55, low: 28 } as const;
/** A sideways lean of the car by so much steers its strap all the way. */
const FULL_STEER_RAD = 0.12;

export function chooseDetail(remotes: RemoteCars, car: RemoteCar, dt: number): void {
  const { lite, watchId } = remotes;
  const { model, group } = car;
  const isWatched = car.id === watchId;
  const isSparing = lite || trafficTierLow();
  const distanceM = Math.abs(group.position.z);
  chooseStandIn(car, isSparing && !isWatched, lite, distanceM);
  setModelLod(model, isWatched ? Infinity : screenWidth(remotes, car));
  const isFar = model.far?.on === true;
  laserLod(model.laser, lite && !isWatched && distanceM > LASER_LITE_M ? Infinity : distanceM, isSparing, isFar);
  hangStrap(car, isWatched || distanceM < (isSparing ? TOW_M.low : TOW_M.full), dt);
}

/** In page pixels. */
function screenWidth({ camera, viewportHeight }: RemoteCars, { group, model }: RemoteCar): number {
  return camera ? model.width * viewportHeight * screenScaleAt(camera, group.position, NEAREST_M) : Infinity;
}

function chooseStandIn({ standIn, model }: RemoteCar, allowed: boolean, lite: boolean, distanceM: number): void {
  if (!standIn) return;
  const { on, off } = lite ? STAND_IN_M.lite : STAND_IN_M.low;
  standIn.group.visible = allowed && distanceM > (standIn.group.visible ? off : on);
  model.group.visible = !standIn.group.visible;
}

function hangStrap({ look, model, pending, group, showV }: RemoteCar, isNear: boolean, dt: number): void {
  const straps = livery.module;
  if (!straps || !look.ts || pending) return;
  // As it was built: a strap of another detail would be a new one, and compile as it is drawn.
  const strap = straps.ensureTowStrap(model, look.ts, trafficTierLow());
  if (!strap) return;
  const isShown = isNear && model.group.visible && !model.far?.on;
  straps.showTowStrap(strap, isShown);
  const steer = Math.max(-1, Math.min(1, -group.rotation.y / FULL_STEER_RAD));
  if (isShown) straps.animateTowStrap(strap, dt, showV, steer, a11yState.reduceMotion || a11yState.photo);
}
