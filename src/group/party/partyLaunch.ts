/** The party goes to a queue or a room together: what the player's own game does when the leader gives the order. */
import { caronaPref } from '@/cockpit/crew/caronaPref';
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { isInLobby } from '@/core/gameQueries';
import { showMeet } from '@/group/meet/meetRoom';
import { showToast } from '@/hud/race/Notices';
import { cancelMinQueue, closeForQueue } from '@/online/queue/bar/minimisedQueue';
import { onlineName } from '@/online/queue/entrant';
import { again, cancelSearch, closeMp, enterFree, enterRace, openMp } from '@/online/queue/queueEntry';
import { backToRoom } from '@/online/queue/roomEntry';
import { ROOM_SIZE } from '@/online/relay/hello';
import { PLACE_KEPT_MS, PRIVATE_ROOM } from '@/online/roomRules';
import { switchOn } from '@/shell/launch/launchSwitches';
import { srvOriginal } from '@/shell/text/serverTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { unlockSound } from '@/sound/soundCore';
import { duelAgain } from '../ranked/rankedEntry';
import { squadAgain } from '../squad/squadAgain';
import { openGroup, setSquadOpen } from '../squad/squadLobbyFlow';
import { squadRoomSize } from '../squad/squadModes';
import { searchFor } from '../squad/squadSearch';
import type { PartyGo } from './link/PartyClient';
import { endTrip } from './partyTrip';

registerTexts({
  'race.sq.leaderOpening': 'O líder está abrindo a sala do grupo…',
  'race.sq.cancelled': '<strong>Grupo</strong> · {name} cancelou a busca',
  'race.sq.roomName': 'Grupo de {name}',
  'race.someone': 'alguém',
});

/** Letters and digits that cannot be misread; 31 of them. */
const PASSWORD = { alphabet: 'abcdefghjkmnpqrstuvwxyz23456789', length: 8 } as const;
/** Whoever goes straight on to the next race has left the lobby by then. */
const REGROUP_AFTER_MS = 250;
const AGAIN_AFTER_MS = 1500;
/** Of the relay's refusal, as the server words it. */
const DOES_NOT_FIT = 'grupo não cabe';

/** Whoever has begun something else stays there. On the way with the party, the next order takes the last one's place. */
export function partyLaunch(game: Game, go: PartyGo): void {
  const { party, state } = game;
  const isKnown = party.partyGo?.key === go.key && party.partyGo.room === go.room;
  const isElsewhere = state !== 'menu' || (!party.partyGo && engagement(game) !== null);
  // The popup that asks for a first password has no way out, and is not closed for a race.
  if (isKnown || isElsewhere || document.getElementById('so-pop')) return;
  closeForQueue(game);
  unlockSound(game.audio);
  party.partyGo = go;
  party.setOutAt = Date.now();
  party.setOutWith = party.code;
  const { mode, size = squadRoomSize(mode, 1) } = go;
  if (mode === 'free' || mode === 'private') {
    setSquadOpen(game, false);
    goToRoom(game, go);
  } else searchFor(game, mode, size, groupOf(go));
}

function goToRoom(game: Game, go: PartyGo): void {
  const { mode, role, room, pw = '' } = go;
  if (role === 'lead') {
    if (mode === 'free') enterFree(game, { grp: groupOf(go) });
    else openPrivateRace(game, go);
  } else if (!room) awaitLeader(game, go);
  else if (mode === 'private') enterFree(game, { room, priv: { act: 'join', pw } });
  else enterFree(game, { room, grp: groupOf(go), ride: leaderToRideWith(game) });
}

/** The relay was lost on the way to a room, where the others are. Answers whether the player sets out again. */
export function setOutAgain(game: Game): boolean {
  const { party, mp, state } = game;
  const { partyGo, setOutAt } = party;
  const isToRoom = partyGo?.mode === 'free' || partyGo?.mode === 'private';
  const isShownOut = mp.dupKicked || mp.denied !== '';
  if (!isToRoom || isShownOut || state !== 'menu' || Date.now() - setOutAt > PLACE_KEPT_MS.inFreeRoam) return false;
  setTimeout(() => {
    if (party.partyGo === partyGo && !mp.searching) goToRoom(game, partyGo);
  }, AGAIN_AFTER_MS);
  return true;
}

/** Empty for whoever takes their own car. A guest has no friends in it. */
function leaderToRideWith({ party }: Game): string | undefined {
  const leader = party.state?.members.find(({ lead }) => lead);
  return leader && !leader.guest && switchOn('passageiros') && caronaPref() ? leader.name : undefined;
}

const groupOf = ({ key, n }: PartyGo) => ({ key, n });

function openPrivateRace(game: Game, { race = 'survival' }: PartyGo): void {
  const name = tr('race.sq.roomName', { name: onlineName(game) }).slice(0, PRIVATE_ROOM.longestName);
  enterRace(game, race, { act: 'create', pw: makePassword(), name, friends: false });
}

/** Nobody types it: it reaches the others with the order to follow. */
function makePassword(): string {
  const { alphabet, length } = PASSWORD;
  return Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => alphabet[byte % alphabet.length]).join(
    '',
  );
}

function awaitLeader(game: Game, { n }: PartyGo): void {
  const text = tr('race.sq.leaderOpening');
  if (openMp(game)) game.screens.online.ui.showSearching({ n, size: ROOM_SIZE, mode: 'free', text });
}

/** The order stands no longer. Answers whether the player was on the way. */
export function stopTrip(game: Game): boolean {
  const { queue, online, state } = game;
  if (!endTrip(game)) return false;
  if (state !== 'menu' || online.match) return false;
  if (queue.queueMin) cancelMinQueue(game);
  else closeMp(game);
  return true;
}

export function onTripCancelled(game: Game, name: string): void {
  if (!stopTrip(game)) return;
  showToast(game.hud, trHtml('race.sq.cancelled', { name: name || tr('race.someone') }));
  openGroup(game);
}

/** The button under a search. Whoever came with the party goes back to it. */
export function leaveSearch(game: Game): void {
  const isWithParty = game.party.partyGo !== null;
  cancelSearch(game);
  if (!isWithParty) return;
  closeMp(game);
  openGroup(game);
}

/** From the party's lobby, where the search may be folded away. */
export function cancelSquadSearch(game: Game): void {
  if (game.queue.queueMin) cancelMinQueue(game);
  else leaveSearch(game);
}

/** From the online screen, unless it has a match or is looking for one. The lobby of a private race stays beneath. */
export function visitParty(game: Game): void {
  const taken = engagement(game);
  if (!taken) closeMp(game);
  if (!taken || taken === 'lobby') game.screens.party.ui.open();
}

/** After a match, the party's own screen shows who has come back. With the squad's lobby on, that one does. */
export function regroup(game: Game): void {
  const { party, mp, screens } = game;
  if (switchOn('squad') || !party.inParty) return;
  setTimeout(() => {
    if (party.inParty && isInLobby(game) && !mp.searching) screens.party.ui.open();
  }, REGROUP_AFTER_MS);
}

/** From the results: into the lobby of the private race, to the party, or into the same queue once more. */
export function raceAgain(game: Game): void {
  const { online, mp, party, screens } = game;
  const { prace, tn, rk } = online.lastMatch ?? {};
  const isWithOthers = party.online.length > 1;
  const inMenu = (show: () => unknown) => {
    game.commands.toMenu();
    show();
  };
  if (prace) backToRoom(game);
  else if (mp.qn) inMenu(() => showMeet(game));
  else if (tn) inMenu(() => screens.tournaments.ui.open());
  else if (switchOn('squad') && isWithOthers) squadAgain(game);
  else if (rk && !isWithOthers) duelAgain(game, rk.T);
  else if (party.inParty) inMenu(() => openGroup(game));
  else again(game);
}

/** From the results to the menu, or to the meet or the tournament that the race was part of. */
export function leaveResults(game: Game): void {
  game.commands.toMenu();
  showMeet(game);
  if (game.mp.tn) void game.screens.tournaments.ui.show();
}

/** The queue has no room for so many. */
export function heedRelayNotice(game: Game, text: string): void {
  if (game.party.partyGo && game.mp.searching && srvOriginal(text).includes(DOES_NOT_FIT)) cancelSearch(game);
}
