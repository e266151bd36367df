/** What hangs in the sky: tonight's theme, the running event's, and that of the biome being crossed. */
import { Color, type Object3D } from 'three';
import { clamp, lerp } from '@/base/maths';
import type { LendaKind } from '@/live/legend/legendRecords';
import { a11yState } from '@/shell/a11y/a11yState';
import { moonDotTexture, moonHaloTexture } from './objects/skyTextures';
import type { SkyEnvironment } from './SkyEnvironment';
import type { SkyFxFlags } from './SkyFx';
import { applyFogDensity, applyOpacities, fadeSkyline } from './skyAir';
import { aimSkyColors } from './skyColors';
import { applyLightK } from './skyLights';
import { type EventSky, LONG_RUN_SKY, NIGHT_SKIES, type NightKey, type NightSky, type SkyTint } from './skyThemes';
import { DEFAULT_MOON, LEVEL_STEP, PLAIN_NIGHT, STAR_SHARES, STARS, skyCalm } from './skyTuning';

/** How much brighter the moon of an event is than its colour. */
const EVENT_MOON_GAIN = 1.5;
/** The far city's windows are larger than life, and must not shine like near ones. */
const FAR_CITY_DIMMING = 0.7;

const scratch = new Color();

function effectFlags(env: SkyEnvironment): SkyFxFlags {
  return { low: env.lowQ, calm: skyCalm(), photo: a11yState.photo };
}

const smallStarShare = (sky: NightSky | null) => (sky ? STAR_SHARES.themed * clamp(sky.starMul ?? 1, 0, 1) : 1);
const brightStarShare = (sky: NightSky | null) => STAR_SHARES.themedBright * clamp(sky?.bright ?? 0, 0, 1);

/** Stars and moon, somewhere between tonight's and the biome's. */
function applyStars(env: SkyEnvironment): void {
  const { starsPts, bright, night, bioCfg, bioK } = env;
  const most = env.lowQ ? STARS.low : STARS.full;
  const smallCount = Math.round(most.small * lerp(smallStarShare(night), smallStarShare(bioCfg), bioK));
  const brightCount = Math.round(most.bright * lerp(brightStarShare(night), brightStarShare(bioCfg), bioK));
  starsPts.geometry.setDrawRange(0, smallCount);
  bright.geometry.setDrawRange(0, brightCount);
  bright.visible = brightCount > 0 && !env.lenda.lendaHide;
  starsPts.material.color.setHex(night?.stars ?? PLAIN_NIGHT.stars);
  bright.material.color.setHex(night?.stars ?? PLAIN_NIGHT.brightStars);
  if (bioCfg?.stars !== undefined) {
    starsPts.material.color.lerp(scratch.setHex(bioCfg.stars), bioK);
    bright.material.color.lerp(scratch, bioK);
  }
  applyOpacities(env);
}

function applyMoon({ moonSprite, night, nightOwn, ev }: SkyEnvironment): void {
  const { color } = moonSprite.material;
  if (ev?.moon !== undefined && !nightOwn) color.setHex(ev.moon).multiplyScalar(EVENT_MOON_GAIN);
  else color.fromArray(night?.moon ?? DEFAULT_MOON);
  const size = nightOwn ? (night?.moonScale ?? ev?.moonScale) : (ev?.moonScale ?? night?.moonScale);
  moonSprite.scale.setScalar(size ?? PLAIN_NIGHT.moonScale);
  moonSprite.material.map = night?.moonDisc ? moonHaloTexture() : moonDotTexture();
}

export function applyNight(env: SkyEnvironment): void {
  const { night } = env;
  const flags = effectFlags(env);
  applyMoon(env);
  env.skyline.solid.color.fromArray(night?.skyline ?? PLAIN_NIGHT.skyline).multiplyScalar(FAR_CITY_DIMMING);
  applyLightK(env);
  applyFogDensity(env);
  applyStars(env);
  fadeSkyline(env);

  if (night) env.skyFx.set(night, flags);
  else env.skyFx.clear();
  const meteors = flags.calm ? 0 : (night?.meteors ?? 0);
  env.meteors.setCount(env.lowQ ? Math.ceil(meteors / 2) : meteors);
  if (env.colors.target) aimSkyColors(env, env.colors.target, true);
}

/** Tonight's theme, or '' for the plain sky of the highway. Its colours show at once; its effects fade in. */
export function setNight(env: SkyEnvironment, key: NightKey | '', own = false): void {
  env.night = key ? NIGHT_SKIES[key] : null;
  env.nightOwn = env.night !== null && (own || env.night.holiday === true);
  applyNight(env);
}

/** The colours and the moon of the running event, or null for the night's own. They show at once. */
export function setEventSky(env: SkyEnvironment, sky: EventSky | null): void {
  env.ev = sky;
  applyMoon(env);
  if (env.colors.target) aimSkyColors(env, env.colors.target, true);
}

/** The sky turns gold, or back, over a few seconds. */
export function setE5Sky(env: SkyEnvironment, on: boolean): void {
  env.e5Ev = on ? LONG_RUN_SKY : null;
}

/** The sky turns over a few seconds to what a live's viewers want, or back. */
export function setStreamerSky(env: SkyEnvironment, sky: SkyTint | null): void {
  env.stEv = sky && { ...sky, k: clamp(sky.k, 0, 1) };
}

/** Lays a biome's sky over the night's, by a weight from 0 to 1. */
export function setBiomeSky(env: SkyEnvironment, sky: NightSky | null, weight = 1): void {
  const bioK = sky ? clamp(weight, 0, 1) : 0;
  const sameSky = sky === env.bioCfg;
  if (sameSky && Math.abs(bioK - env.bioK) < LEVEL_STEP && (bioK > 0 || env.bioK === 0)) return;
  if (!sky) env.bioFx.fadeOut();
  else if (!sameSky) env.bioFx.set(sky, effectFlags(env));
  env.bioCfg = sky;
  env.bioK = bioK;
  env.bioFx.setGain(bioK);
  applyStars(env);
  fadeSkyline(env);
}

/** A haunted road is strong enough to put out moon and stars, and a terror the city too; null lights them again. */
export function putOutSky(env: SkyEnvironment, by: LendaKind | null): void {
  const { hung, starsPts } = env;
  env.lenda.lendaHide = by;
  hung.visible = !by;
  starsPts.visible = !by;
  applyStars(env);
  fadeSkyline(env);
}

/** Builds a biome's sky before the road gets there, and hands `warm` whatever has a shader to compile. */
export function prepareBiomeSky(env: SkyEnvironment, sky: NightSky, warm: (object: Object3D) => void): void {
  if (!env.bioCfg) env.bioFx.setGain(0);
  env.bioFx.prepare(sky, effectFlags(env), warm);
}
