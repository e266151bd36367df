// What a socket is to the rules behind it. They see no network, so a test can stand in for one with a few lines.
import * as v from 'valibot';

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
  /** @param code one that the client knows, from 4000 on */
  close(code?: number): void;
  /** How many bytes the client has yet to read. */
  unread?(): number;
  /** For how long it has owed an answer. A game that is paused still answers; over a dead line nobody does. */
  silentMs?(): number;
}

/** What becomes of one client's frames. */
export interface Conversation {
  /** Answers whether it was a frame at all. Whoever sends little else is cut off. */
  hear(text: string): Promise<boolean>;
  closed(): void;
  /** Who it is, once they have said so. Behind one address, each account has turns of its own. */
  accountId?(): number | null | undefined;
}

export interface SocketService {
  /** How large its frames may be, if not as usual. */
  readonly mostFrameBytes?: number;
  /** Whether a socket opened at this address is for this service. */
  serves(url: URL): boolean;
  /** @param url the address at which the socket was opened */
  connect(link: Link, url: URL): Conversation;
  /** Called ten times a second, for what the clock sets off. */
  tick(): void;
  /** Sessions of the account have ended: whoever still speaks under one is shown out. */
  reviewSessions(accountId: number): void;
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
