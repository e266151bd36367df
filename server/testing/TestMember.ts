// A member of a party for tests: the far end of the party service, without a socket.
import type { PartyClientFrame, PartyServerFrame } from '../group/party/partyFrames';
import type { Conversation } from '../sockets/service';
import type { TestPlayer, TestServer } from './TestServer';

/**
 * Frames go out as JSON text and come back parsed, so a test sees only what would survive a real
 * connection.
 */
export class TestMember {
  /**
   * In order of arrival and never emptied, so the newest frame of a type tells the present state.
   */
  readonly frames: PartyServerFrame[] = [];
  private readonly conversation: Conversation;

  constructor(
    server: TestServer,
    readonly player?: TestPlayer,
  ) {
    this.conversation = server.backEnd.parties.connect({
      address: '192.0.2.1',
      send: (text) => this.frames.push(JSON.parse(text)),
      close() {},
    });
    // Without a player the token is undefined, which JSON leaves out, so the member greets as a
    // guest.
    this.send({ t: 'hello', token: player?.token, name: 'Visita' });
  }

  get party() {
    return this.last('party');
  }

  /** "Ana*, Beto+, Caio-": the leader, who is ready, and who is away. */
  get shown() {
    // Marks add up in this order: a leader who is ready is shown as "Ana*+".
    const mark = ({ lead, ready, off }: { lead: boolean; ready: boolean; off: boolean }) =>
      `${lead ? '*' : ''}${ready ? '+' : ''}${off ? '-' : ''}`;
    return this.party?.members?.map((member) => member.name + mark(member)).join(', ');
  }

  all<Type extends PartyServerFrame['t']>(type: Type) {
    return this.frames.filter(({ t }) => t === type) as PartyServerFrame<Type>[];
  }

  last<Type extends PartyServerFrame['t']>(type: Type): PartyServerFrame<Type> | undefined {
    return this.all(type).at(-1);
  }

  send(...frames: PartyClientFrame[]): this {
    // Not awaited, so an answer that takes a moment is not yet in `frames` when `send` returns.
    for (const frame of frames) void this.conversation.hear(JSON.stringify(frame));
    return this;
  }

  /**
   * The code is read at the time of the call, so the host must have received its party frame
   * before.
   */
  join(host: Pick<TestMember, 'party'>): this {
    return this.send({ t: 'join', code: host.party?.code ?? '' });
  }

  /**
   * Ends the connection without any frame of farewell, as when a network drops.
   */
  cut(): void {
    this.conversation.closed();
  }
}
