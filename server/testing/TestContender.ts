// A driver of a tournament, for tests and for pictures: in its room, and in every phase on the road, at a steady speed
// until it crashes.
import type { ClientFrame } from '../online/frames/clientFrames';
import type { ServerFrame } from '../online/frames/serverFrames';
import type { Conversation } from '../sockets/service';
import type { TestPlayer, TestServer } from './TestServer';

const STATE_EVERY_MS = 200;

interface Plan {
  /** In m/s. */
  speed: number;
  crashesAtM: number;
}

export class TestContender {
  private readonly conversation: Conversation;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(
    { backEnd }: TestServer,
    player: TestPlayer,
    tournamentId: string,
    private readonly plan: Plan,
  ) {
    const link = { address: '192.0.2.1', send: (text: string) => this.hear(JSON.parse(text)), close() {} };
    this.conversation = backEnd.relay.connect(link, new URL(`http://localhost/torneio?id=${tournamentId}`));
    this.send({ t: 'tn', act: 'join', token: player.token });
  }

  /** Once the server is gone, so is the driver. */
  send(frame: ClientFrame): void {
    this.conversation.hear(JSON.stringify(frame)).catch(() => clearInterval(this.timer));
  }

  private hear(frame: ServerFrame): void {
    if (frame.t === 'match') this.race(performance.now() + frame.startIn);
  }

  private race(goAt: number): void {
    const { speed, crashesAtM } = this.plan;
    clearInterval(this.timer);
    this.timer = setInterval(() => {
      const time = Math.max(0, (performance.now() - goAt) / 1000);
      const d = Math.min(speed * time, crashesAtM);
      const isOut = d === crashesAtM;
      this.send({ t: 'state', d, x: 5 * Math.sin(time / 3 + speed), v: speed, b: false, st: isOut ? 'crash' : 'run' });
      if (!isOut) return;
      clearInterval(this.timer);
      this.send({ t: 'done', d, time, reason: 'crash' });
    }, STATE_EVERY_MS);
  }
}
