// What requests send lies in memory until they are answered, and a body may take minutes to come. All of them together
// have so much room, and whoever stalls in it holds up nobody: once it is full, the network that fills most of it loses
// what it began first.
import { networksOf } from './callerAddress';

const MOST_BYTES = 64 * 1024 * 1024;
/** What each piece takes beside its bytes: a body may come letter by letter. */
const PIECE_BYTES = 400;

export class SentBody {
  pieces: Uint8Array[] = [];
  bytes = 0;

  /** @param hangUp ends the request's line */
  constructor(
    readonly address: string,
    readonly hangUp: () => void,
  ) {}

  get room(): number {
    return this.bytes + this.pieces.length * PIECE_BYTES;
  }
}

export class BodyRoom {
  /** The one that came first stands first. */
  private readonly bodies = new Set<SentBody>();
  private filled = 0;

  add(body: SentBody, piece: Uint8Array): void {
    this.bodies.add(body);
    body.pieces.push(piece);
    body.bytes += piece.length;
    this.filled += piece.length + PIECE_BYTES;
    while (this.filled > MOST_BYTES) this.endOne();
  }

  remove(body: SentBody): void {
    if (this.bodies.delete(body)) this.filled -= body.room;
  }

  private endOne(): void {
    const networks = new Map<string, { room: number; first: SentBody }>();
    for (const body of this.bodies) {
      const [network] = networksOf(body.address);
      const { room, first } = networks.get(network) ?? { room: 0, first: body };
      networks.set(network, { room: room + body.room, first });
    }
    const [{ first }] = [...networks.values()].sort((a, b) => b.room - a.room);
    this.remove(first);
    // It may be waiting for its turn, with all that it has sent.
    first.pieces = [];
    first.hangUp();
  }
}
