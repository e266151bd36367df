/**
 * The door for what the relay sends: each record is read field by field, with defaults and caps, and trusted from
 * then on. A reader answers null for a record that is of no use at all.
 */
import { readNameLine } from '@/account/tags/nameLine';
import { isFiniteNumber, isOneOf, oneOf, type RawRecord } from '@/base/fields';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { readMeetMatch } from '@/group/meet/readMeet';
import { readRankedMatch } from '@/group/ranked/readRanked';
import { readTournamentMatch } from '@/group/tournaments/readTournament';
import { launchFlagsFrom } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { sanitizeAvatar } from '@/social/avatar/avatarRecord';
import { readDrop } from '@/social/chat/readDrop';
import type { ClientFrame, RaceMode } from '../../../server/online/frames/clientFrames';
import type {
  BotStart,
  ClassicMarkInfo,
  WinWhy as KnownWinWhy,
  MatchRecord,
  PrivateRoom,
  RosterEntry,
  ServerFrame,
  StandingsEntry,
} from '../../../server/online/frames/serverFrames';
import { ROOM_CHAT } from '../roomRules';
import {
  flagOf,
  NAMELESS,
  numberOf,
  optionalNumber,
  optionalRecord,
  recordsOf,
  sentenceOf,
  wholeUpTo,
  wordOf,
  wordsOf,
} from './frameFields';

export type { BotStart, ClassicMarkInfo, ClientFrame, MatchRecord, PrivateRoom, RaceMode, RosterEntry, StandingsEntry };

/**
 * Picks out of the union of client frames the one whose `t` is the given word. The aliases below
 * are cut from the server's own frame types in this way, so a change there shows up here as a type
 * error and not as a silent mismatch.
 */
export type Outgoing<Type extends ClientFrame['t']> = Extract<ClientFrame, { t: Type }>;
export type PlatformCode = Outgoing<'pf'>['c'];
export type PrivateRequest = NonNullable<Outgoing<'queue'>['priv']>;
/** The party that asks for a place together. */
export type PartyGroup = NonNullable<Outgoing<'queue'>['grp']>;
export type ChatEvent = ServerFrame<'say'>;
/** A newer relay may have reasons for which this game has no words. */
export type WinWhy = KnownWinWhy | 'other';

/** Another car's state. What its sender left out is 0 or false. */
export type RemoteCarState = Required<Omit<ServerFrame<'state'>, 't' | 'k' | 'z' | 'p'>> & {
  /** How old the state was when it came, in seconds; null when that is not known. */
  ka: number | null;
};

/**
 * What `readRoomFull` makes of a `full` frame. `text` is ready to be shown, since an empty one is
 * replaced by the registered sentence.
 */
export interface RoomFullInfo {
  room: number;
  code: string;
  text: string;
  /** There are still extra places, for VIPs, supporters and invited players. */
  sup: boolean;
  cap: boolean;
}

registerTexts({
  'online.link.full': 'Sala cheia.',
  'online.link.privateRoom': 'Sala privada',
});

/**
 * In these lists `as const` keeps the literal words for the checks at run time, and `satisfies`
 * refuses a word that the frame type does not know. It does not notice a word that is missing: a
 * code added on the server still compiles here, and is then read as unknown.
 */
export const PLATFORM_CODES = ['m', 'p', 'c', 'v'] as const satisfies PlatformCode[];
export const WIN_WHYS = ['solo', 'short', 'cap', 'sameopp'] as const satisfies WinWhy[];
export const RACE_MODES = ['survival', 'finish', 'racha'] as const satisfies RaceMode[];
/**
 * The order has no meaning, but 'end' must stay: `readCarState` falls back to it for a word it
 * does not know.
 */
const RUN_STATES = ['run', 'crash', 'busted', 'finish', 'end'] as const;
const OUT_REASONS = ['crash', 'busted', 'left', 'finish', 'end'] as const;
/** A tournament has up to 200 drivers. */
export const MOST_PLAYERS = 200;
/**
 * Caps for the lists inside a record: players in the lobby of a private race, and words in the
 * `owned` list of one roster entry.
 */
const MOST = { lobby: 16, owned: 2000 } as const;

/**
 * Never refuses: a poor record still gives an entry. The name line is spread first, so the fields
 * written below it win over any of the same name. An unknown platform is left out, and an avatar
 * of which nothing remains becomes undefined instead of null.
 */
export function readRosterEntry(raw: RawRecord): RosterEntry {
  return {
    ...readNameLine(raw),
    id: numberOf(raw.id),
    name: wordOf(raw.name, NAMELESS),
    look: sanitizeLook(raw.look, lookSwitches()),
    owned: wordsOf(raw.owned, MOST.owned),
    slot: wholeUpTo(raw.slot, MOST_PLAYERS),
    pf: oneOf(raw.pf, PLATFORM_CODES, undefined),
    guest: Boolean(raw.guest),
    bot: Boolean(raw.bot),
    hb: Boolean(raw.hb),
    xs: Boolean(raw.xs),
    gn: Boolean(raw.gn),
    cav: sanitizeAvatar(raw.cav) ?? undefined,
  };
}

/**
 * Null comes only from an unknown mode; all else gets a default or is left out. A duel is told by
 * its `rk` and not by its mode: 'ranked' is a word for asking, and a match that carried it would
 * be refused here.
 */
export function readMatch(raw: RawRecord): MatchRecord | null {
  const { mode } = raw;
  // 'free' is tested apart because `RACE_MODES` holds only the modes that a private race can have.
  if (mode !== 'free' && !isOneOf(mode, RACE_MODES)) return null;
  // Nested records such as `rk`, `tn` and `priv` are each read by a reader of their own, and their
  // presence is what later code tests to tell the kinds of match apart. `bm` is undefined when
  // falsy; a truthy value that comes out as 0 still counts as 1, so that the flag is not lost.
  return {
    id: numberOf(raw.id),
    mode,
    seed: numberOf(raw.seed),
    players: recordsOf(raw.players, MOST_PLAYERS).map(readRosterEntry),
    startIn: numberOf(raw.startIn),
    goAt: optionalNumber(raw.goAt),
    goal: numberOf(raw.goal),
    room: optionalNumber(raw.room),
    clock: optionalNumber(raw.clock),
    spawnD: optionalNumber(raw.spawnD),
    fx: launchFlagsFrom(raw.fx),
    tk: flagOf(raw.tk),
    cl: flagOf(raw.cl),
    rr: flagOf(raw.rr),
    bm: raw.bm ? wholeUpTo(raw.bm, 9) || 1 : undefined,
    wt: flagOf(raw.wt),
    ride: optionalNumber(raw.ride),
    wd: optionalNumber(raw.wd),
    rk: optionalRecord(raw.rk, readRankedMatch),
    tn: optionalRecord(raw.tn, readTournamentMatch),
    qn: optionalRecord(raw.qn, readMeetMatch),
    priv: optionalRecord(raw.priv, ({ code, name, npc, friends, owner }) => ({
      code: wordOf(code),
      name: wordOf(name),
      npc: Boolean(npc),
      friends: Boolean(friends),
      owner: wordOf(owner),
    })),
    prace: optionalRecord(raw.prace, ({ room, name, code }) => ({
      room: numberOf(room),
      name: wordOf(name),
      code: wordOf(code),
    })),
  };
}

/**
 * The room number is what a lobby is known by, so without a positive whole one the record is of no
 * use. The players must be a list, though an empty one passes. The rest is filled in: an unknown
 * mode becomes 'survival', and a `max` of 0 becomes 8.
 */
export function readPrivateRoom(raw: RawRecord): PrivateRoom | null {
  const room = numberOf(raw.room);
  if (!Number.isSafeInteger(room) || room <= 0 || !Array.isArray(raw.players)) return null;
  return {
    room,
    code: wordOf(raw.code),
    name: wordOf(raw.name, tr('online.link.privateRoom')),
    mode: oneOf(raw.mode, RACE_MODES, 'survival'),
    max: numberOf(raw.max) || 8,
    host: numberOf(raw.host),
    me: numberOf(raw.me),
    owner: wordOf(raw.owner),
    friends: Boolean(raw.friends),
    players: recordsOf(raw.players, MOST.lobby).map(({ id, name, host, busy }) => ({
      id: numberOf(id),
      name: wordOf(name, NAMELESS),
      host: Boolean(host),
      busy: Boolean(busy),
    })),
    note: sentenceOf(raw.note) || undefined,
    fx: optionalRecord(raw.fx, launchFlagsFrom),
  };
}

/**
 * `ka` comes from the caller, since only `hearCar`'s callers know whether the frame was stamped.
 * The id, the position and the speed have no sensible default, and a car without one of them is
 * dropped; 0 is a value like any other.
 */
export function readCarState(raw: RawRecord, ka: number | null): RemoteCarState | null {
  const { id, d, x, v } = raw;
  if (!isFiniteNumber(id) || !isFiniteNumber(d) || !isFiniteNumber(x) || !isFiniteNumber(v)) return null;
  // A missing `st` means the car is running, but an unknown word becomes 'end': no `st` gives
  // 'run', 'flying' gives 'end'. A speed of -3 becomes 0.
  return {
    id,
    d,
    x,
    // No car drives backwards, and the speed is read out to passengers.
    v: Math.max(0, v),
    b: Boolean(raw.b),
    st: oneOf(raw.st ?? 'run', RUN_STATES, 'end'),
    f: Boolean(raw.f),
    hc: wholeUpTo(raw.hc, 5),
    w: wholeUpTo(raw.w, 59),
    a: wholeUpTo(raw.a, 15),
    h: wholeUpTo(raw.h, 3),
    l: numberOf(raw.l),
    ka,
  };
}

/**
 * Never refuses, so one poor entry does not shorten the list. A `reason` outside the known ones is
 * left out, while `out` and `finished` are read on their own and do not depend on it.
 */
export function readStandingsEntry(raw: RawRecord): StandingsEntry {
  return {
    ...readNameLine(raw),
    id: numberOf(raw.id),
    name: wordOf(raw.name, NAMELESS),
    place: numberOf(raw.place),
    d: numberOf(raw.d),
    time: numberOf(raw.time),
    out: Boolean(raw.out),
    finished: Boolean(raw.finished),
    reason: oneOf(raw.reason, OUT_REASONS, undefined),
    model: wordOf(raw.model),
    bot: Boolean(raw.bot),
  };
}

export function readRoomFull(raw: RawRecord): RoomFullInfo {
  return {
    room: numberOf(raw.room),
    code: wordOf(raw.code),
    text: sentenceOf(raw.text, tr('online.link.full')),
    sup: Boolean(raw.sup),
    cap: Boolean(raw.cap),
  };
}

export function readClassicMark(raw: RawRecord): ClassicMarkInfo {
  return {
    d: numberOf(raw.d),
    until: numberOf(raw.until),
    in: numberOf(raw.in),
    holder: numberOf(raw.holder),
    holderName: wordOf(raw.holderName),
    surv: numberOf(raw.surv),
    survName: wordOf(raw.survName),
  };
}

export function readBotStart({ id, d, x, v }: RawRecord): BotStart {
  return { id: numberOf(id), d: numberOf(d), x: numberOf(x), v: numberOf(v) };
}

/**
 * The word in `a` decides the shape, and one that is not known gives null. For a message the words
 * are in `x`; `text` is what the relay itself has to say about a refusal or a report.
 */
export function readChatEvent(raw: RawRecord): ChatEvent | null {
  const { a } = raw;
  // Written as a constant and not taken from the frame: `receive` has already chosen this reader
  // by that word, and the literal type is what tells the union apart.
  const t = 'say';
  const text = sentenceOf(raw.text);
  if (a === 'ok') return { t, a, c: wordOf(raw.c) };
  if (a === 'deny') return { t, a, c: wordOf(raw.c), text, why: oneOf(raw.why, ['terms'], undefined) };
  if (a === 'reported') return { t, a, ok: Boolean(raw.ok), text };
  if (a !== 'msg') return null;
  // The cap on mentions is the chat's own rule, applied here to what comes in.
  const mn = wordsOf(raw.mn, ROOM_CHAT.mentions);
  return {
    t,
    a,
    mid: numberOf(raw.mid),
    id: numberOf(raw.id),
    n: wordOf(raw.n, NAMELESS),
    x: sentenceOf(raw.x),
    mn,
    bc: oneOf(raw.bc, ['all', 'here'], undefined),
    d: optionalRecord(raw.d, readDrop),
  };
}
