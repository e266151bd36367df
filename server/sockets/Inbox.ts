// What one client has sent. Each frame is heard when it is the turn of the client's address, and no faster than a game
// sends. The rest is not even read: it waits on its way, and nobody is cut off for a line that had stalled.
import type { WebSocket } from 'ws';
import type { ThreadTurns } from '../turns/ThreadTurns';
import { Allowance } from './Allowance';

/** A player who also drives a room's two drivers sends about fifty frames a second. A long frame counts as several. */
const FRAME_RATE = { perSecond: 120, burst: 1500 } as const;
const FRAME_BYTES = 512;

export class Inbox {
  private readonly allowance = new Allowance(FRAME_RATE);
  private isTooFast = false;
  /** What came together with a frame that has to wait. */
  private readonly unheard: (() => void)[] = [];

  constructor(
    private readonly socket: WebSocket,
    private readonly turns: ThreadTurns,
    private readonly address: string,
  ) {}

  /** Of every frame, also of those that are not heard. */
  count(bytes: number): void {
    const restMs = this.allowance.overdraw(performance.now(), 1 + Math.floor(bytes / FRAME_BYTES));
    if (restMs === 0 || this.isTooFast) return;
    this.isTooFast = true;
    this.socket.pause();
    setTimeout(() => {
      this.isTooFast = false;
      this.readOn();
    }, restMs).unref();
  }

  add(hear: () => void): void {
    this.unheard.push(hear);
    if (this.unheard.length === 1) this.turns.run(this.address, this.hearNext);
    if (this.unheard.length > 0) this.socket.pause();
  }

  private readonly hearNext = (): void => {
    this.unheard.shift()?.();
    if (this.unheard.length > 0) this.turns.runLater(this.address, this.hearNext);
    else this.readOn();
  };

  private readOn(): void {
    if (this.socket.isPaused && !this.isTooFast && this.unheard.length === 0) this.socket.resume();
  }
}
