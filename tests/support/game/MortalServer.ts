// The back end that the headless game asks, and the network between them. It can be killed and started anew.
import type { TestServer } from '../../../server/testing/TestServer';

type Socket = { send(text: string): void; close(code?: number): void };

/** What a socket is told whose server is gone. */
const LOST = 1006;

export class MortalServer {
  private readonly sockets = new Set<Socket>();
  /** What is sent over an earlier one reaches nobody. */
  private network = 0;

  /** @param running null while it is dead */
  constructor(
    public running: TestServer | null,
    private readonly open: () => TestServer,
  ) {}

  readonly answer = async (request: Request): Promise<Response> => {
    const asked = this.running;
    const answer = await asked?.app.fetch(request);
    if (!answer || asked !== this.running) throw new TypeError('Failed to fetch');
    return answer;
  };

  readonly accept = (socket: Socket, url: string) => {
    const asked = this.running;
    if (!asked) return null;
    const { network } = this;
    const isAlive = () => asked === this.running && network === this.network;
    const { relay, parties, chat, streams } = asked.backEnd;
    const service = [chat, parties, streams].find((each) => each.serves(new URL(url))) ?? relay;
    const send = (text: string) => void (isAlive() && socket.send(text));
    const conversation = service.connect({ address: '', ...socket, send }, new URL(url));
    this.sockets.add(socket);
    return {
      hear: (text: string) => void (isAlive() && conversation.hear(text)),
      closed: () => {
        if (this.sockets.delete(socket)) conversation.closed();
      },
    };
  };

  tick(): void {
    const { relay, parties, chat, streams } = this.running?.backEnd ?? {};
    for (const service of [relay, parties, chat, streams]) service?.tick();
  }

  /** As a lost process would: sockets drop, and every request fails until the next `start`. */
  kill(): void {
    this.running?.close();
    this.running = null;
    for (const socket of [...this.sockets]) {
      this.sockets.delete(socket);
      socket.close(LOST);
    }
  }

  start(): void {
    this.running ??= this.open();
  }

  /** As a mobile network may do: whatever is open now carries nothing any more, and neither end is told. */
  swallow(): void {
    this.network++;
  }
}
