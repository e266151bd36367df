/** Hears the relay: what each frame changes in the client, and what the game is told. Junk is dropped. */
import { asRecord, isFiniteNumber, isOneOf, isRecord, oneOf, type RawRecord } from '@/base/fields';
import { enfeitesOn } from '@/shell/launch/launchSwitches';
import { trServerObject } from '@/shell/text/serverTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { send } from './clientMessages';
import { giveUp, retryLater, stopRejoin } from './freeRejoin';
import { type MpClient, QUEUE_EST } from './MpClient';
import { countReceived } from './netStats';
import {
  type MatchRecord,
  numberOf,
  PLATFORM_CODES,
  readBotStart,
  readCarState,
  readChatEvent,
  readClassicMark,
  readMatch,
  readPrivateRoom,
  readRoomFull,
  readRosterEntry,
  readStandingsEntry,
  recordsOf,
  sentenceOf,
  WIN_WHYS,
  wholeUpTo,
  wordOf,
} from './relayRecords';
import { countSpectators, resetSpectators, stopWatching } from './spectators';
import { hearPong, warmClock } from './stateStream';

registerTexts({
  'online.err.salasNa': 'Salas privadas ainda não estão disponíveis no servidor. Tente mais tarde.',
  'online.link.refused': 'Não deu para entrar na sala.',
  'online.link.denied': 'Sem acesso ao online agora.',
  'online.link.noWatch': 'Não deu para assistir.',
  'online.link.watchEnd': 'A corrida acabou.',
});

const INVITE_TICKET = /^[0-9A-Z]{6,16}$/;
const MOST_SPECTATORS = 99;

type Handlers = Readonly<Record<string, (mp: MpClient, frame: RawRecord) => void>>;

const AT_ANY_TIME: Handlers = {
  pong: (mp, { c, s }) => hearPong(mp, numberOf(c), isFiniteNumber(s) ? s : NaN),
  queue: hearQueue,
  match: hearMatch,
  proom: hearPrivateRoom,
  privErr: hearRefusal,
  denied: hearDenial,
  terms: (mp) => mp.events.onTerms(),
  wend: hearWatchEnd,
  full(mp, frame) {
    if (!mp.searching || mp.rejoin) return;
    mp.searching = false;
    mp.events.onFull(readRoomFull(frame));
  },
  notice(mp, { text }) {
    if (!mp.rejoin) mp.events.onNotice(sentenceOf(text));
  },
  restart(mp, frame) {
    const at = numberOf(frame.at);
    const inMs = isFiniteNumber(frame.in) ? frame.in : at - Date.now();
    mp.events.onRestart(at ? inMs : 0, at !== 0);
  },
  pf(mp, { id, c }) {
    if (isOneOf(c, PLATFORM_CODES)) mp.events.onPlatform(numberOf(id), c);
  },
};

const IN_A_MATCH: Handlers = {
  state(mp, frame) {
    const state = readCarState(frame, isFiniteNumber(frame.k) ? mp.clock.age(frame.k, performance.now()) : null);
    if (state) mp.events.onState(state);
  },
  join(mp, { player }) {
    if (isRecord(player)) mp.events.onJoin(readRosterEntry(asRecord(player)));
  },
  leave: (mp, { id }) => mp.events.onLeave(numberOf(id)),
  bot: hearBots,
  sig(mp, { id, k, h, on }) {
    if (!enfeitesOn() || !isOneOf(k, ['horn', 'haz'])) return;
    mp.events.onSig(numberOf(id), k, k === 'horn' ? wordOf(h, 'std') : on === 1);
  },
  yield: (mp, { car, dir, at }) => mp.events.onYield(numberOf(car), numberOf(dir) < 0 ? -1 : 1, numberOf(at)),
  say(mp, frame) {
    const event = readChatEvent(frame);
    if (event) mp.events.onSay(event);
  },
  sp: (mp, { n }) => countSpectators(mp, { inRace: wholeUpTo(n, MOST_SPECTATORS) }),
  watchers: (mp, { n }) => countSpectators(mp, { fromMenu: wholeUpTo(n, MOST_SPECTATORS) }),
  standings(mp, { list, over, winWhy, winFor }) {
    const entries = recordsOf(list).map(readStandingsEntry);
    const why = winWhy ? oneOf(winWhy, WIN_WHYS, 'other') : undefined;
    mp.events.onStandings(entries, Boolean(over), why, numberOf(winFor) || undefined);
  },
  cmk: (mp, frame) => mp.events.onClassicMark(readClassicMark(frame)),
  cop: (mp, { on }) => mp.events.onCop(Boolean(on)),
  busted: (mp) => mp.events.onPoliceBust(),
  xinv(mp, { room, k }) {
    const own = mp.match?.room;
    if (own && room === own && typeof k === 'string' && INVITE_TICKET.test(k)) mp.xinv = { room: own, k };
  },
};

export function receive(mp: MpClient, text: string): void {
  const frame = parsedFrame(text);
  if (!frame) return;
  const type = wordOf(frame.t);
  countReceived(mp.net, type, frame.id, text);
  if (Object.hasOwn(AT_ANY_TIME, type)) AT_ANY_TIME[type](mp, frame);
  else if (mp.match && Object.hasOwn(IN_A_MATCH, type)) IN_A_MATCH[type](mp, frame);
}

function parsedFrame(text: string): RawRecord | null {
  try {
    return asRecord(trServerObject(JSON.parse(text)));
  } catch {
    return null;
  }
}

function hearQueue(mp: MpClient, { count, size, ready, me, est }: RawRecord): void {
  if (isFiniteNumber(est)) mp.queueEst = est > 0 ? est : QUEUE_EST.none;
  if (mp.searching) mp.events.onQueue(numberOf(count), numberOf(size), numberOf(ready), Boolean(me));
}

function hearMatch(mp: MpClient, frame: RawRecord): void {
  const match = readMatch(frame);
  if (!match) return;
  if (match.mode !== 'free' && match.startIn > 0) warmClock(mp);

  if (mp.rejoin) {
    stopRejoin(mp);
    takeMatch(mp, match);
    mp.net.rejoins++;
    mp.events.onRejoin(match);
  } else if (mp.searching && mp.lastQueue?.priv && !match.priv) {
    // Somebody who asked for a private room must not find themselves among strangers.
    declineMatch(mp);
    mp.searching = false;
    mp.events.onPrivErr(tr('online.err.salasNa'), '', false);
  } else if (mp.searching || (mp.proom && match.prace && !mp.match)) {
    takeMatch(mp, match);
    mp.events.onMatch(match);
  } else {
    declineMatch(mp);
  }
}

function takeMatch(mp: MpClient, match: MatchRecord): void {
  mp.searching = false;
  mp.match = match;
  mp.xinv = null;
  mp.stream.stateTimer = 0;
  mp.stream.botTimers.clear();
  resetSpectators(mp);
}

/** Frees the seat, or the others would wait for a car that never comes. */
function declineMatch(mp: MpClient): void {
  send(mp, { t: 'done', d: 0, time: 0, reason: 'left' });
}

function hearPrivateRoom(mp: MpClient, frame: RawRecord): void {
  const room = readPrivateRoom(frame);
  if (!room) return;
  if (!mp.searching && !mp.proom) {
    send(mp, { t: 'proom', act: 'leave' });
    return;
  }
  if (!mp.match) stopRejoin(mp);
  clearTimeout(mp.createTimer);
  mp.searching = false;
  mp.proom = room;
  mp.events.onRoom(room);
}

function hearRefusal(mp: MpClient, frame: RawRecord): void {
  const text = sentenceOf(frame.text, tr('online.link.refused'));
  if (mp.rejoin) {
    if (frame.retry) retryLater(mp);
    else giveUp(mp, text);
  } else if (mp.searching) {
    clearTimeout(mp.createTimer);
    mp.searching = false;
    mp.events.onPrivErr(text, wordOf(frame.code), Boolean(frame.need));
  }
}

/** Final: two devices that each came back would throw each other out for ever. */
function hearDenial(mp: MpClient, { dup, text }: RawRecord): void {
  const socket = mp.ws;
  mp.dupKicked = dup === 1;
  stopRejoin(mp);
  mp.ws = mp.match = mp.proom = null;
  socket?.close();
  mp.searching = false;
  resetSpectators(mp);
  mp.events.onError(sentenceOf(text, tr('online.link.denied')));
}

function hearWatchEnd(mp: MpClient, { text }: RawRecord): void {
  if (!mp.watching) return;
  const wasRefused = mp.match === null;
  stopWatching(mp);
  mp.searching = false;
  // The relay soon closes a socket that is nowhere, and that is no lost link.
  mp.match = null;
  mp.events.onWatchEnd(sentenceOf(text, tr(wasRefused ? 'online.link.noWatch' : 'online.link.watchEnd')), wasRefused);
}

function hearBots(mp: MpClient, frame: RawRecord): void {
  const listed = Array.isArray(frame.bots) ? recordsOf(frame.bots) : [frame];
  const bots = frame.on ? listed.map(readBotStart) : [];
  const { botTimers } = mp.stream;
  for (const id of botTimers.keys()) {
    if (!bots.some((bot) => bot.id === id)) botTimers.delete(id);
  }
  mp.events.onBot(bots);
}
