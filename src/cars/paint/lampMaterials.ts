/**
 * The lamps of every car on the road. Lit ones are unlit materials with colours above 1, which is what feeds the
 * bloom; owners switch a lamp by swapping its material.
 */
import { AdditiveBlending, Color, type Material, MeshBasicMaterial, MeshPhongMaterial, type Texture } from 'three';
import { glowTexture, tailHaloTexture } from '@/render/textures/glowTextures';

function lit(r: number, g: number, b: number): MeshBasicMaterial {
  return new MeshBasicMaterial({ color: new Color(r, g, b) });
}

function halo(map: Texture, color: Color, opacity: number): MeshBasicMaterial {
  return new MeshBasicMaterial({
    map,
    color,
    opacity,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  });
}

export const headMat = lit(2.6, 2.55, 2.3);
export const headOffMat = new MeshPhongMaterial({ color: 0x20242c, shininess: 90 });
export const tailMat = lit(2.2, 0.08, 0.06);
export const brakeMat = lit(5, 0.3, 0.18);
export const tailOffMat = new MeshPhongMaterial({ color: 0x3a0608, shininess: 90 });
/** Reflectors, and the segments of a tail lamp that never light up fully. */
export const tailDimMat = lit(0.3, 0.003, 0.004);

// The traffic shares the player's tail lamps, so that both are batched together; its head lamps are a little warmer.
export const headLightMat = lit(2.6, 2.5, 2.2);
export const blinkerMat = lit(4.5, 2.3, 0.25);
export const markerLampMat = lit(2.4, 1.2, 0.2);
export const truckRedTapeMat = lit(0.9, 0.05, 0.04);
export const truckWhiteTapeMat = lit(0.95, 0.95, 0.9);

export const sirenMats = {
  redOn: lit(5, 0.25, 0.2),
  redOff: lit(0.35, 0.04, 0.04),
  blueOn: lit(0.3, 0.7, 6),
  blueOff: lit(0.04, 0.07, 0.4),
} as const;

/** The lit police lamps when the camera is right beside them. */
export const nearSirenMats = { red: lit(1.6, 0.09, 0.07), blue: lit(0.1, 0.26, 2.1) } as const;

/** Police lamps in photosensitive mode: their colours swell slowly instead of being swapped. */
export const calmSirenMats = { red: lit(0.35, 0.04, 0.04), blue: lit(0.04, 0.07, 0.4) } as const;

const tailHalo = tailHaloTexture();
export const tailGlowMat = halo(tailHalo, new Color(1, 0.12, 0.08), 0.5);
/** Only its colour differs, so that braking traffic costs no further draw. */
export const brakeGlowMat = halo(tailHalo, new Color(7, 0.2, 0.12), 0.5);
export const blinkerGlowMat = halo(glowTexture(), new Color(1, 0.55, 0.06), 0.85);

/** The traffic's lights, which carry further through fog than its bodywork. */
export const LAMP_MATS: ReadonlySet<Material> = new Set([
  tailMat,
  brakeMat,
  headLightMat,
  blinkerMat,
  markerLampMat,
  truckRedTapeMat,
  truckWhiteTapeMat,
  tailGlowMat,
  brakeGlowMat,
  blinkerGlowMat,
  ...Object.values(sirenMats),
  ...Object.values(nearSirenMats),
  ...Object.values(calmSirenMats),
]);
