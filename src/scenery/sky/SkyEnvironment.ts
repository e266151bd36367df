/**
 * The night around the road: fog, the two lights, and everything in the sky. Highway, night theme, biome and weather
 * are independent inputs that may change in any order. Only this module writes the scene's fog and background.
 */
import { Color, DirectionalLight, FogExp2, Group, HemisphereLight, Mesh, type Object3D, type Scene } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { LegendKind } from '@/live/legend/legendRecords';
import type { GfxOptions } from '@/render/quality/gfxPresets';
import type { AmbienteLevel } from '@/scenery/ambiente';
import { a11yState, onA11yChange } from '@/shell/a11y/a11yState';
import { FOG_TUNING } from '@/track/tuning';
import { LowSky, syncLowSky } from './lowSky';
import { ShootingStars } from './ShootingStars';
import { SkyFx, type SkyFxFlags } from './SkyFx';
import { aimSkyColors, easeSkyColors, paintDome, SkyColors, type SkyTheme } from './skyColors';
import {
  buildBright,
  buildDome,
  buildGround,
  buildHaze,
  buildMoon,
  buildStars,
  Skyline,
  type StarCloud,
} from './skyObjects';
import { moonDotTexture, moonHaloTexture } from './skyTextures';
import { type EventSky, LONG_RUN_SKY, NIGHT_SKIES, type NightKey, type NightSky, type SkyTint } from './skyThemes';
import { DEFAULT_MOON, FLASH_COLOR, PLAIN_NIGHT, RAIN_FOG, STAR_OPACITY, skyCalm, TUNNEL_FOG } from './skyTuning';

const LIGHTS = {
  hemi: { sky: 0x5a70b0, ground: 0x1a1410, intensity: 1.1 },
  moonFrom: [-30, 60, -40],
  frontKeyFrom: [-28, 34, 52],
  /** Stands in for the showroom's own lamps on devices too weak for them. */
  studioBoost: { hemi: 3.4, moon: 5 },
} as const;

const SIREN_AIR = { red: 0xff2a1e, blue: 0x2a5cff, share: 0.3 } as const;

const STARS = { full: { small: 700, bright: 110 }, low: { small: 250, bright: 40 } } as const;
/** The cloud holds more points than are drawn, and a themed night draws only a share, so that its effects stand out. */
const STAR_SHARES = { capacity: 1.6, themed: 0.35, themedBright: 0.4 } as const;

const VIEW_DENSITY = { near: FOG_TUNING.fogDensityLow, mid: FOG_TUNING.fogDensity, far: FOG_TUNING.fogDensityFar };
/** At full level: how much denser the fog gets, and how far its colour moves. */
const RAIN_FOG_K = 0.7;
const MIST_FOG_K = 2.2;
const FOG_TURNS = { rain: 0.45, tunnel: 0.8, flash: 0.18 } as const;
const OVERCAST = { fromRain: 0.08, fullAtRain: 0.5 } as const;
const HIDES = { skylineFromDense: 0.35, hazeFromTunnel: 0.95 } as const;
const MOON = { haloOpacity: 0.5, biomeDimming: 0.82, eventGain: 1.5 } as const;
/** What a glitch makes of the air and of the moonlight. */
const GLITCH_LIGHT = { air: { color: 0x3dff9a, share: 0.7 }, moon: { color: 0xff3ad8, share: 0.8 } } as const;
/** Levels arrive every step; a change smaller than this is not worth a repaint. */
const LEVEL_STEP = 0.004;
const MIST_STEPS = 200;

/** Levels from 0 to 1, set by the game as the road and the weather change. */
class SkyWeather {
  rain = 0;
  /** Follows the rain: hides moon and stars, and greys the dome. */
  overcast = 0;
  mist = 0;
  /** The thick fog of a roadblock in the mountain pass. */
  dense = 0;
  tunnel = 0;
  /** Lightning. */
  flash = 0;
}

/** What a haunted road does to the night; `setLenda` writes it. */
class SkyLegend {
  /** How much denser the fog is. */
  lendaFog = 0;
  /** From 0 to 1: the false colours of a glitch. */
  lendaTint = 0;
  /** The legend that is strong enough to put out moon and stars. */
  lendaHide: LegendKind | null = null;
}

export class SkyEnvironment {
  /** The root of every sky object; the game adds it to its scene once. */
  readonly group = new Group();
  readonly fog = new FogExp2(0);
  readonly background = new Color();
  readonly colors = new SkyColors();
  readonly weather = new SkyWeather();
  readonly legend = new SkyLegend();
  /** Written by the game: the mountain highway is on screen. */
  serraSky = false;
  view: GfxOptions['view'];
  micro = false;

  readonly hemi = new HemisphereLight(LIGHTS.hemi.sky, LIGHTS.hemi.ground, LIGHTS.hemi.intensity);
  readonly moonLight = new DirectionalLight(PLAIN_NIGHT.moonLight.color, PLAIN_NIGHT.moonLight.intensity);
  studioBoost = false;
  /** Factors that a menu scene puts on the two lights, and how much of its sirens' colours is in the air. */
  readonly lobbyK = { hemi: 1, moon: 1, red: 0, blue: 0 };

  /** Tonight's theme and its effects. */
  night: NightSky | null = null;
  /** It is a holiday's or the server's choice, and so goes before `ev`, the sky of the running event. */
  nightOwn = false;
  ev: EventSky | null = null;
  /** The golden sky of the 500 km event, which goes before all of these. */
  e5Ev: SkyTint | null = null;
  /** What the viewers of a live have made of the sky. It goes before everything. */
  stEv: SkyTint | null = null;
  readonly skyFx = new SkyFx();
  readonly meteors = new ShootingStars();
  /** The sky of the biome being crossed, its weight from 0 to 1, and its effects. */
  bioCfg: NightSky | null = null;
  bioK = 0;
  readonly bioFx = new SkyFx();

  /** Dome, ground and small stars: what the merged sky of low quality stands in for. */
  readonly skyFull = new Group();
  readonly lowSky: LowSky | null;
  readonly skyMesh = buildDome();
  /** Whatever hangs on the dome, but for the biome's effects. */
  readonly hung = new Group();
  readonly moonSprite = buildMoon();
  readonly haze = buildHaze();
  readonly starsPts: StarCloud;
  readonly bright: StarCloud;
  readonly skyline: Skyline;

  /** `lowQ` is the low quality setting; it holds for the sky's whole life. */
  constructor(
    scene: Scene,
    readonly lowQ: boolean,
  ) {
    this.view = lowQ ? 'near' : 'mid';
    // These three draw from one generator, in this order.
    const counts = lowQ ? STARS.low : STARS.full;
    this.starsPts = buildStars(Math.round(STAR_SHARES.capacity * counts.small));
    this.bright = buildBright(counts.bright);
    this.skyline = new Skyline();

    this.moonLight.position.set(...LIGHTS.moonFrom);
    this.hung.add(this.moonSprite, this.meteors.group, this.skyFx.group);
    this.skyMesh.add(this.hung, this.bioFx.group);
    this.skyFull.add(this.skyMesh, buildGround(), this.starsPts);
    this.group.add(this.hemi, this.moonLight, this.skyFull, this.bright, this.skyline.mesh, this.haze);
    this.lowSky = lowQ ? new LowSky(this) : null;
    scene.fog = this.fog;
    scene.background = this.background;

    applyNight(this);
    paintDome(this);
    mixFogColor(this);
    onA11yChange(() => {
      if (this.night) applyNight(this);
    });
  }
}

const scratch = new Color();

/** Once per simulation step. */
export function updateSky(env: SkyEnvironment, dt: number): void {
  env.meteors.update(dt);
  env.skyFx.update(dt);
  env.bioFx.update(dt);
  easeSkyColors(env, dt);
  mixFogColor(env);
  if (env.lowSky) syncLowSky(env, env.lowSky);
}

/** The colours of the highway. They ease in over a few seconds unless `instant`. */
export function setSkyTheme(env: SkyEnvironment, theme: SkyTheme, instant = false): void {
  aimSkyColors(env, theme, instant);
}

// Fog and weather

function mixFogColor({ colors, weather, haze, fog, background }: SkyEnvironment): void {
  haze.material.color.copy(colors.fog).lerp(colors.horizon, FOG_TUNING.hazeToHorizon);
  haze.visible = weather.tunnel < HIDES.hazeFromTunnel;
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
  env.fog.density = clearAir * (env.night?.fogMul ?? 1) * weather * (1 + env.legend.lendaFog);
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

function showSkyline({ skyline, legend }: SkyEnvironment, isClear: boolean): void {
  skyline.mesh.visible = isClear && legend.lendaHide !== 'terror';
}

export function setSkyMist(env: SkyEnvironment, level: number): void {
  const mist = Math.round(level * MIST_STEPS) / MIST_STEPS;
  if (mist === env.weather.mist) return;
  env.weather.mist = mist;
  showSkyline(env, mist === 0 && env.weather.dense < HIDES.skylineFromDense);
  applyFogDensity(env);
}

export function setSkyDense(env: SkyEnvironment, level: number): void {
  if (level === env.weather.dense) return;
  env.weather.dense = level;
  showSkyline(env, level < HIDES.skylineFromDense);
  applyFogDensity(env);
}

export function setSkyTunnel(env: SkyEnvironment, level: number): void {
  env.weather.tunnel = level;
}

export function setSkyFlash(env: SkyEnvironment, level: number): void {
  env.weather.flash = clamp(level, 0, 1);
}

export function setSkylineLevel({ skyline, group }: SkyEnvironment, level: AmbienteLevel): void {
  if (level === skyline.level) return;
  skyline.setLevel(level);
  if (level === 'off') group.remove(skyline.mesh);
  else group.add(skyline.mesh);
}

// Lights

export function applyLightK({ hemi, moonLight, night, studioBoost, lobbyK, legend }: SkyEnvironment): void {
  const { color, intensity } = night?.moonLight ?? PLAIN_NIGHT.moonLight;
  hemi.intensity = LIGHTS.hemi.intensity * lobbyK.hemi * (studioBoost ? LIGHTS.studioBoost.hemi : 1);
  moonLight.intensity = intensity * lobbyK.moon * (studioBoost ? LIGHTS.studioBoost.moon : 1);
  moonLight.color.setHex(color);
  hemi.color.setHex(LIGHTS.hemi.sky);
  if (lobbyK.red > 0) hemi.color.lerp(scratch.setHex(SIREN_AIR.red), SIREN_AIR.share * Math.min(1, lobbyK.red));
  if (lobbyK.blue > 0) hemi.color.lerp(scratch.setHex(SIREN_AIR.blue), SIREN_AIR.share * Math.min(1, lobbyK.blue));
  const { air, moon } = GLITCH_LIGHT;
  hemi.color.lerp(scratch.setHex(air.color), air.share * legend.lendaTint);
  moonLight.color.lerp(scratch.setHex(moon.color), moon.share * legend.lendaTint);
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

// Night theme and biome sky

function effectFlags(env: SkyEnvironment): SkyFxFlags {
  return { low: env.lowQ, calm: skyCalm(), photo: a11yState.photo };
}

function applyOpacities({ moonSprite, starsPts, bright, night, bioK, weather }: SkyEnvironment): void {
  const clear = 1 - weather.overcast;
  moonSprite.material.opacity = (night?.moonDisc ? MOON.haloOpacity : 1) * (1 - MOON.biomeDimming * bioK) * clear;
  starsPts.material.opacity = STAR_OPACITY.small * clear;
  bright.material.opacity = STAR_OPACITY.bright * clear;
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
  bright.visible = brightCount > 0 && !env.legend.lendaHide;
  starsPts.material.color.setHex(night?.stars ?? PLAIN_NIGHT.stars);
  bright.material.color.setHex(night?.stars ?? PLAIN_NIGHT.brightStars);
  if (bioCfg?.stars !== undefined) {
    starsPts.material.color.lerp(scratch.setHex(bioCfg.stars), bioK);
    bright.material.color.lerp(scratch, bioK);
  }
  applyOpacities(env);
}

function fadeSkyline(env: SkyEnvironment): void {
  const { skyline, bioCfg, bioK } = env;
  skyline.setOpacity(bioCfg?.noCity ? 1 - bioK : 1);
  showSkyline(env, skyline.mesh.visible);
}

function applyMoon({ moonSprite, night, nightOwn, ev }: SkyEnvironment): void {
  const { color } = moonSprite.material;
  if (ev?.moon !== undefined && !nightOwn) color.setHex(ev.moon).multiplyScalar(MOON.eventGain);
  else color.fromArray(night?.moon ?? DEFAULT_MOON);
  const size = nightOwn ? (night?.moonScale ?? ev?.moonScale) : (ev?.moonScale ?? night?.moonScale);
  moonSprite.scale.setScalar(size ?? PLAIN_NIGHT.moonScale);
  moonSprite.material.map = night?.moonDisc ? moonHaloTexture() : moonDotTexture();
}

function applyNight(env: SkyEnvironment): void {
  const { night } = env;
  const flags = effectFlags(env);
  applyMoon(env);
  env.skyline.solid.color.fromArray(night?.skyline ?? PLAIN_NIGHT.skyline);
  applyLightK(env);
  applyFogDensity(env);
  applyStars(env);
  if (env.bioCfg) fadeSkyline(env);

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
export function putOutSky(env: SkyEnvironment, by: LegendKind | null): void {
  const { weather, hung, starsPts } = env;
  env.legend.lendaHide = by;
  hung.visible = !by;
  starsPts.visible = !by;
  applyStars(env);
  fadeSkyline(env);
  if (weather.mist > 0 || weather.dense >= HIDES.skylineFromDense) showSkyline(env, false);
}

/** Builds a biome's sky before the road gets there, and hands `warm` whatever has a shader to compile. */
export function prepareBiomeSky(env: SkyEnvironment, sky: NightSky, warm: (object: Object3D) => void): void {
  if (!env.bioCfg) env.bioFx.setGain(0);
  env.bioFx.prepare(sky, effectFlags(env), warm);
  if (sky.noCity) warm(new Group().add(new Mesh(env.skyline.mesh.geometry, env.skyline.faded)));
}
