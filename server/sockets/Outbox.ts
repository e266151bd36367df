// Everything that one turn of the event loop has for a player, such as the states of a whole room, leaves together. When
// the server is busy a turn brings much, and a system call for each frame would be most of its work. What a game then
// has not taken stays in memory, where it is counted.
import type { Writable } from 'node:stream';
import type { Load, MemoryRoom } from '../turns/MemoryRoom';

/** What is sent to one client. */
export interface Post {
  readonly stream: Writable;
  readonly unread: Load;
  /** How many frames have been sent since the client had read everything. */
  frames: number;
}

export class Outbox {
  private readonly held = new Set<Post>();

  constructor(private readonly room: MemoryRoom) {}

  /** To be called before each frame. It holds back what is written to the stream from now until the turn ends. */
  hold(post: Post): void {
    post.frames++;
    if (this.held.has(post)) return;
    if (this.held.size === 0) setImmediate(() => this.release());
    this.held.add(post);
    post.stream.cork();
  }

  private release(): void {
    for (const post of this.held) {
      const { stream, unread } = post;
      stream.uncork();
      const bytes = stream.destroyed ? 0 : stream.writableLength;
      if (bytes === 0) post.frames = 0;
      this.room.hold(unread, bytes, post.frames);
    }
    this.held.clear();
  }
}
