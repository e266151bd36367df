// The drivers of the benchmark of tournaments and the meet, in a process of their own.
import { WebSocket } from 'ws';
import type { ClientFrame } from '../../server/online/frames/clientFrames';
import type { ServerFrame } from '../../server/online/frames/serverFrames';
import { serveTasks } from './CrowdProcess';
import { percentile } from './figure';

export type HallWork = {
  /** All of them join a tournament's room (`/torneio?id=1`), or one of the meet, where they drive heat after heat. */
  join(visit: { path: string; tokens: string[] }): Promise<void>;
  /** Everybody on the road crashes. */
  crash(_: null): Promise<void>;
  /** Since the last time: the slowest answer to 99 % of the pings in ms, and how many there were; heats begun, and results told. */
  tally(_: null): Promise<{ pingMs: number; pings: number; heats: number; results: number }>;
};

const EVERY_MS = { state: 100, ping: 1000 } as const;
const PACE = { slowest: 45, step: 0.1 } as const;
const UNREAD = /^\{"t":"(gs|standings|tn)"/;
const [url] = process.argv.slice(2);

let pings: number[] = [];
let heats = 0;
let results = 0;
const drivers: Driver[] = [];

class Driver {
  private readonly socket: WebSocket;
  private readonly speed = PACE.slowest + drivers.length * PACE.step;
  /** When the race starts, and where it ends; 0 for no line. */
  private race: { goAt: number; goal: number } | null = null;

  constructor(
    path: string,
    private readonly greeting: ClientFrame,
  ) {
    this.socket = new WebSocket(url.replace('http', 'ws') + path);
    this.socket.on('message', (data) => {
      const text = data.toString();
      // Two hundred games in one process have no time to read it all.
      if (!UNREAD.test(text)) this.hear(JSON.parse(text));
    });
  }

  /** Answers once the room has let the driver in. */
  enter(): Promise<void> {
    return new Promise((resolve, reject) => {
      this.socket.on('error', reject);
      this.socket.on('open', () => this.send(this.greeting));
      this.socket.once('message', () => resolve());
      setInterval(() => this.step(), EVERY_MS.state);
      setInterval(() => this.send({ t: 'ping', c: performance.now() }), EVERY_MS.ping);
    });
  }

  crash(): void {
    if (this.race) this.end('crash');
  }

  private hear(frame: ServerFrame): void {
    if (frame.t === 'pong') pings.push(performance.now() - frame.c);
    else if (frame.t === 'match') {
      this.race = { goAt: performance.now() + frame.startIn, goal: frame.goal };
      if (frame.qn) heats++;
    } else if (frame.t === 'qn') this.answer(frame);
  }

  private answer(frame: ServerFrame<'qn'>): void {
    if (frame.ev === 'res') results++;
    else if (frame.ev === 'chamada') this.send({ t: 'qn', act: 'pronto' });
    else if (frame.ev === 'sala' && !frame.prova && !frame.me.racing && !frame.call?.me)
      this.send({ t: 'qn', act: 'fila' });
  }

  private step(): void {
    if (!this.race) return;
    const seconds = (performance.now() - this.race.goAt) / 1000;
    if (seconds <= 0) return;
    const d = seconds * this.speed;
    this.send({ t: 'state', d, x: 1.8, v: this.speed, b: false, st: 'run' });
    if (this.race.goal > 0 && d >= this.race.goal) this.end('finish');
  }

  private end(reason: 'crash' | 'finish'): void {
    const time = (performance.now() - (this.race?.goAt ?? 0)) / 1000;
    this.send({ t: 'done', d: time * this.speed, time, reason });
    this.race = null;
  }

  private send(frame: ClientFrame): void {
    if (this.socket.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(frame));
  }
}

serveTasks({
  async join({ path, tokens }) {
    for (const token of tokens) {
      const driver = new Driver(path, { t: path.startsWith('/quinta') ? 'qn' : 'tn', act: 'join', token });
      drivers.push(driver);
      await driver.enter();
    }
  },

  async crash() {
    for (const driver of drivers) driver.crash();
  },

  async tally() {
    const tally = { pingMs: percentile(pings, 0.99), pings: pings.length, heats, results };
    pings = [];
    return tally;
  },
} satisfies HallWork);
