/** The end of a run: it keeps the record, tells the server and puts the summary on screen. */
import { sendRunScore } from '@/account/runs/scoreResults';
import { elById, setShown } from '@/base/dom/elements';
import { leaveIfLost } from '@/base/loading/lazyUi';
import { countRace } from '@/coach/firstRun';
import { paintResult } from '@/coach/training/treinoUi';
import type { Game } from '@/core/Game';
import { isPractice } from '@/core/gameQueries';
import type { GameState } from '@/core/gameStates';
import { noteQualityRace } from '@/core/graphics/autoQuality';
import { phantomActive } from '@/core/race/specialPowers';
import { bestOfRun, isRanked } from '@/core/run/localBests';
import { figuresOf, type RunEnd, type SoloEnd } from '@/core/runSummary';
import { changeState } from '@/core/stateChange';
import { setCloseLine, setCoinsLine, setOnlineResult, setRetryLabel, showSummary } from '@/hud/end/gameOverSummary';
import { showScreen } from '@/hud/Hud';
import { noteQuickCrash, offerPlayGuide } from '@/lobby/guides/quickCrashOffer';
import { setGoMp } from '@/lobby/home/onlineNudges';
import { offerPush } from '@/lobby/pushOpening';
import { freeRespawn } from '@/online/freeRoam/freeLives';
import { mpDone, paintResults } from '@/online/match/matchEnd';
import { endSpectate, startSpectate } from '@/online/spectate/spectatedCar';
import { setFlash } from '@/player/carLights';
import { showDriftResults } from '@/player/drift/driftArming';
import { recEnd } from '@/replay/raceRecording';
import { ratingOnRun } from '@/shell/ratingPrompt';
import { tr } from '@/shell/text/texts';
import { funnelRunEnd } from '@/site/funnelSteps';
import { closeLine } from '../summary/closeLine';
import { showGoal } from '../summary/goldGoal';
import { reportRun } from '../summary/runReport';
import { finishCareer } from './careerRun';
import { settleRecord } from './records';
import { offerRevive } from './revive';

/** The states in which a run's last moment plays out, with the end that each of them comes to. */
const LAST_MOMENTS: Readonly<Partial<Record<GameState, RunEnd>>> = {
  crashing: 'crash',
  busted: 'busted',
  finished: 'finish',
};

export function finishRace(game: Game, reason: RunEnd): void {
  if (!game.treino.active) funnelRunEnd(game.run.raceTime);
  noteQualityRace(game);
  game.hud.lightGesture.cancel();
  setFlash(game.player, false);
  game.rankGoal.stop();
  if (game.online.mode === 'free') {
    freeRespawn(game);
    return;
  }
  if (game.online.match) {
    finishMatch(game, reason);
    return;
  }
  const { crStart } = game.careerRun;
  if (crStart) {
    finishCareer(game, crStart, reason);
    return;
  }
  if (reason === 'finish') return;
  changeState(game, 'gameover');
  if (isPractice(game)) finishTreino(game, reason);
  else finishCountedRun(game, reason);
}

/**
 * The page is hidden while a run's last moment plays out: no frame will bring it to its end, and a phone may drop the page
 * for good. Of a match the relay knows the end. A revive is offered all the same, and time ends the offer.
 */
export function finishUnseen(game: Game): void {
  const reason = LAST_MOMENTS[game.state];
  if (!reason || game.online.match) return;
  if (reason === 'crash') offerRevive(game);
  if (!game.run.revive.open) finishRace(game, reason);
}

/** Whoever is out watches the others, for as long as there is one to watch and the match is open. */
function finishMatch(game: Game, reason: RunEnd): void {
  if (reason !== 'finish') mpDone(game, reason);
  if (!game.online.mpOver && game.state !== 'spectating' && startSpectate(game)) return;
  endSpectate(game);
  changeState(game, 'gameover');
  paintResults(game);
  showScreen(game.hud, 'mpresults');
  void leaveIfLost(game.screens.results, () => game.hud.current === 'mpresults' && game.commands.toMenu());
  void recEnd(game);
}

function finishCountedRun(game: Game, reason: SoloEnd): void {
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
  void showGoal(game);
  offerPush(game, newRecord);
}

/** Nothing is kept, sent or paid. */
function finishTreino(game: Game, reason: SoloEnd): void {
  const { hud } = game;
  setOnlineResult(hud, '');
  setCloseLine(hud, null);
  setCoinsLine(hud, null);
  offerPlayGuide('training');
  showFigures(game, reason, false);
  if (game.treino.active) paintResult(game, reason);
  else finishLive(game);
}

function finishLive({ hud, streamer }: Game): void {
  setRetryLabel(hud, tr('race.end.retry'));
  setOnlineResult(hud, tr('race.live.unranked'));
  streamer.result();
}

function showFigures(game: Game, reason: SoloEnd, newRecord: boolean): void {
  const { hud, player, run } = game;
  hud.screens.gameover.classList.toggle('go-simple', game.onb.simpleEnd && !isPractice(game));
  const { distance, crashSpeed, nearMisses, escapes } = run;
  const figures = { distance, crashSpeed, topSpeed: player.topSpeed, nearMisses, escapes, best: bestOfRun(game) };
  setShown(elById('btn-replay'), game.replay.instant.hasData);
  showSummary(hud, { ...figures, reason, newRecord, daily: game.dailyRun });
  showDriftResults(player);
  setGoMp(game);
}

/**
 * Every run is reported and paid, but only a ranked one has a score. The answers land on the summary as they come. All of
 * it is on its way by now: the player may close the game there.
 */
function sendResults(game: Game): void {
  setOnlineResult(game.hud, whyUnranked(game));
  game.lenda.inst?.settle();
  void reportRun(game, game.runMode, figuresOf(game.run));
  if (isRanked(game)) void sendRunScore(game);
}

function whyUnranked(game: Game): string {
  if (phantomActive(game)) return tr('race.res.phantom');
  return game.run.hyperRun ? tr('race.res.hyper') : '';
}
