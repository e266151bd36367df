/**
 * One channel of the chat, on a socket of its own, which is open while its owner wants it. What it hears it passes on;
 * only the terms are asked for here, since any channel may demand them.
 */
import type { RawRecord } from '@/base/fields';
import { PatientSocket } from '@/base/PatientSocket';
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

const RETRY = { ms: [1500, 4000, 8000, 15_000, 30_000], spread: 0.25 } as const;

export class ChatConn {
  /** The server has said hello, and takes what is sent. */
  on = false;
  private readonly line = new PatientSocket<ChatClientFrame>();
  /** The server refuses this channel: no further try until `reset`. */
  private denied = false;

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
    if (this.denied || !this.host.token()) return;
    this.line.open({
      address: `${relayBase()}/chat?c=${encodeURIComponent(this.ch)}`,
      retry: RETRY,
      hello: () => ({ t: 'auth', token: this.host.token(), ...(this.peer && { w: this.peer }), tv: 1 }),
      hear: (frame) => this.hear(trServerPayload(frame)),
      lost: () => (this.denied ? this.stop() : this.setOn(false)),
    });
  }

  stop(): void {
    this.line.close();
    this.setOn(false);
  }

  reset(): void {
    this.denied = false;
    this.line.losses = 0;
    this.stop();
  }

  /** Answers whether it went out. */
  send(frame: ChatClientFrame): boolean {
    return this.on && this.line.send(frame);
  }

  private setOn(on: boolean): void {
    if (on === this.on) return;
    this.on = on;
    this.host.onEvent({ t: 'state', on });
  }

  private hear(raw: RawRecord): void {
    const frame = readChatFrame(raw);
    if (!frame) return;
    if (frame.t === 'hello') {
      this.line.losses = 0;
      this.setOn(true);
    } else if (frame.t === 'denied') this.denied = true;
    else if (frame.t === 'err' && frame.terms) void this.agreeToTerms();
    this.host.onEvent(frame);
  }

  private async agreeToTerms(): Promise<void> {
    if (await this.host.askTerms()) this.send({ t: 'reauth' });
  }
}
