/** How the player asks for a place (a queue, a free-roam room, a private race) and gives it up again. */
import { withNitroColor } from '@/cars/cosmetics/nitroChoice';
import { normalizeEngineKit } from '@/cars/upgrades/engineKit';
import { registerTexts, tr } from '@/shell/text/texts';
import { iaQueueParams } from '../aiOpponents';
import { done, isOpen, send } from './clientMessages';
import { connect } from './connection';
import { stopRejoin } from './freeRejoin';
import { hello, ROOM_SIZE, relayRoute } from './hello';
import { type Entrant, type MpClient, QUEUE_EST } from './MpClient';
import type { MatchRecord, PartyGroup, PrivateRequest, RaceMode } from './relayRecords';
import { canReuseSocket } from './relayTuning';
import { resetSpectators, stopWatching } from './spectators';

registerTexts({
  'online.err.privNa': 'Corrida privada ainda não está disponível no servidor. Tente de novo mais tarde.',
});

const CREATE_TIMEOUT_MS = 9000;

interface QueueRequest {
  mode: MatchRecord['mode'];
  size: number;
  /** Without one, any room will do. */
  room?: number;
  priv?: PrivateRequest;
  /** The ticket of an invitation to `room`. */
  xt?: string;
  grp?: PartyGroup;
}

export function queue(mp: MpClient, entrant: Entrant, { mode, size, room = 0, priv, xt, grp }: QueueRequest): void {
  const greeting = beginSearch(mp, entrant, priv);
  mp.queueEst = QUEUE_EST.notYetKnown;
  const opponents = priv || room ? {} : iaQueueParams(mode);
  ask(mp, relayRoute(mode, size, room, mode === 'free' && !room), () => {
    send(mp, { t: 'queue', mode, size, room, ...greeting, priv, xt: room ? xt : undefined, grp, ...opponents });
  });
}

/** Opens the lobby of a private race. */
export function createRace(mp: MpClient, entrant: Entrant, mode: RaceMode, spec: PrivateRequest): void {
  const greeting = beginSearch(mp, entrant, spec);
  const priv = { name: spec.name ?? '', pw: spec.pw, friends: Boolean(spec.friends) };
  ask(mp, relayRoute('free', ROOM_SIZE), () => {
    send(mp, { t: 'proom', act: 'create', mode, ...greeting, priv });
    mp.createTimer = setTimeout(() => giveUpCreating(mp), CREATE_TIMEOUT_MS);
  });
}

function giveUpCreating(mp: MpClient): void {
  if (!mp.searching || mp.proom || mp.match) return;
  mp.searching = false;
  mp.events.onPrivErr(tr('online.err.privNa'), '', false);
}

/** Answers the greeting of the request. */
function beginSearch(mp: MpClient, entrant: Entrant, priv?: PrivateRequest): ReturnType<typeof hello> {
  stopRejoin(mp);
  stopWatching(mp);
  clearTimeout(mp.createTimer);
  mp.searching = true;
  mp.searchSince = Date.now();
  mp.match = mp.proom = null;
  const look = normalizeEngineKit(withNitroColor(entrant.look));
  // A rejoin must enter the room that this request creates, and not make a second one.
  mp.lastQueue = { ...entrant, look, priv: priv ? { ...priv, act: 'join' } : null };
  return hello(mp.lastQueue);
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
  stopRejoin(mp);
  stopWatching(mp);
  clearTimeout(mp.createTimer);
  mp.searching = false;
  mp.proom = null;
  send(mp, { t: 'cancel' });
}

/** Leaves the match. A result that was reported before stands. */
export function leave(mp: MpClient): void {
  stopRejoin(mp);
  if (mp.watching) stopWatching(mp);
  else done(mp, 0, 0, 'left');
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
