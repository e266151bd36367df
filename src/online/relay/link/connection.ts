/**
 * Opens the socket, and decides what its end means: free roam, a private lobby, a ranked duel, a tournament and the
 * meet are returned to, a search or any other race fails with a text, and an idle socket goes without a word.
 */
import { perfLogSwitch } from '@/base/perfLog';
import { relayBase } from '@/shell/buildSettings';
import { CROWDED_CODE } from '../../roomRules';
import { isOpen, send } from '../clientMessages';
import type { MpClient } from '../MpClient';
import { canReturnToDuel, rankedRoute, retryRankedReturn, startRankedReturn } from '../ranked/rankedReturn';
import { receive } from '../serverMessages';
import { warmClock } from '../stateStream';
import { rejoinRequest, retryLater, startRejoin } from './freeRejoin';
import { fail } from './linkFailure';
import { MpClock } from './MpClock';
import { countHandling } from './netStats';
import { leaveOtherRooms, retryRoomLink } from './roomLinkRetry';

/** A duel has no time to wait for a slow socket. */
const OPEN_TIMEOUT_MS = { usual: 15_000, duel: 4000 } as const;

/** Replaces the socket. `sendFirst` runs once the new one is open. */
export function connect(
  mp: MpClient,
  route: string,
  sendFirst: () => void,
  timeoutMs: number = OPEN_TIMEOUT_MS.usual,
): void {
  mp.dupKicked = false;
  mp.denied = '';
  mp.route = route;
  const replaced = mp.ws;
  mp.ws = null;
  replaced?.close();
  leaveOtherRooms(mp);
  try {
    mp.ws = new WebSocket(relayBase() + route);
  } catch {
    fail(mp, 'down');
    return;
  }
  attend(mp, mp.ws, sendFirst, timeoutMs);
}

function attend(mp: MpClient, socket: WebSocket, sendFirst: () => void, timeoutMs: number): void {
  let hasOpened = false;
  const openTimer = setTimeout(() => {
    if (mp.ws !== socket) return;
    mp.ws = null;
    socket.close();
    if (mp.ranked.rkb) retryRankedReturn(mp, () => tryRankedReturn(mp));
    else if (!retryRoomLink(mp) && (mp.rejoin || mp.searching || mp.match)) fail(mp, 'down');
  }, timeoutMs);

  socket.onopen = () => {
    clearTimeout(openTimer);
    if (mp.ws !== socket) return;
    hasOpened = true;
    mp.heardAt = performance.now();
    mp.clock = new MpClock();
    mp.stream.pingN = 0;
    if (mp.platform) send(mp, { t: 'pf', c: mp.platform });
    sendFirst();
    warmClock(mp);
  };
  socket.onmessage = ({ data }) => {
    if (mp.ws !== socket || typeof data !== 'string') return;
    const startedAt = performance.now();
    mp.heardAt = startedAt;
    receive(mp, data);
    if (perfLogSwitch.on) countHandling(mp.net, performance.now() - startedAt);
  };
  socket.onclose = (close) => {
    clearTimeout(openTimer);
    if (mp.ws !== socket) return;
    mp.ws = null;
    decideAfterClose(mp, hasOpened, close);
  };
}

/** @param close none when the link has only fallen silent */
function decideAfterClose(mp: MpClient, hadOpened: boolean, close?: CloseEvent): void {
  const wasPlaying = hadOpened && !mp.searching && !mp.watching;
  if (mp.ranked.rkb) retryRankedReturn(mp, () => tryRankedReturn(mp));
  else if (wasPlaying && mp.match?.rk && mp.ranked.rkOver) return;
  else if (wasPlaying && canReturnToDuel(mp)) {
    startRankedReturn(mp, close);
    tryRankedReturn(mp);
  } else if (retryRoomLink(mp)) return;
  else if (mp.rejoin) retryLater(mp);
  else if (hadOpened && !mp.searching && canRejoin(mp)) startRejoin(mp, () => tryRejoin(mp));
  else if (close?.code === CROWDED_CODE) fail(mp, 'crowded');
  else if (!hadOpened || mp.searching || mp.match) {
    fail(mp, hadOpened ? 'dropped' : 'down');
    // Unless the game has left it by now.
    if (mp.proom) startRejoin(mp, () => tryRejoin(mp));
  }
}

/** Any other race has gone on without the player, who at most gets back into the lobby that it was started from. */
function canRejoin({ match, proom }: MpClient): boolean {
  return match ? match.mode === 'free' && Boolean(match.room) : proom !== null;
}

function tryRejoin(mp: MpClient): void {
  const request = rejoinRequest(mp);
  if (!request) return;
  mp.searching = true;
  connect(mp, request.route, () => send(mp, request.frame()));
}

/** The device has a network again, and whoever is on the way back need not wait for the next attempt. */
export function tryAtOnce(mp: MpClient): void {
  const { ranked, rejoin, tn, qn } = mp;
  if (isOpen(mp)) return;
  clearTimeout((ranked.rkb ?? rejoin)?.timer);
  if (ranked.rkb) tryRankedReturn(mp);
  else if (rejoin) rejoin.attempt();
  else (tn ?? qn)?.join();
}

/** A dead link may take minutes to close by itself. */
export function giveUpSilentLink(mp: MpClient): void {
  const socket = mp.ws;
  mp.ws = null;
  socket?.close();
  decideAfterClose(mp, true);
}

function tryRankedReturn(mp: MpClient): void {
  const { rkb } = mp.ranked;
  const duel = mp.match?.rk;
  if (!rkb || !duel?.rt) return;
  rkb.tries++;
  const sayBack = (): void => {
    if (mp.ranked.rkb !== rkb) return;
    // The device may have set its clock back meanwhile, and the relay drops what makes no sense.
    const dq = { ...rkb.dq, n: rkb.tries, bm: Math.max(0, Date.now() - rkb.at) };
    send(mp, { t: 'rkback', id: duel.id, rt: duel.rt, dq });
  };
  connect(mp, rankedRoute(duel.T), sayBack, OPEN_TIMEOUT_MS.duel);
}
