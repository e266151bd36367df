/** Keeps the renderer in step with the window and with the graphics options when they change. */

import type { CarDetail } from '@/cars/build/carDetail';
import { setTrafficMicro } from '@/cars/traffic/trafficLod';
import { setAspect } from '@/player/camera/CameraRig';
import type { RenderTier } from '@/render/pixelRatio';
import { gfxAutoChange, gfxLevel, gfxMicro, gfxNow, gfxScale, setMicroAuto } from '@/render/quality/gfxOptions';
import { renderOptionsOf, resizeRenderer, setLite, setOptions } from '@/render/renderQuality';
import { prewarmAsync } from '@/render/shaderWarmup';
import { resetWorld, setWorldMicro, syncAmbiente } from '@/road/world/WorldStreamer';
import { ambienteLevel } from '@/scenery/ambiente';
import { setSkylineLevel, setSkyMicro } from '@/scenery/sky/SkyEnvironment';
import { deviceNavigator } from '@/shell/device';
import { microOn } from '@/shell/launch/launchSwitches';
import { saveSettings } from '@/shell/settings/settings';
import type { Game } from '../Game';
import { applyGfx } from './applyGfx';

const LONGEST_SHADER_HOLD_MS = 2500;
const WEAK_DEVICE_GB = 3;

export class GraphicsState {
  /** The lightest way of drawing, for the weakest devices. */
  micro = false;
  readonly weakDev = (deviceNavigator().deviceMemory ?? Infinity) <= WEAK_DEVICE_GB;
  /** The car detail that was applied last. */
  gfxCarLod: CarDetail | null = null;
  /** Nothing is drawn while new shaders compile. Only the end of the latest hold lifts it. */
  holdRender = false;
  holdId = 0;
}

/** The renderer's tier for the player's quality setting. */
export function rq({ settings }: Game): RenderTier {
  return gfxLevel(settings.quality);
}

export function isLite({ settings }: Game): boolean {
  return settings.lite && settings.quality === 'low';
}

export function resize({ app, renderer, rig, player }: Game): void {
  const { clientWidth, clientHeight } = app;
  resizeRenderer(renderer, clientWidth, clientHeight);
  setAspect(rig, clientWidth / Math.max(1, clientHeight));
  player.raceCopy.viewportHeight = clientHeight;
}

export function applyRenderOpts({ renderer }: Game): void {
  setOptions(renderer, renderOptionsOf(gfxNow, gfxScale()));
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
    saveSettings(settings);
  }
  if (game.state === 'menu' && world.lowScenery !== wasLowScenery) resetWorld(world, game.route);
  if (byHand) void holdForShaders(game);
}

export async function holdForShaders({ graphics, renderer, scene }: Game): Promise<void> {
  const hold = ++graphics.holdId;
  graphics.holdRender = true;
  await prewarmAsync(renderer, scene, LONGEST_SHADER_HOLD_MS);
  if (hold === graphics.holdId) graphics.holdRender = false;
}
