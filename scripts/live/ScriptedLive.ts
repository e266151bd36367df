// Plays a live for the bridge page, in the place of the desktop tool that streamers run: the same socket, and messages
// in each of the forms that its versions have.
import { type WebSocket, WebSocketServer } from 'ws';

/** Where the bridge page looks for the tool. */
export const TOOL_PORT = 21213;

const VIEWERS = [
  { userId: '7001', uniqueId: 'nanda.drift', nickname: 'Nanda' },
  { userId: '7002', uniqueId: 'juninho_turbo', nickname: 'Juninho <b>Turbo</b>' },
  { userId: '7003', uniqueId: 'bia.na.pista', nickname: 'Bia na Pista' },
  { userId: '7004', uniqueId: 'ze_da_br', nickname: 'Zé da BR' },
  { userId: '7005', uniqueId: 'carol.velmir', nickname: 'Carol' },
] as const;

const GIFTS = [
  { giftId: 5655, giftName: 'Rosa', diamondCount: 1 },
  { giftId: 6064, giftName: 'Volante', diamondCount: 30 },
  { giftId: 7934, giftName: 'Capacete', diamondCount: 99 },
] as const;

const STREAK = 5;

type Viewer = (typeof VIEWERS)[number];

export interface LiveMessage {
  event: string;
  data: object;
}

export class ScriptedLive {
  private readonly server: WebSocketServer;
  private messages = 0;
  private likes = 0;
  private scene = 0;

  constructor(port = TOOL_PORT) {
    this.server = new WebSocketServer({ host: 'localhost', port });
  }

  /** Whoever reads the live at the moment. */
  get readers(): number {
    return this.server.clients.size;
  }

  onReader(greet: (socket: WebSocket) => void): void {
    this.server.on('connection', greet);
  }

  /** Port taken, mostly by the tool itself. */
  onFault(tell: (error: Error) => void): void {
    this.server.on('error', tell);
  }

  send(...messages: LiveMessage[]): void {
    for (const message of messages) {
      for (const reader of this.server.clients) reader.send(JSON.stringify(message));
    }
  }

  /** What the next viewer does. Every kind has its turn, a streak of five gifts among them. */
  next(): LiveMessage[] {
    const viewer = VIEWERS[this.scene % VIEWERS.length];
    const scenes = [
      () => [this.message('follow', viewer)],
      () => this.like(viewer),
      () => this.streak(viewer),
      () => [this.message('share', viewer), this.message('roomUser', viewer, { viewerCount: 120 + this.scene })],
      () => [this.message('gift', viewer, { ...GIFTS[this.scene % GIFTS.length], giftType: 2, repeatEnd: true })],
      () => [this.message('chat', viewer, { comment: 'Acelera! <script>alert(1)</script>' })],
      () => [this.message('subscribe', viewer)],
    ];
    return scenes[this.scene++ % scenes.length]();
  }

  /** Each gift comes twice, as the tool's may, and the sum is told with each. */
  streak(viewer: Viewer = VIEWERS[0]): LiveMessage[] {
    const gift = GIFTS[this.scene % GIFTS.length];
    return Array.from({ length: STREAK }, (_, i) => {
      const message = this.message('gift', viewer, {
        gift: {
          id: gift.giftId,
          name: gift.giftName,
          gift_type: 1,
          repeatCount: i + 1,
          diamondCount: gift.diamondCount,
        },
        repeatEnd: i + 1 === STREAK ? 1 : 0,
      });
      return [message, message];
    }).flat();
  }

  close(): void {
    for (const reader of this.server.clients) reader.terminate();
    this.server.close();
  }

  private like(viewer: Viewer): LiveMessage[] {
    this.likes += 15;
    return [this.message('like', viewer, { likeCount: 15, totalLikeCount: this.likes })];
  }

  /** Every other message holds its viewer in a record of its own. */
  private message(event: string, viewer: Viewer, fields: object = {}): LiveMessage {
    const msgId = `73${String(++this.messages).padStart(17, '0')}`;
    const who = this.messages % 2 === 0 ? { user: viewer } : viewer;
    return { event, data: { ...who, common: { msgId, createTime: Date.now() }, ...fields } };
  }
}
