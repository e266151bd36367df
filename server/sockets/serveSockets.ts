// Sockets on the API's port. Whatever protects the process is done here once, for every service: who may connect, how
// large and how many frames may be, and the end of sockets that have gone silent or do not read.
import type { EventEmitter } from 'node:events';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type { BackEnd } from '../BackEnd';
import { callerAddress } from '../http/callerAddress';
import type { Settings } from '../settings';
import { Allowance } from './Allowance';
import { Outbox } from './Outbox';
import type { Conversation, Link, SocketService } from './service';

const MOST = { frameBytes: 32 * 1024, unreadBytes: 1024 * 1024, sockets: 10_000, socketsOfAddress: 64 } as const;
/** A player who also drives a room's two drivers sends about fifty a second. */
const FRAME_RATE = { perSecond: 120, burst: 1500 } as const;
/** Frames that no service reads. A game that is newer than its server may send a few. */
const BROKEN_RATE = { perSecond: 3, burst: 200 } as const;
const TICK_MS = 100;
/** A socket that says nothing from one beat to the next but one is dead. */
const HEARTBEAT = { everyMs: 10_000, mostMissed: 2 } as const;

/** Takes the sockets of an HTTP server, and answers the function that ends them all. */
export type ServeSockets = (http: EventEmitter) => () => void;

export function serveSockets(backEnd: BackEnd): ServeSockets {
  return (http) => {
    const sockets = new Sockets(backEnd.settings, [backEnd.parties, backEnd.chat, backEnd.streams, backEnd.relay]);
    http.on('upgrade', (request: IncomingMessage, stream: Duplex, head: Buffer) => {
      stream.on('error', () => stream.destroy());
      // In development the bundler listens too, for a socket of its own.
      if (!sockets.upgrade(request, stream, head) && http.listenerCount('upgrade') === 1) turnAway(stream, 404);
    });
    const stop = () => sockets.stop();
    http.once('close', stop);
    return stop;
  };
}

function turnAway(stream: Duplex, status: number): void {
  stream.end(`HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`, () => stream.destroy());
}

/** A browser always tells which page asks; a program that tells none borrows nobody's browser. */
function isOurPage({ pageOrigins }: Settings, { headers: { origin, host } }: IncomingMessage): boolean {
  return (
    origin === undefined || pageOrigins.includes(origin) || (URL.canParse(origin) && new URL(origin).host === host)
  );
}

/** A fault in one room or frame must not take the other races with it. */
async function guarded(work: () => unknown): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.error(error);
  }
}

class Sockets {
  private readonly servers: ReadonlyMap<SocketService, WebSocketServer>;
  private readonly open = new Map<WebSocket, { address: string; missedBeats: number }>();
  private readonly outbox = new Outbox();
  private readonly timers = [
    setInterval(() => this.tick(), TICK_MS).unref(),
    setInterval(() => this.beat(), HEARTBEAT.everyMs).unref(),
  ];

  constructor(
    private readonly settings: Settings,
    private readonly services: readonly SocketService[],
  ) {
    const serverFor = ({ mostFrameBytes: maxPayload = MOST.frameBytes }: SocketService) =>
      new WebSocketServer({ noServer: true, clientTracking: false, maxPayload });
    this.servers = new Map(services.map((service) => [service, serverFor(service)]));
  }

  /** Answers whether the request was for one of the services. */
  upgrade(request: IncomingMessage, stream: Duplex, head: Buffer): boolean {
    const address = `ws://localhost${request.url}`;
    const url = URL.canParse(address) && new URL(address);
    const service = url && this.services.find((each) => each.serves(url));
    if (!service) return false;
    const forwarded = request.headers['x-forwarded-for']?.toString();
    const caller = callerAddress(this.settings, forwarded, request.socket.remoteAddress);
    if (!isOurPage(this.settings, request)) turnAway(stream, 403);
    else if (!this.hasRoomFor(caller)) turnAway(stream, 429);
    else
      this.servers.get(service)?.handleUpgrade(request, stream, head, (socket) => {
        this.join(socket, stream, caller, (link) => service.connect(link, url));
      });
    return true;
  }

  stop(): void {
    for (const timer of this.timers) clearInterval(timer);
    for (const socket of this.open.keys()) socket.terminate();
  }

  private hasRoomFor(address: string): boolean {
    if (this.open.size >= MOST.sockets) return false;
    const fromThere = [...this.open.values()].filter((peer) => peer.address === address);
    return this.settings.standIns || fromThere.length < MOST.socketsOfAddress;
  }

  private join(socket: WebSocket, stream: Duplex, address: string, connect: (link: Link) => Conversation): void {
    const peer = { address, missedBeats: 0 };
    const allowance = new Allowance(FRAME_RATE);
    const broken = new Allowance(BROKEN_RATE);
    const conversation = connect({
      address,
      send: (text) => {
        this.outbox.hold(stream);
        if (socket.bufferedAmount > MOST.unreadBytes) socket.terminate();
        else socket.send(text);
      },
      close: (code) => socket.close(code),
      unread: () => socket.bufferedAmount,
    });
    const admit = () => {
      peer.missedBeats = 0;
      if (!allowance.take(performance.now())) socket.terminate();
      return socket.readyState === socket.OPEN;
    };
    this.open.set(socket, peer);
    socket.on('ping', admit).on('pong', admit);
    socket.on('message', (data, isBinary) => {
      if (!admit()) return;
      void guarded(async () => {
        const isFrame = !isBinary && (await conversation.hear(data.toString()));
        if (!isFrame && !broken.take(performance.now())) socket.terminate();
      });
    });
    socket.on('error', () => socket.terminate());
    socket.on('close', () => {
      this.open.delete(socket);
      void guarded(() => conversation.closed());
    });
  }

  private tick(): void {
    for (const service of this.services) void guarded(() => service.tick());
  }

  private beat(): void {
    for (const [socket, peer] of this.open) {
      if (peer.missedBeats++ >= HEARTBEAT.mostMissed) socket.terminate();
      else socket.ping();
    }
  }
}
