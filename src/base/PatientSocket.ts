/**
 * A line to the server that stands for as long as its owner wants it, and comes back after each loss. A mobile network
 * can die without closing its sockets, so the server is asked now and then whether it is there, and without an answer
 * the line counts as lost.
 */
import { asRecord, type RawRecord } from './fields';

const MS = {
  /** From the call to the first word: after a restart thousands wait to be let in, and must not begin anew. */
  letIn: 45_000,
  /** From the last answer, not from the last word: or thousands would ask at once after each line of the chat. */
  betweenQuestions: 25_000,
  /** A server that only stands still for a moment must not lose everybody at once. */
  answer: 20_000,
  /** The device may have slept for hours, or have changed its network. */
  answerToReturned: 6000,
} as const;
const PING = { t: 'ping' } as const;
const CLOSE_CODES = { byChoice: 1000, withoutWord: 1006 } as const;

interface LineOwner<Frame> {
  address: string;
  /** How long each try waits, and by how much by chance: not everybody at once, when the server has restarted. */
  retry: { ms: readonly number[]; spread: number };
  /** Says who is there. The server answers it. */
  hello(): Frame;
  hear(frame: RawRecord): void;
  /** The next try is on its way, unless the owner closes the line. */
  lost(code: number): void;
}

export class PatientSocket<Frame extends object> {
  /** Every handler of a socket that is no longer this one does nothing. */
  socket: WebSocket | null = null;
  /** In a row. The owner sets it back once the server has let it in. */
  losses = 0;
  private owner: LineOwner<Frame> | null = null;
  /** An older server may not know the question, and then its silence says nothing. */
  private isAnswering = false;
  /** Until the next question, the end of patience, or the next try. */
  private timer: ReturnType<typeof setTimeout> | undefined;

  get isWanted(): boolean {
    return this.owner !== null;
  }

  private get isOpen(): boolean {
    return this.socket !== null && this.socket.readyState === this.socket.OPEN;
  }

  /** Unless it is open already, or on its way back. */
  open(owner: LineOwner<Frame>): void {
    if (this.owner) return;
    this.owner = owner;
    addEventListener('online', this.hurry);
    document.addEventListener('visibilitychange', this.hurry);
    this.connect(owner);
  }

  /** The owner hears nothing more. */
  close(reason?: string): void {
    this.owner = null;
    removeEventListener('online', this.hurry);
    document.removeEventListener('visibilitychange', this.hurry);
    this.hangUp(reason);
  }

  /** Answers whether it went out. */
  send(frame: Frame | typeof PING): boolean {
    const { isOpen } = this;
    if (isOpen) this.socket?.send(JSON.stringify(frame));
    return isOpen;
  }

  private connect(owner: LineOwner<Frame>): void {
    this.hangUp();
    let socket: WebSocket;
    try {
      socket = new WebSocket(owner.address);
    } catch {
      this.lose(owner);
      return;
    }
    this.socket = socket;
    this.isAnswering = false;
    this.wait(MS.letIn, () => this.lose(owner));
    socket.onopen = () => {
      if (this.socket !== socket) return;
      this.send(owner.hello());
      this.send(PING);
    };
    socket.onmessage = ({ data }) => {
      if (this.socket === socket) this.hear(owner, data);
    };
    socket.onclose = ({ code }) => {
      if (this.socket === socket) this.lose(owner, code);
    };
  }

  private hear(owner: LineOwner<Frame>, data: unknown): void {
    let frame: RawRecord;
    try {
      frame = asRecord(JSON.parse(String(data)));
    } catch {
      return;
    }
    if (frame.t === 'pong') {
      this.isAnswering = true;
      this.wait(MS.betweenQuestions, () => this.ask(owner, MS.answer));
      return;
    }
    if (!this.isAnswering) clearTimeout(this.timer);
    owner.hear(frame);
  }

  private ask(owner: LineOwner<Frame>, patienceMs: number): void {
    this.send(PING);
    this.wait(patienceMs, () => this.lose(owner));
  }

  private lose(owner: LineOwner<Frame>, code: number = CLOSE_CODES.withoutWord): void {
    const { ms, spread } = owner.retry;
    const waitMs = ms[Math.min(this.losses++, ms.length - 1)];
    this.hangUp();
    this.wait(waitMs * (1 + spread * (2 * Math.random() - 1)), () => this.connect(owner));
    owner.lost(code);
  }

  /** The player is back at the page, or the device has a network again. */
  private readonly hurry = (): void => {
    const { owner } = this;
    if (!owner || document.hidden) return;
    if (!this.isOpen) this.connect(owner);
    else if (this.isAnswering) this.ask(owner, MS.answerToReturned);
  };

  private wait(ms: number, then: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(then, ms);
  }

  private hangUp(reason?: string): void {
    const { socket } = this;
    clearTimeout(this.timer);
    this.socket = null;
    socket?.close(CLOSE_CODES.byChoice, reason);
  }
}
