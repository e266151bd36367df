/**
 * Gets a player back into a free-roam room or a private lobby after the link was lost: a minute of attempts, ever
 * further apart. Each says what it remembers of the room, so that a restarted relay can bring back the same road.
 */
import { randRange, roundTo } from '@/base/maths';
import { registerTexts, tr } from '@/shell/text/texts';
import { PLACE_KEPT_MS } from '../../roomRules';
import { inviteTicket } from '../clientMessages';
import { hello, ROOM_SIZE, relayRoute } from '../hello';
import type { Entrant, MpClient, Timer } from '../MpClient';
import { stopRankedReturn } from '../ranked/RankedLink';
import type { MatchRecord, Outgoing, PrivateRoom } from '../relayRecords';

registerTexts({ 'online.err.voltar': 'Não deu para voltar ao servidor.' });

/** The waits are spread, so that a relay that has just come up is not met by all its players at once. */
const REJOIN = { firstWaitMs: 1000, longestWaitMs: 16_000, spread: 0.25 } as const;

export interface Rejoin {
  /** On the wall clock, which also runs while the device sleeps. */
  until: number;
  /** Before the next attempt. */
  delay: number;
  timer?: Timer;
  attempt(): void;
}

type Remembered = Pick<Outgoing<'queue'>, 're' | 'priv' | 'xt' | 'cs' | 'ride'>;

export function startRejoin(mp: MpClient, attempt: () => void): void {
  mp.rejoin = { until: Date.now() + PLACE_KEPT_MS.inFreeRoam, delay: REJOIN.firstWaitMs, attempt };
  mp.stream.botTimers.clear();
  mp.net.drops++;
  mp.events.onDrop?.();
  retryLater(mp);
}

/** On the open road a player may sign in or out: the line is dropped, and the way back leads in under the new name. */
export function reenterAs({ match, lastQueue, ws }: MpClient, { name, token }: Pick<Entrant, 'name' | 'token'>): void {
  if (match?.mode !== 'free' || !lastQueue || lastQueue.token === token) return;
  lastQueue.name = name;
  lastQueue.token = token;
  ws?.close();
}

/** @param why the relay's own words, where it has answered */
export function retryLater(mp: MpClient, why = tr('online.err.voltar')): void {
  const { rejoin } = mp;
  if (!rejoin) return;
  if (Date.now() + rejoin.delay > rejoin.until) {
    giveUp(mp, why);
    return;
  }
  // One attempt can fail twice: by a refusal, and by the close that follows it.
  clearTimeout(rejoin.timer);
  rejoin.timer = setTimeout(rejoin.attempt, rejoin.delay * randRange(1 - REJOIN.spread, 1 + REJOIN.spread));
  rejoin.delay = Math.min(2 * rejoin.delay, REJOIN.longestWaitMs);
}

/** Also the return into a ranked duel. */
export function stopRejoin(mp: MpClient): void {
  stopRankedReturn(mp.ranked);
  clearTimeout(mp.rejoin?.timer);
  mp.rejoin = null;
}

export function giveUp(mp: MpClient, text: string): void {
  const wasInLobby = !mp.match && mp.proom !== null;
  stopRejoin(mp);
  mp.searching = false;
  mp.match = mp.proom = null;
  if (wasInLobby) mp.events.onRoomLost?.(text);
  else mp.events.onRejoinFail?.(text);
}

/** The frame is made when it is sent, since the room's clock runs on while the socket opens. */
export function rejoinRequest(mp: MpClient): { route: string; frame(): Outgoing<'queue'> } | null {
  const { lastQueue, match, proom } = mp;
  const place = match ?? proom;
  if (!lastQueue || !place) return null;
  const { room } = place;
  const remembered = () => ('seed' in place ? rememberedRoad(mp, place) : rememberedLobby(mp, place));
  return {
    route: relayRoute('free', ROOM_SIZE, room),
    frame: () => ({
      t: 'queue',
      mode: 'free',
      size: ROOM_SIZE,
      room,
      ...hello(lastQueue, mp.radioEar),
      ...remembered(),
    }),
  };
}

function rememberedRoad(mp: MpClient, { seed, fx, tk, bm, priv }: MatchRecord): Remembered {
  const asked = mp.lastQueue?.priv;
  const settings = priv && { name: priv.name, npc: priv.npc, friends: priv.friends, owner: priv.owner };
  return {
    ...mp.rideCaps(),
    re: { seed, clock: roundTo(Math.max(0, mp.clockNow()), 2), fx, tk, bm },
    priv: asked ? { ...asked, ...settings } : undefined,
    // The place is kept for whom the relay knows: not for somebody who signs in, nor for a guest on another network.
    xt: inviteTicket(mp) || undefined,
  };
}

function rememberedLobby(mp: MpClient, { mode, fx, name, friends, owner }: PrivateRoom): Remembered {
  return { re: { race: mode, fx }, priv: { act: 'join', pw: mp.roomPw, name, friends, owner } };
}
