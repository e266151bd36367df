/** Changing the tier of the running game: everything is rebuilt and compiled while no frame runs. */
import { elById, setShown } from '@/base/dom/elements';
import { setHtml } from '@/base/dom/html';
import { afterTwoFrames } from '@/base/frames';
import { markHeavy, perfEvent } from '@/base/perfLog';
import { flushLook } from '@/player/model/carModelSlot';
import { resetGfx } from '@/render/quality/gfxOptions';
import { adaptQuiet } from '@/render/quality/governor/adaptation';
import { type QualityChoice, qualityStep } from '@/render/quality/QualityUp';
import { parallelShaders } from '@/render/warmup/shaderWarmup';
import { resetWorld } from '@/road/world/WorldStreamer';
import { resetAmbiente } from '@/scenery/ambiente';
import { trHtml } from '@/shell/text/texts';
import type { Game } from '../Game';
import { refreshEventScene } from '../run/eventScene';
import { prewarm } from '../start/prewarm';
import { dropPendingQuality } from './GraphicsState';
import { applyQuality, holdForShaders } from './graphicsChanges';
import { QUALITY_LOG, qualityLogName } from './qualityTexts';

const QUIET_AFTER_MS = 1500;

export function runAfterSwitch({ graphics }: Game): void {
  const waiting = graphics.afterQualitySwitch;
  graphics.afterQualitySwitch = null;
  waiting?.();
}

function qualityOverlay(show: boolean): void {
  const overlay = elById('q-switch');
  if (show) setHtml(overlay, trHtml('gq.overlay'));
  setShown(overlay, show);
}

/** Switches without saving the choice, and never fails. `detail` goes into the performance log. */
export async function switchQuality(game: Game, choice: QualityChoice, detail: string): Promise<void> {
  const { graphics, renderer } = game;
  graphics.qualitySwitching = true;
  // Whatever tells the player to wait must be on screen before the page stops answering.
  await new Promise<void>(afterTwoFrames);
  const startedAt = performance.now();
  try {
    rebuildAt(game, choice);
    flushLook(game.player);
    await prewarm(game);
  } catch (error) {
    console.warn('[gráficos] troca de qualidade', error);
  }
  graphics.qualitySwitching = false;
  adaptQuiet(renderer, QUIET_AFTER_MS);
  markHeavy();
  const driver = parallelShaders(renderer) ? '' : ' · sem compilação paralela';
  perfEvent(QUALITY_LOG, detail + driver, performance.now() - startedAt);
}

function rebuildAt(game: Game, { quality, lite }: QualityChoice): void {
  const { world } = game;
  const wasLowScenery = world.lowScenery;
  game.settings.quality = quality;
  game.settings.lite = lite;
  applyQuality(game);
  if (game.state === 'menu' && world.lowScenery !== wasLowScenery) resetWorld(world, game.route);
  refreshEventScene(game);
  // Another tier sorts the same materials into other batches, which have to be met anew.
  game.batches.traffic.warmI = 0;
  world.warm.sampled = 'none';
}

/** A tier picked in the settings starts from its own preset, and ends the automatic choice of tier for good. */
export function applyPickedQuality(game: Game): void {
  const { settings } = game;
  settings.qualityAuto = false;
  dropPendingQuality(game);
  resetGfx();
  resetAmbiente();
  rebuildAt(game, { quality: settings.quality, lite: false });
  void holdForShaders(game);
}

export async function switchBehindOverlay(game: Game, choice: QualityChoice, detail: string): Promise<void> {
  qualityOverlay(true);
  await switchQuality(game, choice, detail);
  qualityOverlay(false);
}

/** For measurements: another quality, in the menu and for this visit only. */
export async function perfBenchQuality(game: Game, choice: QualityChoice): Promise<void> {
  if (game.graphics.qualitySwitching || game.state !== 'menu') return;
  if (qualityStep(choice) === qualityStep(game.settings)) return;
  await switchBehindOverlay(game, choice, `teste de desempenho: ${qualityLogName(choice)}`);
  runAfterSwitch(game);
}
