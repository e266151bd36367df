// Every frame that the relay sends, and the records in them. Only types, which the game imports too.
import type { NameLine } from '@/account/tags/nameLine';
import type { CarLook } from '@/cars/look/carLook';
import type { PassengerAct, PassengerAction } from '@/cockpit/passengers/passengerAction';
import type { GhostMsg } from '@/group/ghostDuel/ghostRecords';
import type { MeetEvent, MeetMatch } from '@/group/meet/meetRecords';
import type { RadioMsg } from '@/group/radio/radioRecords';
import type { RankedMatch, RankedMsg, StartMove } from '@/group/ranked/rankedRecords';
import type { TournamentEvent, TournamentMatch, TvCar } from '@/group/tournaments/tournamentRecords';
import type { E5State } from '@/live/event500/event500Records';
import type { GlitchNews } from '@/live/legend/legendRecords';
import type { LiveDrop, LiveEffect, LiveHammer, LivePick, LiveRoomState } from '@/live/liveRecords';
import type { AvatarRecord } from '@/social/avatar/avatarRecord';
import type { ChatDrop, ChatMessage } from '@/social/chat/chatRecords';
import type { VoiceSignal } from '../../group/voice/voiceSignals';
import type { Heard, RaceMode } from './clientFrames';

export interface RosterEntry extends NameLine {
  id: number;
  name: string;
  look: CarLook;
  owned: string[];
  /** The place on the grid, from 0, four a row. */
  slot: number;
  /** What the player drives with. */
  pf?: Heard<'pf'>['c'];
  guest?: boolean;
  bot?: boolean;
  /** A computer driver that looks like a player to everybody. */
  hb?: boolean;
  /** Came in through an extra place. */
  xs?: boolean;
  /** The letters of the name over the car jump. */
  gn?: boolean;
  /** The driver's figure, in a kart, where everybody sees it. */
  cav?: AvatarRecord;
}

/** What a room's road is made of, beside its seed. */
export interface RoadFeatures {
  /** Whether it has biomes, and whether cars are tuned on it. */
  fx: { biomes: boolean; perf: boolean };
  /** The traffic has slow trucks. */
  tk?: 1;
  /** The level of the road's biomes. */
  bm?: number;
}

export interface MatchRecord extends RoadFeatures {
  /** The receiver's own id. */
  id: number;
  mode: 'free' | RaceMode;
  seed: number;
  players: RosterEntry[];
  startIn: number;
  /** In metres; 0 for none. */
  goal: number;
  /** Of free roam: the room's number, its age in seconds, and where the player enters. */
  room?: number;
  clock?: number;
  spawnD?: number;
  priv?: { code: string; name: string; npc: boolean; friends: boolean; owner: string };
  /** Of a race: its start on the relay's clock. */
  goAt?: number;
  /** The race is a classic one. */
  cl?: 1;
  /** The race has speed cameras. */
  rr?: 1;
  /** The lobby that the race came from. */
  prace?: { room: number; name: string; code: string };
  /** In whose car the receiver sits or, with `wt`, whom they watch from their menu. `clock` is then the race's. */
  ride?: number;
  /** The receiver only watches. */
  wt?: 1;
  /** Watchers see the race this many ms late. */
  wd?: number;
  /** The match is a ranked duel. */
  rk?: RankedMatch;
  /** The match is a tournament's phase. */
  tn?: TournamentMatch;
  /** The match is a heat of the weekly meet. */
  qn?: MeetMatch;
}

/** Another car where states come in lists. */
export interface SwarmCar extends Pick<Heard<'state'>, 'd' | 'x' | 'v' | 'b' | 'st'> {
  id: number;
  /** The car spins on the spot. */
  z?: 1;
}

export interface StandingsEntry extends NameLine {
  id: number;
  name: string;
  place: number;
  /** The distance driven, in metres. */
  d: number;
  time: number;
  out: boolean;
  finished: boolean;
  reason?: Heard<'done'>['reason'];
  model: string;
  bot?: boolean;
}

export interface PrivateRoom {
  room: number;
  code: string;
  name: string;
  mode: RaceMode;
  max: number;
  host: number;
  me: number;
  owner: string;
  friends: boolean;
  players: { id: number; name: string; host: boolean; busy: boolean }[];
  note?: string;
  fx?: RoadFeatures['fx'];
}

export interface ClassicMarkInfo {
  /** Where the mark stands, in metres of the race. */
  d: number;
  until: number;
  in: number;
  holder: number;
  holderName: string;
  surv: number;
  survName: string;
}

export interface BotStart extends Pick<Heard<'state'>, 'd' | 'x' | 'v'> {
  id: number;
}

/** Who sits in one car. */
interface RidersNews {
  /** The driver's id. */
  d: number;
  /** The driver's name. */
  dn: string;
  /** The driver's figure. */
  dav?: AvatarRecord;
  /** The driver's voice prop. */
  dvz?: string;
  /** The riders in the order of their seats, with figure and voice prop. */
  list: { id: number; name: string; av?: AvatarRecord; vz?: string }[];
  /** The driver is gone. */
  gone?: 1;
  /** The driver was cut off, and is waited for. */
  wait?: 1;
  /** The receiver was shown out. */
  kicked?: 1;
  /** The receiver left through the roof. */
  ej?: 1;
}

/** Why a win does not count; `other` when it could not be written. */
export type WinWhy = 'solo' | 'short' | 'cap' | 'sameopp' | 'other';

/** In pt-BR, with the key of its translation. */
interface Text {
  text: string;
  i18n?: unknown;
}

type LineId = Heard<'say'>['c'];

type ChatEvent =
  | {
      a: 'msg';
      mid: number;
      id: number;
      /** The author's name. */
      n: string;
      /** The text. */
      x: string;
      /** The players whom the text names. */
      mn?: string[];
      /** Staff calls everybody. */
      bc?: ChatMessage['bc'];
      /** Staff gives something away. */
      d?: ChatDrop;
      i18n?: unknown;
    }
  | { a: 'ok'; c: LineId }
  | ({ a: 'deny'; c: LineId; why?: 'terms' } & Text)
  | ({ a: 'reported'; ok: boolean } & Partial<Text>);

interface Frames {
  /** The sender's clock, as it came, and the relay's, in ms. */
  pong: { c: number; s: number };
  queue: { count: number; size: number; ready: number; me: boolean; est: number };
  notice: Text;
  restart: { at: number; in: number };
  full: { room: number; code: string; sup: boolean } & Text;
  privErr: { code: string; need?: boolean; retry?: boolean } & Text;
  denied: { dup?: 1 } & Text;
  match: MatchRecord;
  proom: PrivateRoom;
  join: { player: RosterEntry };
  leave: { id: number };
  /** With what a player drives. */
  pf: { id: number; c: Heard<'pf'>['c'] };
  bot: { on: boolean; bots: BotStart[] };
  state: Omit<Heard<'state'>, 't'> & { id: number };
  /** A horn, or hazard lights. */
  sig: Omit<Heard<'sig'>, 't'> & { id: number };
  yield: Omit<Heard<'yield'>, 't'>;
  standings: { list: StandingsEntry[]; over: boolean; winWhy?: WinWhy; winFor?: number };
  /** The classic race has a new mark. */
  cmk: ClassicMarkInfo;
  cop: { on: boolean };
  busted: unknown;
  say: ChatEvent;
  /** How many players of the race watch the receiver's car. */
  sp: { n: number };
  /** How many friends watch the receiver from their menus. */
  watchers: { n: number };
  /** Watching was refused, or is over. */
  wend: Text;
  /** The ticket for an invitation link into the room. */
  xinv: { room: number; k: string };
  riders: RidersNews;
  /** Somebody in the same car does something. */
  pa: PassengerAction;
  /** Too soon for that: it may be done again in `w` seconds. */
  paNo: { a: PassengerAct; w: number };
  rk: RankedMsg;
  /** The start of a duel has moved. */
  vai: StartMove;
  /** In a tournament and at the meet: the nearest cars, a few times a second. */
  gs: { l: SwarmCar[] };
  tn: { now: number } & TournamentEvent;
  /** For whoever watches a tournament: its cars, and the seconds since the start. */
  tv: { l: TvCar[]; el: number };
  qn: { now: number } & MeetEvent;
  /** The ghost car's duel. */
  fm: GhostMsg;
  radio: RadioMsg;
  rtc: { from: number; data: VoiceSignal };
  /** The receiver's voice is not passed on before they accept the terms. */
  terms: unknown;
  /** The live modifiers of the room, an effect for all, a refusal, and the items on its road. */
  lv: LiveRoomState;
  lvfx: LiveEffect;
  lverr: Text;
  lvdrop: LiveDrop;
  lvpick: LivePick;
  lvham: LiveHammer;
  /** The glitch zones of a free-roam room. */
  lg: GlitchNews;
  /** The run that all players watch, again and again while there is one; then once more without. */
  e5: { e5: E5State | null };
}

/** All of them, or `ServerFrame<'match'>`. */
export type ServerFrame<Type extends keyof Frames = keyof Frames> = { [T in Type]: { t: T } & Frames[T] }[Type];
