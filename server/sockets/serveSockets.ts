// Sockets on the API's port. Whatever protects the process is done here once, for every service: who may connect, how
// much is read of each, what waits for those who are behind, and the end of sockets that are silent or do not read.
import type { EventEmitter } from 'node:events';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type { BackEnd } from '../BackEnd';
import { callerAddress } from '../http/callerAddress';
import type { Settings } from '../settings';
import { Allowance } from './Allowance';
import { showOutEnded } from './endedSessions';
import { Inbox } from './Inbox';
import { Outbox } from './Outbox';
import { Punctuality } from './Punctuality';
import type { Conversation, Link, SocketService } from './service';

const MOST = {
  frameBytes: 32 * 1024,
  /** What waits here for one client: in all, and before other players' games may add to it. */
  unreadBytes: 4 * 1024 * 1024,
  unreadOfOthers: 256 * 1024,
  sockets: 10_000,
} as const;
/** Frames that no service reads. A game that is newer than its server may send a few. */
const BROKEN_RATE = { perSecond: 3, burst: 200 } as const;
const TICK_MS = 100;
/** A socket that says nothing from one beat to the next but one is dead, and so is one that talks on but never reads. */
const HEARTBEAT = { everyMs: 10_000, mostMissed: 2, readsWithinMs: 60_000 } as const;

/** Takes the sockets of an HTTP server, and answers the function that ends them all. */
export type ServeSockets = (http: EventEmitter) => () => void;

export function serveSockets(backEnd: BackEnd): ServeSockets {
  return (http) => {
    const sockets = new Sockets(backEnd, [backEnd.parties, backEnd.chat, backEnd.streams, backEnd.relay]);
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

interface Peer {
  missedBeats: number;
  punctuality: Punctuality;
  /** By us: what it still says is not heard. */
  isShownOut: boolean;
}

class Sockets {
  private readonly servers: ReadonlyMap<SocketService, WebSocketServer>;
  private readonly open = new Map<WebSocket, Peer>();
  /** How many are open, by address. */
  private readonly countFrom = new Map<string, number>();
  private readonly outbox = new Outbox();
  private readonly timers = [
    setInterval(() => this.tick(), TICK_MS).unref(),
    setInterval(() => this.beat(), HEARTBEAT.everyMs).unref(),
  ];

  constructor(
    private readonly backEnd: BackEnd,
    private readonly services: readonly SocketService[],
  ) {
    const serverFor = ({ mostFrameBytes: maxPayload = MOST.frameBytes }: SocketService) =>
      // A client that sends many frames in one piece gets no more of them read at once than others do.
      new WebSocketServer({ noServer: true, clientTracking: false, maxPayload, allowSynchronousEvents: false });
    this.servers = new Map(services.map((service) => [service, serverFor(service)]));
  }

  /** Answers whether the request was for one of the services. */
  upgrade(request: IncomingMessage, stream: Duplex, head: Buffer): boolean {
    const address = `ws://localhost${request.url}`;
    const url = URL.canParse(address) && new URL(address);
    const service = url && this.services.find((each) => each.serves(url));
    if (!service) return false;
    const forwarded = request.headers['x-forwarded-for']?.toString();
    const { settings } = this.backEnd;
    const caller = callerAddress(settings, forwarded, request.socket.remoteAddress);
    if (!isOurPage(settings, request)) turnAway(stream, 403);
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
    const { standIns, ofAddress } = this.backEnd.settings;
    return standIns || (this.countFrom.get(address) ?? 0) < ofAddress.sockets;
  }

  private join(socket: WebSocket, stream: Duplex, address: string, connect: (link: Link) => Conversation): void {
    const peer: Peer = { missedBeats: 0, punctuality: new Punctuality(socket), isShownOut: false };
    const inbox = new Inbox(socket, this.backEnd.turns, address);
    const broken = new Allowance(BROKEN_RATE);
    const conversation = connect({
      address,
      send: (text, spare) => {
        const unread = socket.bufferedAmount;
        if (spare === 'passing' && peer.punctuality.isLate(performance.now())) return;
        if (spare === 'other' && unread > MOST.unreadOfOthers) return;
        this.outbox.hold(stream);
        if (unread > MOST.unreadBytes) socket.terminate();
        else socket.send(text);
      },
      close(code) {
        peer.isShownOut = true;
        socket.close(code);
      },
      unread: () => socket.bufferedAmount,
    });
    const count = ({ length }: Buffer) => {
      peer.missedBeats = 0;
      inbox.count(length);
    };
    this.open.set(socket, peer);
    this.countFrom.set(address, (this.countFrom.get(address) ?? 0) + 1);
    socket.on('ping', count).on('pong', count);
    socket.on('message', (data: Buffer, isBinary) => {
      count(data);
      const hear = async () => {
        if (peer.isShownOut) return;
        const isFrame = !isBinary && (await conversation.hear(data.toString()));
        if (!isFrame && !broken.take(performance.now())) socket.terminate();
      };
      inbox.add(() => guarded(hear));
    });
    socket.on('error', () => socket.terminate());
    socket.on('close', () => {
      this.open.delete(socket);
      const left = (this.countFrom.get(address) ?? 0) - 1;
      if (left > 0) this.countFrom.set(address, left);
      else this.countFrom.delete(address);
      // After all that was sent before.
      inbox.add(() => guarded(() => conversation.closed()));
    });
  }

  private tick(): void {
    void guarded(() => showOutEnded(this.backEnd, this.services));
    for (const service of this.services) void guarded(() => service.tick());
  }

  private beat(): void {
    const now = performance.now();
    for (const [socket, peer] of this.open) {
      const isDeaf = peer.punctuality.waitedMs(now) > HEARTBEAT.readsWithinMs;
      if (isDeaf || peer.missedBeats++ >= HEARTBEAT.mostMissed) socket.terminate();
      else peer.punctuality.ask(now);
    }
  }
}
