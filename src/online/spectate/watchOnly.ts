/**
 * Watching a friend's race from the menu. The page joins the race without a car of its own: it waits for the first
 * reports of where everybody is, has the road built there, and goes on as for any player who is out.
 */
import type { FriendEntry } from '@/account/api/company/social';
import type { Game } from '@/core/Game';
import { RUN_TIMING } from '@/core/gameStates';
import { callOffTrip } from '@/group/party/partyTrip';
import { showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { setupRemotes } from '../cars/remoteRoster';
import { findRemote } from '../cars/remoteStates';
import { backFromMatch } from '../match/leaveMatch';
import type { MatchRecord } from '../relay/relayRecords';
import { watchFriend } from '../relay/watchRequest';
import { rolledM } from '../startGrid';
import { startSpectate } from './spectatedCar';

registerTexts({
  'race.spec.delay': '<strong>Assistindo {name}</strong> · {s} s de atraso na Ranqueada',
  'race.watch.login': '<strong>Entre na sua conta</strong> · para assistir a corrida de um amigo',
  'race.watch.connecting': '<strong>Assistir</strong> · conectando na corrida de {name}…',
  'race.watch.fail': '<strong>Não deu para assistir</strong> · {text}',
  'race.watch.end': '<strong>Fim</strong> · {text}',
});

/** In a race that is under way, every car has reported by then. */
const FIRST_REPORTS_MS = 400;

export function watchFriendsRace(game: Game, { name, lb }: FriendEntry): void {
  const { account, hud, mp, queue, screens } = game;
  if (game.state === 'gameover') game.commands.toMenu();
  if (game.state !== 'menu' || !lb || !switchOn('assistir') || !releasePlayer(game)) return;
  if (!account.user) {
    showToast(hud, trHtml('race.watch.login'));
    return;
  }
  showToast(hud, trHtml('race.watch.connecting', { name }));
  // Whatever else was being looked for is given up.
  callOffTrip(game);
  if (queue.mpOpen) screens.online.ui.showForm();
  screens.spectateBar.preload();
  watchFriend(mp, lb, name, account.token);
}

/** The relay lets the player in. */
export function awaitWatchedRace(game: Game, match: MatchRecord): void {
  const { online, queue, remotes, hud } = game;
  online.watchedFrom = performance.now() / 1000 - (match.clock ?? 0);
  setupRemotes(remotes, match.players, match.id);
  if (queue.mpOpen) showScreen(hud, 'menu');
  queue.mpOpen = false;
  const begin = () => {
    if (online.match !== match || game.state !== 'menu') return;
    // Ghosts come with their first report, and their drivers begin to tell only now.
    if (remotes.cars.length > 0 || online.mpOver) game.commands.startMatch();
    else online.matchTimer = setTimeout(begin, FIRST_REPORTS_MS);
  };
  clearTimeout(online.matchTimer);
  online.matchTimer = setTimeout(begin, Math.max(FIRST_REPORTS_MS, match.startIn - RUN_TIMING.countdown * 1000));
}

/** The watcher's place at the start of a run, where the others take theirs on the grid. */
export function takeSeat(game: Game): void {
  const { online, remotes, run, player } = game;
  const driver = findRemote(remotes, online.match?.ride ?? null);
  online.mpOut = true;
  online.myFinalD = 0;
  run.countdown = 0;
  run.distance = driver?.d ?? 0;
  run.wdOffset = rolledM(watchedClock(online.watchedFrom), game.route.circuit !== null);
  game.worldDistance = run.distance + run.wdOffset;
  player.x = driver?.x ?? 0;
}

/** Once the road stands. A friend who is out by now is not waited for. */
export function beginWatching(game: Game): void {
  const { online, remotes, run, commands } = game;
  run.raceClock = watchedClock(online.watchedFrom);
  const driver = findRemote(remotes, online.match?.ride ?? null);
  if (!startSpectate(game, driver)) commands.finishRace('crash');
  else if (driver && online.match?.wd) {
    const s = Math.round(online.match.wd / 1000);
    showToast(game.hud, trHtml('race.spec.delay', { name: driver.name, s }));
  }
}

const watchedClock = (from: number): number => performance.now() / 1000 - from;

/** The race is over, or the player may no longer see it. After a race that was seen to its end, its results stay. */
export function onWatchEnd(game: Game, text: string, wasRefused: boolean): void {
  if (wasRefused) showToast(game.hud, trHtml('race.watch.fail', { text }));
  else if (game.online.watchOnly && game.state !== 'gameover') {
    backFromMatch(game);
    showToast(game.hud, trHtml('race.watch.end', { text }));
  }
}
