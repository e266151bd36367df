/** Hears the relay: what each frame changes in the client, and what the game is told. Junk is dropped. */
import { asRecord, isFiniteNumber, isOneOf, isRecord, oneOf, type RawRecord } from '@/base/fields';
import { readRiders } from '@/cockpit/crew/rideCrew';
import type { PassengerAct } from '@/cockpit/passengers/passengerAction';
import { readGhostMsg } from '@/group/ghostDuel/readGhost';
import { readMeetMsg } from '@/group/meet/readMeet';
import { readRadioMsg } from '@/group/radio/readRadio';
import { readRankedMsg, readStartMove } from '@/group/ranked/readRanked';
import { readTournamentMsg } from '@/group/tournaments/readTournament';
import { readVoiceSignal } from '@/group/voice/voiceSignals';
import { setE5State } from '@/live/event500/event500State';
import { readGlitchNews } from '@/live/legend/readGlitch';
import { readLiveEffect, readLiveItem } from '@/live/liveAnswer';
import { switchOn } from '@/shell/launch/launchSwitches';
import { trServerObject } from '@/shell/text/serverTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ServerFrame } from '../../../server/online/frames/serverFrames';
import { sayAgain, send } from './clientMessages';
import { numberOf, recordsOf, sentenceOf, wholeUpTo, wordOf } from './frameFields';
import { giveUp, retryLater, stopRejoin } from './link/freeRejoin';
import { countReceived } from './link/netStats';
import { closeRooms } from './link/roomLinkRetry';
import { type MpClient, QUEUE_EST } from './MpClient';
import { startRankedLink } from './ranked/RankedLink';
import { clearRankedLive, markRankedLive } from './ranked/rankedDropRecords';
import { endRankedReturn } from './ranked/rankedReturn';
import {
  type MatchRecord,
  MOST_PLAYERS,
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
  WIN_WHYS,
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

/**
 * Six to sixteen digits or capital letters. Anything else in an `xinv` frame is ignored.
 */
const INVITE_TICKET = /^[0-9A-Z]{6,16}$/;
const MOST = { spectators: 99, listedCars: 24, waitS: 600, liveError: 120 } as const;

type FrameType = ServerFrame['t'];
type Handler = (mp: MpClient, frame: RawRecord) => void;

/**
 * Heard whether or not a match runs. `satisfies` keeps the exact keys, and the type of
 * `IN_A_MATCH` demands all the others, so a new frame type does not compile until it has a handler
 * in one of the two tables.
 */
const AT_ANY_TIME = {
  // A missing `s` is passed on as NaN and not as 0, which would pass for a time.
  pong: (mp, { c, s }) => hearPong(mp, numberOf(c), isFiniteNumber(s) ? s : NaN),
  queue: hearQueue,
  match: hearMatch,
  proom: hearPrivateRoom,
  privErr: hearRefusal,
  denied: hearDenial,
  terms: (mp) => mp.events.onTerms?.(),
  wend: hearWatchEnd,
  full(mp, frame) {
    // An answer that comes after the search was given up is ignored, and a rejoin has its own way
    // of failing.
    if (!mp.searching || mp.rejoin) return;
    mp.searching = false;
    mp.events.onFull?.(readRoomFull(frame));
  },
  notice(mp, { text }) {
    if (!mp.rejoin) mp.events.onNotice?.(sentenceOf(text));
  },
  restart(mp, frame) {
    const at = numberOf(frame.at);
    // The remaining time is preferred because it does not depend on the device's clock. With a
    // clock 5 s fast, a restart in 60 s would come out as 55 s when reckoned from `at`. An `at` of
    // 0 calls the restart off, whatever `in` says.
    const inMs = isFiniteNumber(frame.in) ? frame.in : at - Date.now();
    mp.events.onRestart?.(at ? inMs : 0, at !== 0);
  },
  pf(mp, { id, c }) {
    if (isOneOf(c, PLATFORM_CODES)) mp.events.onPlatform?.(numberOf(id), c);
  },
  rk: hearRanked,
  vai(mp, frame) {
    // Only a duel whose record has `lw` can have its start moved.
    const move = mp.match?.rk?.lw ? readStartMove(frame) : null;
    if (move) mp.events.onGo?.(move);
  },
  e5: (_mp, { e5 }) => setE5State(e5),
  tn: hearTournament,
  tv: hearTournament,
  qn: hearMeet,
} satisfies Partial<Record<FrameType, Handler>>;

/**
 * Reached only through `receive`, and only while `mp.match` is set, so a late frame from a match
 * already left changes nothing.
 */
const IN_A_MATCH: Readonly<Record<Exclude<FrameType, keyof typeof AT_ANY_TIME>, Handler>> = {
  state(mp, frame) {
    // A state without a stamp is still used; its age is then unknown, which null says and 0 would
    // not.
    hearCar(mp, frame, isFiniteNumber(frame.k) ? mp.clock.age(frame.k, performance.now()) : null);
  },
  gs(mp, { l }) {
    // Lists of cars belong to tournaments and the meet. Their cars carry no stamp that is read, so
    // each goes on with an unknown age.
    if (!mp.match?.tn && !mp.match?.qn) return;
    for (const car of recordsOf(l, MOST.listedCars)) hearCar(mp, car, null);
  },
  fm(mp, frame) {
    const event = readGhostMsg(frame);
    if (!event) return;
    // Somebody else's ghost is no answer.
    if (event.a !== 'ghost') mp.owed.delete('fm');
    mp.events.onFantasma?.(event);
  },
  radio(mp, frame) {
    const event = readRadioMsg(frame);
    if (event) mp.events.onRadio?.(event);
  },
  lv: (mp, frame) => mp.events.onLive?.(frame),
  lvfx(mp, frame) {
    const effect = readLiveEffect(frame);
    if (effect) mp.events.onLiveFx?.(effect);
  },
  lverr: (mp, { text }) => mp.events.onLiveErr?.(sentenceOf(text).slice(0, MOST.liveError)),
  lvdrop: hearLiveItem,
  lvpick: hearLiveItem,
  lvham: hearLiveItem,
  lg(mp, frame) {
    const news = mp.match?.bm ? readGlitchNews(frame) : null;
    if (news) mp.events.onGlitch?.(news);
  },
  rtc(mp, { from, data }) {
    const signal = readVoiceSignal(data);
    if (signal) mp.events.onRtc?.(numberOf(from), signal);
  },
  join(mp, { player }) {
    if (isRecord(player)) mp.events.onJoin?.(readRosterEntry(asRecord(player)));
  },
  leave: (mp, { id }) => mp.events.onLeave?.(numberOf(id)),
  bot: hearBots,
  sig(mp, { id, k, h, on }) {
    if (!switchOn('enfeites') || !isOneOf(k, ['horn', 'haz'])) return;
    // A horn without a name sounds as 'std'. The hazard lights are on only for the number 1, so a
    // `true` counts as off.
    mp.events.onSig?.(numberOf(id), k, k === 'horn' ? wordOf(h, 'std') : on === 1);
  },
  // Only a negative `dir` gives -1; 0 and anything unreadable give 1.
  yield: (mp, { car, dir, at }) => mp.events.onYield?.(numberOf(car), numberOf(dir) < 0 ? -1 : 1, numberOf(at)),
  say(mp, frame) {
    const event = readChatEvent(frame);
    if (event) mp.events.onSay?.(event);
  },
  riders: (mp, frame) => mp.events.onRiders?.(readRiders(frame)),
  pa: (mp, frame) => mp.events.onCarAction?.(frame),
  // The wait is kept between 1 and 600 s, so the player is never told to wait 0 seconds.
  paNo: (mp, { a, w }) => mp.events.onCarNo?.(wordOf(a) as PassengerAct, Math.max(1, wholeUpTo(w, MOST.waitS))),
  // Here and in `watchers` only one of the two counts is known, and each is handed over under its
  // own name.
  sp: (mp, { n }) => countSpectators(mp, { inRace: wholeUpTo(n, MOST.spectators) }),
  watchers: (mp, { n }) => countSpectators(mp, { fromMenu: wholeUpTo(n, MOST.spectators) }),
  standings(mp, { list, over, winWhy, winFor }) {
    const entries = recordsOf(list, MOST_PLAYERS).map(readStandingsEntry);
    // No reason stays undefined, while a reason this game has no word for becomes 'other', so that
    // the game can still tell that there was one.
    const why = winWhy ? oneOf(winWhy, WIN_WHYS, 'other') : undefined;
    mp.events.onStandings?.(entries, Boolean(over), why, numberOf(winFor) || undefined);
  },
  cmk: (mp, frame) => mp.events.onClassicMark?.(readClassicMark(frame)),
  cop: (mp, { on }) => mp.events.onCop?.(Boolean(on)),
  busted: (mp) => mp.events.onPoliceBust?.(),
  xinv(mp, { room, k }) {
    const own = mp.match?.room;
    // The ticket is kept only for the room the player is in now, and `takeMatch` drops it when the
    // next match begins.
    if (own && room === own && typeof k === 'string' && INVITE_TICKET.test(k)) mp.xinv = { room: own, k };
  },
};

/**
 * The way of every frame: parsed, counted, then given to one handler at most. The table for any
 * time is asked first, the other only during a match. A frame with an unknown type is counted and
 * goes no further.
 */
export function receive(mp: MpClient, text: string): void {
  const frame = parsedFrame(text);
  if (!frame) return;
  const type = wordOf(frame.t);
  countReceived(mp.net, type, frame.id, text);
  const handler = handlerIn(AT_ANY_TIME, type) ?? (mp.match && handlerIn(IN_A_MATCH, type));
  handler?.(mp, frame);
}

/**
 * The type is a word from the wire, so only own keys count. A plain lookup of 'toString' would
 * find the function that every object inherits and call it as a handler.
 */
const handlerIn = (handlers: Readonly<Record<string, Handler>>, type: string) =>
  Object.hasOwn(handlers, type) ? handlers[type] : undefined;

/**
 * The translation stands inside the `try` as well, so an error there drops the frame just as
 * broken JSON does.
 */
function parsedFrame(text: string): RawRecord | null {
  try {
    return asRecord(trServerObject(JSON.parse(text)));
  } catch {
    return null;
  }
}

function hearQueue(mp: MpClient, { count, size, ready, me, est }: RawRecord): void {
  // The estimate is kept even when nobody searches, and a frame without one leaves the last in
  // place. Zero or less means that there is none.
  if (isFiniteNumber(est)) mp.queueEst = est > 0 ? est : QUEUE_EST.none;
  if (mp.searching) mp.events.onQueue?.(numberOf(count), numberOf(size), numberOf(ready), Boolean(me));
}

/**
 * The order of the branches decides what a match means: the return from a lost link, then a
 * private request answered with an open room, then a race of the tournament or meet, then what was
 * searched for or the start of the lobby's race. What fits none of them is declined.
 */
function hearMatch(mp: MpClient, frame: RawRecord): void {
  const match = readMatch(frame);
  if (!match) return;
  // Only a race the player drives in, and whose start is still ahead, needs the clock early.
  if (match.mode !== 'free' && !match.wt && match.startIn > 0) warmClock(mp);

  if (mp.rejoin) {
    // The rejoin ends before the match is taken, and `sayAgain` comes last, when the client holds
    // the match and the game has been told of it.
    stopRejoin(mp);
    takeMatch(mp, match);
    mp.net.rejoins++;
    mp.events.onRejoin?.(match);
    sayAgain(mp);
  } else if (mp.searching && mp.lastQueue?.priv && !match.priv) {
    // Somebody who asked for a private room must not find themselves among strangers.
    declineMatch(mp);
    mp.searching = false;
    mp.events.onPrivErr?.(tr('online.err.salasNa'), '', false);
  } else if ((mp.tn && match.tn) || (mp.qn && match.qn)) {
    // The marks that `hearCar` noted by car id belong to the race before.
    mp.stream.qnZ.clear();
    takeMatch(mp, match);
    mp.events.onMatch?.(match);
  } else if (mp.searching || (mp.proom && match.prace && !mp.match)) {
    takeMatch(mp, match);
    // Only a driver's own duel is noted as running, not one that is watched. The note is cleared
    // by the result or by `leave`.
    if (match.rk?.id && !match.wt) {
      markRankedLive(match.rk.id);
      startRankedLink(mp.ranked);
    }
    mp.events.onMatch?.(match);
  } else {
    declineMatch(mp);
  }
}

/**
 * Must run before the game is told, since its callbacks may already read the match. Whatever
 * belonged to the match before goes: the invitation ticket, the timers for states and bots, and
 * the spectators.
 */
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
  // The player has cancelled while the room was being made. Without this answer they would keep a
  // place in a lobby they do not see.
  if (!mp.searching && !mp.proom) {
    send(mp, { t: 'proom', act: 'leave' });
    return;
  }
  // During a match the rejoin is for the race, and word from the lobby must not end it.
  if (!mp.match) stopRejoin(mp);
  clearTimeout(mp.createTimer);
  mp.searching = false;
  mp.proom = room;
  mp.events.onRoom?.(room);
}

function hearRefusal(mp: MpClient, frame: RawRecord): void {
  const text = sentenceOf(frame.text, tr('online.link.refused'));
  // A rejoin and a search fail differently: the first may be told to try again later, the second
  // ends and goes back to the game with its code and whether a password is needed. With neither
  // under way, the refusal is too late to matter.
  if (mp.rejoin) {
    if (frame.retry) retryLater(mp, text);
    else giveUp(mp, text);
  } else if (mp.searching) {
    clearTimeout(mp.createTimer);
    mp.searching = false;
    mp.events.onPrivErr?.(text, wordOf(frame.code), Boolean(frame.need));
  }
}

/** Final: two devices that each came back would throw each other out for ever. */
function hearDenial(mp: MpClient, { dup, text }: RawRecord): void {
  const socket = mp.ws;
  mp.dupKicked = dup === 1;
  stopRejoin(mp);
  // The client lets go of the socket before closing it, so that the close does not count as a lost
  // link and start a return.
  mp.ws = mp.match = mp.proom = null;
  socket?.close();
  stopWatching(mp);
  mp.searching = false;
  resetSpectators(mp);
  const why = sentenceOf(text, tr('online.link.denied'));
  // The reason is kept only for a real denial; for a second device `dupKicked` says enough.
  if (!mp.dupKicked) mp.denied = why;
  // The general error comes before the one for the tournament or meet, and a test holds this
  // order.
  mp.events.onError?.(why);
  closeRooms(mp, why);
}

function hearWatchEnd(mp: MpClient, { text }: RawRecord): void {
  if (!mp.watching) return;
  // Has to be read before the match is cleared below: no match yet means that watching never
  // began.
  const wasRefused = mp.match === null;
  stopWatching(mp);
  mp.searching = false;
  // The relay soon closes a socket that is nowhere, and that is no lost link.
  mp.match = null;
  mp.events.onWatchEnd?.(sentenceOf(text, tr(wasRefused ? 'online.link.noWatch' : 'online.link.watchEnd')), wasRefused);
}

function hearCar(mp: MpClient, raw: RawRecord, ageS: number | null): void {
  const state = readCarState(raw, ageS);
  if (!state) return;
  // `z` is not part of the state that the game gets, so during the meet it is kept beside it, by
  // car id.
  if (mp.match?.qn) mp.stream.qnZ.set(state.id, raw.z ? 1 : 0);
  mp.events.onState?.(state);
}

function hearRanked(mp: MpClient, frame: RawRecord): void {
  const msg = readRankedMsg(frame);
  // The answer to a return is settled here and never reaches `onRanked`, whose type leaves it out.
  if (msg?.a === 'back') {
    endRankedReturn(mp, msg.ok === 1, msg.fin === 1);
    return;
  }
  if (!msg) return;
  if (msg.a === 'err') mp.searching = false;
  if (msg.a === 'q' && switchOn('squad')) mp.queueEst = msg.est > 0 ? msg.est : QUEUE_EST.none;
  if (msg.a === 'res') {
    clearRankedLive();
    // A result that names another duel does not end this one: with duel 9 running, a result for 7
    // leaves `rkOver` alone, while one without an id counts for the current duel.
    if (!msg.id || msg.id === mp.match?.rk?.id) mp.ranked.rkOver = true;
  }
  mp.events.onRanked?.(msg);
}

/**
 * Serves both `tn` and `tv`, and drops them once the player has left. Being let in sets `tries` to
 * 0, so the next loss starts again with the shortest wait. An error removes the link first, but is
 * still told.
 */
function hearTournament(mp: MpClient, frame: RawRecord): void {
  const msg = mp.tn && readTournamentMsg(frame);
  if (!mp.tn || !msg) return;
  if (msg.t === 'tn' && msg.ev === 'sala') mp.tn.tries = 0;
  if (msg.t === 'tn' && msg.ev === 'erro') mp.tn = null;
  mp.events.onTorneio?.(msg);
}

/**
 * As with the tournament, except that 'saiu' ends the link too.
 */
function hearMeet(mp: MpClient, frame: RawRecord): void {
  const msg = mp.qn && readMeetMsg(frame);
  if (!mp.qn || !msg) return;
  if (msg.ev === 'sala') mp.qn.tries = 0;
  if (msg.ev === 'erro' || msg.ev === 'saiu') mp.qn = null;
  mp.events.onQuinta?.(msg);
}

function hearLiveItem(mp: MpClient, frame: RawRecord): void {
  const news = readLiveItem(frame);
  if (news) mp.events.onLiveItem?.(news);
}

function hearBots(mp: MpClient, frame: RawRecord): void {
  // One bot may come as the frame itself and several as a list. Without `on` the list is empty,
  // which takes all bots away.
  const listed = Array.isArray(frame.bots) ? recordsOf(frame.bots) : [frame];
  const bots = frame.on ? listed.map(readBotStart) : [];
  const { botTimers } = mp.stream;
  // Bots that stay keep their timers. With timers for 4 and 7 and a frame that lists 7 and 9, only
  // that of 4 is deleted. Removing a key while walking through a map is allowed.
  for (const id of botTimers.keys()) {
    if (!bots.some((bot) => bot.id === id)) botTimers.delete(id);
  }
  mp.events.onBot?.(bots);
}
