/** The end of a run: it keeps the record, tells the server and puts the summary on screen. */

import { offerPush } from '@/account/push/pushOpening';
import { sendDailyScore, sendRunScore } from '@/account/runs/scoreResults';
import { endCoaching } from '@/coach/coachedRun';
import { countRace } from '@/coach/firstRun';
import { paintResult } from '@/coach/training/treinoUi';
import type { Game } from '@/core/Game';
import { noteQualityRace } from '@/core/graphics/autoQuality';
import { hidePursuit } from '@/core/race/police/pursuit';
import { phantomActive } from '@/core/race/specialPowers';
import { bestOfRun, isRanked } from '@/core/run/localBests';
import type { RunEnd } from '@/core/runSummary';
import { setCloseLine, setCoinsLine, setOnlineResult, setRetryLabel, showSummary } from '@/hud/gameOverSummary';
import { noteQuickCrash, offerPlayGuide } from '@/lobby/guides/quickCrashOffer';
import { setFlash } from '@/player/carLights';
import { showDriftResults } from '@/player/drift/driftArming';
import { ratingOnRun } from '@/shell/ratingPrompt';
import { tr } from '@/shell/text/texts';
import { stopChaser } from '@/traffic/police/PoliceChaser';
import { closeLine } from '../summary/closeLine';
import { reportRun } from '../summary/runReport';
import { settleRecord } from './records';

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
  noteQuickCrash(game.tips, { crashed: reason === 'crash', distance: game.run.distance, races: onb.races });
  showFigures(game, reason, newRecord);
  offerPush(game, newRecord);
}

/** Nothing is kept, sent or paid. */
function finishTreino(game: Game, reason: RunEnd): void {
  const { hud } = game;
  setOnlineResult(hud, '');
  setCloseLine(hud, null);
  setCoinsLine(hud, null);
  offerPlayGuide('training');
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
