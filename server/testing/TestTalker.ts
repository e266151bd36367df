// Somebody in a channel of the chat, for tests: the far end of its service, without a socket.
import type { ChatClientFrame, ChatServerFrame } from '../social/chat/chatFrames';
import type { Conversation } from '../sockets/service';
import type { TestPlayer, TestServer } from './TestServer';

export class TestTalker {
  readonly frames: ChatServerFrame[] = [];
  isOpen = true;
  private readonly conversation: Conversation;
  private lastCid = 0;

  constructor(server: TestServer, player: Pick<TestPlayer, 'token'>, channel = 'global') {
    const link = {
      address: '192.0.2.1',
      send: (text: string) => this.frames.push(JSON.parse(text)),
      close: () => {
        this.isOpen = false;
      },
    };
    const url = new URL(`ws://localhost/chat?c=${encodeURIComponent(channel)}`);
    this.conversation = server.backEnd.chat.connect(link, url);
    void this.send({ t: 'auth', token: player.token });
  }

  all<Type extends ChatServerFrame['t']>(type: Type) {
    return this.frames.filter(({ t }) => t === type) as ChatServerFrame<Type>[];
  }

  last<Type extends ChatServerFrame['t']>(type: Type): ChatServerFrame<Type> | undefined {
    return this.all(type).at(-1);
  }

  /** The lines that it was sent, as "Ana: oi". */
  get heard(): string[] {
    return this.all('msg').map(({ m }) => `${m.n}: ${m.x}`);
  }

  send(frame: ChatClientFrame | Record<string, unknown>): Promise<boolean> {
    return this.conversation.hear(JSON.stringify(frame));
  }

  /** Answers the refusal, or undefined when the line was taken. */
  say(text: string, fields: Partial<Extract<ChatClientFrame, { t: 'say' }>> = {}): string | undefined {
    const cid = String(++this.lastCid);
    void this.send({ t: 'say', text, cid, ...fields });
    return this.all('err').find((refusal) => refusal.cid === cid)?.error;
  }
}
