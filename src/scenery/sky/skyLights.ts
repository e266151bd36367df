/** The two lights of the night: the sky's and the moon's, and what a menu scene or a haunted road makes of them. */
import { Color } from 'three';
import type { SkyEnvironment } from './SkyEnvironment';
import { PLAIN_NIGHT } from './skyTuning';

export const LIGHTS = {
  hemi: { sky: 0x5a70b0, ground: 0x1a1410, intensity: 1.1 },
  moonFrom: [-30, 60, -40],
  frontKeyFrom: [-28, 34, 52],
  /** Stands in for the showroom's own lamps on devices too weak for them. */
  studioBoost: { hemi: 3.4, moon: 5 },
} as const;

const SIREN_AIR = { red: 0xff2a1e, blue: 0x2a5cff, share: 0.3 } as const;
/** What a glitch makes of the air and of the moonlight. */
const GLITCH_LIGHT = { air: { color: 0x3dff9a, share: 0.7 }, moon: { color: 0xff3ad8, share: 0.8 } } as const;

const scratch = new Color();

export function applyLightK({ hemi, moonLight, night, studioBoost, lobbyK, lenda }: SkyEnvironment): void {
  const { color, intensity } = night?.moonLight ?? PLAIN_NIGHT.moonLight;
  hemi.intensity = LIGHTS.hemi.intensity * lobbyK.hemi * (studioBoost ? LIGHTS.studioBoost.hemi : 1);
  moonLight.intensity = intensity * lobbyK.moon * (studioBoost ? LIGHTS.studioBoost.moon : 1);
  moonLight.color.setHex(color);
  hemi.color.setHex(LIGHTS.hemi.sky);
  if (lobbyK.red > 0) hemi.color.lerp(scratch.setHex(SIREN_AIR.red), SIREN_AIR.share * Math.min(1, lobbyK.red));
  if (lobbyK.blue > 0) hemi.color.lerp(scratch.setHex(SIREN_AIR.blue), SIREN_AIR.share * Math.min(1, lobbyK.blue));
  const { air, moon } = GLITCH_LIGHT;
  hemi.color.lerp(scratch.setHex(air.color), air.share * lenda.lendaTint);
  moonLight.color.lerp(scratch.setHex(moon.color), moon.share * lenda.lendaTint);
}

export function setStudioBoost(env: SkyEnvironment, on: boolean): void {
  env.studioBoost = on;
  applyLightK(env);
}

/** Brightens the night for a menu scene, and colours it by its sirens; 1 and 1 put it back. */
export function setLobbyLight(env: SkyEnvironment, hemi: number, moon: number, red = 0, blue = 0): void {
  const { lobbyK } = env;
  lobbyK.hemi = hemi;
  lobbyK.moon = moon;
  lobbyK.red = red;
  lobbyK.blue = blue;
  applyLightK(env);
}

/** Brings the moon's light round to the camera's side, for a car that poses. */
export function setLobbyFrontKey(env: SkyEnvironment, on: boolean): void {
  env.moonLight.position.fromArray(on ? LIGHTS.frontKeyFrom : LIGHTS.moonFrom);
}
