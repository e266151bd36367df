/** Hands the effective graphics options to every room that draws. */
import { setCarDetail } from '@/cars/build/carDetail';
import { setClearcoat } from '@/cars/paint/carMaterials';
import { setPaintAnim } from '@/cars/paint/paintClock';
import { setTrafficView } from '@/cars/traffic/fogThinning';
import { setRenderTier } from '@/cars/traffic/renderTier';
import { setFarTailBloom, setTrafficMicro, setTrafficTier } from '@/cars/traffic/trafficLod';
import { setHeadlight } from '@/player/carLights';
import { setLook } from '@/player/model/carModelSlot';
import { setLightFxMode } from '@/render/effects/lightFx';
import { applyParticles } from '@/render/effects/particles';
import { setSkidQuality } from '@/render/effects/smoke/SkidMarks';
import { maxAnisotropy } from '@/render/GameRenderer';
import {
  gfxAutoAdj,
  gfxMicro,
  gfxNow,
  gfxScale,
  gfxScaleFixed,
  gfxUltra,
  lightFxDefault,
  setMicroAuto,
  tierSaturation,
} from '@/render/quality/gfxOptions';
import { renderOptionsOf, setOptions, setSaturation } from '@/render/renderQuality';
import { setTrailShow } from '@/render/trails/TrailFx';
import { setUltra } from '@/road/world/roadLook';
import { setWorldLow, setWorldMicro, setWorldView } from '@/road/world/WorldStreamer';
import { setAmbienteTier } from '@/scenery/ambiente';
import { setFaintEmissiveOff } from '@/scenery/kit/faintEmissive';
import { setReliefEnabled } from '@/scenery/materials/relief';
import { setRoadDetailEnabled } from '@/scenery/materials/roadDetail';
import { setSkyMicro, setSkyView } from '@/scenery/sky/skyAir';
import { switchOn } from '@/shell/launch/launchSwitches';
import { setLite } from '@/traffic/rivals/rivalDetail';
import type { Game } from '../Game';
import { isLite, rq } from './GraphicsState';

/**
 * Pushes the current graphics options and the player's settings out through setters on the
 * renderer, the world, the sky, the cars and the traffic. applyGfx makes the full pass, while the
 * exported narrower functions refresh one part after a single choice. The tier has to be settled
 * beforehand, because tier defaults such as the light effects are asked for here and written into
 * the settings. What was last applied stays in game.graphics, which lets an unchanged car detail
 * be skipped.
 */
const USUAL_ANISOTROPY = 8;
/**
 * Saturation is a fraction, so equality is judged with a margin: 1.2004 against a default of 1.2
 * is off by 0.0004 and still counts as the default.
 */
const SATURATION_TOLERANCE = 0.001;

/** `rebuildLook` builds the player's car anew even when its detail has not changed. */
export function applyGfx(game: Game, rebuildLook: boolean): void {
  // A changed option arrives here without passing through applyTier, so the render tier has to be
  // set in this pass too.
  setRenderTier(game.renderer, rq(game));
  applyRenderOpts(game);
  applyLevelDefaults(game);
  applyShading(game);
  applyScenery(game);
  applyEffects(game);
  // The answer is kept because it is true only once per change; asking again further down would
  // give false.
  const detailChanged = applyCarDetail(game);
  applyMicro(game);
  setLite(game.rivals.detail, game.rivals.pool, game.settings.quality === 'low');
  setHeadlight(game.player, gfxNow.lights === 'on');
  if (rebuildLook || (detailChanged && game.player.model)) setLook(game.player, game.starter.standIn ?? game.look);
}

/** Light effects and saturation follow the tier until the player has chosen them. */
function applyLevelDefaults({ settings, renderer }: Game): void {
  if (!settings.lightFxSet) settings.lightFx = lightFxDefault();
  if (!settings.saturationSet) settings.saturation = tierSaturation();
  setLightFxMode(settings.lightFx);
  setSaturation(renderer, settings.saturation);
}

/** A choice that equals the tier's default is no choice: it goes on following the tier. */
export function applyPickedLightFx(game: Game): void {
  game.settings.lightFxSet = game.settings.lightFx !== lightFxDefault();
  applyLevelDefaults(game);
}

export function applyPickedSaturation(game: Game): void {
  // With a default of 1.2, a pick of 1.25 is kept as a choice. A pick of 1.2004 clears the flag,
  // and the call below then snaps the setting to exactly 1.2.
  game.settings.saturationSet = Math.abs(game.settings.saturation - tierSaturation()) > SATURATION_TOLERANCE;
  applyLevelDefaults(game);
}

export function applyPickedParticles({ settings }: Game): void {
  // Cleared before the settings are handed on; from then on applyEffects also stops raising the
  // particles on the extreme level.
  settings.particlesAuto = false;
  applyParticles(settings);
}

/** The features that are compiled into materials: set before anything is built, or they cost a second compilation. */
export function applyShading({ settings }: Game): void {
  const low = settings.quality === 'low';
  setClearcoat(gfxNow.reflect === 'on');
  setRoadDetailEnabled(!low);
  setReliefEnabled(!low);
  // This setter takes the opposite sense of the two above: true switches the feature off.
  setFaintEmissiveOff(low);
}

export function roadAnisotropy({ renderer }: Game): number {
  // The hardware limit holds in both cases: with a limit of 16 the extreme level gets 16 and the
  // others 8, with a limit of 4 both get 4.
  const most = maxAnisotropy(renderer);
  return gfxUltra() === 'extreme' ? most : Math.min(USUAL_ANISOTROPY, most);
}

function applyScenery(game: Game): void {
  const { world } = game;
  setWorldLow(world, gfxNow.scenery === 'low');
  setAmbienteTier(game.settings.quality);
  setWorldView(world, gfxNow.view);
  setSkyView(game.env, gfxNow.view);
  setTrafficView(gfxNow.view);
  setFarTailBloom(gfxNow.bloom !== 'off');
  setUltra(world, roadAnisotropy(game), gfxNow.ssr !== 'off');
}

function applyEffects({ settings }: Game): void {
  const lavish = settings.particlesAuto && gfxUltra() === 'extreme';
  // The raised particles go into a copy, so the player's stored settings keep their own value and
  // stay automatic.
  applyParticles(lavish ? { ...settings, particles: 'high', particlesAuto: false } : settings);
  setSkidQuality(gfxNow.smoke);
  setTrailShow(settings.trails);
  setPaintAnim(gfxNow.anim === 'on');
}

/** Answers whether the detail changed. */
export function applyCarDetail({ graphics }: Game): boolean {
  // Compared with the level last applied, so the setters below run only on a real change.
  if (gfxNow.cars === graphics.gfxCarLod) return false;
  graphics.gfxCarLod = gfxNow.cars;
  setCarDetail(gfxNow.cars);
  setTrafficTier(gfxNow.cars);
  return true;
}

export function applyRenderOpts({ renderer }: Game): void {
  // The last argument is true if either the scale is fixed or automatic adjusting is off, which is
  // why switching the adjusting calls this again.
  setOptions(renderer, renderOptionsOf(gfxNow, gfxScale(), gfxScaleFixed() || !gfxAutoAdj()));
}

export function applyMicro(game: Game): void {
  // Set before gfxMicro is asked, so that the one value handed to all the receivers below already
  // reflects it.
  setMicroAuto(isLite(game) && switchOn('micro'));
  const micro = gfxMicro();
  game.graphics.micro = game.player.raceCopy.micro = micro;
  setTrafficMicro(micro);
  setWorldMicro(game.world, micro);
  setSkyMicro(game.env, micro);
}
