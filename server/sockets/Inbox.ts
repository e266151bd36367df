// What one client has sent. It is read piece by piece, each in a turn of the client's, and no faster than a game sends.
// The rest waits on its way, and nobody is cut off for a line that had stalled.
import type { Duplex } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { Allowance } from './Allowance';

/** A player who also drives a room's two drivers sends about fifty frames a second. A long frame counts as several. */
const FRAME_RATE = { perSecond: 120, burst: 1500 } as const;
const FRAME_BYTES = 512;

type Parse = (piece: Buffer) => void;

export class Inbox {
  private readonly allowance = new Allowance(FRAME_RATE);
  private restMs = 0;
  private isReading = false;

  /** @param stream that of a socket, which reads it so far */
  constructor(
    private readonly stream: Duplex,
    private readonly takeTurn: () => Promise<void>,
  ) {
    const [parse] = stream.listeners('data') as Parse[];
    stream.off('data', parse).on('readable', () => void this.readOn(parse.bind(stream)));
    // The socket would read at once all that still waits when the line breaks.
    stream.prependListener('close', () => stream.read());
  }

  /** To be called with every frame. */
  count(bytes: number): void {
    this.restMs = this.allowance.overdraw(performance.now(), 1 + Math.floor(bytes / FRAME_BYTES));
  }

  private async readOn(parse: Parse): Promise<void> {
    if (this.isReading) return;
    this.isReading = true;
    while (this.stream.readableLength > 0) {
      await this.takeTurn();
      if (this.stream.destroyed) return;
      parse(this.stream.read(Math.min(this.stream.readableLength, FRAME_BYTES)));
      if (this.restMs > 0) await wait(this.restMs, undefined, { ref: false });
      this.restMs = 0;
    }
    this.isReading = false;
    // Only when it is asked for more does a stream tell that it has ended.
    this.stream.read();
  }
}
