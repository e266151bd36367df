/** What this device can afford: guessed from its GPU's name at first, and measured once while the menu stands idle. */
import { oneOf } from '@/base/fields';
import { markHeavy, perfEvent } from '@/base/perfLog';
import { isReadable, readText, writeText } from '@/base/storage';
import { type BenchTier, benchDispose, benchPrepare, benchProbe, benchTiers } from '@/render/benchProbes';
import { type BenchResult, benchSignature, GfxBench, loadBenchResult } from '@/render/quality/GfxBench';
import { batterySaver, gfxAutoAdj } from '@/render/quality/gfxOptions';
import { adaptQuiet } from '@/render/quality/governor/adaptation';
import { type QualityChoice, qualityStep } from '@/render/quality/QualityUp';
import { setGoodDevice } from '@/render/renderQuality';
import { isTouchFirst } from '@/shell/device';
import {
  glRendererName,
  gpuTier,
  highestTier,
  isAppleTouch,
  isLiteDevice,
  QUALITY_TIERS,
  type QualityTier,
} from '@/shell/gpuTier';
import { qualityWasStored, saveSettings } from '@/shell/settings/settings';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { QUALITY_LOG, qualityLogName } from './qualityTexts';

const KEYS = { picked: 'corvena.gfxPicked', dropExamined: 'corvena.autoDownFix' } as const;
const BENCH = { log: 'teste do aparelho', afterBootMs: 4000, quietMs: 1500 } as const;

export class DeviceBenchState {
  bench: GfxBench<BenchTier> | null = null;
  /** The bench runs once a launch, unless a race interrupts it. */
  benchTried = false;
  /** This device's result; undefined until storage has been asked. */
  benchDone?: BenchResult | null;
}

const glOf = ({ renderer }: Game) => renderer.renderer.getContext();

/** Where the choice could not be kept, the player is not asked for it at every visit. */
export function gfxPicked(): boolean {
  return !isReadable(KEYS.picked) || readText(KEYS.picked) !== null;
}

export function gfxPickedQuality(): QualityTier | null {
  return oneOf(readText(KEYS.picked), QUALITY_TIERS, null);
}

export function storeGfxPick(quality: QualityTier | 'auto'): void {
  writeText(KEYS.picked, quality);
}

/** The game may change the quality by itself. */
export function adjustsItself({ settings }: Game): boolean {
  return settings.qualityAuto && gfxAutoAdj();
}

/** The best quality that the game may choose by itself. */
export function qualityTop(game: Game): QualityChoice {
  const picked = gfxPickedQuality();
  if (picked) return { quality: picked, lite: false };
  const quality = highestTier(glOf(game));
  return { quality, lite: quality === 'low' && isLiteDevice(glOf(game)) };
}

function benchSig(game: Game): string {
  return benchSignature(glRendererName(glOf(game)));
}

export function benchResult(game: Game): BenchResult | null {
  const { device } = game.graphics;
  if (device.benchDone === undefined) device.benchDone = loadBenchResult(benchSig(game));
  return device.benchDone;
}

export function recommendedQuality(game: Game): { rec: QualityTier; measured: boolean } {
  const guessed = gpuTier(glOf(game));
  const measured = benchResult(game)?.rec;
  if (!measured) return { rec: guessed, measured: false };
  // Reading a pixel back is so slow on Apple's phones that the bench underrates them.
  const underrated = isAppleTouch(glOf(game)) && QUALITY_TIERS.indexOf(guessed) > QUALITY_TIERS.indexOf(measured);
  return { rec: underrated ? guessed : measured, measured: true };
}

export function goodDevice(game: Game): boolean {
  return !isTouchFirst() || recommendedQuality(game).rec === 'high';
}

/** Probing other tiers compiles their shaders, which the weakest devices had better spare themselves. */
function benchEligible({ settings }: Game): boolean {
  return !settings.lite;
}

/** The menu's first seconds pass before it begins. */
export function isBenchDue(game: Game): boolean {
  const { benchTried } = game.graphics.device;
  return !benchTried && !benchResult(game) && benchEligible(game) && !batterySaver();
}

/** Once a frame, before it is drawn: the real frame paints over what a probe has left on the canvas. */
export function benchStep(game: Game, now: number): void {
  const { device } = game.graphics;
  const { bench } = device;
  if (bench && isDriving(game)) cancelBench(game);
  if (game.state !== 'menu' || game.rig.showroom.on || document.hidden) return;
  if (bench) {
    bench.step(now, game.loop.lastCpu);
    if (bench.done) finishBench(game, bench.result);
  } else if (!device.benchTried && !batterySaver() && now - game.warm.bootAt >= BENCH.afterBootMs) {
    device.benchTried = true;
    if (!gfxPicked() && !benchResult(game)) startBench(game);
  }
}

function startBench(game: Game): void {
  const { renderer, graphics, settings } = game;
  perfEvent(BENCH.log, benchEligible(game) ? 'começou' : 'pulado (aparelho fraco)');
  if (!benchEligible(game)) return;
  graphics.device.bench = new GfxBench(benchSig(game), settings.quality, {
    tiers: benchTiers(renderer),
    prepare: (tier) => benchPrepare(renderer, tier),
    probe: (tier) => benchProbe(renderer, tier),
  });
}

function cancelBench({ graphics: { device }, renderer }: Game): void {
  device.bench = null;
  device.benchTried = false;
  benchDispose(renderer);
  perfEvent(BENCH.log, 'interrompido (corrida)');
}

function finishBench(game: Game, result: BenchResult | null): void {
  const { renderer, graphics } = game;
  graphics.device.bench = null;
  graphics.device.benchDone = result;
  benchDispose(renderer);
  adaptQuiet(renderer, BENCH.quietMs);
  markHeavy();
  perfEvent(BENCH.log, result ? `${result.rec} ${JSON.stringify(result.pred)}` : 'falhou');
  setGoodDevice(renderer, goodDevice(game));
}

/** Earlier versions lowered the quality of capable devices too readily. Such a device gets it back, once. */
export function undoOldAutoDrop(game: Game): void {
  const { settings } = game;
  if (readText(KEYS.dropExamined) === '1' || !writeText(KEYS.dropExamined, '1')) return;
  if (!qualityWasStored() || !adjustsItself(game) || !goodDevice(game)) return;
  const top = qualityTop(game);
  if (qualityStep(settings) >= qualityStep(top)) return;
  perfEvent(QUALITY_LOG, `volta ao teto (descida antiga): ${qualityLogName(settings)}→${top.quality}`);
  saveSettings(Object.assign(settings, top));
}
