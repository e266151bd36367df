/**
 * One end of a stream session: it says who it is, and comes back after a lost connection until the server tells it to
 * stay away. The bridge, the overlay and the game each hold one.
 */
import type { RawRecord } from '@/base/fields';
import {
  LAST_CODES,
  readStreamFrame,
  retryDelayMs,
  type StreamClientFrame,
  type StreamRole,
  streamAddress,
} from './streamProtocol';

const CLOSED_BY_US = 1000;

export interface StreamSocketHost {
  /** The server has accepted this end. */
  accepted(frame: RawRecord): void;
  /** Any other frame. */
  heard(frame: RawRecord): void;
  /** The connection is lost, for the `lost`th time in a row, and the next try is on its way. */
  lost(lost: number): void;
  /** The server wants this end no more: one of `LAST_CODES`. */
  dismissed(code: number): void;
}

export class StreamSocket {
  /** Accepted, and not lost since. */
  isOn = false;
  private lost = 0;
  private socket: WebSocket | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** @param server its address for HTTP calls */
  constructor(
    private readonly server: string,
    private readonly sid: string,
    private readonly as: { role: StreamRole; token: string },
    private readonly host: StreamSocketHost,
  ) {
    this.connect();
  }

  /** Only while it is on: what is sent before that may reach nobody. */
  send(frame: StreamClientFrame): void {
    if (this.isOn) this.socket?.send(JSON.stringify(frame));
  }

  /** For good. The host hears nothing more. */
  close(reason?: string): void {
    const { socket } = this;
    clearTimeout(this.timer);
    this.socket = null;
    this.isOn = false;
    socket?.close(CLOSED_BY_US, reason);
  }

  private connect(): void {
    const socket = new WebSocket(streamAddress(this.server, this.sid));
    const ifCurrent =
      <Event>(handle: (event: Event) => void) =>
      (event: Event) => {
        if (socket === this.socket) handle(event);
      };
    this.socket = socket;
    socket.onopen = ifCurrent(() =>
      socket.send(
        JSON.stringify({ t: 'hello', ...this.as, re: this.lost > 0 ? 1 : undefined } satisfies StreamClientFrame),
      ),
    );
    socket.onmessage = ifCurrent(({ data }: MessageEvent) => this.hear(readStreamFrame(data)));
    socket.onclose = ifCurrent(({ code }: CloseEvent) => this.lose(code));
  }

  private hear(frame: RawRecord | null): void {
    if (frame?.t === 'ok') {
      this.lost = 0;
      this.isOn = true;
      this.host.accepted(frame);
    } else if (frame) this.host.heard(frame);
  }

  private lose(code: number): void {
    this.socket = null;
    this.isOn = false;
    if (LAST_CODES[this.as.role].includes(code)) {
      this.host.dismissed(code);
      return;
    }
    this.lost++;
    this.timer = setTimeout(() => this.connect(), retryDelayMs(this.lost));
    this.host.lost(this.lost);
  }
}
