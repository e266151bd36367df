/** The streamer's session as the game holds it: the right to one, the pairing of the bridge, and the socket between them. */
import type { AccountClient } from '@/account/AccountClient';
import type { ReplyOf } from '@/account/accountUser';
import {
  endStream,
  newPairingCode,
  startFollowerCheck,
  streamerStanding,
  unlinkFollowers,
  unpairBridge,
} from '@/account/api/company/streamer';
import type { RawRecord } from '@/base/fields';
import { httpBase } from '@/shell/buildSettings';
import { StreamSocket } from '@/site/stream/StreamSocket';
import { CLOSE_CODES, PAIRING_CODE_MS, type StreamClientFrame } from '@/site/stream/streamProtocol';
import { readActs, type ViewerAct } from './viewerActs';

type Standing = ReplyOf<'GET /api/streamer'>;
type Shown = Omit<Extract<StreamClientFrame, { t: 'show' }>, 't'>;

/** Who is at the other ends. */
const NOBODY = { bridge: false, tf: false, overlays: 0 } as const;

export interface SessionHost {
  acts(acts: readonly ViewerAct[]): void;
  /** Another live begins. */
  opened(): void;
  /** The socket is on, after whatever time. `goal` is what the overlays show. */
  joined(goal: unknown): void;
}

export class StreamSession {
  standing: Standing | null = null;
  /** Waits to be typed into the bridge. */
  code: string | null = null;
  ends: { bridge: boolean; tf: boolean; overlays: number } = NOBODY;
  /** Another tab of the game has taken over. */
  isElsewhere = false;
  onChange: () => void = () => {};
  private sid: string | null = null;
  private lastSid: string | null = null;
  /** The account's token that the standing was told to. */
  private heldFor: string | null = null;
  private socket: StreamSocket | null = null;
  private codeTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly account: AccountClient,
    private readonly host: SessionHost,
  ) {}

  get isOpen(): boolean {
    return this.sid !== null;
  }

  /** Only what has changed. The server keeps the rest. */
  show(change: Shown): void {
    this.socket?.send({ t: 'show', ...change });
  }

  /** These answer what the server has against it, or the empty text. */
  refresh(): Promise<string> {
    return this.take(streamerStanding(this.account));
  }

  unpair(): Promise<string> {
    return this.take(unpairBridge(this.account));
  }

  end(): Promise<string> {
    return this.take(endStream(this.account));
  }

  unlink(): Promise<string> {
    return this.take(unlinkFollowers(this.account));
  }

  async pair(): Promise<string> {
    const { token } = this.account;
    const reply = await newPairingCode(this.account);
    if (!reply.ok) return reply.error;
    if (token !== this.account.token) return '';
    this.code = reply.code;
    clearTimeout(this.codeTimer);
    this.codeTimer = setTimeout(() => this.dropCode(), PAIRING_CODE_MS);
    this.install(reply);
    return '';
  }

  /** Leaves the game for the page on which the streamer allows it. */
  async check(): Promise<string> {
    const reply = await startFollowerCheck(this.account);
    if (reply.ok) location.assign(reply.url);
    return reply.ok ? '' : reply.error;
  }

  /** Answers whether the player has signed out, or is somebody else by now. What was theirs is gone then. */
  followAccount(): boolean {
    if (!this.standing || this.heldFor === this.account.token) return false;
    this.standing = null;
    this.leave(false);
    return true;
  }

  private async take(request: ReturnType<typeof streamerStanding>): Promise<string> {
    const { token } = this.account;
    const reply = await request;
    if (!reply.ok) return reply.error;
    if (token === this.account.token) this.install(reply);
    return '';
  }

  private install(standing: Standing): void {
    this.standing = standing;
    this.heldFor = this.account.token;
    const sid = standing.session?.sid ?? null;
    if (sid !== this.sid || !this.socket) this.connect(sid);
    this.onChange();
  }

  private connect(sid: string | null): void {
    if (sid !== this.lastSid) this.host.opened();
    this.lastSid = sid;
    this.hangUp();
    const { token } = this.account;
    if (!sid || !token) return;
    this.sid = sid;
    this.socket = new StreamSocket(
      httpBase(),
      sid,
      { role: 'game', token },
      {
        accepted: ({ goal }) => {
          this.host.joined(goal);
          this.onChange();
        },
        heard: (frame) => this.hear(frame),
        lost: () => this.setEnds(NOBODY),
        dismissed: (code) => this.leave(code === CLOSE_CODES.replaced),
      },
    );
  }

  private hear(frame: RawRecord): void {
    if (frame.t === 'ev') this.host.acts(readActs(frame.list));
    else if (frame.t === 'closed') this.leave(false);
    else if (frame.t === 'st') {
      this.setEnds({ bridge: frame.bridge === true, tf: frame.tf === true, overlays: Number(frame.overlays) || 0 });
    }
  }

  private setEnds(ends: StreamSession['ends']): void {
    this.ends = ends;
    if (ends.bridge) this.dropCode();
    else this.onChange();
  }

  /** The code has been used, or leads nowhere any more. */
  private dropCode(): void {
    clearTimeout(this.codeTimer);
    this.code = null;
    this.onChange();
  }

  private leave(isElsewhere: boolean): void {
    this.hangUp();
    this.isElsewhere = isElsewhere;
    if (isElsewhere) {
      this.onChange();
      return;
    }
    if (this.standing) this.standing = { ...this.standing, session: null };
    // It would pair with the session that has ended.
    this.dropCode();
  }

  private hangUp(): void {
    this.socket?.close();
    this.socket = this.sid = null;
    this.ends = NOBODY;
    this.isElsewhere = false;
  }
}
