// What requests send lies in memory until they are answered, and a body may take minutes to come. All of them together
// have so much room, and whoever stalls in it holds up nobody: once it is full, the network that fills most of it loses
// what it began first.
import { networksOf } from './callerAddress';

const MOST_BYTES = 64 * 1024 * 1024;

export class SentBody {
  pieces: Uint8Array[] = [];
  bytes = 0;

  /** @param hangUp ends the request's line */
  constructor(
    readonly address: string,
    readonly hangUp: () => void,
  ) {}
}

export class BodyRoom {
  /** The one that came first stands first. */
  private readonly bodies = new Set<SentBody>();
  private bytes = 0;

  add(body: SentBody, piece: Uint8Array): void {
    this.bodies.add(body);
    body.pieces.push(piece);
    body.bytes += piece.length;
    this.bytes += piece.length;
    while (this.bytes > MOST_BYTES) this.endOne();
  }

  remove(body: SentBody): void {
    if (this.bodies.delete(body)) this.bytes -= body.bytes;
  }

  private endOne(): void {
    const filled = new Map<string, { bytes: number; first: SentBody }>();
    for (const body of this.bodies) {
      const [network] = networksOf(body.address);
      const { bytes, first } = filled.get(network) ?? { bytes: 0, first: body };
      filled.set(network, { bytes: bytes + body.bytes, first });
    }
    const [{ first }] = [...filled.values()].sort((a, b) => b.bytes - a.bytes);
    this.remove(first);
    // It may be waiting for its turn, with all that it has sent.
    first.pieces = [];
    first.hangUp();
  }
}
