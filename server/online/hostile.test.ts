// What the relay must survive. A few sockets send whatever they like, from every place that they can get to, while
// others play on beside them.
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { type TestClient, TestRelay } from '../testing/TestRelay';
import type { ClientFrame } from './frames/clientFrames';

/** FRAMES=100000 for a longer look. */
const FRAMES = Number(process.env.FRAMES ?? 6000);

/**
 * Both `state` and `botState` below spread this, so each of them starts out as a complete set of
 * car fields.
 */
const CAR = { d: 900, x: 1, v: 50, b: true, st: 'run' } as const;
const PRIVATE = { act: 'create', pw: 'abcd', name: 'Rolê' } as const;
/**
 * These serve twice: as the templates that `frames` picks from, and, through their keys, as the
 * field names that `field` may overwrite. A frame added here widens both.
 */
const HONEST: ClientFrame[] = [
  { t: 'queue', mode: 'free', size: 8, name: 'Zé', fx: 1, bm: 3, room: 1 },
  { t: 'queue', mode: 'free', size: 8, priv: PRIVATE },
  { t: 'queue', mode: 'free', size: 8, room: 1, re: { seed: 5, clock: 60, fx: { biomes: true } } },
  { t: 'queue', mode: 'survival', size: 2, ia: 1, cl: 1 },
  { t: 'queue', mode: 'finish', size: 3, name: 'Ana' },
  { t: 'proom', act: 'create', mode: 'racha', priv: PRIVATE },
  { t: 'proom', act: 'start' },
  { t: 'proom', act: 'state' },
  { t: 'ready', on: true },
  { t: 'cancel' },
  { t: 'ping', c: 1 },
  { t: 'pf', c: 'm' },
  { t: 'state', ...CAR, f: true, hc: 2, w: 12, a: 15, l: 40, k: 9 },
  { t: 'botState', id: 1, ...CAR },
  { t: 'done', d: 3000, time: 1, reason: 'finish' },
  { t: 'sp', id: 1 },
  { t: 'say', c: 1, q: 2 },
  { t: 'say', a: 'rep', mid: 1, why: 'golpe' },
  { t: 'sig', k: 'horn', h: 'truck' },
  { t: 'yield', car: 7, dir: 1, at: 30 },
  { t: 'xinv' },
  { t: 'watch', who: 'Ana' },
  { t: 'unwatch' },
  { t: 'queue', mode: 'ranked', size: 1, dev: 'abcdefghij', grp: { key: 'k', n: 1 }, dq: { id: '', why: 'close' } },
  { t: 'rkback', id: '0123456789abcdef', rt: 'x' },
  { t: 'lp' },
  { t: 'queue', mode: 'free', size: 8, room: 1, cs: 3, ride: 'Ana' },
  { t: 'pa', a: 'tap', to: 1 },
  { t: 'rideKick', id: 1 },
];

/**
 * `HUGE` stands in for infinity, which `JSON.stringify` would write as null. `frames` swaps the
 * quoted word for 1e999, a number that `JSON.parse` reads as Infinity.
 */
const nasty = fc.oneof(
  fc.jsonValue({ maxDepth: 1 }),
  fc.constantFrom<unknown>(
    'HUGE',
    -1,
    0.5,
    2 ** 53,
    '',
    '__proto__',
    '<img src=x>',
    '\0',
    'x'.repeat(2000),
    32 ** 5,
    1,
  ),
);
/**
 * The names include `t`, so even a frame's type can be replaced. `Object.fromEntries` and the
 * spread keep `__proto__` as an ordinary key, so it does reach the text that is sent.
 */
const field = fc.constantFrom('__proto__', 'id', 'badge', 'vip', ...new Set(HONEST.flatMap(Object.keys)));
/** Honest frames, some with a field or two of somebody else's making. */
const frames = fc
  .tuple(fc.constantFrom(...HONEST), fc.array(fc.tuple(field, nasty), { maxLength: 2 }))
  .map(([frame, changes]) =>
    JSON.stringify({ ...frame, ...Object.fromEntries(changes) }).replaceAll('"HUGE"', '1e999'),
  );

/** Fails for what no game should be told: a number that is none, and words put into another's mouth. */
function check(client: TestClient, honestIds: readonly unknown[]): void {
  // Taking the frames out means that each is checked once, in the round in which it came.
  for (const frame of client.frames.splice(0)) {
    const text = JSON.stringify(frame);
    // `JSON.stringify` writes NaN and Infinity as null, so a null here betrays a broken number.
    expect(text).not.toMatch(/null|badge|vip/);
    // A match carries the receiver's own id. In other frames only an id at the top level is looked
    // at, not those inside lists.
    if (frame.t !== 'match' && 'id' in frame) expect(honestIds, text).not.toContain(frame.id);
  }
}

test('nonsense from every place reaches nobody, and leaves nothing behind', async () => {
  const relay = new TestRelay();
  const honest = [await relay.enter({ name: 'Ana' }), await relay.enter({ name: 'Beto' })];
  const ids = honest.map(({ id }) => id);
  const hostile: TestClient[] = [];
  // The fixed seed gives the same frames on each run, so a failure can be repeated.
  for (const [count, text] of fc.sample(frames, { numRuns: FRAMES, seed: 1 }).entries()) {
    // Six sockets take turns: frames 0, 6 and 12 go to the first, which thus carries its state
    // from one frame to the next. A closed one is replaced at its next turn.
    const at = count % 6;
    if (!hostile[at]?.isOpen) hostile[at] = relay.connect();
    await hostile[at].conversation.hear(text);
    if (count % 20 === 0) relay.pass(0.7);
    for (const client of honest) check(client, ids);
  }
  for (const client of hostile) if (client.isOpen) client.cut();
  relay.pass(11 * 60);

  // The honest pair must still share a road: what Ana drives has to reach Beto.
  honest[0].moveTo(1234);
  expect(honest[1].last('state')?.d).toBe(1234);
  expect(await relay.server.guest.ok('GET /api/online')).toMatchObject({ freeHumans: 2, players: 2, queue: {} });
});

/**
 * The distance is put in as raw text, so that it can be something `JSON.stringify` would never
 * write.
 */
const state = (d: string) => `{"t":"state","d":${d},"x":0,"v":0,"b":false,"st":"run"}`;

test.each([
  '',
  '{',
  'null',
  '[]',
  '{"t":"constructor"}',
  '{"__proto__":{"t":"cancel"}}',
  '{"t":"proom"}',
  `{"t":"ping","c":1,"x":${'['.repeat(300)}${']'.repeat(300)}}`,
  state('1e999'),
  state('"1"'),
  state('null'),
])('%s is no frame', async (text) => {
  expect(await new TestRelay().connect().conversation.hear(text)).toBe(false);
});

// The relay's time is not moved on between the 1000 moves, so 600 arrive and the other 400 are
// dropped.
test('of a flood of states, as many are passed on as a stalled link may have held back', async () => {
  const relay = new TestRelay();
  const [ana, hostile] = [await relay.enter(), await relay.enter()];
  for (let count = 0; count < 1000; count++) hostile.moveTo(count);
  expect(ana.all('state')).toHaveLength(600);
});
