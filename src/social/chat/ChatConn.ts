/**
 * One channel of the chat, on a socket of its own. It is open while its owner wants it, stays alive, and comes back
 * after a loss. What it hears it passes on; only the terms are asked for here, since any channel may demand them.
 */
import { asRecord, type RawRecord } from '@/base/fields';
import { relayBase } from '@/shell/buildSettings';
import { trServerPayload } from '@/shell/text/serverTexts';
import type { ChatClientFrame } from '../../../server/social/chat/chatFrames';
import { type ChatFrame, readChatFrame } from './chatReader';

/** What the server says, and whether the connection stands. */
export type ChatEvent = ChatFrame | { t: 'state'; on: boolean };

export interface ChatHost {
  /** The session's token as it is now; empty for a guest. */
  token(): string;
  onEvent(event: ChatEvent): void;
  /** Answers whether the terms are accepted. */
  askTerms(): Promise<boolean>;
}

const PING_EVERY_MS = 25_000;
/** How long each try waits, and by how much by chance: not everybody at once, when the server has restarted. */
const RETRY = { ms: [1500, 4000, 8000, 15_000, 30_000], spread: 0.25 } as const;
const CLOSED_BY_CHOICE = 1000;

export class ChatConn {
  /** The server has said hello, and takes what is sent. */
  on = false;
  private ws: WebSocket | null = null;
  private wanted = false;
  /** The server refuses this channel: no further try until `reset`. */
  private denied = false;
  /** Since the last hello. */
  private tries = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private ping: ReturnType<typeof setInterval> | undefined;

  constructor(
    readonly ch: string,
    private readonly host: ChatHost,
    /** The friend, in a conversation. */
    private readonly peer = '',
  ) {}

  get isDenied(): boolean {
    return this.denied;
  }

  start(): void {
    this.wanted = true;
    if (this.retry === undefined) this.open();
  }

  stop(): void {
    const { ws } = this;
    this.wanted = false;
    clearTimeout(this.retry);
    this.retry = undefined;
    this.letGo();
    ws?.close(CLOSED_BY_CHOICE);
  }

  reset(): void {
    this.denied = false;
    this.tries = 0;
    this.stop();
  }

  /** Answers whether it went out. */
  send(frame: ChatClientFrame): boolean {
    const { ws, on } = this;
    if (!on || !ws || ws.readyState !== ws.OPEN) return false;
    ws.send(JSON.stringify(frame));
    return true;
  }

  private open(): void {
    const token = this.host.token();
    if (!token || !this.wanted || this.ws || this.denied) return;
    let ws: WebSocket;
    try {
      ws = new WebSocket(`${relayBase()}/chat?c=${encodeURIComponent(this.ch)}`);
    } catch {
      this.tryLater();
      return;
    }
    this.ws = ws;
    ws.onopen = () => {
      if (this.ws !== ws) return;
      const who = { t: 'auth', token, ...(this.peer && { w: this.peer }), tv: 1 } satisfies ChatClientFrame;
      ws.send(JSON.stringify(who));
      this.ping = setInterval(() => ws.send('{"t":"ping"}'), PING_EVERY_MS);
    };
    ws.onmessage = ({ data }) => {
      if (this.ws === ws && typeof data === 'string') this.hear(data);
    };
    ws.onclose = () => {
      if (this.ws !== ws) return;
      this.letGo();
      if (this.wanted && !this.denied) this.tryLater();
    };
  }

  private letGo(): void {
    clearInterval(this.ping);
    this.ws = null;
    this.setOn(false);
  }

  private tryLater(): void {
    const { ms, spread } = RETRY;
    const waitMs = ms[Math.min(this.tries++, ms.length - 1)];
    this.retry = setTimeout(
      () => {
        this.retry = undefined;
        this.open();
      },
      waitMs * (1 + spread * (2 * Math.random() - 1)),
    );
  }

  private setOn(on: boolean): void {
    if (on === this.on) return;
    this.on = on;
    this.host.onEvent({ t: 'state', on });
  }

  private hear(text: string): void {
    let raw: RawRecord;
    try {
      raw = trServerPayload(asRecord(JSON.parse(text)));
    } catch {
      return;
    }
    const frame = readChatFrame(raw);
    if (!frame) return;
    if (frame.t === 'hello') {
      this.tries = 0;
      this.setOn(true);
    } else if (frame.t === 'denied') this.denied = true;
    else if (frame.t === 'err' && frame.terms) void this.agreeToTerms();
    this.host.onEvent(frame);
  }

  private async agreeToTerms(): Promise<void> {
    if (await this.host.askTerms()) this.send({ t: 'reauth' });
  }
}
