// Everything that one turn of the event loop has for a player, such as the states of a whole room, leaves together. When
// the server is busy a turn brings much, and a system call for each frame would be most of its work.
import type { Writable } from 'node:stream';

export class Outbox {
  private readonly held = new Set<Writable>();

  /** Holds back what is written to the stream from now until the turn ends. */
  hold(stream: Writable): void {
    if (this.held.has(stream)) return;
    if (this.held.size === 0) setImmediate(() => this.release());
    this.held.add(stream);
    stream.cork();
  }

  private release(): void {
    for (const stream of this.held) stream.uncork();
    this.held.clear();
  }
}
