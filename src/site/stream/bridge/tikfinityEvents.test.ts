/*
 * Feeds made-up messages to `fromTikfinity` and checks the events that come out. `read` wraps the
 * data in a message with a usable viewer id, so that each case states only what it is about. The
 * time is fixed, which makes ids derived from it predictable.
 */
import { expect, test } from 'vitest';
import { fromTikfinity, TIKFINITY_CAPS } from './tikfinityEvents';

/**
 * No multiple of 250, so the ids also show that the step is rounded down: 6800000000.4 becomes
 * 6800000000.
 */
const NOW = 1_700_000_000_100;
/**
 * `data` is spread last, so a case can override the viewer's id.
 */
const read = (event: string, data: object) => fromTikfinity({ event, data: { userId: '7', ...data } }, NOW);

test('every kind that the tool tells of is understood, and nothing else', () => {
  const names = ['gift', 'like', 'follow', 'share', 'subscribe', 'chat'];
  const kinds = names.map((event) => read(event, { giftId: 1, likeCount: 1, comment: 'oi' })?.kind);
  expect(kinds).toEqual(TIKFINITY_CAPS);
  // Names that every plain object inherits must not pass for a kind.
  expect(['roomUser', 'constructor', '__proto__', ''].map((event) => read(event, {}))).toEqual([
    null,
    null,
    null,
    null,
  ]);
});

// The empty `userId` is passed over, and the search ends at `user.uniqueId`: "a b<c" loses the
// space and the bracket and becomes the id "abc", while the handle keeps them.
test('a value is found wherever a version puts it, and kept within its bounds', () => {
  const nested = {
    userId: '',
    user: { uniqueId: 'a b<c', nickname: 'N'.repeat(50) },
    giftDetails: { id: '12.7', giftType: '1' },
  };
  expect(
    read('gift', { ...nested, gift: { repeatCount: 250_000 }, repeatEnd: '1', extendedGiftInfo: { name: 'Rosa' } }),
  ).toEqual({
    id: `g:abc:12:100000:1:${Math.floor(NOW / 250)}`,
    src: 'tikfinity',
    kind: 'gift',
    at: NOW,
    user: { id: 'abc', handle: 'a b<c', name: 'N'.repeat(40) },
    gift: { id: 12, name: 'Rosa', type: 1, count: 100_000, end: true },
  });
  expect(read('gift', { giftId: 1, repeatCount: 0, diamondCount: -1 })).toMatchObject({
    gift: { count: 1, end: false },
  });
  expect(read('like', { likeCount: 9 })).toMatchObject({ likes: { delta: 9, total: 0 } });
  expect(read('chat', { comment: 'x'.repeat(200) })).toMatchObject({ text: 'x'.repeat(60) });
});

test.each([
  ['a gift without an id', 'gift', {}],
  ['a boolean for a number', 'gift', { giftId: true }],
  ['no likes at all', 'like', { likeCount: 0, totalLikeCount: 0 }],
  ['a blank comment', 'chat', { comment: '   ' }],
  ['a viewer without a usable id', 'follow', { userId: '<>' }],
])('%s gives nothing', (_, event, data) => {
  expect(read(event, data)).toBeNull();
});

test('a message that comes twice has one key', () => {
  expect(read('gift', { giftId: 1, common: { msgId: 73 }, createTime: 1 })?.id).toBe('m:73');
  // The same moment in seconds and in milliseconds has to give one id.
  const created = [1.7e9, 1.7e12].map((createTime) => read('follow', { createTime })?.id);
  expect(created).toEqual(['follow:7:1700000000000', 'follow:7:1700000000000']);
});

test('text is read only when it is short enough and JSON', () => {
  const text = JSON.stringify({ event: 'follow', data: { userId: '7' } });
  expect(fromTikfinity(text, NOW)?.kind).toBe('follow');
  // The padding is blanks, which JSON allows, so only the length, one above the limit, can turn
  // the first text down. The last one parses, but holds no event.
  expect([fromTikfinity(text.padEnd(65_537), NOW), fromTikfinity('{', NOW), fromTikfinity('[]', NOW)]).toEqual([
    null,
    null,
    null,
  ]);
});
