/** The lights of a police car: a hard red and blue flash, or a slow swell for players who must not see flashes. */
import type { Mesh, Sprite } from 'three';
import { calmSirenMats, sirenMats } from '@/cars/paint/lampMaterials';
import { a11yState, sirenPulse } from '@/shell/a11y/a11yState';

export interface Siren {
  red: Mesh;
  blue: Mesh;
  /** Each glow has a material of its own. */
  glowRed: Sprite;
  glowBlue: Sprite;
}

const FLASH = { perSecond: 9, glow: 0.9 } as const;
const CALM_GLOW = { least: 0.08, swell: 0.14 } as const;

function swell(siren: Siren, red: number): void {
  const blue = 1 - red;
  calmSirenMats.red.color.setRGB(0.35 + 0.85 * red, 0.05 + 0.12 * red, 0.05 + 0.1 * red);
  calmSirenMats.blue.color.setRGB(0.05 + 0.1 * blue, 0.08 + 0.22 * blue, 0.4 + 0.9 * blue);
  siren.red.material = calmSirenMats.red;
  siren.blue.material = calmSirenMats.blue;
  siren.glowRed.material.opacity = CALM_GLOW.least + CALM_GLOW.swell * red;
  siren.glowBlue.material.opacity = CALM_GLOW.least + CALM_GLOW.swell * blue;
}

/** `time` is in seconds. A car with phase 1 flashes in opposition to one with phase 0. */
export function animateSiren(siren: Siren, on: boolean, time: number, phase = 0): void {
  if (on && a11yState.photo) {
    swell(siren, sirenPulse(time, phase));
    return;
  }
  const red = on && Math.floor(FLASH.perSecond * time + phase) % 2 === 0;
  const blue = on && !red;
  siren.red.material = red ? sirenMats.redOn : sirenMats.redOff;
  siren.blue.material = blue ? sirenMats.blueOn : sirenMats.blueOff;
  siren.glowRed.material.opacity = red ? FLASH.glow : 0;
  siren.glowBlue.material.opacity = blue ? FLASH.glow : 0;
}
