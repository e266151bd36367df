/**
 * Fog and weather, and how much of the sky they leave to be seen. Only this module writes the scene's fog and
 * background.
 */
import { clamp, smoothstep } from '@/base/maths';
import type { GfxOptions } from '@/render/quality/gfxPresets';
import { FOG_TUNING } from '@/track/tuning';
import type { SkyEnvironment } from './SkyEnvironment';
import { paintDome } from './skyColors';
import { FLASH_COLOR, LEVEL_STEP, RAIN_FOG, STAR_OPACITY, TUNNEL_FOG } from './skyTuning';

const VIEW_DENSITY = { near: FOG_TUNING.fogDensityLow, mid: FOG_TUNING.fogDensity, far: FOG_TUNING.fogDensityFar };
/** At full level: how much denser the fog gets, and how far its colour moves. */
const RAIN_FOG_K = 0.7;
const MIST_FOG_K = 2.2;
const FOG_TURNS = { rain: 0.45, tunnel: 0.8, flash: 0.18 } as const;
const OVERCAST = { fromRain: 0.08, fullAtRain: 0.5 } as const;
/** By these levels of mist and of dense fog the far city is gone. */
const CITY_GONE_AT = { mist: 0.25, dense: 0.35 } as const;
const HAZE_GONE_AT_TUNNEL = 0.95;
const MIST_STEPS = 200;
/** How strong the moon is with a halo of its own, and how much of it a biome's sky takes. */
const MOON = { haloOpacity: 0.5, biomeDimming: 0.82 } as const;

export function mixFogColor({ colors, weather, haze, fog, background }: SkyEnvironment): void {
  haze.material.color.copy(colors.fog).lerp(colors.horizon, FOG_TUNING.hazeToHorizon);
  haze.material.opacity = 1 - weather.tunnel;
  haze.visible = weather.tunnel < HAZE_GONE_AT_TUNNEL;
  fog.color
    .copy(haze.material.color)
    .lerp(RAIN_FOG, FOG_TURNS.rain * weather.rain)
    .lerp(TUNNEL_FOG, FOG_TURNS.tunnel * weather.tunnel)
    .lerp(FLASH_COLOR, FOG_TURNS.flash * weather.flash);
  background.copy(fog.color);
}

export function applyFogDensity(env: SkyEnvironment): void {
  const { rain, dense, mist } = env.weather;
  const clearAir = Math.max(VIEW_DENSITY[env.view], env.micro ? FOG_TUNING.fogDensityMicro : 0);
  const weather = (1 + RAIN_FOG_K * rain) * (1 + dense) * (1 + MIST_FOG_K * mist);
  env.fog.density = clearAir * (env.night?.fogMul ?? 1) * weather * (1 + env.lenda.lendaFog);
}

export function setSkyView(env: SkyEnvironment, view: GfxOptions['view']): void {
  env.view = view;
  applyFogDensity(env);
}

export function setSkyMicro(env: SkyEnvironment, on: boolean): void {
  env.micro = on;
  applyFogDensity(env);
}

export function setSkyRain(env: SkyEnvironment, level: number): void {
  const { weather } = env;
  const overcast = smoothstep(OVERCAST.fromRain, OVERCAST.fullAtRain, level);
  const change = Math.abs(overcast - weather.overcast);
  weather.rain = level;
  if (change > LEVEL_STEP || (change > 0 && (overcast === 0 || overcast === 1))) {
    weather.overcast = overcast;
    applyOpacities(env);
    paintDome(env);
  }
  applyFogDensity(env);
}

/** The far city stands beyond the fog, so it fades by itself: in thick air, under a biome's sky, and in a terror. */
export function fadeSkyline({ skyline, bioCfg, bioK, weather, lenda }: SkyEnvironment): void {
  const inMist = smoothstep(0, CITY_GONE_AT.mist, weather.mist);
  const inFog = smoothstep(0, CITY_GONE_AT.dense, weather.dense);
  const underSky = bioCfg?.noCity ? bioK : 0;
  const inTerror = lenda.lendaTint > 0 ? 0 : lenda.lendaDark;
  skyline.setOpacity((1 - inMist) * (1 - inFog) * (1 - underSky) * (1 - inTerror));
}

export function setSkyMist(env: SkyEnvironment, level: number): void {
  const mist = Math.round(level * MIST_STEPS) / MIST_STEPS;
  if (mist === env.weather.mist) return;
  env.weather.mist = mist;
  fadeSkyline(env);
  applyFogDensity(env);
}

export function setSkyDense(env: SkyEnvironment, level: number): void {
  if (level === env.weather.dense) return;
  env.weather.dense = level;
  fadeSkyline(env);
  applyFogDensity(env);
}

export function setSkyTunnel(env: SkyEnvironment, level: number): void {
  env.weather.tunnel = level;
}

export function setSkyFlash(env: SkyEnvironment, level: number): void {
  env.weather.flash = clamp(level, 0, 1);
}

/** How much is left of whatever shines above the clouds, from 0 to 1. */
export function clearSky({ weather, lenda }: SkyEnvironment): number {
  return (1 - weather.overcast) * (1 - lenda.lendaDark);
}

export function applyOpacities(env: SkyEnvironment): void {
  const { moonSprite, starsPts, bright, night, bioK } = env;
  const clear = clearSky(env);
  moonSprite.material.opacity = (night?.moonDisc ? MOON.haloOpacity : 1) * (1 - MOON.biomeDimming * bioK) * clear;
  starsPts.material.opacity = STAR_OPACITY.small * clear;
  bright.material.opacity = STAR_OPACITY.bright * clear;
  env.meteors.clear = clear;
  env.skyFx.setClear(clear);
  env.bioFx.setClear(clear);
}
