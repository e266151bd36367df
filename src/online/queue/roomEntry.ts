/** Private rooms: the lobby that the relay announces, the way back into it after a race, and its invitation. */
import type { FriendEntry } from '@/account/api/company/social';
import { shareLink } from '@/base/dom/handOver';
import type { Game } from '@/core/Game';
import { callOffTrip } from '@/group/party/partyTrip';
import { squadModeName } from '@/group/squad/squadModes';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { inviteLink } from '@/shell/update/storeLinks';
import { backFromMatch } from '../match/leaveMatch';
import { reportCutRace } from '../match/matchEnd';
import { setReconnecting } from '../notices/reconnectChip';
import { requestRoom } from '../relay/clientMessages';
import type { PrivateRoom } from '../relay/relayRecords';
import { leaveRoom } from '../relay/requests';
import { roomCode } from '../roomCode';
import { enterFree, openMp } from './queueEntry';
import { releasePlayer } from './releasePlayer';

registerTexts({
  'race.mp.serverLost':
    '<strong>Sem conexão com o servidor</strong> · {text} Sua corrida foi salva. Tente de novo em instantes.',
  'race.priv.shareMode': 'Bora correr na minha sala privada do Corvena ({mode})! Código {code} (peça a senha pra mim)',
  'race.priv.share': 'Bora correr na minha sala privada do Corvena! Código {code} (peça a senha pra mim)',
  'race.priv.copied': '<strong>Convite copiado!</strong> Mande o código e a senha para os amigos',
  'race.priv.code': 'Código da sala: <strong>{code}</strong>',
  'race.priv.askPw': 'Sala privada de {name}: peça a senha para ele.',
});

/** The lobby has changed. While its player is in a race, the next look at it is the relay's answer to `backToRoom`. */
export function onRoom(game: Game, room: PrivateRoom): void {
  if (game.mp.reconnecting) return;
  endReconnecting(game);
  if (game.state === 'menu' && !game.online.match && (game.queue.mpOpen || openMp(game))) {
    game.screens.online.ui.showRoom(room);
  }
  if (room.note) showToast(game.hud, room.note);
}

/** From the results of a private race. Without its lobby, which may be gone, into a room by the password once given. */
export function backToRoom(game: Game): void {
  const { online, mp } = game;
  const room = online.lastMatch?.prace?.room;
  const password = mp.roomPw;
  backFromMatch(game);
  if (!openMp(game)) return;
  if (mp.proom) requestRoom(mp);
  else enterFree(game, { room, priv: { act: 'join', pw: password } });
}

/** To where a friend is. A private room that does not let its owner's friends in asks for the password. */
export function joinFriend(game: Game, { name, room, priv, open }: FriendEntry): void {
  if (game.state === 'gameover') game.commands.toMenu();
  if (game.state !== 'menu' || !room || !releasePlayer(game)) return;
  if (!priv || open) {
    callOffTrip(game);
    enterFree(game, { room, priv: priv ? { act: 'join', pw: '' } : undefined });
  } else if (game.queue.mpOpen || openMp(game)) {
    game.screens.privateRoom.ui.openJoin({ code: roomCode(room), message: tr('race.priv.askPw', { name }) });
  }
}

export function quitRoom(game: Game): void {
  leaveRoom(game.mp);
  endReconnecting(game);
  game.screens.online.ui.showForm();
}

/** The minute in which a lost free-roam room could be entered again is over. */
export function onFreeRejoinFail(game: Game, text: string): void {
  endReconnecting(game);
  if (!game.online.match) return;
  showToast(game.hud, trHtml(reportCutRace(game) ? 'race.mp.serverLost' : 'race.mp.noConn', { text }));
  backFromMatch(game);
}

export function endReconnecting(game: Game): void {
  clearTimeout(game.online.dropTimer);
  setReconnecting(game, null);
}

/** The invitation to the lobby that the player waits in. The password is for the player to tell. */
export async function shareRoom(game: Game): Promise<void> {
  const { proom } = game.mp;
  if (!proom) return;
  const { room, code, mode } = proom;
  await passOn(game, room, code, tr('race.priv.shareMode', { mode: squadModeName(mode, switchOn('classico')), code }));
}

/** From the pause screen: the invitation to the private free-roam room. */
export async function sharePriv(game: Game): Promise<void> {
  const { room, priv } = game.online.match ?? {};
  if (room && priv) await passOn(game, room, priv.code, tr('race.priv.share', { code: priv.code }));
}

async function passOn({ account, hud }: Game, room: number, code: string, text: string): Promise<void> {
  const url = inviteLink(`sala=${room}${refParam(account.user?.name)}`);
  const outcome = await shareLink(text, url);
  if (outcome === 'copied') showToast(hud, trHtml('race.priv.copied'));
  else if (outcome === 'refused') showToast(hud, trHtml('race.priv.code', { code }));
}

/** Who has brought the friend. A guest has no name to go by. */
export function refParam(name: string | undefined): string {
  return name ? `&ref=${encodeURIComponent(name)}` : '';
}
