/**
 * A ranked duel starts when everybody has its road. This page says so once it has drawn a few frames of the countdown;
 * until the relay knows it of all, the count rests just before zero, and the relay moves the go time.
 */
import type { Game } from '@/core/Game';
import { RUN_TIMING } from '@/core/gameStates';
import type { StartMove } from '@/group/ranked/rankedRecords';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { startReady } from '../relay/clientMessages';
import type { MatchRecord } from '../relay/relayRecords';
import { endSpectate } from '../spectate/spectatedCar';
import { loadWaitHolds, secondsToGo, startRecord } from '../startTiming';
import { mpStartAt, startAtGo } from './matchFlow';

registerTexts({
  'race.lw.wait': '<strong>Esperando {who} carregar a pista</strong> · a largada é junta',
  'race.lw.rival': 'o rival',
  'race.lw.pilots': { one: '{n} piloto', other: '{n} pilotos' },
});

/** A countdown that is over would let the cars go. */
export const SHORTEST_COUNTDOWN_S = 0.001;
const FRAMES_DRAWN = 3;

/** After every frame. */
export function noteCountdownFrame(game: Game): void {
  const { online, state, preparation, mp } = game;
  const { loadWait, match } = online;
  if (state !== 'countdown' || !match?.rk?.lw || loadWait.lpAt > 0 || preparation.stages || document.hidden) return;
  loadWait.lpFrames++;
  if (loadWait.lpFrames < FRAMES_DRAWN) return;
  startReady(mp);
  loadWait.lpAt = performance.now();
}

/** Whether the countdown must not reach zero yet. */
export function startHolds(game: Game): boolean {
  const { match, loadWait } = game.online;
  if (!match?.rk?.lw || game.online.watchOnly) return false;
  return loadWaitHolds(loadWait.lwFin === match, loadWait.lpAt, mpStartAt(game), performance.now());
}

export function onStartMoved(game: Game, move: StartMove): void {
  const { online, run, state } = game;
  const { match, mpStart, loadWait } = online;
  if (!match || mpStart?.m !== match || online.watchOnly) return;
  if (move.fin) loadWait.lwFin = match;
  const isCounting = state === 'countdown' || (state === 'paused' && run.pausedFrom === 'countdown');
  // Without a line nobody has told this car to wait, and it has left alone.
  const isTooEarly = !isCounting && state !== 'menu' && move.at > (match.goAt ?? 0);
  if (state !== 'menu' && !isCounting && !isTooEarly) return;

  const now = performance.now();
  online.mpStart = { m: match, ...startRecord(move.at, move.in, now) };
  match.goAt = move.at;
  match.startIn = online.mpStart.startIn;
  if (isTooEarly) startAnew(game);
  else if (!isCounting) startAtGo(game, match);
  else if (run.countdown <= SHORTEST_COUNTDOWN_S) {
    const toGo = secondsToGo(mpStartAt(game), now, RUN_TIMING.countdown);
    run.countdown = Math.max(SHORTEST_COUNTDOWN_S, toGo);
  }
  if (!move.fin) tellOfWait(game, match, move.wait);
}

/** With the others this time, whatever became of the car meanwhile. */
function startAnew(game: Game): void {
  game.mp.owed.delete('done');
  endSpectate(game);
  game.commands.startMatch();
}

function tellOfWait({ online: { loadWait }, hud }: Game, match: MatchRecord, wait: readonly number[]): void {
  if (wait.length === 0 || wait.includes(match.id) || loadWait.lwToldFor === match) return;
  loadWait.lwToldFor = match;
  const isDuel = (match.rk?.T ?? 1) === 1;
  const who = isDuel ? tr('race.lw.rival') : tr('race.lw.pilots', { n: wait.length });
  showToast(hud, trHtml('race.lw.wait', { who }));
}
