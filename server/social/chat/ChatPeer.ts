// One socket on one channel of the chat, and who is behind it.
import { Allowance } from '../../sockets/Allowance';
import type { Link } from '../../sockets/service';
import type { Channel } from './channels';
import type { ChatServerFrame } from './chatFrames';

/** A game that opens a channel asks at once for all of its pictures and translations. */
const FRAME_RATE = { perSecond: 5, burst: 150 } as const;
const MOST_PICTURES = 100;
/** While the client has more than this to read, its next picture waits. */
const BUSY_BYTES = 256 * 1024;

export class ChatPeer {
  /** Null until the client has said who it is. */
  accountId: number | null = null;
  token = '';
  /** The peer was shown out, and what still comes from it counts no more. */
  isShut = false;
  /** Only staff sends pictures, and so large frames. */
  sendsPictures = false;
  readonly frames = new Allowance(FRAME_RATE);
  /** The ids of the pictures that it waits for. */
  private readonly pictures: string[] = [];

  constructor(
    readonly link: Link,
    /** Null when there is no such channel. */
    readonly channel: Channel | null,
    readonly since: number,
  ) {}

  send(frame: ChatServerFrame): void {
    this.link.send(JSON.stringify(frame));
  }

  get waitsForPictures(): boolean {
    return this.pictures.length > 0;
  }

  askPicture(id: string): void {
    if (this.pictures.length < MOST_PICTURES) this.pictures.push(id);
  }

  /** The picture whose turn it is. They go one by one, so that a slow connection keeps up. */
  nextPicture(): string | undefined {
    return (this.link.unread?.() ?? 0) > BUSY_BYTES ? undefined : this.pictures.shift();
  }
}
