/** The door for what a room of the weekly meet says: read field by field, and trusted from then on. */
import { asRecord, isOneOf, keysOf, oneOf, type RawRecord } from '@/base/fields';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import {
  NAMELESS,
  numberOf,
  optionalNumber,
  optionalRecord,
  recordsOf,
  sentenceOf,
  wordOf,
  wordsOf,
} from '@/online/relay/frameFields';
import { CIRCUITS } from '@/track/circuits';
import {
  MEET_PLACES,
  type MeetBoard,
  type MeetEvent,
  type MeetMatch,
  type MeetResult,
  type MeetRoom,
  type MeetTrial,
  type PitEntry,
} from './meetRecords';

/** What the game is told, with the relay's wall clock in ms where the relay said it. */
export type MeetMsg = { t: 'qn'; now?: number } & MeetEvent;

/**
 * Limits for the lists of a message, so that its size does not decide how much the game holds and
 * draws. `heat` also bounds the names of a call, and `board` serves both the times and the drift
 * points.
 */
const MOST = { pit: 40, queue: 64, board: 50, heat: 16, trials: 4 } as const;
/**
 * Comes out as postinho, drag, drift, kart. The order matters: the first is what trialOf falls
 * back on, so moving the places in MEET_PLACES changes that fallback.
 */
export const TRIALS: readonly MeetTrial[] = Object.values(MEET_PLACES).flat();
const ROOM_STATES = ['livre', 'chamada', 'largada', 'corrida', 'resultado', 'fim'] as const;

/**
 * For fields that must name a trial: an unknown one becomes postinho. Where having none means
 * something, as in a room's `prova` and `hprova`, oneOf is called directly with an empty fallback
 * instead.
 */
const trialOf = (value: unknown): MeetTrial => oneOf(value, TRIALS, TRIALS[0]);

/**
 * Null means that the message is of no known kind, and the caller has to drop it. The event is
 * spread last, but none of its kinds has a `now` at the top level, so the relay's clock survives.
 */
export function readMeetMsg(raw: RawRecord): MeetMsg | null {
  const event = readEvent(raw);
  return event && { t: 'qn', now: optionalNumber(raw.now), ...event };
}

/**
 * Picks the fields by `ev` and copies only those, so extra ones in the message go no further.
 * `caiu` has no case, since the client makes that event itself; sent from outside it ends in the
 * default and gives null.
 */
function readEvent(raw: RawRecord): MeetEvent | null {
  const { ev } = raw;
  const text = sentenceOf(raw.text);
  switch (ev) {
    case 'sala':
      return { ev, ...readRoom(raw) };
    case 'pit':
      return { ev, list: recordsOf(raw.list, MOST.pit).map(readPitEntry) };
    case 'chamada':
      return { ev, until: numberOf(raw.until), prova: trialOf(raw.prova), nome: wordOf(raw.nome) };
    case 'res':
      return { ev, ...readResult(raw) };
    case 'volta':
      return { ev, k: numberOf(raw.k), ok: Boolean(raw.ok), time: numberOf(raw.time), best: numberOf(raw.best) };
    case 'aviso':
      return { ev, text };
    case 'saiu':
      return { ev };
    case 'erro':
      return { ev, text, cheia: Boolean(raw.cheia), next: optionalNumber(raw.next) };
    default:
      return null;
  }
}

/**
 * Never refuses: whatever is missing or unknown gets a fallback. `tempo` is left out of the list
 * of kinds because it is the fallback, and an unknown circuit becomes undefined, which reads as a
 * race on the open road.
 */
export function readMeetMatch(raw: RawRecord): MeetMatch {
  return {
    prova: trialOf(raw.prova),
    kind: oneOf(raw.kind, ['voltas', 'drift'], 'tempo'),
    goal: numberOf(raw.goal),
    lap: optionalNumber(raw.lap),
    laps: optionalNumber(raw.laps),
    dur: optionalNumber(raw.dur),
    drift: Boolean(raw.drift),
    noCol: Boolean(raw.noCol),
    circuit: oneOf(raw.circuit, keysOf(CIRCUITS), undefined),
  };
}

/**
 * Builds the whole state of the room anew from each message; nothing is merged with the one
 * before. `prova` must fall back to '' and not to a trial, because queueAgain takes an empty one
 * after a lost connection as the sign to queue again. `fila` stays undefined unless a list came,
 * which keeps a room with one queue apart from a room with several.
 */
function readRoom(raw: RawRecord): MeetRoom {
  const me = asRecord(raw.me);
  return {
    sala: numberOf(raw.sala),
    local: oneOf(raw.local, keysOf(MEET_PLACES), 'postinho'),
    nome: wordOf(raw.nome),
    seed: numberOf(raw.seed),
    st: oneOf(raw.st, ROOM_STATES, 'livre'),
    end: numberOf(raw.end),
    n: numberOf(raw.n),
    max: numberOf(raw.max),
    provas: recordsOf(raw.provas, MOST.trials).map(({ id, goal }) => ({ id: trialOf(id), goal: numberOf(goal) })),
    prova: oneOf(raw.prova, TRIALS, ''),
    pos: numberOf(raw.pos),
    fila: Array.isArray(raw.fila) ? wordsOf(raw.fila, MOST.queue) : undefined,
    filas: optionalRecord(raw.filas, readQueues),
    heat: recordsOf(raw.heat, MOST.heat).map(({ name, time, pts, laps }) => ({
      name: wordOf(name, NAMELESS),
      time: optionalNumber(time),
      pts: optionalNumber(pts),
      laps: optionalNumber(laps),
    })),
    hprova: oneOf(raw.hprova, TRIALS, undefined),
    call: optionalRecord(raw.call, (call) => ({
      me: Boolean(call.me),
      ok: Boolean(call.ok),
      names: wordsOf(call.names, MOST.heat),
    })),
    board: readMeetBoard(asRecord(raw.board)),
    me: {
      id: numberOf(me.id),
      best: numberOf(me.best),
      rank: numberOf(me.rank),
      dbest: numberOf(me.dbest),
      drank: numberOf(me.drank),
      racing: Boolean(me.racing),
      elig: Boolean(me.elig),
    },
  };
}

/**
 * Goes through the known trials and not through the keys of the message, so a key that is no trial
 * cannot get in. With lists for `drag` and `foo`, only `drag` is kept; a trial without a list
 * stays absent instead of getting an empty queue.
 */
function readQueues(raw: RawRecord): NonNullable<MeetRoom['filas']> {
  const waiting = TRIALS.filter((trial) => Array.isArray(raw[trial]));
  return Object.fromEntries(waiting.map((trial) => [trial, wordsOf(raw[trial], MOST.queue)]));
}

/**
 * `total` is read on its own and not counted from `top`, which is cut to its limit: 80 players
 * with a time can stand beside 50 rows. `me` and `drift` stay optional, so a board can come
 * without them.
 */
function readMeetBoard(raw: RawRecord): MeetBoard {
  return {
    top: recordsOf(raw.top, MOST.board).map(({ pos, name, nova, t }) => ({
      pos: numberOf(pos),
      name: wordOf(name, NAMELESS),
      nova: Boolean(nova),
      t: numberOf(t),
    })),
    total: numberOf(raw.total),
    me: optionalRecord(raw.me, ({ pos, t }) => ({ pos: numberOf(pos), t: numberOf(t) })),
    drift: optionalRecord(raw.drift, ({ top, total, me }) => ({
      top: recordsOf(top, MOST.board).map(({ pos, name, p }) => ({
        pos: numberOf(pos),
        name: wordOf(name, NAMELESS),
        p: numberOf(p),
      })),
      total: numberOf(total),
      me: optionalRecord(me, ({ pos, p }) => ({ pos: numberOf(pos), p: numberOf(p) })),
    })),
  };
}

/**
 * The look comes from another player's game, so it goes through sanitizeLook with this game's own
 * switches before a car is built from it. Any state but `pista` counts as parked in the pit.
 */
function readPitEntry({ id, name, look, slot, st }: RawRecord): PitEntry {
  return {
    id: numberOf(id),
    name: wordOf(name, NAMELESS),
    look: sanitizeLook(look, lookSwitches()),
    slot: numberOf(slot),
    st: isOneOf(st, ['pista']) ? st : 'pit',
  };
}

/**
 * `time`, `pts` and `voltas` stay undefined when not sent, so that a missing value is not taken
 * for a result of 0. An empty `why` becomes undefined too, which leaves one way to say that there
 * is no reason.
 */
function readResult(raw: RawRecord): MeetResult {
  return {
    ok: Boolean(raw.ok),
    prova: trialOf(raw.prova),
    time: optionalNumber(raw.time),
    pts: optionalNumber(raw.pts),
    voltas: optionalNumber(raw.voltas),
    rec: Boolean(raw.rec),
    pos: optionalNumber(raw.pos),
    why: sentenceOf(raw.why) || undefined,
  };
}
