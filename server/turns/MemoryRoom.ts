// What lies in memory until somebody has read it: a body that is still on its way, or answers and frames for a caller who
// does not take them. All of a kind together have so much room, and whoever stalls in it holds up nobody: once it is full,
// the network that fills most of it loses what it began first.
import { networksOf } from '../http/callerAddress';

const MB = 1024 * 1024;
/** What each piece takes beside its bytes: a body may come letter by letter, and most frames are short. */
const PIECE_BYTES = 400;

/** What one request or one socket has in the room. */
export class Load {
  room = 0;
  readonly network: string;

  /** @param giveUp ends it, and lets go of all that lies there */
  constructor(
    address: string,
    readonly giveUp: () => void,
  ) {
    [this.network] = networksOf(address);
  }
}

interface Share {
  filled: number;
  /** The one that came first stands first. */
  readonly loads: Set<Load>;
}

export class MemoryRoom {
  private readonly shares = new Map<string, Share>();
  private filled = 0;

  constructor(private readonly mostMb = 64) {}

  /** To be told how much there is now, whenever that changes. */
  hold(load: Load, bytes: number, pieces = 1): void {
    const change = (bytes && bytes + pieces * PIECE_BYTES) - load.room;
    if (change === 0) return;
    const share = this.shares.get(load.network) ?? { filled: 0, loads: new Set() };
    load.room += change;
    share.filled += change;
    this.filled += change;
    if (load.room > 0) share.loads.add(load);
    else share.loads.delete(load);
    if (share.loads.size > 0) this.shares.set(load.network, share);
    else this.shares.delete(load.network);
    while (this.filled > this.mostMb * MB) this.endOne();
  }

  private endOne(): void {
    const fullest = [...this.shares.values()].reduce((most, share) => (share.filled > most.filled ? share : most));
    const [first] = fullest.loads;
    this.hold(first, 0);
    first.giveUp();
  }
}
