/** One channel as its player has it: the connection, what was said, and what they were about to say. */
import type { ChatConn } from '../../chat/ChatConn';
import type { ChatMessage, ChatSelf } from '../../chat/chatRecords';

/** A picture that staff has picked, until it is sent. */
export interface PickedImage {
  w: number;
  h: number;
  mime: string;
  /** As base64. */
  data: string;
}

/** A line on its way: it comes back into the composer when the server refuses it, or is gone before it answers. */
export interface SentLine {
  text: string;
  replyTo: ChatMessage | null;
  isRefused?: boolean;
}

/** Between two lines, in ms, while nothing slower is in force. */
export const USUAL_PAUSE_MS = 3000;

export class ChatChannel {
  /** The oldest first. */
  msgs: ChatMessage[] = [];
  /** What the player may do here; null before the server's hello, and after a refusal. */
  me: ChatSelf | null = null;
  /** Why the server refuses this channel. */
  deniedWhy = '';
  unread = 0;
  slow = USUAL_PAUSE_MS;
  online = 1;

  /** What stands in the composer, and the message that it answers. */
  draft = '';
  replyTo: ChatMessage | null = null;
  pendingImg: PickedImage | null = null;
  /** By the id that the server answers with. */
  readonly sent = new Map<string, SentLine>();
  /** What came back last. Where only the answer was lost, the line may have arrived. */
  back: readonly SentLine[] = [];
  /** The messages whose pictures are on their way. */
  readonly imgReq = new Set<string>();

  constructor(readonly conn: ChatConn) {}

  find(id: string): ChatMessage | undefined {
    return this.msgs.find((message) => message.id === id);
  }
}
