/**
 * The bridge's two connections, and the queue between them: the desktop tool on this computer tells what happens in the
 * live, and the server passes it on to the game. It knows nothing of the page but what it tells its view.
 */
import { asRecord } from '@/base/fields';
import { serverNow, setServerClock } from '@/base/serverClock';
import { readSessionJson, removeSessionKey, writeSessionText } from '@/base/storage';
import { StreamSocket } from '@/site/stream/StreamSocket';
import { CLOSE_CODES, SESSION_ID, STREAM_BOUNDS, type StreamEvent } from '@/site/stream/streamProtocol';
import { fromTikfinity } from './tikfinityEvents';

const PAIRING_KEY = 'corvena.ponte';
const QUEUE = { most: 200, flushMs: 100 } as const;
const TOOL_RETRY = { stepMs: 1000, mostMs: 5000 } as const;
const LIVE_MS = 60_000;
const CLOSED_BY_US = { code: 1000, reason: 'ponte fechada' } as const;

const NEW_CODE = ' Gere um código novo no jogo.';
const DISMISSED: ReadonlyMap<number, string> = new Map([
  [CLOSE_CODES.replaced, 'Outra ponte conectou nesta sessão.'],
  [CLOSE_CODES.unpaired, 'Ponte desconectada pelo jogo.'],
]);

export type LampState = '' | 'on' | 'bad' | 'wait';

export interface BridgeView {
  /** One of the two status rows. */
  setSt(row: 'corvena' | 'tikfinity', lamp: LampState, text: string): void;
  /** Something has changed that the banner or the counters tell. */
  refresh(): void;
  logEv(event: StreamEvent): void;
  /** The pairing is over, and this is why. */
  ended(reason: string): void;
}

export class BridgeLink {
  sid = '';
  token = '';
  /** The socket to the game's server. */
  ws: StreamSocket | null = null;
  /** The socket to the program that tells of the live's events. */
  tf: WebSocket | null = null;
  tfOn = false;
  sent = 0;
  /** Messages that are no event of the game's, and events that found the queue full. */
  ignored = 0;
  queue: StreamEvent[] = [];
  stopped = true;
  lastEv = Number.NEGATIVE_INFINITY;
  /** The newest that went out. The line may have been dead by then, and the server counts nothing twice. */
  private told: StreamEvent[] = [];
  private flushT: ReturnType<typeof setTimeout> | undefined;
  private tfTry = 0;
  private tfTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly addresses: { server: string; tikfinity: string },
    private readonly view: BridgeView,
  ) {}

  get wsOn(): boolean {
    return this.ws?.isOn ?? false;
  }

  get isLive(): boolean {
    return Date.now() - this.lastEv < LIVE_MS;
  }

  /** A reload of the tab goes on with the pairing that it had. */
  restore(): void {
    const { sid, token } = asRecord(readSessionJson(PAIRING_KEY));
    const isToken = typeof token === 'string' && token.length <= STREAM_BOUNDS.token;
    if (typeof sid === 'string' && SESSION_ID.test(sid) && isToken) this.start(sid, token);
  }

  start(sid: string, token: string): void {
    this.disconnect();
    this.sid = sid;
    this.token = token;
    this.stopped = false;
    this.told = [];
    this.tfTry = 0;
    writeSessionText(PAIRING_KEY, JSON.stringify({ sid, token }));
    this.connectCorvena();
    this.connectTikfinity();
  }

  stop(reason = 'Desconectado.'): void {
    this.disconnect();
    this.sid = '';
    this.token = '';
    this.queue = [];
    this.stopped = true;
    removeSessionKey(PAIRING_KEY);
    this.view.setSt('corvena', 'bad', 'desconectado');
    this.view.setSt('tikfinity', '', 'esperando');
    this.view.ended(reason);
  }

  push(event: StreamEvent): void {
    this.lastEv = Date.now();
    this.queue.push(event);
    if (this.queue.length > QUEUE.most) {
      this.queue.shift();
      this.ignored++;
    }
    this.flushT ??= setTimeout(() => this.flush(), QUEUE.flushMs);
    this.view.logEv(event);
    this.view.refresh();
  }

  /** While the server is away the events wait. */
  private flush(): void {
    clearTimeout(this.flushT);
    this.flushT = undefined;
    while (this.wsOn && this.queue.length > 0) {
      const list = this.queue.splice(0, STREAM_BOUNDS.eventsInFrame);
      this.ws?.send({ t: 'ev', list });
      this.told = [...this.told, ...list].slice(-QUEUE.most);
      this.sent += list.length;
    }
    this.view.refresh();
  }

  private disconnect(): void {
    const { ws, tf } = this;
    clearTimeout(this.tfTimer);
    this.ws = null;
    this.tf = null;
    this.tfOn = false;
    ws?.close(CLOSED_BY_US.reason);
    tf?.close(CLOSED_BY_US.code, CLOSED_BY_US.reason);
  }

  private connectCorvena(): void {
    const { sid, token } = this;
    this.view.setSt('corvena', 'wait', 'conectando');
    this.ws = new StreamSocket(
      this.addresses.server,
      sid,
      { role: 'bridge', token },
      {
        accepted: ({ now }) => {
          setServerClock(now);
          this.view.setSt('corvena', 'on', `pareado (sessão ...${sid.slice(-4)})`);
          this.ws?.send({ t: 'tf', on: this.tfOn });
          this.sent -= this.told.length;
          this.queue.unshift(...this.told.splice(0));
          this.flush();
        },
        heard: ({ t }) => {
          if (t === 'closed') this.stop('Sessão encerrada no jogo. Gere um código novo para conectar de novo.');
        },
        lost: () => this.view.setSt('corvena', 'wait', 'reconectando'),
        dismissed: (code) => this.stop((DISMISSED.get(code) ?? 'Sessão encerrada ou código inválido.') + NEW_CODE),
      },
    );
  }

  private connectTikfinity(): void {
    this.view.setSt('tikfinity', 'wait', this.tfTry === 0 ? 'conectando' : 'tentando de novo');
    let socket: WebSocket;
    try {
      socket = new WebSocket(this.addresses.tikfinity);
    } catch {
      this.view.setSt('tikfinity', 'bad', 'bloqueado pelo navegador');
      return;
    }
    this.tf = socket;
    socket.onopen = () => {
      if (socket !== this.tf) return;
      this.tfTry = 0;
      this.tfOn = true;
      this.view.setSt('tikfinity', 'on', 'conectado');
      this.ws?.send({ t: 'tf', on: true });
    };
    socket.onmessage = ({ data }) => {
      if (socket === this.tf) this.hearTikfinity(data);
    };
    socket.onclose = () => {
      if (socket === this.tf) this.loseTikfinity();
    };
  }

  private hearTikfinity(data: unknown): void {
    const event = fromTikfinity(typeof data === 'string' ? data : '', serverNow());
    if (event) {
      this.push(event);
      return;
    }
    this.ignored++;
    this.view.refresh();
  }

  private loseTikfinity(): void {
    if (this.tfOn) this.ws?.send({ t: 'tf', on: false });
    this.tf = null;
    this.tfOn = false;
    this.tfTry++;
    this.view.setSt('tikfinity', 'bad', 'não encontrado (o TikFinity está aberto?)');
    const waitMs = Math.min(TOOL_RETRY.mostMs, TOOL_RETRY.stepMs * this.tfTry);
    this.tfTimer = setTimeout(() => this.connectTikfinity(), waitMs);
  }
}
