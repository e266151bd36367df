/** The end of the player's own part in a match. Whatever ends it, it is told to the relay and reported exactly once. */
import { runEarner } from '@/account/client/runReports';
import { RUN_MIN_SECONDS } from '@/account/runs/runRules';
import { countRace } from '@/coach/firstRun';
import type { Game } from '@/core/Game';
import { RUN_STATES } from '@/core/gameStates';
import { figuresOf } from '@/core/runSummary';
import { changeState } from '@/core/stateChange';
import { closeDrift } from '@/group/meet/meetRace';
import { bigPopup, clearCount } from '@/hud/race/Notices';
import { recFinish } from '@/replay/raceRecording';
import { vibrate } from '@/shell/device';
import { fmtDec2, fmtInt } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import { endFreeLife, reportFreeLife } from '../freeRoam/freeLives';
import { done } from '../relay/clientMessages';
import type { StandingsEntry } from '../relay/relayRecords';
import { sendStateNow } from '../relay/stateStream';

registerTexts({
  'race.fin.title': 'Chegada!',
  'race.fin.first': 'Você cruzou primeiro!',
  'race.fin.time': 'Tempo {s} s',
  'race.fin.drift': 'Fim da bateria!',
  'race.fin.driftSub': '{n} pontos de drift',
  'race.fin.laps': 'Bandeirada!',
  'race.fin.lapsSub': 'Vale a sua melhor volta',
  'race.mp.lastStanding': 'Último na pista',
  'race.mp.firstFinish': 'Cruzou a chegada primeiro',
  'race.mp.arrived': 'Chegou!',
  'race.mp.youWon': 'Você venceu!',
  'race.mp.won': '{name} venceu!',
  'race.ent.rival': 'Adversário',
});

/** `end`: the match was decided while the player still drove. */
export type PartEnd = 'crash' | 'busted' | 'finish' | 'end';

const VIBRATION_MS = [40, 30, 40] as const;

/** Marks the player out of the match. Only the first call counts. */
export function mpDone(game: Game, reason: PartEnd): void {
  const { online, mp, run } = game;
  const { match } = online;
  if (!match || online.mpOut) return;
  online.mpOut = true;
  if (match.mode === 'free') {
    if (reason === 'crash' || reason === 'busted') endFreeLife(game, reason);
    return;
  }
  countRace(game.onb);
  // Where laps or seconds are counted, there is no goal.
  online.myFinalD = (reason === 'finish' && match.goal) || run.distance;
  sendStateNow(mp, { d: online.myFinalD, x: game.player.x, v: 0, b: false, st: reason });
  done(mp, online.myFinalD, run.raceTime, reason);
  game.commands.reportOnline('online', figuresOf(run), reason === 'finish' || reason === 'end' ? reason : undefined);
}

/** A race that the link has cut is paid like any other, and so is a life in free roam. Answers whether it will be. */
export function reportCutRace(game: Game): boolean {
  const { online, run, state, commands, account } = game;
  if (!online.match || online.mpOut || !RUN_STATES.has(state) || run.raceTime < RUN_MIN_SECONDS) return false;
  online.mpOut = true;
  if (online.mode === 'free') reportFreeLife(game);
  else {
    countRace(game.onb);
    commands.reportOnline('online', figuresOf(run));
  }
  return Boolean(account.runs.papers.isKnown && runEarner(account));
}

/** The player has driven the match's distance. */
export function crossFinish(game: Game): void {
  const { online, hud } = game;
  const driftPoints = closeDrift(game);
  mpDone(game, 'finish');
  recFinish(game);
  changeState(game, 'finished');
  const kind = online.match?.qn?.kind;
  if (kind === 'drift')
    bigPopup(hud, tr('race.fin.drift'), tr('race.fin.driftSub', { n: fmtInt(driftPoints) }), 'escape');
  else if (kind === 'voltas') bigPopup(hud, tr('race.fin.laps'), tr('race.fin.lapsSub'), 'escape');
  else bigPopup(hud, tr('race.fin.title'), arrivalText(game), 'escape');
  playEscape(game.audio);
  vibrate(VIBRATION_MS);
}

function arrivalText({ online, run }: Game): string {
  const isFirst = !online.mpStandings.some(({ finished }) => finished);
  return isFirst ? tr('race.fin.first') : tr('race.fin.time', { s: fmtDec2(run.raceTime) });
}

/** The match was decided while the player still drove. */
export function endMatch(game: Game, list: readonly StandingsEntry[]): void {
  const { match } = game.online;
  if (!match) return;
  mpDone(game, 'end');
  changeState(game, 'finished');
  clearCount(game.hud);
  announceWinner(game, list, match.id);
  vibrate(VIBRATION_MS);
}

/** A duel may also go to somebody who crashed far ahead. */
function howWon(winner: StandingsEntry | undefined, mode: Game['online']['mode']): TextKey {
  if (winner?.finished) return 'race.mp.firstFinish';
  return mode === 'survival' || winner?.reason === 'end' ? 'race.mp.lastStanding' : 'race.mp.matchOver';
}

/** The first of the list has won. */
function announceWinner({ hud, audio, online, live }: Game, list: readonly StandingsEntry[], myId: number): void {
  const winner = list.at(0);
  const how = tr(howWon(winner, online.mode));
  if (winner?.id !== myId) {
    bigPopup(hud, tr('race.mp.won', { name: winner?.name ?? tr('race.ent.rival') }), how, 'police');
    return;
  }
  if (list.length === 1) bigPopup(hud, tr('race.mp.arrived'), tr('race.go.over'), 'escape');
  else bigPopup(hud, tr('race.mp.youWon'), how, 'escape');
  void live.ui.onWin();
  playEscape(audio);
}

/** Fills the results with the standings as they are. While the match goes on, every new list repaints them. */
export function paintResults({ online, screens }: Game): void {
  const { match, mpStandings, mpOver, mpWinWhy, mpWinFor } = online;
  if (!match) return;
  screens.results.ui.showResults({
    match,
    standings: mpStandings,
    over: mpOver,
    winWhy: mpWinWhy,
    winFor: mpWinFor,
  });
}
