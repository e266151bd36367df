/** The door for what a tournament's room says: read field by field, and trusted from then on. */
import { asRecord, isFiniteNumber, isOneOf, oneOf, type RawRecord } from '@/base/fields';
import {
  listOf,
  NAMELESS,
  numberOf,
  numbersOf,
  optionalNumber,
  optionalRecord,
  recordsOf,
  sentenceOf,
  wholeUpTo,
  wordOf,
  wordsOf,
} from '@/online/relay/frameFields';
import type {
  PhaseEnd,
  PodiumPlace,
  TournamentConfig,
  TournamentEvent,
  TournamentMatch,
  TournamentRoom,
  TvCar,
} from './tournamentRecords';

/** What the game is told, with the relay's wall clock in ms where the relay said it. `tv` is the live view. */
export type TournamentMsg = ({ t: 'tn'; now?: number } & TournamentEvent) | { t: 'tv'; l: TvCar[]; el: number };

/**
 * Limits handed to the readers of lists. The form offers up to 200 players, so 256 holds the
 * largest field, and drivers also bounds the place in a podium.
 */
const MOST = { drivers: 256, phases: 16, podium: 8 } as const;
/**
 * These must be the words of RoomState: the room's screen looks up its page in STATE_PAGES by the
 * result, and a word without a page would make that call throw.
 */
const ROOM_STATES = ['espera', 'largada', 'corrida', 'intervalo', 'fim'] as const;

/**
 * Apart from 'tv' the kind is told by ev alone, and t is not looked at. Null means that no event
 * was recognised.
 */
export function readTournamentMsg(raw: RawRecord): TournamentMsg | null {
  // readTvCar answers with a list of one car or none, so flatMap drops an unusable car and leaves
  // no gap.
  if (raw.t === 'tv') return { t: 'tv', l: listOf(raw.l, MOST.drivers).flatMap(readTvCar), el: numberOf(raw.el) };
  const event = readEvent(raw);
  return event && { t: 'tn', now: optionalNumber(raw.now), ...event };
}

/**
 * 'caiu' is not taken from the wire: it ends in null here like an unknown word, since the client
 * raises it itself.
 */
function readEvent(raw: RawRecord): TournamentEvent | null {
  const { ev } = raw;
  if (ev === 'sala') return { ev, ...readRoom(raw) };
  if (ev === 'fase') return { ev, ...readPhaseEnd(raw) };
  // An empty reason becomes undefined, so that "no reason" has one form in the record.
  if (ev === 'fim') return { ev, podium: readPodium(raw.podium), why: sentenceOf(raw.why) || undefined };
  return isOneOf(ev, ['erro', 'aviso']) ? { ev, text: sentenceOf(raw.text) } : null;
}

/**
 * The lists leave out the fallback word, which then covers itself and whatever is unknown: 'muito'
 * stays 'muito', while 'normal' and a word nobody knows both give 'normal'.
 */
export function readTournamentConfig(raw: RawRecord): TournamentConfig {
  return {
    mode: oneOf(raw.mode, ['finish'], 'survival'),
    goal: numberOf(raw.goal),
    traffic: oneOf(raw.traffic, ['pouco', 'muito'], 'normal'),
    police: oneOf(raw.police, ['sem', 'muita'], 'normal'),
    heli: Boolean(raw.heli),
    sky: wordOf(raw.sky),
    biome: oneOf(raw.biome, ['sem'], 'com'),
  };
}

export function readTournamentMatch(raw: RawRecord): TournamentMatch {
  return {
    cfg: readTournamentConfig(asRecord(raw.cfg)),
    fase: numberOf(raw.fase),
    total: numberOf(raw.total),
    n: numberOf(raw.n),
    passa: numberOf(raw.passa),
    final: Boolean(raw.final),
  };
}

/**
 * noteRoom puts this record in place of the old one without merging, so a field that is not read
 * here is lost to the screen.
 */
function readRoom(raw: RawRecord): TournamentRoom {
  return {
    title: wordOf(raw.title),
    owner: wordOf(raw.owner),
    cfg: readTournamentConfig(asRecord(raw.cfg)),
    total: numberOf(raw.total),
    st: oneOf(raw.st, ROOM_STATES, 'espera'),
    at: numberOf(raw.at),
    on: numberOf(raw.on),
    min: numberOf(raw.min),
    cuts: numbersOf(raw.cuts, MOST.phases),
    names: wordsOf(raw.names, MOST.drivers),
    spec: Boolean(raw.spec),
    fase: numberOf(raw.fase),
    next: optionalNumber(raw.next),
    n: numberOf(raw.n),
    passa: numberOf(raw.passa),
    final: Boolean(raw.final),
    me: optionalRecord(raw.me, ({ vivo, out, place }) => ({
      vivo: Boolean(vivo),
      out: optionalNumber(out),
      place: optionalNumber(place),
    })),
    podium: readPodium(raw.podium),
    why: sentenceOf(raw.why) || undefined,
    list: recordsOf(raw.list, MOST.drivers).map(({ id, name }) => ({ id: numberOf(id), name: wordOf(name, NAMELESS) })),
  };
}

function readPhaseEnd(raw: RawRecord): PhaseEnd {
  return {
    fase: numberOf(raw.fase),
    total: numberOf(raw.total),
    passa: numberOf(raw.passa),
    n: numberOf(raw.n),
    top: recordsOf(raw.top, MOST.drivers).map(({ place, name, d, reason }) => ({
      place: numberOf(place),
      name: wordOf(name, NAMELESS),
      d: numberOf(d),
      reason: wordOf(reason),
    })),
  };
}

/**
 * Without an array the podium is undefined, which keeps "not told" apart from an empty podium.
 * endHtml words both as a plain ending.
 */
function readPodium(value: unknown): PodiumPlace[] | undefined {
  if (!Array.isArray(value)) return undefined;
  return recordsOf(value, MOST.podium).map(({ place, name }) => ({
    place: wholeUpTo(place, MOST.drivers),
    name: wordOf(name, NAMELESS),
  }));
}

/**
 * The four numbers must all be finite, or the car is dropped whole: [7, 1200, 0.5, null] gives [].
 * The state may be missing and then counts as 'run'.
 */
function readTvCar(value: unknown): TvCar[] {
  const [id, d, x, v, state] = listOf(value, 5);
  if (![id, d, x, v].every(isFiniteNumber)) return [];
  // The outer list is the one that flatMap takes off; the inner one is the car. With a single pair
  // of brackets the cars would run together into loose values.
  return [[numberOf(id), numberOf(d), numberOf(x), numberOf(v), wordOf(state, 'run')]];
}
