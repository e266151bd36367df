/** Police lights are made to be seen from far away. Close to the camera they are softened, or they would fill the picture. */
import type { Color, Sprite, Vector3Like } from 'three';
import { clamp, lerp } from '@/base/maths';
import { nearSirenMats, sirenMats } from '@/cars/paint/lampMaterials';
import type { Siren } from '@/cars/traffic/policeSiren';
import type { Game } from '../Game';

const LIGHT_BAR_Y = 1.6;
/** Each grows from `least` to full between two distances from the camera. */
const SIZE = { least: 0.45, fromM: 3, overM: 22 } as const;
const BRIGHTNESS = { least: 0.3, fromM: 6, overM: 14 } as const;
/** The films use long lenses, which bring every glow close. */
const FILM_BRIGHTNESS = 0.35;
const DIM_LAMPS_WITHIN_M = 16;

/** Each glow as it was built. */
const fullGlows = new WeakMap<Sprite, { size: number; color: Color }>();

function scaleGlow(glow: Sprite, scale: number, brightness: number): void {
  let full = fullGlows.get(glow);
  if (!full) {
    full = { size: glow.scale.x, color: glow.material.color.clone() };
    fullGlows.set(glow, full);
  }
  glow.scale.setScalar(full.size * scale);
  // The matrices inside a traffic car are frozen.
  glow.updateMatrix();
  glow.material.color.copy(full.color).multiplyScalar(brightness);
}

/** Call it after the sirens have flashed and the camera has moved. */
export function dimNearSirens({ traffic, rig, cine, film }: Game): void {
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    if (car.build.siren) softenSiren(car.build.siren, car, rig.camera.position, cine.active || film.cinema);
  }
}

export function softenSiren(siren: Siren, at: { x: number; z: number }, eye: Vector3Like, filmed: boolean): void {
  const awayM = Math.hypot(eye.x - at.x, eye.y - LIGHT_BAR_Y, eye.z - at.z);
  const scale = clamp((awayM - SIZE.fromM) / SIZE.overM, SIZE.least, 1);
  const byDistance = lerp(BRIGHTNESS.least, 1, clamp((awayM - BRIGHTNESS.fromM) / BRIGHTNESS.overM, 0, 1));
  const brightness = filmed ? FILM_BRIGHTNESS * byDistance : byDistance;
  scaleGlow(siren.glowRed, scale, brightness);
  scaleGlow(siren.glowBlue, scale, brightness);
  if (awayM >= DIM_LAMPS_WITHIN_M) return;
  if (siren.red.material === sirenMats.redOn) siren.red.material = nearSirenMats.red;
  if (siren.blue.material === sirenMats.blueOn) siren.blue.material = nearSirenMats.blue;
}
