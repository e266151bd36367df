/** The one clock of all animated paints: a write per frame here reaches every car's shader, with no per-car work. */
import { Color } from 'three';
import { LASER_UNIFORMS } from '@/cars/effects/laserShader';
import { AURA_UNIFORMS, switchAura } from '@/cars/effects/phantomAura';
import { a11yState } from '@/shell/a11y/a11yState';
import { coatedMat } from './carMaterials';

const CLOCK = {
  hueTurnsPerSecond: 0.12,
  photosensitiveSlowdown: 3,
  /** Shaders lose precision on large times. */
  wrapSeconds: 1000,
} as const;

/** Held by reference in every special paint's program. */
export const PAINT_UNIFORMS = { uRbTime: { value: 0 }, uSpCalm: { value: 0 } };

/** The colour that the RGB paint and the RGB neon show now. */
export const rgbColor = new Color(0xff00ff);

export const RGB_PAINT = coatedMat(0xff00ff, 0.5, 0.25, { clearcoatRoughness: 0.04, envMapIntensity: 1.3 });

let animated = true;

/** Switched off, every animated paint freezes as it is. */
export function setPaintAnim(on: boolean): void {
  animated = on;
  switchAura({ shown: on });
}

export function updateRgb(seconds: number): void {
  if (!animated) {
    LASER_UNIFORMS.uLzT.value = LASER_UNIFORMS.uLzAnim.value = 0;
    return;
  }
  const { photo, reduceMotion } = a11yState;
  const time = photo ? seconds / CLOCK.photosensitiveSlowdown : seconds;
  rgbColor.setHSL((time * CLOCK.hueTurnsPerSecond) % 1, 1, 0.5);
  RGB_PAINT.color.copy(rgbColor);
  PAINT_UNIFORMS.uRbTime.value = AURA_UNIFORMS.uAuraT.value = LASER_UNIFORMS.uLzT.value = time % CLOCK.wrapSeconds;
  PAINT_UNIFORMS.uSpCalm.value = photo || reduceMotion ? 1 : 0;
  LASER_UNIFORMS.uLzAnim.value = 1 - PAINT_UNIFORMS.uSpCalm.value;
  AURA_UNIFORMS.uAuraCalm.value = reduceMotion ? 1 : 0;
}
