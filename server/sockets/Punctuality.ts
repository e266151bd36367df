// Whether a client keeps up with what it is sent. What waits for a slow phone lies in buffers on the way that this process
// cannot see, so the client is asked: its answer to a ping comes after all that was sent before.
import type { WebSocket } from 'ws';

const ASK_EVERY_MS = 500;
/** A car's state that is so much older than it has to be is of no use to a game. */
const LATE_MS = 500;
const FARTHEST_MS = 500;

export class Punctuality {
  private askedAt = 0;
  private hasAnswered = true;
  /** Of its quickest answer: a client may be far away without being late. */
  private wayMs = FARTHEST_MS;

  constructor(private readonly socket: WebSocket) {
    socket.on('pong', () => {
      this.hasAnswered = true;
      this.wayMs = Math.min(this.wayMs, performance.now() - this.askedAt);
    });
  }

  isLate(now: number): boolean {
    if (now - this.askedAt > ASK_EVERY_MS) this.ask(now);
    return this.waitedMs(now) > LATE_MS + this.wayMs;
  }

  /** One question at a time. */
  ask(now: number): void {
    if (!this.hasAnswered) return;
    this.hasAnswered = false;
    this.askedAt = now;
    this.socket.ping();
  }

  /** For how long an answer has been due. */
  waitedMs(now: number): number {
    return this.hasAnswered ? 0 : now - this.askedAt;
  }
}
