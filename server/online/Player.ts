// One socket on the relay: who is behind it, and where they are.
import { SignalAllowances } from '../group/voice/SignalAllowances';
import { Allowance } from '../sockets/Allowance';
import type { Link, Spare } from '../sockets/service';
import type { Heard } from './frames/clientFrames';
import type { ServerFrame } from './frames/serverFrames';
import type { Hello, Identity } from './identity';
import type { Gallery } from './race/Gallery';
import type { WaitingLine } from './race/Queue';
import type { Lobby } from './rooms/Lobby';
import type { Room } from './rooms/Room';

/** Whoever owes an answer for longer may have lost the line. */
const ANSWERS_WITHIN_MS = 1500;

/** Whoever may return, as after a lost connection, finds their place kept for a while. */
export type Departure = 'forGood' | 'mayReturn';

/** A tournament's or a meet's room, which outlives the races that are driven from it. */
export interface Hall {
  leave(player: Player, now: number, how: Departure): void;
}

export class Player {
  platform?: Heard<'pf'>['c'];
  /** A game does so on its own, and at once when it hears of a race. */
  pingedAt = 0;
  /** The request for a place that is being answered. A newer one, a cancel or a close makes its answer void. */
  request: Identity | null = null;
  /** The socket is closed. */
  isGone = false;
  /** As of the last request. */
  accountId: number | null = null;

  /** Under which session it plays or watches. */
  session: { accountId: number | null; token: Hello['token'] } | null = null;

  queue: WaitingLine | null = null;
  /** A player stays in a lobby while in one of its races. */
  lobby: Lobby | null = null;
  hall: Hall | null = null;
  room: Room | null = null;
  /** Of the race that the player only watches. */
  gallery: Gallery | null = null;

  readonly requests = new Allowance({ perSecond: 1, burst: 10 });
  /** For what is told to others and is no car state: horns, yields, changes of mind. */
  readonly signals = new Allowance({ perSecond: 4, burst: 12 });
  readonly voiceSignals = new SignalAllowances();

  constructor(
    readonly id: number,
    readonly link: Link,
    /** When it last asked for a place or had one. */
    public activeAt: number,
  ) {}

  /** As far as anybody can know. Nobody is given a rival who never hears of the race. */
  get isThere(): boolean {
    return !this.isGone && (this.link.silentMs?.() ?? 0) < ANSWERS_WITHIN_MS;
  }

  /** It waits or drives somewhere. */
  get isPlaying(): boolean {
    return Boolean(this.queue || this.lobby || this.hall || this.room);
  }

  send(frame: ServerFrame, spare?: Spare): void {
    this.link.send(JSON.stringify(frame), spare);
  }

  /** Gives up a request, a queue, a lobby or watching, but neither the road nor a hall. */
  stopWaiting(now: number, how: Departure = 'forGood'): void {
    this.request = null;
    this.queue?.leave(this, now);
    this.lobby?.leave(this, now, how);
    this.gallery?.leave(this);
  }
}

/** A player as they asked for a place. */
export interface Entrant extends Identity {
  player: Player;
}
