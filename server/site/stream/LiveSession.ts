// A session while somebody is connected to it: the bridge brings what viewers do, the game hears each thing once, and the
// overlays show what became of it.
import {
  CLOSE_CODES,
  type OverlayAlert,
  type OverlayState,
  STREAK_SHOWN_MS,
  type StreamClientFrame,
  type StreamEvent,
  type StreamRole,
  type StreamServerFrame,
  streakTier,
  viewerLabel,
} from '@/site/stream/streamProtocol';
import type { Link } from '../../sockets/service';
import { MINUTE_MS } from '../../time/calendar';
import { StreamTally, type TallySnapshot } from './StreamTally';

/** What a bridge has held back for longer is no longer part of the live. */
const STALE_MS = 10 * MINUTE_MS;
const KEPT_ALERTS = 10;
const SHORTEST_STREAK = 2;
/** One in each scene of the streamer's program. All are sent every change. */
const MOST_OVERLAYS = 32;

type Hello = Extract<StreamClientFrame, { t: 'hello' }>;
type Shown = Extract<StreamClientFrame, { t: 'show' }>;

export class StreamPeer {
  role: StreamRole | null = null;
  session: LiveSession | null = null;
  /** What it has proved its role by. */
  token = '';

  constructor(
    readonly link: Link,
    readonly sid: string,
    readonly since: number,
  ) {}

  send(frame: StreamServerFrame): void {
    this.link.send(JSON.stringify(frame));
  }
}

export class LiveSession {
  /** The tally has changed since it was last stored. */
  isUnsaved = false;
  private readonly tally: StreamTally;
  private readonly overlays = new Set<StreamPeer>();
  private bridge: StreamPeer | null = null;
  private game: StreamPeer | null = null;
  /** The bridge hears the live. */
  private hearsLive = false;
  private readonly picture: OverlayState & { alerts: OverlayAlert[] };
  private isPictureNew = false;
  private lastAlert = 0;
  private streakEndsAt = 0;

  constructor(snapshot: TallySnapshot | null) {
    this.tally = new StreamTally(snapshot ?? undefined);
    this.picture = { goal: snapshot?.goal ?? null, top: this.tally.top(), streak: null, alerts: [], paused: false };
  }

  get links(): Link[] {
    return this.peers.map(({ link }) => link);
  }

  get isEmpty(): boolean {
    return this.peers.length === 0;
  }

  /** An overlay that was left open somewhere keeps no session alive. */
  get isInUse(): boolean {
    return this.bridge !== null || this.game !== null;
  }

  private get peers(): StreamPeer[] {
    return [this.bridge, this.game, ...this.overlays].filter((peer) => peer !== null);
  }

  snapshot(): TallySnapshot {
    return { ...this.tally.snapshot(), goal: this.picture.goal };
  }

  /** There is one bridge and one game: a newer one takes over, unless it is another device's that has only woken up. */
  admit(peer: StreamPeer, { role, re }: Pick<Hello, 'role' | 're'>, now: number): void {
    if (role === 'game' && re && this.game && this.game.token !== peer.token) {
      peer.link.close(CLOSE_CODES.replaced);
      return;
    }
    if (role === 'overlay' && this.overlays.size >= MOST_OVERLAYS) {
      peer.link.close(CLOSE_CODES.refused);
      return;
    }
    peer.role = role;
    peer.session = this;
    peer.send({ t: 'ok', now, ...(role === 'game' && { goal: this.picture.goal }) });
    if (role === 'overlay') {
      this.overlays.add(peer);
      peer.send({ t: 'ov', d: this.picture });
    } else {
      const before = this[role];
      this[role] = peer;
      before?.link.close(CLOSE_CODES.replaced);
    }
    this.tellGame();
  }

  lose(peer: StreamPeer): void {
    this.overlays.delete(peer);
    if (peer === this.game) {
      this.game = null;
      this.show({ t: 'show', paused: false });
    }
    if (peer === this.bridge) {
      this.bridge = null;
      this.hearsLive = false;
    }
    this.tellGame();
  }

  /** Answers whether it was for this peer to say. */
  hear(peer: StreamPeer, frame: StreamClientFrame, now: number): boolean {
    if (peer === this.bridge && frame.t === 'ev') this.count(frame.list, now);
    else if (peer === this.bridge && frame.t === 'tf') {
      this.hearsLive = frame.on;
      this.tellGame();
    } else if (peer === this.game && frame.t === 'show') this.show(frame);
    else return false;
    return true;
  }

  tick(now: number): void {
    if (this.picture.streak && now >= this.streakEndsAt) {
      this.picture.streak = null;
      this.isPictureNew = true;
    }
    if (!this.isPictureNew) return;
    this.isPictureNew = false;
    for (const overlay of this.overlays) overlay.send({ t: 'ov', d: this.picture });
  }

  unpair(): void {
    this.bridge?.link.close(CLOSE_CODES.unpaired);
  }

  end(): void {
    for (const peer of this.peers) {
      if (peer.role !== 'overlay') peer.send({ t: 'closed' });
      peer.link.close(CLOSE_CODES.ended);
    }
  }

  /** The streamer may have been signed out meanwhile. */
  reviewGame(isSignedIn: (token: string) => boolean): void {
    if (this.game && !isSignedIn(this.game.token)) this.game.link.close(CLOSE_CODES.refused);
  }

  private count(events: readonly StreamEvent[], now: number): void {
    const list = events
      .filter(({ at }) => now - at < STALE_MS)
      .map((event) => this.tally.count(event))
      .filter((event) => event !== null);
    if (list.length === 0) return;
    this.game?.send({ t: 'ev', list });
    for (const { user, streak } of list) {
      if (streak < SHORTEST_STREAK) continue;
      this.picture.streak = { who: viewerLabel(user), n: streak, tier: streakTier(streak) };
      this.streakEndsAt = now + STREAK_SHOWN_MS;
    }
    this.picture.top = this.tally.top();
    this.isPictureNew = this.isUnsaved = true;
  }

  private show({ goal, paused, alerts = [] }: Shown): void {
    if (goal !== undefined) {
      this.picture.goal = goal;
      this.isUnsaved = true;
    }
    if (paused !== undefined) this.picture.paused = paused;
    const numbered = alerts.map((alert) => ({ ...alert, k: ++this.lastAlert }));
    this.picture.alerts = [...this.picture.alerts, ...numbered].slice(-KEPT_ALERTS);
    this.isPictureNew = true;
  }

  private tellGame(): void {
    this.game?.send({ t: 'st', bridge: this.bridge !== null, tf: this.hearsLive, overlays: this.overlays.size });
  }
}
