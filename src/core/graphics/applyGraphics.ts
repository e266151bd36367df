/** Keeps the renderer in step with the window and with the graphics options when they change. */

import type { CarDetail } from '@/cars/build/carDetail';
import { setTrafficMicro } from '@/cars/traffic/trafficLod';
import { setAspect } from '@/player/camera/CameraRig';
import type { RenderTier } from '@/render/pixelRatio';
import {
  gfxAutoAdj,
  gfxAutoChange,
  gfxLevel,
  gfxMicro,
  gfxNow,
  gfxScale,
  gfxScaleFixed,
  setGfxTier,
  setMicroAuto,
} from '@/render/quality/gfxOptions';
import { type QualityChoice, QualityUp } from '@/render/quality/QualityUp';
import {
  renderOptionsOf,
  resizeRenderer,
  setGoodDevice,
  setLite,
  setOptions,
  setQuality,
} from '@/render/renderQuality';
import { prewarmAsync } from '@/render/shaderWarmup';
import { resetWorld, setWorldMicro, syncAmbiente } from '@/road/world/WorldStreamer';
import { ambienteLevel } from '@/scenery/ambiente';
import { setSkylineLevel, setSkyMicro } from '@/scenery/sky/SkyEnvironment';
import { hasLittleMemory } from '@/scenery/stages/stageOptions';
import { gpuTier, isLiteDevice } from '@/shell/gpuTier';
import { microOn } from '@/shell/launch/launchSwitches';
import { qualityWasStored, saveSettings } from '@/shell/settings/settings';
import type { Game } from '../Game';
import { refreshEventScene } from '../run/eventScene';
import { applyCarDetail, applyGfx, applyShading } from './applyGfx';
import { adjustsItself, DeviceBenchState, goodDevice, undoOldAutoDrop } from './deviceBench';
import { dropPendingQuality } from './qualitySwitch';

const LONGEST_SHADER_HOLD_MS = 2500;

export class GraphicsState {
  /** The lightest way of drawing, for the weakest devices. */
  micro = false;
  readonly weakDev = hasLittleMemory();
  /** The car detail that was applied last. */
  gfxCarLod: CarDetail | null = null;
  /** Nothing is drawn while new shaders compile. Only the end of the latest hold lifts it. */
  holdRender = false;
  holdId = 0;

  readonly device = new DeviceBenchState();
  readonly qualityUp = new QualityUp();
  /** A change of quality that waits for the menu or the next start; `up` marks a trial. */
  qualityPending: (QualityChoice & { up: boolean }) | null = null;
  /** While the tier changes no frame runs, and a start that is asked for waits here. */
  qualitySwitching = false;
  afterQualitySwitch: (() => void) | null = null;
  /** The governor's seconds of struggle at the previous frame. */
  lastStruggle = 0;
  /** The scene has been under heavy load, and the governor is still to hear of its end. */
  heavyWas = false;
  /** Tiles of a large picture: one is drawn in each frame. */
  readonly snapJobs: (() => void)[] = [];
}

/** The renderer's tier for the player's quality setting. */
export function rq({ settings }: Game): RenderTier {
  return gfxLevel(settings.quality);
}

export function isLite({ settings }: Game): boolean {
  return settings.lite && settings.quality === 'low';
}

/** The first quality of this visit. Everything that is made after the renderer depends on it. */
export function settleQuality(game: Game): void {
  const { settings, renderer } = game;
  const gl = renderer.renderer.getContext();
  if (!qualityWasStored()) {
    settings.quality = gpuTier(gl);
    settings.lite = adjustsItself(game) && isLiteDevice(gl);
  }
  undoOldAutoDrop(game);
  applyTier(game);
  setGoodDevice(renderer, goodDevice(game));
  applyCarDetail(game);
  applyShading(game);
}

function applyTier(game: Game): void {
  const { settings, renderer } = game;
  setGfxTier(settings.quality);
  setQuality(renderer, rq(game));
  setLite(renderer, isLite(game));
  document.documentElement.classList.toggle('q-low', settings.quality === 'low');
}

/** After the settings' quality has changed. */
export function applyQuality(game: Game): void {
  applyTier(game);
  applyGfx(game, true);
}

export function resize({ app, renderer, rig, player, rivals, cine }: Game): void {
  const { clientWidth, clientHeight } = app;
  resizeRenderer(renderer, clientWidth, clientHeight);
  setAspect(rig, clientWidth / Math.max(1, clientHeight));
  player.raceCopy.viewportHeight = rivals.detail.viewportHeight = clientHeight;
  cine.viewWidth = clientWidth;
}

export function applyRenderOpts({ renderer }: Game): void {
  setOptions(renderer, renderOptionsOf(gfxNow, gfxScale(), gfxScaleFixed() || !gfxAutoAdj()));
}

export function applyMicro(game: Game): void {
  setMicroAuto(isLite(game) && microOn());
  const micro = gfxMicro();
  game.graphics.micro = game.player.raceCopy.micro = micro;
  setTrafficMicro(micro);
  setWorldMicro(game.world, micro);
  setSkyMicro(game.env, micro);
}

export function onAmbienteChange(game: Game, initial: boolean): void {
  setSkylineLevel(game.env, ambienteLevel('predios'));
  if (syncAmbiente(game.world) && !initial && game.state === 'menu') resetWorld(game.world, game.route);
}

/** A player who sets an option by hand has taken the quality out of the game's hands. */
export function onGfxChange(game: Game): void {
  const { settings, world } = game;
  const byHand = !gfxAutoChange();
  const wasLowScenery = world.lowScenery;
  applyGfx(game, false);
  if (byHand && settings.qualityAuto) {
    settings.qualityAuto = settings.lite = false;
    setLite(game.renderer, false);
    dropPendingQuality(game);
    saveSettings(settings);
  }
  if (game.state === 'menu' && world.lowScenery !== wasLowScenery) resetWorld(world, game.route);
  refreshEventScene(game);
  if (byHand) void holdForShaders(game);
}

export async function holdForShaders({ graphics, renderer, scene }: Game): Promise<void> {
  const hold = ++graphics.holdId;
  graphics.holdRender = true;
  await prewarmAsync(renderer, scene, LONGEST_SHADER_HOLD_MS);
  if (hold === graphics.holdId) graphics.holdRender = false;
}
