// The sockets of live streams. Whoever connects first proves which end of which session it is: a token opens one role
// only, and a session only for the streamer who opened it.
import { CLOSE_CODES, SESSION_ID, type StreamClientFrame, type StreamRole } from '@/site/stream/streamProtocol';
import { accountOfToken } from '../../online/identity';
import { sameSecret } from '../../secrets';
import { type Conversation, type Duty, type Link, readFrame, SocketService } from '../../sockets/service';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import { LiveSession, StreamPeer } from './LiveSession';
import { STREAM_FRAMES } from './streamFrames';
import { isBridgeToken, overlayToken, type SessionRow, saveTally, sessionBySid } from './streamSessions';

/** How often the store is asked which sessions still stand, since the admin tool may end one. */
const LOOK_EVERY_MS = 2 * SECOND_MS;
/** How often a session in use is marked as such. */
const MARK_EVERY_MS = 10 * MINUTE_MS;

export class StreamService extends SocketService {
  private readonly sessions = new Map<string, LiveSession>();
  private readonly newcomers = new Set<StreamPeer>();
  private readonly looks = new Rounds(LOOK_EVERY_MS);
  private readonly marks = new Rounds(MARK_EVERY_MS);

  serves({ pathname }: URL): boolean {
    return pathname === '/streamer';
  }

  connect(link: Link, url: URL): Conversation {
    const { clock } = this.backEnd;
    const peer = new StreamPeer(link, url.searchParams.get('s') ?? '', clock.now());
    this.newcomers.add(peer);
    return {
      hear: async (text) => {
        const frame = readFrame(STREAM_FRAMES, text);
        return frame !== null && this.hear(peer, frame, clock.now());
      },
      closed: () => {
        this.newcomers.delete(peer);
        peer.session?.lose(peer);
      },
    };
  }

  *due(now: number): Iterable<Duty> {
    yield* this.closeSilent(this.newcomers, now);
    const isLookDue = this.looks.begin(now);
    const isMarkDue = isLookDue && this.marks.begin(now);
    for (const [sid, session] of this.sessions) {
      const work = (time: number) => {
        session.tick(time);
        if (isLookDue) this.keep(sid, session, isMarkDue);
      };
      yield { of: session, links: session.links, work };
    }
  }

  reviewSessions(): void {
    const isSignedIn = (token: string) => accountOfToken(this.backEnd, token) !== null;
    for (const session of this.sessions.values()) session.reviewGame(isSignedIn);
  }

  unpair(sid: string): void {
    this.sessions.get(sid)?.unpair();
  }

  /** Its row is gone; so are its sockets. */
  end(sid: string): void {
    this.sessions.get(sid)?.end();
    this.sessions.delete(sid);
  }

  private hear(peer: StreamPeer, frame: StreamClientFrame, now: number): boolean {
    if (frame.t === 'ping') {
      peer.send({ t: 'pong' });
      return true;
    }
    if (frame.t !== 'hello') return peer.session?.hear(peer, frame, now) ?? false;
    if (!this.newcomers.delete(peer)) return false;
    peer.token = frame.token;
    const row = SESSION_ID.test(peer.sid) ? sessionBySid(this.backEnd, peer.sid) : undefined;
    if (!row) peer.link.close(CLOSE_CODES.unknown);
    else if (!this.opens(row, frame.role, frame.token)) peer.link.close(CLOSE_CODES.refused);
    else this.sessionOf(row).admit(peer, frame, now);
    return true;
  }

  private opens(row: SessionRow, role: StreamRole, token: string): boolean {
    if (role === 'bridge') return isBridgeToken(row, token);
    if (role === 'overlay') return sameSecret(overlayToken(this.backEnd, row.sid), token);
    return accountOfToken(this.backEnd, token)?.id === row.accountId;
  }

  private sessionOf({ sid, tally }: SessionRow): LiveSession {
    const session = this.sessions.get(sid) ?? new LiveSession(tally);
    this.sessions.set(sid, session);
    return session;
  }

  /** Stores what has come in, and lets go of a session that is over or empty. */
  private keep(sid: string, session: LiveSession, isMarkDue: boolean): void {
    if (!sessionBySid(this.backEnd, sid)) {
      this.end(sid);
      return;
    }
    if (session.isUnsaved || (isMarkDue && session.isInUse)) saveTally(this.backEnd, sid, session.snapshot());
    session.isUnsaved = false;
    if (session.isEmpty) this.sessions.delete(sid);
  }
}
