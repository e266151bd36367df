/** The ways from the menu into online play: the online screen, a queue, a free-roam road, a private room. */
import { isOneOf } from '@/base/fields';
import { leaveIfLost } from '@/base/loading/lazyUi';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { seatCounter } from '@/cockpit/crew/rideCaps';
import type { Game } from '@/core/Game';
import { closeGarage, openGarage } from '@/garage/garageEntry';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { callOffTrip } from '@/group/party/partyTrip';
import { refreshRanked } from '@/group/ranked/RankedState';
import { showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { APP_UPDATE_LINK, storeUpdateMandatory } from '@/shell/update/storeLinks';
import { refreshFriends } from '@/social/friends/FriendList';
import { leaveMatch } from '../match/leaveMatch';
import { ROOM_SIZE } from '../relay/hello';
import { type PartyGroup, type PrivateRequest, RACE_MODES, type RaceMode } from '../relay/relayRecords';
import { cancel, createRace, queue } from '../relay/requests';
import { ROOM_SIZES, type RoomPrefs } from '../screens/roomPrefs';
import { canFoldSearch, foldSearch, restoreQueue } from './bar/minimisedQueue';
import { entrantOf } from './entrant';
import { giveUpWatching, releasePlayer } from './releasePlayer';

registerTexts({
  'race.q.busyJoin': '<strong>Fila</strong> · volte ao menu para entrar',
  'race.priv.creating': 'Criando a sala privada…',
  'race.priv.joining': 'Entrando na sala privada…',
  'race.upd.app': '<strong>Atualize o app</strong> para jogar online · o modo solo continua liberado',
});

type QueueChoice = Pick<RoomPrefs, 'mode'> & { size: number };

interface FreeRoomRequest {
  /** Without one, any room will do. */
  room?: number;
  priv?: PrivateRequest;
  /** The ticket of an invitation to `room`. */
  xt?: string;
  grp?: PartyGroup;
  /** Whose car to sit in, if they let the player. */
  ride?: string;
}

/** From the lobby, where the player may look for company first. */
export function openOnline(game: Game): void {
  if (openMp(game)) void refreshFriends(game);
}

/** Opens the online screen, or unfolds the search. Answers whether the screen is open, and no match is waiting there. */
export function openMp(game: Game): boolean {
  giveUpWatching(game);
  const { queue: search, screens, hud, online, mp } = game;
  if (game.state !== 'menu') return false;
  if (online.match) {
    search.mpOpen = true;
    screens.online.ui.showFound(online.match);
    showScreen(hud, 'mp');
    return false;
  }
  if (search.queueMin) {
    restoreQueue(game);
    return search.mpOpen;
  }
  if (storeUpdateMandatory()) {
    showToast(hud, trHtml('race.upd.app'));
    if (APP_UPDATE_LINK) location.assign(APP_UPDATE_LINK);
    return false;
  }
  // The others may drive a car with parts that this player has never seen.
  void loadUniqueParts();
  if (switchOn('passageiros')) void seatCounter.load();
  // A race begins a few seconds after it has been found.
  screens.entrada.preload();
  screens.liveBoard.preload();
  screens.results.preload();
  closeGarage(game);
  search.mpOpen = true;
  if (mp.proom) screens.online.ui.showRoom(mp.proom);
  else screens.online.ui.showForm();
  void refreshRanked(game);
  showScreen(hud, 'mp');
  void leaveIfLost(screens.online, () => hud.current === 'mp' && closeMp(game));
  return true;
}

/** Leaves the online screen, and with it whatever was being looked for. */
export function closeMp(game: Game): void {
  giveUpOnline(game);
  showScreen(game.hud, 'menu');
}

/** The player has gone from the online screen to another one. A search goes on where it can be folded away. */
export function leaveOnlineScreen(game: Game): void {
  const { queue: search, online } = game;
  if (!search.mpOpen) return;
  if (canFoldSearch(game)) foldSearch(game);
  else if (online.match) search.mpOpen = false;
  else giveUpOnline(game);
}

function giveUpOnline(game: Game): void {
  callOffTrip(game);
  if (game.mp.searching) cancel(game.mp);
  game.screens.community.inst?.endQueueCall();
  leaveMatch(game);
  game.queue.mpOpen = false;
}

/** To change the car. Leaving the garage leads back to the online screen. */
export async function visitGarage(game: Game): Promise<void> {
  await openGarage(game);
  if (!game.garage.garageOpen) return;
  game.garage.fromOnline = true;
  game.queue.mpOpen = false;
}

/** Into a queue: that of the form's choice, unless told otherwise. Free roam has none. */
export function enterQueue(game: Game, { mode, size }: QueueChoice = game.queue.prefs): void {
  if (mode === 'free') {
    enterFree(game);
    return;
  }
  game.queue.mpQueueCount = 1;
  game.screens.online.ui.showSearching({ n: 1, size, mode });
  queue(game.mp, entrantOf(game), { mode, size });
}

/** Into the queue that a card in the chat tells of. One that this game does not have is none. */
export function joinQueue(game: Game, mode: string, size: number): void {
  giveUpWatching(game);
  const { state, online, mp, queue: search, screens, hud } = game;
  if (!isOneOf(mode, RACE_MODES) || !isOneOf(size, ROOM_SIZES) || (mode === 'racha' && !switchOn('racha'))) return;
  if (state !== 'menu' || online.match) {
    showToast(hud, trHtml('race.q.busyJoin'));
    return;
  }
  if (!releasePlayer(game)) return;
  if (search.mpOpen && mp.searching) cancelSearch(game);
  if (!openMp(game)) return;
  screens.online.ui.choose(mode, size);
  enterQueue(game, { mode, size });
}

/** From the results: the same queue once more. After a race that was only watched, one of its mode. */
export function again(game: Game): void {
  const { online, mp, queue: search } = game;
  const { mode } = online.lastMatch ?? search.prefs;
  const { size } = mp.lastQueue ?? search.prefs;
  game.commands.toMenu();
  if (openMp(game)) enterQueue(game, { mode, size });
}

export function cancelSearch(game: Game): void {
  callOffTrip(game);
  cancel(game.mp);
  game.screens.community.inst?.endQueueCall();
  game.screens.online.ui.showForm();
}

/** Onto a free-roam road, or into a private one. */
export function enterFree(game: Game, { ride = '', ...request }: FreeRoomRequest = {}): void {
  const { priv } = request;
  game.rides.rideTo = ride.toLowerCase();
  const text = priv && tr(priv.act === 'create' ? 'race.priv.creating' : 'race.priv.joining');
  if (beginEntry(game, text)) queue(game.mp, entrantOf(game), { mode: 'free', size: ROOM_SIZE, ...request });
}

/** Opens the lobby of a private race. */
export function enterRace(game: Game, mode: RaceMode, room: PrivateRequest): void {
  if (beginEntry(game, tr('race.priv.creating'))) createRace(game.mp, entrantOf(game), mode, room);
}

function beginEntry(game: Game, text: string | undefined): boolean {
  if (game.state !== 'menu' || !releasePlayer(game)) return false;
  dropPreviews(game);
  if (!game.queue.mpOpen && !openMp(game)) return false;
  game.screens.online.ui.showSearching({ n: 1, size: ROOM_SIZE, mode: 'free', text });
  return true;
}
