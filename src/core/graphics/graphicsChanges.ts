/** Keeps the renderer in step with the window and with the graphics options when they change. */
import { setRenderTier } from '@/cars/traffic/renderTier';
import { setAspect } from '@/player/camera/CameraRig';
import { compactBatches } from '@/render/batch/hostedBatches';
import { gfxAutoAdj, gfxAutoChange, setGfxTier } from '@/render/quality/gfxOptions';
import { resizeRenderer, setGoodDevice, setLite } from '@/render/renderQuality';
import { prewarmAsync } from '@/render/warmup/shaderWarmup';
import { resetWorld, syncAmbiente } from '@/road/world/WorldStreamer';
import { ambienteLevel } from '@/scenery/ambiente';
import { setSkylineLevel } from '@/scenery/sky/SkyEnvironment';
import { gpuTier, isLiteDevice } from '@/shell/gpuTier';
import { qualityWasStored, saveSettings } from '@/shell/settings/settings';
import { forgetPicture } from '../frame/coveredScene';
import type { Game } from '../Game';
import { refreshEventScene } from '../run/eventScene';
import { applyCarDetail, applyGfx, applyRenderOpts, applyShading } from './applyOptions';
import { adjustsItself, goodDevice, undoOldAutoDrop } from './deviceBench';
import { dropPendingQuality, isLite, rq } from './GraphicsState';

const LONGEST_SHADER_HOLD_MS = 2500;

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
  setRenderTier(renderer, rq(game));
  setLite(renderer, isLite(game));
  document.documentElement.classList.toggle('q-low', settings.quality === 'low');
}

/** After the settings' quality has changed. */
export function applyQuality(game: Game): void {
  applyTier(game);
  applyGfx(game, true);
}

export function resize({ app, renderer, rig, player, rivals, remotes, cine, loop }: Game): void {
  const { clientWidth, clientHeight } = app;
  loop.resizeDue = false;
  // Also when its size comes out the same, the canvas is wiped: a picture that was left standing is drawn anew.
  forgetPicture(loop);
  resizeRenderer(renderer, clientWidth, clientHeight);
  setAspect(rig, clientWidth / Math.max(1, clientHeight));
  player.raceCopy.viewportHeight = rivals.detail.viewportHeight = remotes.viewportHeight = clientHeight;
  cine.viewWidth = clientWidth;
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

/** Whoever switches the adjusting off also keeps the quality that a race was about to give up, even over a reload. */
export function onAutoAdjChange(game: Game): void {
  applyRenderOpts(game);
  if (gfxAutoAdj()) return;
  dropPendingQuality(game);
  saveSettings(game.settings);
}

export async function holdForShaders({ graphics, renderer, scene }: Game): Promise<void> {
  const hold = ++graphics.holdId;
  graphics.holdRender = true;
  // Each change leaves batches behind, and a player who tries every option outruns the slow sweep.
  compactBatches(renderer);
  await prewarmAsync(renderer, scene, LONGEST_SHADER_HOLD_MS);
  if (hold === graphics.holdId) graphics.holdRender = false;
}
