/**
 * Opens the socket, and decides what its end means: free roam and a private lobby are rejoined, a search or a race
 * fails with a text, and an idle socket goes without a word.
 */
import { perfLogSwitch } from '@/base/perfLog';
import { relayBase } from '@/shell/buildSettings';
import { registerTexts, tr } from '@/shell/text/texts';
import { send } from './clientMessages';
import { rejoinRequest, retryLater, startRejoin } from './freeRejoin';
import type { MpClient } from './MpClient';
import { MpClock } from './MpClock';
import { countHandling } from './netStats';
import { receive } from './serverMessages';
import { resetSpectators, stopWatching } from './spectators';
import { warmClock } from './stateStream';

registerTexts({
  'online.err.caiu': 'A conexão com o servidor caiu.',
  'online.err.fora': 'Servidor do multiplayer fora do ar. Tente de novo em instantes.',
});

const OPEN_TIMEOUT_MS = 15_000;

/** Replaces the socket. `sendFirst` runs once the new one is open. */
export function connect(mp: MpClient, route: string, sendFirst: () => void): void {
  mp.dupKicked = false;
  mp.route = route;
  const replaced = mp.ws;
  mp.ws = null;
  replaced?.close();
  try {
    mp.ws = new WebSocket(relayBase() + route);
  } catch {
    fail(mp, false);
    return;
  }
  attend(mp, mp.ws, sendFirst);
}

function attend(mp: MpClient, socket: WebSocket, sendFirst: () => void): void {
  let hasOpened = false;
  const openTimer = setTimeout(() => {
    if (mp.ws !== socket) return;
    mp.ws = null;
    socket.close();
    if (mp.rejoin || mp.searching || mp.match) fail(mp, false);
  }, OPEN_TIMEOUT_MS);

  socket.onopen = () => {
    clearTimeout(openTimer);
    if (mp.ws !== socket) return;
    hasOpened = true;
    mp.clock = new MpClock();
    mp.stream.pingN = 0;
    if (mp.platform) send(mp, { t: 'pf', c: mp.platform });
    sendFirst();
    warmClock(mp);
  };
  socket.onmessage = ({ data }) => {
    if (mp.ws !== socket || typeof data !== 'string') return;
    const startedAt = performance.now();
    receive(mp, data);
    if (perfLogSwitch.on) countHandling(mp.net, performance.now() - startedAt);
  };
  socket.onclose = () => {
    clearTimeout(openTimer);
    if (mp.ws !== socket) return;
    mp.ws = null;
    decideAfterClose(mp, hasOpened);
  };
}

function decideAfterClose(mp: MpClient, hadOpened: boolean): void {
  if (mp.rejoin) retryLater(mp);
  else if (hadOpened && !mp.searching && canRejoin(mp)) startRejoin(mp, () => tryRejoin(mp));
  else if (!hadOpened || mp.searching || mp.match) fail(mp, hadOpened);
}

/** A race has gone on without the player, so there is no way back into one. */
function canRejoin({ match, proom }: MpClient): boolean {
  return match ? match.mode === 'free' && Boolean(match.room) : proom !== null;
}

function tryRejoin(mp: MpClient): void {
  const request = rejoinRequest(mp);
  if (!request) return;
  mp.searching = true;
  connect(mp, request.route, () => send(mp, request.frame()));
}

/** Ends all online play with an error; during a rejoin, only the attempt. */
function fail(mp: MpClient, hadOpened: boolean): void {
  if (mp.rejoin) {
    retryLater(mp);
    return;
  }
  clearTimeout(mp.createTimer);
  const wasOnlyAsking = mp.watching && !mp.match;
  stopWatching(mp);
  mp.searching = false;
  mp.match = mp.proom = null;
  resetSpectators(mp);
  const text = tr(hadOpened ? 'online.err.caiu' : 'online.err.fora');
  if (wasOnlyAsking) mp.events.onWatchEnd(text, true);
  else mp.events.onError(text);
}
