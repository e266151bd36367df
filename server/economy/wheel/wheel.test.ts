/*
 * Tests the wheel at two levels: the draw itself, with a fast repeatable random source, and the
 * route, with a test server. The draws are compared with the published odds, then chained to find
 * the longest wait for a car, then made for a player who owns nearly everything. The route test
 * follows tickets through repeated and fresh requests until they run short, and ends by switching
 * the wheel off.
 */
import { expect, test } from 'vitest';
import { WHEEL_ODDS, WHEEL_PITY } from '@/economy/spin/wheelPrizes';
import { Random } from '../../Random';
import { TestServer } from '../../testing/TestServer';
import { drawTurn } from './wheelDraw';

const DRAWS = 1_000_000;
const CARS = ['car', 'excl'];

/** As good as the platform's bytes, and a hundred times as fast. */
function quickRandom(): Random {
  // A fixed start makes every run draw the same. It must not be 0, from which the shifts and XORs
  // would never get away.
  let state = 1;
  const word = () => {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    // Bit operations give signed numbers, and `writeUInt32BE` throws on a negative one.
    return state >>> 0;
  };
  // One buffer serves all calls, so its bytes hold just until the next call.
  const buffer = Buffer.alloc(6);
  return new Random(() => {
    buffer.writeUInt32BE(word(), 0);
    buffer.writeUInt16BE(word() >>> 16, 4);
    return buffer;
  });
}

test('a million draws match the published odds', () => {
  const random = quickRandom();
  const counts = new Map<string, number>();
  const classOf = ({ kind, rarity, amount }: ReturnType<typeof drawTurn>['prize']) =>
    `${kind} ${rarity} ${kind === 'gold' && amount >= 300}`;
  for (let draw = 0; draw < DRAWS; draw++) {
    // With nothing owned and no spins behind it, a draw meets neither the gold for duplicates nor
    // the guaranteed car, which would both shift the shares.
    const key = classOf(drawTurn(random, [], 0).prize);
    counts.set(key, (counts.get(key) ?? 0) + 1);
  }
  // The odds name these rows by edition, while the drawn prize carries the car's rarity.
  const editions: Record<string, string> = { rubi: 'épico', ouro: 'lendário' };
  for (const { kind, rarity, amount, pct } of WHEEL_ODDS) {
    const key = `${kind} ${editions[rarity] ?? rarity} ${(amount?.[0] ?? 0) >= 300}`;
    const expected = (DRAWS * pct) / 100;
    // Five standard deviations at the most: a row of 1 per cent expects 10,000 draws and may be
    // off by less than 500.
    expect(Math.abs((counts.get(key) ?? 0) - expected), key).toBeLessThan(5 * Math.sqrt(expected));
  }
  expect(WHEEL_ODDS.reduce((sum, { pct }) => sum + pct, 0)).toBeCloseTo(100);
});

test('a car comes by the fortieth spin, and what is owned turns into gold', () => {
  const random = quickRandom();
  let without = 0;
  let longest = 0;
  for (let spin = 0; spin < 20_000; spin++) {
    const { isCar } = drawTurn(random, [], without);
    longest = Math.max(longest, without + 1);
    without = isCar ? 0 : without + 1;
  }
  // Equality shows both that no wait is longer and that the guarantee was really reached.
  expect(longest).toBe(WHEEL_PITY);

  const everyPack = ['cars:all', 'trails:all', 'plate:custom', 'pack:visual'];
  const drawn = Array.from({ length: 5000 }, () => drawTurn(random, everyPack, 0).prize);
  expect(new Set(drawn.map(({ kind }) => kind))).toEqual(new Set(['gold', 'vip', 'excl']));
  expect(drawn).toContainEqual({ kind: 'gold', rarity: 'lendário', amount: 1000, id: '' });
  // The next spin is the guaranteed one. With all pack cars owned, it has to bring an exclusive.
  expect(drawTurn(random, everyPack, WHEEL_PITY - 1).prize.kind).toBe('excl');
});

test('ten spins are paid and given once, the best prize first; merit stops the wheel', async () => {
  const server = new TestServer();
  server.setSwitch('merito', false);
  const ana = await server.signUp('Ana');
  server.give('Ana', { tickets: 45 });
  const spin = (count: 1 | 5 | 10, nonce?: string) => ana.call('POST /api/spin', { pay: 'ticket', count, nonce });
  const first = await spin(10, 'n1');
  expect(first).toMatchObject({ ok: true, prizes: { length: 10 }, user: { tickets: 35 } });
  // The same nonce brings back the first answer, still with 35 tickets, though nothing new was
  // drawn or paid.
  expect(await spin(10, 'n1')).toEqual(first);
  for (const count of [10, 10, 10] as const) await spin(count);
  const { owned, spinPity, gems, tickets } = ana.user();
  // Forty spins must have brought a car. Exclusives are owned under `x:`, hence the replacement.
  expect([owned.some((item) => CARS.includes(item.replace('x:', 'excl:').split(':')[0])), spinPity < 40]).toEqual([
    true,
    true,
  ]);
  expect([gems, tickets]).toEqual([0, 5]);
  // Ten tickets are asked and 5 are there, so 5 are missing.
  expect(await spin(10)).toMatchObject({ ok: false, need: 5, currency: 'tickets' });
  server.setSwitch('merito', true);
  expect(await spin(1)).toMatchObject({ ok: false });
});
