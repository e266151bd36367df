/** The end of a run: it keeps the record, tells the server and puts the summary on screen. */

import { offerPush } from '@/account/push/pushOpening';
import { sendDailyScore, sendRunScore } from '@/account/runs/scoreResults';
import type { Markup } from '@/base/dom/html';
import { endCoaching } from '@/coach/coachedRun';
import { countRace } from '@/coach/firstRun';
import { paintResult } from '@/coach/training/treinoUi';
import type { Game } from '@/core/Game';
import { noteQualityRace } from '@/core/graphics/autoQuality';
import { hidePursuit } from '@/core/race/police/pursuit';
import { phantomActive } from '@/core/race/specialPowers';
import { bestOfRun, countsForRecord, isRanked, RECORD_WORTH_CHASING_M } from '@/core/run/localBests';
import type { RunEnd } from '@/core/runSummary';
import { setCloseLine, setCoinsLine, setOnlineResult, setRetryLabel, showSummary } from '@/hud/gameOverSummary';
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
  noteQualityRace(game);
  game.hud.lightGesture.cancel();
  setFlash(game.player, false);
  game.rankGoal.stop();
  stopChaser(game.chase);
  endCoaching(game);
  game.state = 'gameover';
  hidePursuit(game);
  if (game.treino.active) finishTreino(game, reason);
  else finishCountedRun(game, reason);
}

function finishCountedRun(game: Game, reason: RunEnd): void {
  const { hud, onb } = game;
  countRace(onb);
  const bestBefore = bestOfRun(game);
  const newRecord = settleRecord(game);
  ratingOnRun(newRecord, bestBefore);

  sendResults(game);
  setCloseLine(hud, closeLine(game));
  setRetryLabel(
    hud,
    tr(game.dailyRun ? 'race.end.retryDaily' : onb.simpleEnd ? 'race.end.retrySimple' : 'race.end.retry'),
  );
  showFigures(game, reason, newRecord);
  offerPush(game, newRecord);
}

/** Nothing is kept, sent or paid. */
function finishTreino(game: Game, reason: RunEnd): void {
  const { hud } = game;
  setOnlineResult(hud, '');
  setCloseLine(hud, null);
  setCoinsLine(hud, null);
  showFigures(game, reason, false);
  paintResult(game, reason);
}

function showFigures(game: Game, reason: RunEnd, newRecord: boolean): void {
  const { hud, player, run } = game;
  hud.screens.gameover.classList.toggle('go-simple', game.onb.simpleEnd && !game.treino.active);
  const { distance, crashSpeed, nearMisses, escapes } = run;
  const figures = { distance, crashSpeed, topSpeed: player.topSpeed, nearMisses, escapes, best: bestOfRun(game) };
  showSummary(hud, { ...figures, reason, newRecord, daily: game.dailyRun });
  showDriftResults(player);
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
