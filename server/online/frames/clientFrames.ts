// Every frame that the game may send to the relay. What fits no schema is dropped, and so is every field that a schema
// does not name. The game imports only the types.
import * as v from 'valibot';
import { PASSENGER_ACTS } from '@/cockpit/passengers/passengerAction';
import { PARTY_PLACES } from '@/group/party/partyCode';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';
import { LIVE_MOD_IDS, LIVE_REACTIONS, ROOM_EFFECTS } from '@/live/liveMods';
import { ROOM_NUMBERS } from '@/online/roomCode';
import { ROOM_CHAT } from '@/online/roomRules';
import { REPORT_WHYS } from '@/social/chat/chatRecords';
import { LARGEST_SIGNAL, voiceFields } from '../../group/voice/voiceSignals';
import { nameField, passwordField, text, wholeNumber } from '../../http/fields';
import { frameKinds } from '../../sockets/service';

export const RACE_MODES = ['survival', 'finish', 'racha'] as const;
export const MEET_TRIALS = ['postinho', 'drag', 'drift', 'kart'] as const;
export const MOST = {
  room: ROOM_NUMBERS.last,
  seed: 2 ** 32 - 1,
  riders: 3,
  /** Nobody stays on a road for so long, nor gets so far: almost four months, and a million km. */
  clockSeconds: 1e7,
  metres: 1e9,
  stamp: 2 ** 20 - 1,
  /** Letters of base64 in 120 ms of the radio. */
  sound: 1280,
};

const between = (min: number, max: number) => v.pipe(v.number(), v.minValue(min), v.maxValue(max));
export const frame = <Type extends string, Fields extends v.ObjectEntries>(type: Type, fields: Fields) =>
  v.object({ t: v.literal(type), ...fields });

const flag = v.optional(wholeNumber(0, 9));
const reportMs = v.optional(between(0, Number.MAX_SAFE_INTEGER));
const playerId = wholeNumber(0, Number.MAX_SAFE_INTEGER);
const metres = between(-1000, MOST.metres);
const raceMode = v.picklist(RACE_MODES);

/** Who asks, and what their game can do. A room has a feature only when the games of all its players have it. */
const hello = {
  name: v.optional(nameField, ''),
  look: v.optional(v.unknown()),
  token: v.nullish(text(128)),
  /** 1: the game knows biomes and tuned cars. */
  fx: flag,
  /** 1: the game knows slow trucks. */
  tk: flag,
  /** The highest level of biomes that the game knows. */
  bm: flag,
  /** 1: the game knows the classic race. */
  cl: flag,
  /** 1: the game knows speed cameras. */
  rr: flag,
  /** 1: the game can meet the ghost car. */
  fm: flag,
  /** 0: the player does not listen to the radio. */
  ear: flag,
};

const privateRequest = v.object({
  act: v.optional(v.picklist(['create', 'join'])),
  /** The room's password. */
  pw: v.optional(passwordField, ''),
  name: v.optional(nameField, ''),
  npc: v.optional(v.boolean()),
  friends: v.optional(v.boolean()),
  owner: v.optional(nameField),
});

/** What a returning player remembers of the room, in case it is gone. Nobody has pressed for such a return. */
const rememberedRoom = v.object({
  seed: v.optional(wholeNumber(0, MOST.seed)),
  clock: v.optional(
    v.pipe(
      v.number(),
      v.minValue(0),
      v.transform((clock) => Math.min(clock, MOST.clockSeconds)),
    ),
  ),
  fx: v.optional(v.object({ biomes: v.optional(v.boolean()), perf: v.optional(v.boolean()) })),
  /** 1: the room has slow trucks. */
  tk: flag,
  /** The level of the room's biomes. */
  bm: flag,
  race: v.optional(raceMode),
});

const matchId = v.pipe(v.string(), v.regex(/^[0-9a-f]{16}$/));

/** What a game knows about a duel that it was cut off from. Only staff reads it, so a bad one keeps nobody out. */
const dropFields = v.object({
  id: v.union([matchId, v.literal('')]),
  why: v.picklist(['close', 'mudo', 'morto']),
  /** The code with which the socket was closed. */
  c: v.optional(wholeNumber(0, 9999)),
  /** 1: the socket was closed cleanly. */
  cl: flag,
  /** 1: the device was online. */
  on: flag,
  /** 1: the page was hidden. */
  h: flag,
  /** For how many ms of the duel the page was hidden. */
  hm: reportMs,
  /** The longest of the last frames, in ms. */
  g: reportMs,
  /** How many ms ago the game last drew a frame. */
  lg: reportMs,
  /** How many ms ago the relay last spoke. */
  i: reportMs,
  /** Seconds since the start of the race. */
  e: reportMs,
  /** The kind of network, like "wifi" or "4g". */
  net: v.optional(text(12)),
  /** 0: the player has not come back. */
  b: flag,
  /** Of an attempt to come back: which one it is. */
  n: reportMs,
  /** Of an attempt to come back: ms since the connection was lost. */
  bm: reportMs,
});

const dropReport = v.fallback(v.optional(dropFields), undefined);

const carFields = {
  /** The distance driven, in metres. */
  d: metres,
  /** The place across the road: metres to the right of its middle. */
  x: between(-1000, 1000),
  /** The speed in m/s. */
  v: between(-1000, 1000),
  /** The nitro burns. */
  b: v.boolean(),
  /** Whether the car still runs, or how its race ended. */
  st: v.picklist(['run', 'crash', 'busted', 'finish', 'end']),
};

const clientFrame = v.variant('t', [
  frame('state', {
    ...carFields,
    /** The headlights flash. */
    f: v.optional(v.boolean()),
    /** The headlights' colour, as its place in the list of colours. */
    hc: flag,
    /** How the car drifts and burns its tyres, packed by `burnWire`. */
    w: v.optional(wholeNumber(0, 59)),
    /** How the engine sounds, packed by `soundWire`. */
    a: v.optional(wholeNumber(0, 15)),
    /** How hard the helicopter is after the car, 0 to 3. */
    h: flag,
    /** The way from the sender to the relay, in ms. */
    l: v.optional(between(0, 10_000)),
    /** When this was so: the relay's clock in tenths of a ms, of which the last 20 bits are sent. */
    k: v.optional(wholeNumber(0, MOST.stamp)),
    /** 1: the car spins on the spot, in a drift heat. */
    z: flag,
    /** The points so far in a drift heat. */
    p: v.optional(between(0, MOST.metres)),
  }),
  frame('botState', { id: playerId, ...carFields }),
  frame('ping', { c: between(0, Number.MAX_SAFE_INTEGER), k: flag }),
  frame('pf', { c: v.picklist(['m', 'p', 'c', 'v']) }),
  frame('queue', {
    ...hello,
    mode: v.picklist(['free', 'ranked', ...RACE_MODES]),
    /** Of a ranked duel, the players a side. */
    size: wholeNumber(1, 16),
    room: v.optional(wholeNumber(0, MOST.room), 0),
    priv: v.nullish(privateRequest),
    /** The ticket of an invitation link. */
    xt: v.optional(text(16)),
    re: v.optional(rememberedRoom),
    /** How many can ride in the player's car. */
    cs: v.optional(wholeNumber(0, MOST.riders)),
    /** The driver in whose car the player wants to sit instead. */
    ride: v.optional(nameField),
    /** The party that goes together: its key, and how many of it are coming. */
    grp: v.optional(v.object({ key: text(32), n: wholeNumber(1, PARTY_PLACES) })),
    /** 1: the game can race computer drivers. */
    ia: flag,
    /** 1: the player wants only humans. */
    sh: flag,
    /** Of a ranked duel: the device's own id. */
    dev: v.optional(text(32)),
    /** Of a ranked duel: how the last one was cut off. */
    dq: dropReport,
  }),
  v.variant('act', [
    frame('proom', { act: v.literal('create'), ...hello, mode: raceMode, priv: privateRequest }),
    frame('proom', { act: v.picklist(['start', 'state', 'leave']) }),
  ]),
  /** Who waits in a queue or a lobby has signed in, or has changed the car. */
  frame('who', { name: hello.name, look: hello.look, token: hello.token }),
  frame('ready', { on: v.boolean() }),
  frame('cancel', {}),
  frame('done', {
    d: metres,
    time: between(0, MOST.metres),
    reason: v.picklist(['crash', 'busted', 'finish', 'end', 'left']),
    /** Of a drift heat. */
    pts: v.optional(between(0, MOST.metres)),
  }),
  frame('sp', { id: playerId }),
  frame('say', {
    /** The game's own id of the line, by which the relay answers. */
    c: v.optional(v.union([text(32), v.number()])),
    /** The typed line. */
    x: v.optional(text(1000)),
    /** The players whom the line names. */
    mn: v.optional(v.pipe(v.array(nameField), v.maxLength(ROOM_CHAT.mentions))),
    /** In place of a typed line, the number of a quick phrase. */
    q: v.optional(wholeNumber(0, 5)),
    /** Not a line: the report of somebody's, or a giveaway of staff. */
    a: v.optional(v.picklist(['rep', 'drop'])),
    /** Of the giveaway. */
    id: v.optional(text(24)),
    mid: v.optional(v.union([text(32), v.number()])),
    why: v.optional(v.picklist(REPORT_WHYS)),
  }),
  frame('sig', {
    /** The horn, or the hazard lights. */
    k: v.picklist(['horn', 'haz']),
    /** Which horn. */
    h: v.optional(text(32)),
    /** 1: the hazard lights are on. */
    on: flag,
  }),
  frame('yield', { car: v.pipe(v.number(), v.safeInteger()), dir: v.picklist([-1, 1]), at: between(-60, MOST.metres) }),
  frame('xinv', {}),
  /** To the others in the same car; and the driver shows a rider out. */
  frame('pa', {
    /** What the player does. */
    a: v.picklist(PASSENGER_ACTS),
    /** An emote, a dance, a gadget or a voice prop; of a phrase, its number. */
    k: v.optional(v.union([text(16), v.number()])),
    to: v.optional(playerId),
  }),
  frame('rideKick', { id: playerId }),
  /** To see a friend's race from the menu, and to stop. */
  frame('watch', { who: nameField, token: v.nullish(text(128)) }),
  frame('unwatch', {}),
  /** A cut-off player comes back into their duel, with its id and their ticket. */
  frame('rkback', {
    id: matchId,
    /** The ticket that the match brought. */
    rt: text(64),
    /** How the duel was cut off. */
    dq: dropReport,
  }),
  /** The road of a duel is loaded. */
  frame('lp', {}),
  v.variant('act', [
    frame('tn', { act: v.literal('join'), token: v.nullish(text(128)), look: v.optional(v.unknown()), re: flag }),
    frame('tn', { act: v.literal('start') }),
  ]),
  v.variant('act', [
    frame('qn', {
      act: v.literal('join'),
      token: v.nullish(text(128)),
      look: v.optional(v.unknown()),
      dev: v.optional(text(32)),
      ios: flag,
      re: flag,
    }),
    frame('qn', { act: v.picklist(['pronto', 'sairFila', 'sair']) }),
    frame('qn', { act: v.literal('fila'), prova: v.optional(v.picklist(MEET_TRIALS)) }),
    frame('qn', { act: v.literal('look'), look: v.unknown() }),
  ]),
  /** A lap of a heat: its number, its seconds and the distance so far. */
  frame('lap', { k: wholeNumber(1, 99), time: between(0, 3600), d: metres }),
  /** Two games set up a voice connection. */
  frame('rtc', voiceFields),
  /** The push-to-talk radio: a turn begins, its sound as base64, and its end; or whether the player listens. */
  v.variant('a', [
    frame('radio', { a: v.literal('on') }),
    frame('radio', { a: v.literal('au'), d: v.pipe(text(MOST.sound), v.base64()) }),
    frame('radio', { a: v.literal('off'), cut: flag }),
    frame('radio', { a: v.literal('ear'), on: v.boolean() }),
  ]),
  /** Live modifiers: an item on the road is taken, and what staff and hosts do to their room. */
  v.variant('act', [
    frame('lv', { act: v.literal('pick'), i: playerId }),
    frame('lv', { act: v.literal('trail'), secs: v.optional(wholeNumber(1, 60)) }),
    frame('lv', { act: v.literal('hammer') }),
    frame('lv', {
      act: v.literal('fx'),
      fx: v.picklist(ROOM_EFFECTS),
      e: v.optional(wholeNumber(0, LIVE_REACTIONS.length - 1)),
    }),
    frame('lv', { act: v.literal('start'), mod: v.picklist(LIVE_MOD_IDS), min: v.optional(wholeNumber(1, 60)) }),
    frame('lv', { act: v.literal('stop'), id: text(24) }),
    /** The player shows their own crown, or hides it, since a moment ago. */
    frame('lv', { act: v.literal('crown') }),
  ]),
  /** The player is out of a glitch zone, and picked up so many gems in it. */
  frame('lg', { a: v.literal('end'), k: text(40), n: wholeNumber(0, LENDA_TUNING.glitch.gems) }),
  /** The ghost car's duel: the answer to its offer, where it is, and how it ended. */
  v.variant('a', [
    frame('fm', { a: v.picklist(['accept', 'refuse']) }),
    frame('fm', { a: v.literal('ghost'), d: metres, x: between(-1000, 1000) }),
    frame('fm', {
      a: v.literal('finish'),
      result: v.picklist(['win', 'lose']),
      distance: metres,
      seconds: between(0, 3600),
    }),
  ]),
]);

/** In letters: a frame that brings a car's look. */
export const WITH_LOOK = 4000;

export const CLIENT_FRAMES = frameKinds(clientFrame, {
  queue: WITH_LOOK,
  proom: WITH_LOOK,
  who: WITH_LOOK,
  tn: WITH_LOOK,
  qn: WITH_LOOK,
  say: 2000,
  radio: MOST.sound + 100,
  rtc: LARGEST_SIGNAL,
});

export type RaceMode = (typeof RACE_MODES)[number];

/** As the game writes it. */
export type ClientFrame = v.InferInput<typeof clientFrame>;

/** As the relay reads it, with its defaults filled in. */
export type Heard<Type extends ClientFrame['t'] = ClientFrame['t']> = Extract<
  v.InferOutput<typeof clientFrame>,
  { t: Type }
>;
