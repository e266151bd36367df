/** What the relay and the server say beside the matches: refused and lost private rooms, and how things stand online. */
import { recheckSession } from '@/account/client/session';
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { setHotMode } from '@/lobby/home/onlineNudges';
import { deviceNavigator } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { nearestBeat } from '@/shell/serverBeat';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { refreshFriends, wantsHeartbeat } from '@/social/friends/FriendList';
import { restartServerDown, setRestart } from '../notices/RestartNotice';
import { type OnlineStats, onlineStats } from '../publicStatus';
import { endReconnecting } from '../queue/roomEntry';

registerTexts({
  'race.mp.roomLost': 'A conexão caiu e não deu para voltar para a sala privada. {text}',
  'race.mp.privToast': '<strong>Sala privada</strong> · {text}',
});

/** How often the server is asked. Around a restart the answer is what the players wait for. */
const ASK_MS = { first: 5000, restarting: 10_000, beforeRestart: 20_000, inMenu: 30_000, elsewhere: 60_000 } as const;

/** Once, at the start. */
export function bindSocial(game: Game): void {
  setTimeout(askServer, ASK_MS.first, game);
}

async function askServer(game: Game): Promise<void> {
  setTimeout(askServer, untilNext(game), game);
  const { online, mp } = game;
  if (document.hidden || (online.match && !mp.reconnecting)) return;
  if (game.state === 'menu' && wantsHeartbeat(game.social)) void refreshFriends(game);
  const stats = await onlineStats();
  if (stats) {
    recheckSession(game.account);
    setRestart(game, stats.restartIn, stats.restartAt > 0);
    setHotMode(stats.free);
    offerGoldenCard(game, stats.gtLive);
  } else if (deviceNavigator().onLine !== false) restartServerDown(game, 'failedPoll');
}

/** In the menu a player may hear of an invited guest who is on the road just now, and join them. */
function offerGoldenCard(game: Game, guests: OnlineStats['gtLive']): void {
  const { state, queue, screens } = game;
  if (state !== 'menu') screens.goldenCard.ui.close();
  else if (switchOn('bilheteDourado') && guests.length > 0 && !queue.mpOpen && !engagement(game)) {
    void screens.goldenCard.ui.offer(guests);
  }
}

function untilNext({ restart, state }: Game): number {
  if (restart.restarting) return ASK_MS.restarting;
  if (restart.pending) return ASK_MS.beforeRestart;
  const now = performance.now();
  return nearestBeat(now + ASK_MS[state === 'menu' ? 'inMenu' : 'elsewhere']) - now;
}

/** The private room that the player asked for was refused. One that only wants its password is asked for it. */
export function onPrivErr(game: Game, text: string, code: string, needsPassword: boolean): void {
  const { online, queue, screens, mp, hud, state } = game;
  if (online.match) return;
  const onScreen = queue.mpOpen && state === 'menu';
  if (!onScreen) showToast(hud, trHtml('race.mp.privToast', { text }));
  else if (!code) screens.online.ui.showError(text);
  else {
    const wasTried = mp.roomPw !== '';
    screens.online.ui.showForm();
    screens.privateRoom.ui.openJoin({ code, message: needsPassword && !wasTried ? '' : text });
  }
}

/** The minute in which a private lobby could be entered again is over. */
export function onRoomLost(game: Game, reason: string): void {
  endReconnecting(game);
  const text = tr('race.mp.roomLost', { text: reason });
  if (game.queue.mpOpen && game.state === 'menu') game.screens.online.ui.showError(text);
  else showToast(game.hud, trHtml('race.mp.privToast', { text }));
}
