/** Police lights are made to be seen from far away. Close to the camera they are softened, or they would fill the picture. */
import type { Color, Sprite } from 'three';
import { clamp, lerp } from '@/base/maths';
import { nearSirenMats, sirenMats } from '@/cars/paint/lampMaterials';
import type { Game } from '../Game';

const LIGHT_BAR_Y = 1.6;
/** Each grows from `least` to full between two distances from the camera. */
const SIZE = { least: 0.45, fromM: 3, overM: 22 } as const;
const BRIGHTNESS = { least: 0.3, fromM: 6, overM: 14 } as const;
/** The film behind the menu uses long lenses, which bring every glow close. */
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
  glow.material.color.copy(full.color).multiplyScalar(brightness);
}

/** Call it after the sirens have flashed and the camera has moved. */
export function dimNearSirens({ traffic, rig, cine }: Game): void {
  const full = cine.active ? FILM_BRIGHTNESS : 1;
  const eye = rig.camera.position;
  for (const { build, x, z } of traffic.cars) {
    const { siren } = build;
    if (!siren) continue;
    const awayM = Math.hypot(eye.x - x, eye.y - LIGHT_BAR_Y, eye.z - z);
    const scale = clamp((awayM - SIZE.fromM) / SIZE.overM, SIZE.least, 1);
    const brightness = full * lerp(BRIGHTNESS.least, 1, clamp((awayM - BRIGHTNESS.fromM) / BRIGHTNESS.overM, 0, 1));
    scaleGlow(siren.glowRed, scale, brightness);
    scaleGlow(siren.glowBlue, scale, brightness);
    if (awayM >= DIM_LAMPS_WITHIN_M) continue;
    if (siren.red.material === sirenMats.redOn) siren.red.material = nearSirenMats.red;
    if (siren.blue.material === sirenMats.blueOn) siren.blue.material = nearSirenMats.blue;
  }
}
