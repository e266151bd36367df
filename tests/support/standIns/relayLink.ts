/** A make-believe network for the relay client, on fake time: sockets that deliver in order, late, or not at all. */
import { vi } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { type Entrant, MpClient } from '@/online/relay/MpClient';
import type { RelayEvents } from '@/online/relay/relayEvents';
import { queue } from '@/online/relay/requests';

/** The far end of one socket. */
interface FarEnd {
  hear(text: string): void;
  closed(): void;
}

interface Network {
  /** One way, drawn for each frame. */
  delayMs(): number;
  /** Null refuses the connection. */
  accept(socket: { send(text: string): void; close(code?: number): void }, url: string): FarEnd | null;
}

/** Every `WebSocket` made from now on goes through this network. */
export function installNetwork(network: Network): void {
  /** One direction. As on TCP, a frame that is held up holds up those behind it. */
  const lane = () => {
    let freeAt = 0;
    return (deliver: () => void): void => {
      freeAt = Math.max(freeAt, performance.now() + Math.round(network.delayMs()));
      setTimeout(deliver, freeAt - performance.now());
    };
  };

  class LinkedSocket {
    readonly OPEN = 1;
    readyState = 0;
    onopen?: () => void;
    onclose?: (event: { code: number }) => void;
    onmessage?: (event: { data: string }) => void;
    private readonly up = lane();
    private readonly down = lane();
    private farEnd: FarEnd | null = null;

    constructor(url: string) {
      this.up(() => {
        const send = (data: string) => this.down(() => this.readyState === this.OPEN && this.onmessage?.({ data }));
        this.farEnd = network.accept({ send, close: (code) => this.down(() => this.close(code)) }, url);
        this.down(() => (this.farEnd ? this.open() : this.close()));
      });
    }

    send(text: string): void {
      this.up(() => this.farEnd?.hear(text));
    }

    close(code = 1000): void {
      if (this.readyState > this.OPEN) return;
      this.readyState = 3;
      this.up(() => this.farEnd?.closed());
      setTimeout(() => this.onclose?.({ code }));
    }

    private open(): void {
      if (this.readyState > this.OPEN) return;
      this.readyState = this.OPEN;
      this.onopen?.();
    }
  }
  vi.stubGlobal('WebSocket', LinkedSocket);
}

export const guest = (name: string): Entrant => ({ name, look: LOOK_DEFAULTS, token: null });

/** A client, and a list of all that it has told the game, as `[event, ...arguments]`. */
export function recordedClient() {
  const mp = new MpClient();
  const told: [keyof RelayEvents, ...unknown[]][] = [];
  const record = (events: Partial<RelayEvents>, event: keyof RelayEvents) =>
    events[event] ?? ((...values: unknown[]) => void told.push([event, ...values]));
  return { mp: Object.assign(mp, { events: new Proxy(mp.events, { get: record }) }), told };
}

/** A client on a relay that the test speaks for. */
export function scripted() {
  const { mp, told } = recordedClient();
  const sent: Record<string, unknown>[] = [];
  const attempts: { url: string; at: number }[] = [];
  const relay = { isUp: true, delayMs: 0, send(_text: string) {}, close(_code?: number) {} };
  installNetwork({
    delayMs: () => relay.delayMs,
    accept(socket, url) {
      attempts.push({ url, at: performance.now() });
      Object.assign(relay, socket);
      const hear = (text: string) => void (text.includes('"ping"') || sent.push(JSON.parse(text)));
      return relay.isUp ? { hear, closed() {} } : null;
    },
  });
  const pass = (ms = 10) => void vi.advanceTimersByTime(ms);
  const say = (frame: object) => {
    relay.send(JSON.stringify(frame));
    pass();
  };
  /** Asks for a place, and is given this answer. */
  const enter = (answer?: object) => {
    queue(mp, guest('Ana'), { mode: 'finish', size: 2 });
    pass();
    if (answer) say(answer);
    told.length = sent.length = 0;
  };
  return { mp, told, sent, attempts, relay, pass, say, enter };
}
