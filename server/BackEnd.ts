// All that the server's code may touch besides its arguments: the store, the time, chance and the settings. Every
// operation takes it first, so a test or the admin tool runs the same code on a back end of its own.
import { randomBytes } from 'node:crypto';
import { PartyService } from './group/party/PartyService';
import { Tally } from './http/Tally';
import { LongRuns } from './live/event500/LongRuns';
import { Relay } from './online/Relay';
import { Random } from './Random';
import { passwordLine } from './secrets';
import type { Settings } from './settings';
import { StreamService } from './site/stream/StreamService';
import { ChatService } from './social/chat/ChatService';
import { Presence } from './status/Presence';
import { Store } from './store/Store';
import { Clock } from './time/Clock';
import { MemoryRoom } from './turns/MemoryRoom';
import { ThreadTurns } from './turns/ThreadTurns';

/** About 50 ms and 32 MB a password. */
const SCRYPT_COST = 2 ** 15;

export interface BackEndOptions {
  realTime?: () => number;
  randomBytes?: (count: number) => Buffer;
  passwordCost?: number;
  /** A database of an older version stays as it is. */
  leavesOlder?: boolean;
}

export class BackEnd {
  readonly store: Store;
  readonly clock: Clock;
  readonly random: Random;
  /** What a new password hash costs; a stored hash names its own. */
  readonly passwordCost: number;

  // Only in memory, gone with the process.
  /** Recent requests and wrong guesses, for the limits. */
  readonly tally: Tally;
  readonly turns = new ThreadTurns();
  readonly passwordHashes = passwordLine();
  /** What requests send, until they are answered. */
  readonly bodies = new MemoryRoom();
  /** What sockets have yet to read. */
  readonly frames = new MemoryRoom();
  /** What is left of answers. Many phones may be loading the game at once. */
  readonly answers = new MemoryRoom(256);
  readonly presence = new Presence();
  /** Of which accounts sessions have ended lately, and when: see `endedSessions.ts`. */
  readonly endedSessions = new Map<number, number>();
  /** What the last test of the database found. */
  canWrite = true;
  readonly longRuns = new LongRuns(this);
  readonly relay: Relay = new Relay(this);
  readonly parties: PartyService;
  readonly chat: ChatService;
  readonly streams = new StreamService(this);
  /** In real time. */
  readonly startedAt: number;
  /** The minute of the clock in which the closings last looked for work. */
  closingsMinute = Number.NaN;
  /** When they go on with what was too much for one look. */
  closingsTimer: NodeJS.Timeout | undefined;

  constructor(
    readonly settings: Settings,
    options: BackEndOptions = {},
  ) {
    const realTime = options.realTime ?? Date.now;
    this.startedAt = realTime();
    this.store = new Store(settings.database, options.leavesOlder);
    this.clock = new Clock(this.store, realTime);
    this.random = new Random(options.randomBytes ?? randomBytes);
    this.passwordCost = options.passwordCost ?? SCRYPT_COST;
    this.tally = new Tally(this.clock, settings.standIns);
    this.parties = new PartyService(this);
    this.chat = new ChatService(this);
  }
}
