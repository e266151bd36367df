/** How the player asks for a place (a queue, a free-roam room, a private race) and gives it up again. */
import { storedDeviceId } from '@/account/client/deviceId';
import { registerTexts, tr } from '@/shell/text/texts';
import { iaQueueParams } from '../aiOpponents';
import { done, isOpen, send } from './clientMessages';
import { canReuseSocket, hello, lookToSend, ROOM_SIZE, relayRoute } from './hello';
import { connect } from './link/connection';
import { stopRejoin } from './link/freeRejoin';
import { watchVisibility } from './link/linkWatch';
import { type Entrant, type MpClient, type PlaceRequest, QUEUE_EST } from './MpClient';
import { clearRankedLive, takeRankedDq, takeStaleRankedLive } from './ranked/rankedDropRecords';
import { rankedRoute } from './ranked/rankedReturn';
import type { MatchRecord, PartyGroup, PrivateRequest, RaceMode } from './relayRecords';
import { resetSpectators, stopWatching } from './spectators';

registerTexts({
  'online.err.privNa': 'Corrida privada ainda não está disponível no servidor. Tente de novo mais tarde.',
});

const CREATE_TIMEOUT_MS = 9000;
/** This game can race for points, come back into a duel, and wait for those who still load. */
const RANKED_ABILITIES = { rk: 1, rf: 1, rc: 1, lw: 1 } as const;

interface QueueRequest extends PlaceRequest {
  mode: MatchRecord['mode'];
}

export function queue(mp: MpClient, entrant: Entrant, request: QueueRequest): void {
  const { mode, size, room = 0, priv, xt, grp } = request;
  const greeting = beginSearch(mp, entrant, request);
  mp.queueEst = QUEUE_EST.notYetKnown;
  const opponents = priv || room || grp ? {} : iaQueueParams(mode);
  ask(
    mp,
    relayRoute(mode, size, room, { drivers: mode === 'free' && !room && !grp, inParty: grp !== undefined }),
    () => {
      const rides = mode === 'free' ? mp.rideCaps() : {};
      const ticket = room ? xt : undefined;
      send(mp, { t: 'queue', mode, size, room, ...greeting, ...rides, priv, xt: ticket, grp, ...opponents });
    },
  );
}

/** Asks for a duel of `size` against `size`. How an earlier one was cut off goes along, once. */
export function queueRanked(mp: MpClient, entrant: Entrant, size: number, grp?: PartyGroup): void {
  const greeting = beginSearch(mp, entrant, { mode: 'ranked', size, grp });
  mp.queueEst = QUEUE_EST.notYetKnown;
  watchVisibility(mp);
  takeStaleRankedLive();
  ask(mp, rankedRoute(size), () => {
    const dev = storedDeviceId() || undefined;
    send(mp, {
      t: 'queue',
      mode: 'ranked',
      size,
      room: 0,
      ...greeting,
      ...RANKED_ABILITIES,
      grp,
      dev,
      dq: takeRankedDq(),
    });
  });
}

/** Opens the lobby of a private race. */
export function createRace(mp: MpClient, entrant: Entrant, mode: RaceMode, spec: PrivateRequest): void {
  const greeting = beginSearch(mp, entrant, { mode, size: ROOM_SIZE, priv: spec });
  const priv = { name: spec.name ?? '', pw: spec.pw, friends: Boolean(spec.friends) };
  ask(mp, relayRoute('free', ROOM_SIZE), () => {
    send(mp, { t: 'proom', act: 'create', mode, ...greeting, priv });
    mp.createTimer = setTimeout(() => giveUpCreating(mp), CREATE_TIMEOUT_MS);
  });
}

function giveUpCreating(mp: MpClient): void {
  if (!mp.searching || mp.proom || mp.match) return;
  mp.searching = false;
  mp.events.onPrivErr?.(tr('online.err.privNa'), '', false);
}

/** Answers the greeting of the request. */
function beginSearch(mp: MpClient, entrant: Entrant, request: PlaceRequest): ReturnType<typeof hello> {
  dropOtherPlay(mp);
  mp.searching = true;
  mp.searchSince = Date.now();
  mp.match = null;
  const { priv } = request;
  // A rejoin must enter the room that this request creates, and not make a second one.
  mp.lastQueue = { ...request, ...asSeen(entrant), priv: priv && { ...priv, act: 'join' } };
  return hello(mp.lastQueue, mp.radioEar);
}

const asSeen = ({ name, look, token }: Entrant): Entrant => ({ name, look: lookToSend(look), token });

/** Whoever waits may sign in, or change the car: the others see it, and the turn or the room stays theirs. */
export function tellWho(mp: MpClient, entrant: Entrant): void {
  const { lastQueue, searching, proom, match } = mp;
  if (!lastQueue || match || !(searching || proom) || !isOpen(mp)) return;
  const { name, look, token } = lastQueue;
  const who = asSeen(entrant);
  if (JSON.stringify(who) === JSON.stringify({ name, look, token })) return;
  Object.assign(lastQueue, who);
  send(mp, { t: 'who', ...who });
}

function ask(mp: MpClient, route: string, sendRequest: () => void): void {
  if (isOpen(mp) && route === mp.route && canReuseSocket(route)) {
    sendRequest();
    return;
  }
  connect(mp, route, () => {
    if (mp.searching) sendRequest();
  });
}

/** Ends a search. As with leaving, the socket stays open for the next request. */
export function cancel(mp: MpClient): void {
  dropOtherPlay(mp);
  send(mp, { t: 'cancel' });
}

/** What every request gives up first. */
export function dropOtherPlay(mp: MpClient): void {
  stopRejoin(mp);
  stopWatching(mp);
  clearTimeout(mp.createTimer);
  mp.searching = false;
  mp.proom = null;
}

/** Leaves the match. A result that was reported before stands. */
export function leave(mp: MpClient): void {
  stopRejoin(mp);
  if (mp.watching) stopWatching(mp);
  else if (mp.match?.wt) send(mp, { t: 'unwatch' });
  else done(mp, 0, 0, 'left');
  mp.owed.clear();
  if (mp.match?.rk) clearRankedLive();
  mp.match = null;
  mp.searching = false;
  resetSpectators(mp);
}

/** Leaves the lobby of a private race. */
export function leaveRoom(mp: MpClient): void {
  if (!mp.proom) return;
  send(mp, { t: 'proom', act: 'leave' });
  mp.proom = null;
  if (!mp.rejoin || mp.match) return;
  stopRejoin(mp);
  mp.searching = false;
}
