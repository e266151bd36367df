// Players who drive, in a process of their own. It is started with the server's address, and told over the channel to
// the bench what to do.
import { WebSocket } from 'ws';
import { stampOf } from '@/online/relay/link/MpClock';
import type { ClientFrame } from '../../server/online/frames/clientFrames';
import type { ServerFrame } from '../../server/online/frames/serverFrames';
import { serveTasks } from './CrowdProcess';
import { percentile } from './figure';

/** What the bench asks for, and the answers. */
export type CrowdWork = {
  /** That many more players drive until the end: in free roam, or in races of so many. */
  join(visit: { players: number; raceOf?: number }): Promise<void>;
  /** Of the states since the last time: how late 99 % of them were at most, in ms, how many came and how many did not. */
  tally(_: null): Promise<{ lateMs: number; came: number; lost: number }>;
  /** Players who come and go again at once. */
  visit(players: number): Promise<void>;
};

/** As the game does in a room of more than eight. */
const STATE_EVERY_MS = 100;
const DRIVER_STATE_EVERY_MS = 125;
const AT_ONCE = 20;
const [url] = process.argv.slice(2);

let lateness: number[] = [];
let lost = 0;

const relayNow = () => performance.timeOrigin + performance.now();
const STAMPS = { perMs: 10, count: 2 ** 20 } as const;

/** Each car counts its states in metres, so whoever is told can tell when one is missing. It finishes no race in time. */
class Player {
  private readonly socket = new WebSocket(`${url.replace('http', 'ws')}/?m=free&s=8`);
  private readonly lastOf = new Map<number, number>();
  private readonly timers: NodeJS.Timeout[] = [];
  private count = 0;

  constructor(private readonly raceOf = 0) {}

  /** Answers once the player is on the road. */
  enter(): Promise<void> {
    return new Promise((resolve, reject) => {
      this.socket.on('error', reject);
      const place =
        this.raceOf > 0 ? ({ mode: 'finish', size: this.raceOf } as const) : ({ mode: 'free', size: 8 } as const);
      this.socket.on('open', () => this.send({ t: 'queue', ...place, fx: 1, bm: 3, tk: 1 }));
      this.socket.on('message', (data) => {
        const frame: ServerFrame = JSON.parse(data.toString());
        if (frame.t === 'state') this.note(frame);
        else if (frame.t === 'match') resolve();
        else if (frame.t === 'leave') this.lastOf.delete(frame.id);
        else if (frame.t === 'bot' && frame.on) for (const { id } of frame.bots) this.driveBot(id);
      });
    });
  }

  drive(): void {
    const car = { x: 1.8, v: 52.35, b: false, st: 'run', f: false, hc: 0, a: 7, l: 20 } as const;
    const step = () => this.send({ t: 'state', d: ++this.count, ...car, k: stampOf(relayNow()) });
    this.timers.push(setInterval(step, STATE_EVERY_MS));
  }

  leave(): void {
    for (const timer of this.timers) clearInterval(timer);
    this.socket.close();
  }

  private driveBot(id: number): void {
    const step = () => this.send({ t: 'botState', id, d: this.count, x: 0, v: 50, b: false, st: 'run' });
    this.timers.push(setInterval(step, DRIVER_STATE_EVERY_MS));
  }

  private note({ id, d, k }: ServerFrame<'state'>): void {
    // The room's drivers have no stamps.
    if (k === undefined) return;
    lateness.push(((stampOf(relayNow()) - k + STAMPS.count) % STAMPS.count) / STAMPS.perMs);
    lost += d - (this.lastOf.get(id) ?? d - 1) - 1;
    this.lastOf.set(id, d);
  }

  private send(frame: ClientFrame): void {
    this.socket.send(JSON.stringify(frame));
  }
}

serveTasks({
  async join({ players, raceOf = 0 }) {
    const joined: Player[] = [];
    // A race starts once it is full.
    while (joined.length < players) {
      const together = Array.from({ length: Math.max(1, raceOf) }, () => new Player(raceOf));
      await Promise.all(together.map((player) => player.enter()));
      joined.push(...together);
    }
    // Their clocks do not beat together.
    for (const player of joined) setTimeout(() => player.drive(), Math.random() * STATE_EVERY_MS);
  },

  async tally() {
    const result = { lateMs: percentile(lateness, 0.99), came: lateness.length, lost };
    lateness = [];
    lost = 0;
    return result;
  },

  async visit(players) {
    for (let count = 0; count < players; count += AT_ONCE) {
      const visitors = Array.from({ length: AT_ONCE }, () => new Player());
      await Promise.all(visitors.map((visitor) => visitor.enter()));
      for (const visitor of visitors) visitor.leave();
    }
  },
} satisfies CrowdWork);
