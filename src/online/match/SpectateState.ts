/** Whose car the player watches or rides in, and the camera that follows it. */

import { Vector3 } from 'three';
import type { RideCrew } from './rideCrew';

export type SpecCamera = 'tras' | 'frente' | 'auto' | 'carona' | 'pit' | 'gap';

/** The cinema camera's present shot. */
export class CinemaShot {
  /** Index into the list of shots; −1 starts over. */
  shot = -1;
  /** Seconds left, and seconds gone. */
  t = 0;
  age = 0;
  side = 1;
  orbitA = 0;
  flyZ = -110;
  flyX = 7;
  fov = 50;
}

export class SpectateState {
  specId: number | null = null;
  specName = '';
  /** When the watched car was first missed, and when it was first seen out. Milliseconds; 0 for neither. */
  specGoneAt = 0;
  specLostAt = 0;
  /** The watched car's smoothed distance; −1 while unset. */
  specD = -1;
  specCam: SpecCamera = 'tras';
  specShot = 0;
  /** The camera is taken; else the next frame cuts to it. */
  specCamOn = false;
  readonly specPos = new Vector3();
  readonly specLook = new Vector3();
  readonly specCine = new CinemaShot();

  /** The driver in whose car the player rides, or whom a watched match follows. */
  rideId: number | null = null;
  /** The driver, in lower case, whose car the player has asked to get into. */
  rideTo: string | null = null;
  /** The match is watched and not driven; `watchClock` is its clock in seconds when it was received. */
  watchOnly = false;
  watchClock = { c: 0, at: 0 };
  crewNow: RideCrew | null = null;
}
