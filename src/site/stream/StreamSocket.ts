/**
 * One end of a stream session: it says who it is, and comes back after a lost connection until the server tells it to
 * stay away. The bridge, the overlay and the game each hold one.
 */
import type { RawRecord } from '@/base/fields';
import { PatientSocket } from '@/base/PatientSocket';
import { LAST_CODES, type StreamClientFrame, type StreamRole, streamAddress } from './streamProtocol';

const RETRY = { ms: [2000, 4000, 8000, 15_000], spread: 0 } as const;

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
  private readonly line = new PatientSocket<StreamClientFrame>();

  /** @param server its address for HTTP calls */
  constructor(
    server: string,
    sid: string,
    private readonly as: { role: StreamRole; token: string },
    private readonly host: StreamSocketHost,
  ) {
    this.line.open({
      address: streamAddress(server, sid),
      retry: RETRY,
      hello: () => ({ t: 'hello', ...as, re: this.line.losses > 0 ? 1 : undefined }),
      hear: (frame) => this.hear(frame),
      lost: (code) => this.lose(code),
    });
  }

  /** Only while it is on: what is sent before that may reach nobody. */
  send(frame: StreamClientFrame): void {
    if (this.isOn) this.line.send(frame);
  }

  /** For good. The host hears nothing more. */
  close(reason?: string): void {
    this.isOn = false;
    this.line.close(reason);
  }

  private hear(frame: RawRecord): void {
    if (frame.t === 'ok') {
      this.line.losses = 0;
      this.isOn = true;
      this.host.accepted(frame);
    } else this.host.heard(frame);
  }

  private lose(code: number): void {
    this.isOn = false;
    if (LAST_CODES[this.as.role].includes(code)) {
      this.close();
      this.host.dismissed(code);
    } else this.host.lost(this.line.losses);
  }
}
