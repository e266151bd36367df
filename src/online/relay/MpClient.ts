/**
 * The game's one connection to the relay, for the life of the page: what it has asked for, where the player is, and
 * whom to tell. `requests` opens it, `connection` decides what each close means, `serverMessages` hears the relay.
 */
import type { CarLook } from '@/cars/look/carLook';
import type { Rejoin } from './link/freeRejoin';
import { MpClock } from './link/MpClock';
import { NetCounters } from './link/netStats';
import { RankedLink } from './ranked/RankedLink';
import type { RelayEvents } from './relayEvents';
import type {
  ClientFrame,
  MatchRecord,
  Outgoing,
  PartyGroup,
  PlatformCode,
  PrivateRequest,
  PrivateRoom,
} from './relayRecords';
import type { MeetLink, TournamentLink } from './roomLinks';
import { Spectators } from './spectators';
import { StateStream } from './stateStream';

export type Timer = ReturnType<typeof setTimeout> | undefined;

/** Who asks to play. A guest has no token. */
export interface Entrant {
  name: string;
  look: CarLook;
  token: string | null;
}

/** For a place in a queue, on a road, or in the lobby of a private race. */
export interface PlaceRequest {
  mode: Outgoing<'queue'>['mode'];
  /** In a ranked duel, the players a side. */
  size: number;
  /** Without one, any room will do. */
  room?: number;
  priv?: PrivateRequest;
  /** The ticket of an invitation to `room`. */
  xt?: string;
  grp?: PartyGroup;
}

/** What `queueEst` holds when it is no number of seconds. */
export const QUEUE_EST = { notYetKnown: -2, none: -1 } as const;

export class MpClient {
  /** Every handler of a socket that is no longer this one does nothing. */
  ws: WebSocket | null = null;
  /** The query of the present or last connection. */
  route = '';
  /** A request is waiting for its answer. */
  searching = false;
  /** On the wall clock. */
  searchSince = 0;
  /** The wait that the relay expects, in seconds. */
  queueEst: number = QUEUE_EST.notYetKnown;
  match: MatchRecord | null = null;
  /** The private room whose lobby the player is in, also during its races. */
  proom: PrivateRoom | null = null;
  /** The last request, and who asks, as the relay knows them. A race that is only watched leaves none. */
  lastQueue: (Entrant & PlaceRequest) | null = null;
  rejoin: Rejoin | null = null;
  /** The tournament that the player is in, also between its races. */
  tn: TournamentLink | null = null;
  /** The room of the weekly meet that the player is in, also between its heats. */
  qn: MeetLink | null = null;
  createTimer: Timer;
  /** The player watches a friend's race, or is on the way into it, and may say nothing there. */
  watching = false;
  watchTimer: Timer;
  /** The ticket with which an invited player enters this free-roam room even when it is full. */
  xinv: { room: number; k: string } | null = null;
  /** The latest frame of each kind that the relay must know in this match, whatever becomes of the line: see `sayAgain`. */
  readonly owed = new Map<ClientFrame['t'], ClientFrame>();
  /** The last denial said that the account went online on another device. */
  dupKicked = false;
  /** Why else the relay has shown this player out, in its own words. */
  denied = '';
  /** What the player drives with, which every new socket says first. */
  platform: PlatformCode | null = null;
  /** The player listens to the radio. */
  radioEar = true;
  /** What a request for a free-roam road says about rides in one another's cars. */
  rideCaps: () => Pick<Outgoing<'queue'>, 'cs' | 'ride'> = () => ({});
  /** The age of the present free-roam room in seconds, by the game's own count. */
  clockNow: () => number = () => 0;

  /** When the relay last spoke, and since when its silence seems to mean a dead line; page milliseconds. */
  heardAt = 0;
  deadAt = 0;
  /** A new one with every socket. */
  clock = new MpClock();
  net = new NetCounters();
  readonly stream = new StateStream();
  readonly spectators = new Spectators();
  readonly ranked = new RankedLink();
  readonly events: Partial<RelayEvents> = {};

  get inMatch(): boolean {
    return this.match !== null;
  }

  get reconnecting(): boolean {
    return this.rejoin !== null;
  }

  get rkReconnecting(): boolean {
    return this.ranked.rkb !== null;
  }

  get roomPw(): string {
    return this.lastQueue?.priv?.pw ?? '';
  }
}
