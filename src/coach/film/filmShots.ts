/**
 * The film's six camera poses. They are laid out around a car that stays at z = 0, so a camera that stands beside
 * the road moves toward +z as the car drives on. `calm` keeps each framing and drops every move.
 */
import { Vector3, type Vector3Like } from 'three';
import { lerp, smoothstep } from '@/base/maths';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { FILM } from './filmScript';

export type Shot = 'hero' | 'side' | 'pass' | 'rear' | 'portal' | 'away';

const HERO_DOLLY_S = 5;
const PORTAL_FROM_M = 46;
/** The last camera stands between the helicopter and the portal, and above the hill where that is over the tunnel. */
const AWAY = { fromHeliM: 30, belowHeliM: 7, leastY: 6, overHillY: 44, hillFromM: 2, followShare: 0.2 } as const;
const FRAMES_PER_SECOND = 60;

export class FilmCamera implements CameraOverride {
  readonly pos = new Vector3();
  readonly look = new Vector3();
  fov = 50;
  readonly hard = true;
  /** Where the last shot's camera stands; its z counts from the portal. */
  readonly camAt = new Vector3();
}

/** Low in front of the car, drawing slowly away. */
export function heroShot(cam: FilmCamera, x: number, seconds: number, calm: boolean): void {
  const dolly = calm ? 0 : Math.min(1, seconds / HERO_DOLLY_S);
  cam.pos.set(x + 2.7 + 0.9 * dolly, 0.62 + 0.25 * dolly, -6.2 - 2.2 * dolly);
  cam.look.set(x - 0.2, 0.55, 0.4);
  cam.fov = 48;
}

/** From the shoulder behind the parked police, who see the car coming. */
export function sideShot(cam: FilmCamera, x: number, distance: number): void {
  cam.pos.set(9.5, 1.15, distance - FILM.sideCameraAtM);
  cam.look.set(lerp(x, FILM.policeX, 0.25), 0.8, (distance - FILM.policeAtM[1]) * 0.25);
  cam.fov = 36;
}

/** Across the road, with the police sliding by behind the car. The hand that holds it shakes more as it closes in. */
export function passShot(cam: FilmCamera, x: number, progress: number, clock: number, calm: boolean): void {
  if (calm) {
    cam.pos.set(x - 5.2, 0.9, -2.2);
    cam.look.set(x + 0.6, 0.8, -0.6);
    cam.fov = 40;
    return;
  }
  const s = smoothstep(0, 1, progress);
  const wobble = 0.012 + 0.05 * s;
  const swayX = Math.sin(31 * clock) * wobble;
  const swayY = Math.sin(47 * clock + 1.3) * 0.6 * wobble;
  cam.pos.set(x - 10 + 2.2 * s + swayX, 1 - 0.3 * s + swayY, -3.6 + 1.4 * s);
  cam.look.set(x + 1.2 + 0.6 * s, 0.85, -1.2 + 0.6 * s);
  cam.fov = 46 - 13 * s;
}

/** Back over the car at the chaser closing in. */
export function rearShot(cam: FilmCamera, x: number, seconds: number, calm: boolean): void {
  cam.pos.set(x + 3.1, 1.35, -10.5 - (calm ? 0 : 1.2 * seconds));
  cam.look.set(x - 0.5, 0.85, 4.2);
  cam.fov = 38;
}

/** Up at the mouth of the tunnel that has swallowed the car. */
export function portalShot(cam: FilmCamera, x: number, portalZ: number): void {
  cam.pos.set(-3.2, 2.6, portalZ + PORTAL_FROM_M);
  cam.look.set(0.3 * x, 11, portalZ);
  cam.fov = 62;
}

export function placeAwayShot({ camAt }: FilmCamera, heli: Vector3Like | null, portalZ: number): void {
  if (!heli) {
    camAt.set(3.2, 1.25, 5);
    return;
  }
  const heliZ = heli.z - portalZ;
  camAt.set(-heli.x, 0, -heliZ).setLength(AWAY.fromHeliM);
  camAt.x += heli.x;
  camAt.z += heliZ;
  camAt.y = Math.max(camAt.z < AWAY.hillFromM ? AWAY.overHillY : AWAY.leastY, heli.y - AWAY.belowHeliM);
}

const subject = new Vector3();

/** After the helicopter as it gives up, or into the sky over the tunnel. An infinite `dt` is a cut. */
export function awayShot(cam: FilmCamera, heli: Vector3Like | null, portalZ: number, dt: number): void {
  cam.pos.copy(cam.camAt);
  cam.pos.z += portalZ;
  if (heli) subject.copy(heli);
  else subject.set(0, 30, portalZ - 90);
  cam.look.lerp(subject, 1 - (1 - AWAY.followShare) ** (dt * FRAMES_PER_SECOND));
  cam.fov = 58;
}
