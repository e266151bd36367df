/** The end of a run: it keeps the record and puts the summary on screen. */

import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { noteQualityRace } from '@/core/graphics/autoQuality';
import { hidePursuit } from '@/core/race/police/pursuit';
import { phantomActive } from '@/core/race/specialPowers';
import { bestOfRun, isRanked, RECORD_WORTH_CHASING_M } from '@/core/run/localBests';
import type { RunEnd } from '@/core/runSummary';
import { setCloseLine, setOnlineResult, setRetryLabel, showSummary } from '@/hud/GameOverSummary';
import { setFlash } from '@/player/carLights';
import { showDriftResults } from '@/player/drift/driftArming';
import { fmtInt } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { stopChaser } from '@/traffic/police/PoliceChaser';
import { settleRecord } from './records';

/** A run that reached this share of the record is told how little was missing. */
const CLOSE_SHARE = 0.75;

export function finishRace(game: Game, reason: RunEnd): void {
  const { hud, player, run } = game;
  noteQualityRace(game);
  hud.lightGesture.cancel();
  setFlash(player, false);
  stopChaser(game.chase);
  const newRecord = settleRecord(game);
  game.state = 'gameover';
  hidePursuit(game);

  setOnlineResult(hud, whyUnranked(game));
  setCloseLine(hud, closeLine(game));
  setRetryLabel(hud, tr('race.end.retry'));
  const { distance, crashSpeed, nearMisses, escapes } = run;
  const best = bestOfRun(game);
  showSummary(hud, { reason, distance, crashSpeed, topSpeed: player.topSpeed, nearMisses, escapes, best, newRecord });
  showDriftResults(player);
}

function whyUnranked(game: Game): string {
  if (phantomActive(game)) return tr('race.res.phantom');
  return game.run.hyperRun ? tr('race.res.hyper') : '';
}

function closeLine(game: Game): Markup | null {
  const { distance } = game.run;
  const best = bestOfRun(game);
  const missingM = Math.ceil(best - distance);
  const close = missingM > 0 && best > RECORD_WORTH_CHASING_M && distance >= CLOSE_SHARE * best;
  return close && isRanked(game) ? trHtml('race.end.close', { m: fmtInt(missingM) }) : null;
}
