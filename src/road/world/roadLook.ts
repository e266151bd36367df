/**
 * The look of the road as a whole, which changes with place and time: the highway's lamp colours, wet asphalt, the
 * lift on unlit stretches, blinking beacons. It all goes through the shared materials, so no chunk is touched.
 */
import { Color } from 'three';
import { clamp, lerp } from '@/base/maths';
import { lightFx } from '@/render/effects/lightFx';
import { setReflectMask } from '@/render/post/reflectMask';
import { coarseBatching } from '@/render/quality/liteFlags';
import { KIT_BASE } from '@/road/chunk/WorldMaterials';
import { moonlitGreen, setMoonlight } from '@/scenery/kit/kitMaterials';
import { a11yState } from '@/shell/a11y/a11yState';
import type { HighwayTheme, LinearRgb } from '@/track/routeModel';
import { type Brightness, blendHeadlight, HEADLIGHT_TIERS, headlightTier, roadDarkness } from './headlightTiers';
import type { WorldStreamer } from './WorldStreamer';

const THEME_BLEND_S = 3;
const STREAK_OVER_POOL = 1.3;
const BEACON = { periodS: 1.6, litS: 0.5, litRed: 4, darkRed: 0.25, green: 0.1, blue: 0.08 } as const;
/** What soaked asphalt becomes, and how much brighter the lamps' streaks lie on it. */
const WET = { colour: new Color(0x7c808c), roughness: 0.48, reflection: 2.35, streakGain: 0.55, steps: 20 } as const;
/** The photosensitive mode: at speed, passing lamps are a strobe. */
const CALM = { lampHead: 0.25, groundLight: 0.6, tunnelPool: 0.06, tunnelStreak: 0.18 } as const;
/** Low quality starts with full light effects where the others start with soft ones; the road is to look alike on all. */
const LOW_TIER_POOLS = 0.5;
const DARKNESS_STEPS = 32;
/** What a terror leaves of the tunnels' light and of the moon's. */
const CURSE = { steps: 50, tunnelLight: 0.02, moonlight: 0.4 } as const;

const target = new Color();

export class RoadLook {
  themeFrom: HighwayTheme | null = null;
  themeTo: HighwayTheme | null = null;
  /** How far the change of theme has come, 0 to 1. */
  themeK = 1;
  /** The photosensitive mode, as last applied. */
  photoLit = false;
  /** Darkness of the road ahead, 0 to 1. */
  claraK = 0;
  /** The brightness in force; the player's headlights follow it too. */
  readonly clara: Brightness = { ...HEADLIGHT_TIERS[0] };
  wetK = 0;
  /** How haunted the road is, 0 to 1. */
  cursedK = 0;
  beaconClock = 0;
  /** The asphalt takes screen-space reflections. */
  reflectMask = false;
}

export function updateRoadLook(world: WorldStreamer, distance: number, dt: number): void {
  const { look } = world;
  blinkBeacons(world, dt);
  followDarkness(world, distance);
  if (look.themeK < 1 || look.photoLit !== a11yState.photo) {
    look.themeK = Math.min(1, look.themeK + dt / THEME_BLEND_S);
    look.photoLit = a11yState.photo;
    applyTheme(world);
  }
  applyGroundLights(world);
}

export function setTheme(world: WorldStreamer, theme: HighwayTheme, instant = false): void {
  const { look } = world;
  if (theme !== look.themeTo) {
    look.themeFrom = look.themeTo ?? theme;
    look.themeTo = theme;
    look.themeK = 0;
  }
  if (instant) {
    look.themeK = 1;
    applyTheme(world);
  }
}

/** From 0 (dry) to 1. */
export function setWet(world: WorldStreamer, wet: number): void {
  world.look.wetK = wet;
  applyAsphalt(world);
}

/** Puts out the lights of all tunnels and darkens the land, from 0 (an ordinary night) to 1. */
export function setCursed(world: WorldStreamer, k: number): void {
  const { kit, look } = world;
  const cursedK = Math.round(clamp(k, 0, 1) * CURSE.steps) / CURSE.steps;
  if (cursedK === look.cursedK) return;
  look.cursedK = cursedK;
  const light = Math.max(CURSE.tunnelLight, 1 - cursedK);
  kit.tunnelLight.color.fromArray(KIT_BASE.tunnelLight).multiplyScalar(light);
  kit.tunnelStrip.color.fromArray(KIT_BASE.tunnelStrip).multiplyScalar(light);
  setMoonlight(moonlightFor(look));
  applyTheme(world);
}

/** How sharp the road stays at a slant, and whether it mirrors the scene. */
export function setUltra({ kit, look }: WorldStreamer, anisotropy: number, reflect: boolean): void {
  for (const texture of [kit.asphalt.map, kit.windows.map]) {
    if (!texture || texture.anisotropy === anisotropy) continue;
    texture.anisotropy = anisotropy;
    texture.needsUpdate = true;
  }
  if (reflect !== look.reflectMask) setReflectMask(kit.asphalt, reflect);
  look.reflectMask = reflect;
}

function blinkBeacons({ kit, look }: WorldStreamer, dt: number): void {
  look.beaconClock = (look.beaconClock + dt) % BEACON.periodS;
  kit.beacon.color.setRGB(look.beaconClock < BEACON.litS ? BEACON.litRed : BEACON.darkRed, BEACON.green, BEACON.blue);
}

function followDarkness(world: WorldStreamer, distance: number): void {
  const { kit, look, route } = world;
  const darkness =
    headlightTier() > 0 ? Math.round(roadDarkness(route, distance) * DARKNESS_STEPS) / DARKNESS_STEPS : 0;
  if (darkness === look.claraK) return;
  look.claraK = darkness;
  const { faixa, tacha, ambar } = blendHeadlight(darkness, look.clara);
  kit.line.color.fromArray(KIT_BASE.line).multiplyScalar(faixa);
  kit.bright.color.fromArray(KIT_BASE.bright).multiplyScalar(tacha);
  kit.amber.color.fromArray(KIT_BASE.amber).multiplyScalar(ambar);
  applyAsphalt(world);
}

function applyAsphalt({ kit: { asphalt }, look: { wetK, clara } }: WorldStreamer): void {
  asphalt.roughness = lerp(KIT_BASE.asphalt.roughness, WET.roughness, wetK);
  asphalt.envMapIntensity = lerp(KIT_BASE.asphalt.reflection, WET.reflection, wetK);
  asphalt.color.setHex(KIT_BASE.asphalt.colour).lerp(WET.colour, wetK).multiplyScalar(clara.asfalto);
}

function applyGroundLights({ kit, look: { photoLit, wetK, cursedK } }: WorldStreamer): void {
  const { opacity } = KIT_BASE;
  const strength = lightFx.k * (coarseBatching() ? LOW_TIER_POOLS : 1);
  const wetGain = photoLit ? 1 : 1 + (WET.streakGain * Math.round(wetK * WET.steps)) / WET.steps;
  kit.pool.opacity = strength * opacity.pool;
  kit.lampStreak.opacity = strength * opacity.lampStreak * wetGain;
  const inTunnel = strength * (1 - cursedK);
  kit.tunnelPool.opacity = inTunnel * (photoLit ? CALM.tunnelPool : opacity.tunnelPool);
  kit.tunnelStreak.opacity = inTunnel * (photoLit ? CALM.tunnelStreak : opacity.tunnelStreak);
}

function moonlightFor({ cursedK }: RoadLook): number {
  return lerp(1, CURSE.moonlight, cursedK);
}

function applyTheme({ kit, look }: WorldStreamer): void {
  const { themeFrom, themeTo, themeK, photoLit } = look;
  if (!themeFrom || !themeTo) return;
  blend(kit.lampHead.color, themeFrom.lamp, themeTo.lamp, themeK).multiplyScalar(photoLit ? CALM.lampHead : 1);
  blend(kit.pool.color, themeFrom.pool, themeTo.pool, themeK).multiplyScalar(photoLit ? CALM.groundLight : 1);
  kit.lampStreak.color.copy(kit.pool.color).multiplyScalar(STREAK_OVER_POOL);
  kit.ground.color.setHex(themeFrom.ground).lerp(target.setHex(themeTo.ground), themeK);
  moonlitGreen(kit.ground.color, KIT_BASE.groundGain * moonlightFor(look));
}

function blend(out: Color, from: LinearRgb, to: LinearRgb, k: number): Color {
  return out.fromArray(from).lerp(target.fromArray(to), k);
}
