// What a socket is to the rules behind it. They see no network, so a test can stand in for one with a few lines.
import * as v from 'valibot';

/** The way to one client. */
export interface Link {
  address: string;
  send(text: string): void;
  /** @param code one that the client knows, from 4000 on */
  close(code?: number): void;
  /** How many bytes the client has yet to read. */
  unread?(): number;
}

/** What becomes of one client's frames. */
export interface Conversation {
  /** Answers whether it was a frame at all. Whoever sends little else is cut off. */
  hear(text: string): Promise<boolean>;
  closed(): void;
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
}

/** Null for whatever is not such a frame. */
export function readFrame<Schema extends v.GenericSchema>(schema: Schema, text: string): v.InferOutput<Schema> | null {
  try {
    return v.parse(schema, JSON.parse(text), { abortEarly: true });
  } catch {
    return null;
  }
}
