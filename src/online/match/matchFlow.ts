/** A match from the relay's first word to its last: who is in it, when it starts, how it stands and how it is lost. */
import { refresh } from '@/account/client/session';
import { html } from '@/base/dom/html';
import { clearCrews } from '@/cockpit/crew/crewNow';
import type { Game } from '@/core/Game';
import { RUN_TIMING } from '@/core/gameStates';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { syncRadio } from '@/group/radio/raceRadio';
import { wasRanked } from '@/group/squad/squadAgain';
import { bigPopup, showToast } from '@/hud/race/Notices';
import { syncRoomChat } from '@/online/people/roomChat/roomChat';
import { queueFound } from '@/online/queue/bar/minimisedQueue';
import { recDecided } from '@/replay/raceRecording';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { announceGoldenPlayers } from '@/social/golden/goldenPlayers';
import { addRemote, removeRemote, setupRemotes } from '../cars/remoteRoster';
import { markOut } from '../cars/remoteStates';
import { onBot } from '../freeRoam/roomBots';
import { startRoomClock } from '../freeRoam/roomClock';
import { openMp } from '../queue/queueEntry';
import { requestInvite } from '../relay/clientMessages';
import type { MatchRecord, RosterEntry, StandingsEntry, WinWhy } from '../relay/relayRecords';
import { leaveRoom } from '../relay/requests';
import { awaitWatchedRace } from '../spectate/watchOnly';
import { localGoAt, startRecord } from '../startTiming';
import { backFromMatch } from './leaveMatch';
import { endMatch, paintResults, reportCutRace } from './matchEnd';
import { joinRoomVoice } from './raceVoice';

registerTexts({
  'race.mp.outFinished': '<strong>{name}</strong> cruzou a chegada em {n}º',
  'race.mp.outBusted': '<strong>{name}</strong> foi preso',
  'race.mp.outLeft': '<strong>{name}</strong> saiu da partida',
  'race.mp.outCrashed': '<strong>{name}</strong> bateu',
  'race.mp.matchOver': 'Fim da partida',
  'race.mp.joined': '<strong>{name}</strong> entrou na pista',
  'race.mp.left': '<strong>{name}</strong> saiu da pista',
  'race.mp.xs': 'vaga extra',
  'race.mp.xsTitle': 'Entrou por uma vaga extra',
  'race.mp.dup': 'Sua conta entrou em outro aparelho',
  'race.mp.restarted': 'O servidor reiniciou',
  'race.mp.dropped': 'A conexão caiu',
  'race.mp.restarting': 'o servidor está reiniciando, volta em instantes',
  'race.mp.restartingErr': 'O servidor está reiniciando. Tente de novo em instantes.',
  'race.mp.endSaved': '<strong>{why}</strong> · a corrida acabou aqui, mas seu ouro e o XP dela ficam salvos',
  'race.mp.deviceOut': '<strong>{why}</strong> · este aparelho saiu do online',
  'race.mp.noConn': '<strong>Sem conexão</strong> · {text}',
});

/** The server has counted the win by then. */
const WIN_REFRESH_MS = 2500;
/** A car that joins a free-roam room appears this far behind the leader. */
const JOINS_BEHIND_M = 40;

/** The next phase, or heat, may begin while the player still looks at the results of the last. */
function leaveLastRace(game: Game, match: MatchRecord): void {
  if (game.state === 'menu' || !(match.tn || match.qn)) return;
  // Whoever leaves the old race must not give up the new one.
  game.mp.match = null;
  game.commands.toMenu();
  game.mp.match = match;
}

export function onMatch(game: Game, match: MatchRecord): void {
  leaveLastRace(game, match);
  const { online, freeRoam } = game;
  game.replay.saved?.exit(false);
  queueFound(game);
  game.screens.community.inst?.endQueueCall();
  dropPreviews(game);
  onBot(game, []);
  online.match = online.lastMatch = match;
  clearCrews(game);
  // Whoever was not let in drives, and is not to sit down later.
  if (match.ride === undefined) game.rides.rideTo = '';
  online.mpStart = null;
  online.mpOver = false;
  online.mpStandings = [];
  freeRoam.freeCounted = false;
  game.remotes.ghosts.on = Boolean(match.tn || match.qn?.noCol);
  game.commands.setPanelSky(match.tn?.cfg.sky ?? null);
  if (match.tn) void game.screens.tournaments.ui.onMatch(match);
  if (match.qn) game.screens.meet.ui.onMatch(match);
  if (match.wt) {
    game.screens.ranked.ui.clearResult();
    awaitWatchedRace(game, match);
    return;
  }
  syncRoomChat(game);
  syncRadio(game);
  joinRoomVoice(game);
  if (match.mode === 'free') enterRoad(game, match);
  else awaitGo(game, match);
}

/** Free roam has no countdown: the player is on the road at once. */
function enterRoad(game: Game, match: MatchRecord): void {
  startRoomClock(game, match);
  setupRemotes(game.remotes, match.players, match.id, match.spawnD ?? 0);
  announceGoldenPlayers(game, match.players);
  if (switchOn('xv')) requestInvite(game.mp);
  if (game.state === 'menu') game.commands.startMatch();
}

function awaitGo(game: Game, match: MatchRecord): void {
  const { online, remotes, screens } = game;
  const now = performance.now();
  // Those of the meet, or of a tournament, have seen each other in its room.
  const comesFromRoom = match.qn !== undefined || match.tn !== undefined;
  if (!comesFromRoom) screens.online.ui.showFound(match);
  if (wasRanked(match)) screens.ranked.ui.found(match);
  else {
    screens.ranked.ui.clearResult();
    screens.ranked.ui.close();
  }
  setupRemotes(remotes, match.players, match.id);
  announceGoldenPlayers(game, match.players);
  online.mpStart = { m: match, ...startRecord(match.goAt, match.startIn, now) };
  const startsAt = mpStartAt(game) - RUN_TIMING.countdown * 1000;
  if (!comesFromRoom) screens.entrada.ui.found(match, startsAt);
  startAtGo(game, match);
}

/** The countdown begins when it can just end with the go. */
export function startAtGo(game: Game, match: MatchRecord): void {
  const { online } = game;
  const inMs = mpStartAt(game) - RUN_TIMING.countdown * 1000 - performance.now();
  clearTimeout(online.matchTimer);
  online.matchTimer = setTimeout(
    () => {
      if (online.match === match && game.state === 'menu') game.commands.startMatch();
    },
    Math.max(0, inMs),
  );
}

/** The go of a timed match in milliseconds of the page's clock; 0 without one. It moves a little as the clocks agree. */
export function mpStartAt({ online: { match, mpStart }, mp }: Game): number {
  if (!mpStart || mpStart.m !== match) return 0;
  return localGoAt(mpStart, mp.clock, performance.now(), RUN_TIMING.countdown);
}

export function onStandings(game: Game, list: StandingsEntry[], over: boolean, winWhy?: WinWhy, winFor?: number): void {
  const { online, state } = game;
  if (!online.match) return;
  online.mpStandings = list;
  online.mpOver = over;
  online.mpWinWhy = winWhy ?? null;
  online.mpWinFor = winFor ?? null;
  for (const entry of list) if (entry.out && entry.id !== online.match.id) noteOut(game, entry);
  if (over) {
    game.screens.classicMark.ui.clear();
    refreshAfterWin(game);
    void recDecided(game);
  }

  if (over && state === 'menu' && !online.watchOnly) missRace(game);
  else if (state === 'gameover') paintResults(game);
  else if (over && state === 'spectating') endWatching(game, list);
  else if (over && !online.mpOut && (state === 'running' || state === 'countdown' || state === 'paused')) {
    endMatch(game, list);
  }
}

/** It has run its course while the page slept, and would begin only now. A private race's lobby is still there. */
function missRace(game: Game): void {
  backFromMatch(game);
  game.screens.ranked.ui.close();
  showToast(game.hud, trHtml('race.watch.end', { text: tr('online.link.watchEnd') }));
  if (game.queue.mpOpen) openMp(game);
}

function noteOut(game: Game, { id, name, place, finished, reason }: StandingsEntry): void {
  const { mpAnnounced } = game.online;
  markOut(game.remotes, id);
  if (mpAnnounced.has(id)) return;
  mpAnnounced.add(id);
  if (game.state !== 'running') return;
  if (finished) showToast(game.hud, trHtml('race.mp.outFinished', { name, n: place }));
  else if (reason === 'busted') showToast(game.hud, trHtml('race.mp.outBusted', { name }));
  else if (reason === 'left') showToast(game.hud, trHtml('race.mp.outLeft', { name }));
  else showToast(game.hud, trHtml('race.mp.outCrashed', { name }));
}

/** A win that counts changes the account's own record. */
function refreshAfterWin({ online, account }: Game): void {
  const { match, mpStandings, mpWinWhy } = online;
  const won = mpStandings.at(0)?.id === match?.id && !mpWinWhy;
  if (!won || !account.user || online.winRefreshFor === match) return;
  online.winRefreshFor = match;
  setTimeout(() => void refresh(account), WIN_REFRESH_MS);
}

function endWatching(game: Game, [winner]: readonly StandingsEntry[]): void {
  if (winner) bigPopup(game.hud, tr('race.mp.won', { name: winner.name }), tr('race.mp.matchOver'), 'escape');
  game.commands.finishRace('crash');
}

export function onJoin(game: Game, player: RosterEntry): void {
  const { online, remotes, hud } = game;
  if (!online.match) return;
  online.match.players.push(player);
  addRemote(remotes, player, online.mode === 'free' ? Math.max(0, leaderD(game) - JOINS_BEHIND_M) : null);
  if (announceGoldenPlayers(game, [player]) > 0) return;
  const extra =
    player.xs && html` <span class="staff-badge" title="${tr('race.mp.xsTitle')}">${tr('race.mp.xs')}</span>`;
  showToast(hud, html`${trHtml('race.mp.joined', { name: player.name })}${extra}`);
}

function leaderD({ online, run, remotes }: Game): number {
  const own = online.mpOut ? online.myFinalD : run.distance;
  return Math.max(own, ...remotes.cars.filter(({ st }) => st === 'run').map(({ showD }) => showD));
}

export function onLeave(game: Game, id: number): void {
  const { online, remotes, hud } = game;
  if (!online.match) return;
  const gone = online.match.players.find((player) => player.id === id);
  online.match.players = online.match.players.filter((player) => player !== gone);
  game.voice.room.inst?.drop(id);
  removeRemote(remotes, id);
  if (gone) showToast(hud, trHtml('race.mp.left', { name: gone.name }));
}

/**
 * Online play is over: the link is lost for good, or the relay has refused this player. Whoever was in a private race is
 * back in its lobby. The results of a race stay, and lead there by the password.
 */
export function onError(game: Game, text: string): void {
  const { online, mp, queue, restart, screens, state } = game;
  const isDecided = online.mpOver && state !== 'menu';
  if (isDecided) leaveRoom(mp);
  else if (online.match) loseMatch(game, text);
  if (mp.proom) openMp(game);
  else if (queue.mpOpen) screens.online.ui.showError(restart.restarting ? tr('race.mp.restartingErr') : text);
}

function loseMatch(game: Game, text: string): void {
  const isSaved = reportCutRace(game);
  showToast(game.hud, lossToast(game, text, isSaved));
  backFromMatch(game);
}

function lossToast({ mp, restart }: Game, text: string, isSaved: boolean) {
  const { restarting } = restart;
  const lost = restarting ? 'race.mp.restarted' : 'race.mp.dropped';
  const why = mp.denied.replace(/\.$/, '') || tr(mp.dupKicked ? 'race.mp.dup' : lost);
  if (isSaved) return trHtml('race.mp.endSaved', { why });
  if (mp.dupKicked || mp.denied) return trHtml('race.mp.deviceOut', { why });
  return trHtml('race.mp.noConn', { text: restarting ? tr('race.mp.restarting') : text });
}
