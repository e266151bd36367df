/**
 * The game lowers its quality a step when a race is more than the device can take, and tries a step up after many
 * smooth ones. Another tier means new shaders and a new car, so it is decided in the race and carried out after it.
 */
import { perfEvent } from '@/base/perfLog';
import { showToast } from '@/hud/race/Notices';
import { batterySaver, gfxNow, setGfxOption } from '@/render/quality/gfxOptions';
import { type QualityChoice, qualityStep } from '@/render/quality/QualityUp';
import { setLite } from '@/render/renderQuality';
import { type QualityTier, tierBelow } from '@/shell/gpuTier';
import { saveSettings, setQueuedQuality } from '@/shell/settings/settings';
import { trHtml } from '@/shell/text/texts';
import type { Game } from '../Game';
import { RUN_STATES } from '../gameStates';
import { adjustsItself, gfxPickedQuality, qualityTop } from './deviceBench';
import { dropPendingQuality } from './GraphicsState';
import { applyQuality } from './graphicsChanges';
import { runAfterSwitch, switchBehindOverlay } from './qualitySwitch';
import { QUALITY_LOG, qualityLogName, qualityNotice } from './qualityTexts';

/** Seconds of struggle. A quality that the player picked is given up less readily. */
const STRUGGLE_S = { limit: 12, limitWhenPicked: 20, smoothBelow: 2 } as const;
const SHORTEST_COUNTED_RACE_S = 30;

/** How one run went for the device. */
export class RaceQuality {
  qualityRaceDown = false;
  /** The longest struggle, in seconds. */
  qualityRacePeak = 0;
  qualityRaceCounted = false;
}

/** Once a frame. */
export function checkAutoQuality(game: Game): void {
  if (game.state !== 'running' || game.settings.lite || !adjustsItself(game)) return;
  const { auto } = game.renderer;
  const { quality: race } = game.run;
  // It changes once in many frames, and only then is storage worth asking.
  const grew = auto.struggle > game.graphics.lastStruggle;
  game.graphics.lastStruggle = auto.struggle;
  race.qualityRacePeak = Math.max(race.qualityRacePeak, auto.struggle);
  if (!grew || auto.struggle < STRUGGLE_S.limit) return;

  const picked = gfxPickedQuality();
  if (picked && auto.struggle < STRUGGLE_S.limitWhenPicked) return;
  auto.struggle = 0;
  if (!game.graphics.qualityPending) giveUpOneStep(game, picked);
}

function giveUpOneStep(game: Game, picked: QualityTier | null): void {
  const { settings, renderer, hud } = game;
  const lower = { quality: tierBelow(settings.quality), lite: settings.quality === 'low' };
  if (picked) {
    // A picked quality is never lowered by more than one step.
    if (qualityStep(settings) < qualityStep({ quality: picked, lite: false })) return;
    showToast(hud, qualityNotice('gq.downPicked', lower));
  } else if (!lower.lite && gfxNow.aa !== '0' && renderer.auto.bound !== 'cpu') {
    setGfxOption('aa', '0', true);
    showToast(hud, trHtml('gq.aaOff'));
    return;
  } else {
    showToast(hud, qualityNotice(lower.lite ? 'gq.auto' : 'gq.downNext', lower));
  }
  stepDown(game, lower);
}

function stepDown({ settings, renderer, graphics, run }: Game, lower: QualityChoice): void {
  graphics.qualityPending = { ...lower, up: false };
  graphics.qualityUp.wentDown();
  run.quality.qualityRaceDown = true;
  if (lower.lite) {
    // Lite needs no new shaders, so most of it can help at once.
    settings.lite = true;
    setLite(renderer, true);
  } else {
    perfEvent(
      QUALITY_LOG,
      `decidida na corrida: ${settings.quality}→${lower.quality} (aplica no menu/próxima largada)`,
    );
  }
  // A device that struggles may never see the end of the race: a reload starts on the lower tier too.
  setQueuedQuality(lower);
  saveSettings(settings);
}

/** When a race ends, however it ends. */
export function noteQualityRace(game: Game): void {
  const { settings, graphics, run, treino, online } = game;
  const { quality: race } = run;
  // Free roam has no end, and every life in it would count.
  const isRace = !treino.active && online.mode !== 'free';
  if (race.qualityRaceCounted || run.raceTime < SHORTEST_COUNTED_RACE_S || !isRace) return;
  race.qualityRaceCounted = true;
  if (!adjustsItself(game) || graphics.qualityPending || batterySaver()) return;

  const smooth = !race.qualityRaceDown && race.qualityRacePeak < STRUGGLE_S.smoothBelow;
  const higher = graphics.qualityUp.raceEnded(smooth, settings, qualityTop(game));
  if (!higher) return;
  graphics.qualityPending = { ...higher, up: true };
  perfEvent(QUALITY_LOG, `teste de subida decidido: ${qualityLogName(settings)}→${qualityLogName(higher)}`);
}

/** Carries out the change that waits, if any, and then calls `then`. `reason` goes into the performance log. */
export async function applyPendingQuality(game: Game, reason: 'menu' | 'largada', then?: () => void): Promise<void> {
  const { graphics, settings, hud } = game;
  graphics.afterQualitySwitch = then ?? graphics.afterQualitySwitch;
  if (graphics.qualitySwitching) return;
  const pending = graphics.qualityPending;
  dropPendingQuality(game);

  if (pending && adjustsItself(game)) {
    const sameTier = pending.quality === settings.quality;
    if (sameTier) changeLite(game, pending, reason);
    else await switchBehindOverlay(game, pending, `${settings.quality}→${pending.quality} · ${reason}`);
    saveSettings(settings);
    if (pending.up || !sameTier) showToast(hud, qualityNotice(pending.up ? 'gq.upTest' : 'gq.auto', pending));
  }
  runAfterSwitch(game);
}

function changeLite(game: Game, { lite, up }: QualityChoice & { up: boolean }, reason: string): void {
  const startedAt = performance.now();
  game.settings.lite = lite;
  applyQuality(game);
  const detail = `${qualityLogName(game.settings)}${up ? ' (teste de subida)' : ''} · ${reason}`;
  perfEvent(QUALITY_LOG, detail, performance.now() - startedAt);
}

/**
 * Answers whether a start has to wait for a change of quality; `start` is then called when that is done. A match waits
 * for nobody, so it only lets a change end that is under way.
 */
export function startWaitsForQuality(game: Game, start: () => void): boolean {
  const { qualitySwitching, qualityPending } = game.graphics;
  const mayBegin = qualityPending && !game.online.match && !RUN_STATES.has(game.state);
  if (!qualitySwitching && !mayBegin) return false;
  void applyPendingQuality(game, 'largada', () => RUN_STATES.has(game.state) || start());
  return true;
}
