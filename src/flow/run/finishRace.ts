/** The end of a run: it keeps the record, tells the server and puts the summary on screen. */

import { offerPush } from '@/account/push/pushOpening';
import { sendDailyScore, sendRunScore } from '@/account/runs/scoreResults';
import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { noteQualityRace } from '@/core/graphics/autoQuality';
import { hidePursuit } from '@/core/race/police/pursuit';
import { phantomActive } from '@/core/race/specialPowers';
import { bestOfRun, countsForRecord, isRanked, RECORD_WORTH_CHASING_M } from '@/core/run/localBests';
import type { RunEnd } from '@/core/runSummary';
import { setCloseLine, setOnlineResult, setRetryLabel, showSummary } from '@/hud/gameOverSummary';
import { setFlash } from '@/player/carLights';
import { showDriftResults } from '@/player/drift/driftArming';
import { ratingOnRun } from '@/shell/ratingPrompt';
import { fmtInt } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { stopChaser } from '@/traffic/police/PoliceChaser';
import { reportRun } from '../summary/runReport';
import { settleRecord } from './records';

/** A run that reached this share of the record is told how little was missing. */
const CLOSE_SHARE = 0.75;

export function finishRace(game: Game, reason: RunEnd): void {
  const { hud, player, run } = game;
  noteQualityRace(game);
  hud.lightGesture.cancel();
  setFlash(player, false);
  stopChaser(game.chase);
  const bestBefore = bestOfRun(game);
  const newRecord = settleRecord(game);
  ratingOnRun(newRecord, bestBefore);
  game.state = 'gameover';
  hidePursuit(game);

  sendResults(game);
  setCloseLine(hud, closeLine(game));
  setRetryLabel(hud, tr(game.dailyRun ? 'race.end.retryDaily' : 'race.end.retry'));
  const { distance, crashSpeed, nearMisses, escapes } = run;
  const figures = { distance, crashSpeed, topSpeed: player.topSpeed, nearMisses, escapes, best: bestOfRun(game) };
  showSummary(hud, { ...figures, reason, newRecord, daily: game.dailyRun });
  showDriftResults(player);
  offerPush(game, newRecord);
}

/** Every run is reported and paid, but only a ranked one has a score. The answers land on the summary as they come. */
function sendResults(game: Game): void {
  setOnlineResult(game.hud, whyUnranked(game));
  void reportRun(game);
  if (isRanked(game)) void (game.dailyRun ? sendDailyScore : sendRunScore)(game);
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
  return close && countsForRecord(game) ? trHtml('race.end.close', { m: fmtInt(missingM) }) : null;
}
