/** How much of a remote car is drawn: its level of detail, its stand-in from afar, and what only shows from near. */
import type { Object3D } from 'three';
import { screenScaleAt, setModelLod } from '@/cars/build/carLod';
import { livery } from '@/cars/build/liveryLoader';
import { laserLod } from '@/cars/effects/laserBeam';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import { neededGapcam } from '@/cockpit/gapcam/gapcamLoader';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import type { RemoteCars } from '@/online/cars/RemoteCars';
import { isCalm } from '@/shell/a11y/a11yState';

const NEAREST_M = 0.5;
/** The stand-in takes over beyond `on`, and the full car returns within `off`. */
const STAND_IN_M = { lite: { on: 30, off: 20 }, low: { on: 40, off: 34 } } as const;
const LASER_LITE_M = 15;
const TOW_M = { full: 55, low: 28 } as const;
/** The whole pole, and its plain form; in a full room it is soon gone. */
const GAPCAM_M = { whole: 32, plain: 110, lite: 40 } as const;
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
  gapFrame(remotes, car, distanceM, dt);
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
  if (isShown) straps.animateTowStrap(strap, dt, showV, steerOf(group), isCalm());
}

const steerOf = ({ rotation }: Object3D) => Math.max(-1, Math.min(1, -rotation.y / FULL_STEER_RAD));

/** The camera on its pole. One that was downloaded after the car was built is put on now. */
function gapFrame({ lite, watchId }: RemoteCars, car: RemoteCar, distanceM: number, dt: number): void {
  const { look, model, pending, fade, group, showV } = car;
  const poles = look.gc && !pending ? neededGapcam() : null;
  if (!poles || !look.gc) return;
  const isNew = !poles.gapcamOf(model);
  const pole = poles.fitGapcam(model, look.gc, look.gt ?? null);
  if (!pole) return;
  // Its see-through material is not compiled yet.
  if (isNew) fade.warmFor = null;
  const isWatched = car.id === watchId;
  const isHidden = !model.group.visible || model.far?.on || (lite && !isWatched && distanceM > GAPCAM_M.lite);
  if (isHidden || (!isWatched && distanceM >= GAPCAM_M.plain)) poles.setGapcamLod(pole, 2);
  else poles.setGapcamLod(pole, isWatched || distanceM < GAPCAM_M.whole ? 0 : 1);
  if (pole.lod === 2) return;
  poles.swingGapcam(pole, dt, showV, steerOf(group), isCalm());
  if (pole.lod === 0) poles.puffGapcam(pole, dt, true);
}
