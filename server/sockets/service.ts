// What a socket is to the rules behind it. They see no network, so a test can stand in for one with a few lines.
import * as v from 'valibot';
import type { BackEnd } from '../BackEnd';
import { SECOND_MS } from '../time/calendar';

/**
 * Frames that a client who is behind in reading may do without. A `passing` one, such as a car's state or a sound, is old
 * by then, and the next one follows. What an `other` player's game says to this one waits, but cannot fill the line. All
 * else waits until it is read.
 */
export type Spare = 'passing' | 'other';

/** The way to one client. */
export interface Link {
  address: string;
  send(text: string, spare?: Spare): void;
  /** In a turn of the receiver's, and before all that is sent later: for what thousands are told at once. */
  sendInTurn?(text: string): void;
  /** @param code one that the client knows, from 4000 on */
  close(code?: number): void;
  /** How many bytes the client has yet to read. */
  unread?(): number;
  /** For how long it has owed an answer. A game that is paused still answers; over a dead line nobody does. */
  silentMs?(): number;
}

export function tellAll(receivers: Iterable<{ link: Link }>, text: string): void {
  for (const { link } of receivers) {
    if (link.sendInTurn) link.sendInTurn(text);
    else link.send(text);
  }
}

/** What becomes of one client's frames. */
export interface Conversation {
  /** Answers whether it was a frame at all. Whoever sends little else is cut off. */
  hear(text: string): Promise<boolean>;
  closed(): void;
  /** Who it is, once they have said so. Behind one address, each account has turns of its own. */
  accountId?(): number | null | undefined;
}

/**
 * What the clock sets off for one race, room, party or player, and for nobody else. Each has a turn of its own, so it
 * holds up only whom it is for, and a fault in it stops nothing else.
 */
export interface Duty {
  /** The race or the room itself. However often it is named while it waits for its turn, it is done once. */
  of: object;
  /** Of those whom it is for. One of them gives the turn, or else whoever did last. */
  links: readonly Link[];
  /** @param now the time at which the turn has come */
  work(now: number): void;
}

/** Whatever has a time of its own, with those whom it is for. */
interface Ticking {
  readonly links: readonly Link[];
  tick(now: number): void;
}

export const dutyOf = (of: Ticking): Duty => ({ of, links: of.links, work: (now) => of.tick(now) });

/** Who has not said by then who they are is cut off. */
const SILENT_MS = 15 * SECOND_MS;

export abstract class SocketService {
  /** How large its frames may be, if not as usual. */
  readonly mostFrameBytes?: number;

  constructor(protected readonly backEnd: BackEnd) {}

  /** Whether a socket opened at this address is for this service. */
  abstract serves(url: URL): boolean;
  /** @param url the address at which the socket was opened */
  abstract connect(link: Link, url: URL): Conversation;
  /** Asked ten times a second. It only names what is due, and does none of it. */
  abstract due(now: number): Iterable<Duty>;
  /** Sessions of the account have ended: whoever still speaks under one is shown out. */
  abstract reviewSessions(accountId: number): void;

  /** @param newcomers those who have not said yet who they are */
  protected *closeSilent(newcomers: ReadonlySet<{ link: Link; since: number }>, now: number): Iterable<Duty> {
    for (const peer of newcomers) {
      const work = () => newcomers.has(peer) && peer.link.close();
      if (now - peer.since >= SILENT_MS) yield { of: peer, links: [peer.link], work };
    }
  }

  /** Does all that is due at once, where there are no sockets that could take turns. Then the first fault is thrown. */
  tick(): void {
    const faults: unknown[] = [];
    const { clock } = this.backEnd;
    for (const { work } of this.due(clock.now())) {
      try {
        work(clock.now());
      } catch (error) {
        faults.push(error);
      }
    }
    if (faults.length > 0) throw faults[0];
  }
}

type FrameSchema = v.GenericSchema<unknown, { t: string }>;

/** The kinds of frames that a service hears. */
interface FrameKinds<Schema extends FrameSchema> {
  schema: Schema;
  largest: ReadonlyMap<string, number | undefined>;
}

/** In letters. All kinds that have no limit of their own are short. */
const LARGEST_SHORT = 512;
/** The game writes the kind of a frame first. */
const KIND = /^\{"t":"(\w+)"/;

/** @param largest in letters, of each kind that is not short: about twice what the game sends */
export function frameKinds<Schema extends FrameSchema>(
  schema: Schema,
  largest: Readonly<Partial<Record<v.InferOutput<Schema>['t'], number>>>,
): FrameKinds<Schema> {
  return { schema, largest: new Map(Object.entries(largest)) };
}

/**
 * Null for whatever is not such a frame. One that is too large for its kind is not even parsed: a ping with thousands of
 * lists in one another would take a thousand times as long as a ping.
 */
export function readFrame<Schema extends FrameSchema>(
  { schema, largest }: FrameKinds<Schema>,
  text: string,
): v.InferOutput<Schema> | null {
  const kind = KIND.exec(text)?.[1] ?? '';
  if (text.length > (largest.get(kind) ?? LARGEST_SHORT)) return null;
  try {
    return v.parse(schema, JSON.parse(text), { abortEarly: true });
  } catch {
    return null;
  }
}
