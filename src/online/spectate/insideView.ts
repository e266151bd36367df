/** The watched car from a seat in it, as soon as its cabin has been built. Until then, and in a crash, it is seen from behind. */
import { clamp, damp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { setCrash } from '@/player/camera/CameraRig';
import { setCabin as muffle } from '@/sound/world/muffleStage';
import type { RemoteCar } from '../cars/RemoteCar';
import { findRemote } from '../cars/remoteStates';

/** The sway at which its steering wheel is taken to be at the stop, in radians. */
const FULL_STEER = { sway: 0.1, rate: 10 } as const;

/** In every step of a match, once the other cars stand where they are drawn. */
export function specCaronaFrame(game: Game): void {
  const { cockpit, spectate, state, remotes, online } = game;
  if (!cockpit || state === 'paused') return;
  const sits = state === 'spectating' && spectate.specCam === 'carona';
  const car = sits ? findRemote(remotes, remotes.watchId) : null;
  if (!car) {
    endInside(game);
    return;
  }
  // The quick model is a closed block, with no room for a cabin.
  const isOpen = car.st === 'run' && !car.pending;
  const isReady = cockpit.spectate(targetOf(game, car), online.match?.rk !== undefined) && isOpen;
  if (isReady) sitDown(game);
  else if (spectate.specInsideNow) spectate.specInsideNow = spectate.specCamOn = false;
}

function targetOf({ spectate, tick }: Game, car: RemoteCar) {
  const { id, name, look, group: root, model, showV: speed, boosting, exhaust } = car;
  const sway = clamp(-root.rotation.y / FULL_STEER.sway, -1, 1);
  spectate.specSteer = damp(spectate.specSteer, sway, FULL_STEER.rate, tick.dt);
  spectate.specTgt ??= { id, name, look, root, model, speed, boosting, steer: 0, exhaust };
  const target = spectate.specTgt;
  target.id = id;
  target.name = name;
  target.look = look;
  target.root = root;
  target.model = model;
  target.speed = speed;
  target.boosting = boosting;
  target.steer = spectate.specSteer;
  target.exhaust = exhaust;
  return target;
}

function sitDown({ spectate, rig, audio, settings }: Game): void {
  spectate.specInsideNow = spectate.specCamOn = true;
  muffle(audio, settings.cabinMuffle);
  rig.override = null;
  setCrash(rig, null);
}

/** Another camera, another car, or the end of watching. The cabin goes, and the car is whole again. */
export function endInside({ cockpit, spectate }: Game): void {
  if (spectate.specInsideNow) spectate.specInsideNow = spectate.specCamOn = false;
  if (!spectate.specTgt) return;
  spectate.specTgt = null;
  cockpit?.spectate(null);
}
