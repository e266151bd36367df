/** What the bridge's test buttons send. It takes the same way as a viewer's gift, and is marked as a test all along. */
import type { StreamEvent, StreamGift, StreamUser } from '@/site/stream/streamProtocol';

const TEST_USERS: readonly [StreamUser, StreamUser] = [
  { id: 'teste.ponte', handle: 'teste.ponte', name: 'Teste da ponte' },
  { id: 'teste.ponte2', handle: 'viewer.teste', name: 'Viewer de teste' },
];

const SINGLE: StreamGift = { id: 1, name: 'Presente de teste', type: 0, count: 1, end: true };
const COMBO = { id: 2, name: 'Presente de teste B', type: 1 } as const;
const COMBO_LENGTH = 5;
const LIKES = 50;

let tests = 0;
let allLikes = 0;

/** @param at by the server's clock */
export function testEvents(test: string, at: number): StreamEvent[] {
  const id = `t:${Date.now()}:${++tests}`;
  const common = { id, src: 'simulado' as const, at, user: TEST_USERS[tests % TEST_USERS.length] };
  if (test === 'combo') {
    return Array.from({ length: COMBO_LENGTH }, (_, i) => {
      const gift = { ...COMBO, count: i + 1, end: i + 1 === COMBO_LENGTH };
      return { ...common, id: `${id}:${i + 1}`, user: TEST_USERS[0], kind: 'gift', gift };
    });
  }
  if (test === 'gift') return [{ ...common, kind: 'gift', gift: SINGLE }];
  if (test === 'like') {
    allLikes += LIKES;
    return [{ ...common, kind: 'like', likes: { delta: LIKES, total: allLikes } }];
  }
  return [{ ...common, kind: test === 'share' ? 'share' : 'follow' }];
}
