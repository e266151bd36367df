/*
 * Runs pretend work through ThreadTurns on a clock that moves only when the work says so. Each
 * piece notes its caller in `worked` once its time is spent, so the order there shows how the
 * thread was shared.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ThreadTurns } from './ThreadTurns';

let turns: ThreadTurns;
let worked: string[];

beforeEach(() => {
  // Only `performance` is faked: the turns themselves go on with real immediates and ticks.
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  turns = new ThreadTurns();
  worked = [];
});

/** Work that goes on after its turn has begun, as a route's does. */
async function work(what: 'races' | 'requests', address: string, who: string | number, ms: number): Promise<void> {
  await turns.take(what, address, who);
  // The time passes a microtask after the turn began, so it is charged only if the turn waits for
  // what follows.
  await Promise.resolve();
  vi.advanceTimersByTime(ms);
  worked.push(`${address} ${who}`);
}

const flood = (count: number, ...[what, address, who, ms]: Parameters<typeof work>) =>
  Array.from({ length: count }, () => work(what, address, who, ms));

test('addresses pay with time, however many accounts they come with, and so does each account behind one', async () => {
  const all = [
    ...Array.from({ length: 40 }, (_, account) => work('requests', 'flood', account, 3)),
    ...flood(20, 'requests', 'phones', 'greedy', 3),
    ...flood(10, 'requests', 'phones', 'ana', 1),
    ...flood(10, 'requests', 'bia', 'bia', 1),
  ];
  await Promise.all(all);
  const lastOf = (caller: string) => worked.lastIndexOf(caller) + 1;
  // While she has her 10 ms, two others have as much each; ana shares hers with one who is behind the same address.
  expect(lastOf('bia bia')).toBeLessThan(22);
  // Her 10 ms come with about as much for greedy in 4 turns, 20 ms for flood in 7, and bia's 10
  // turns: about 31.
  expect(lastOf('phones ana')).toBeLessThan(40);
});

test('the thousands of networks of one IPv6 line share as one', async () => {
  const line = Array.from({ length: 50 }, (_, network) => work('requests', `2001:db8:1:${network}::`, 'guests', 1));
  await Promise.all([...line, ...flood(5, 'requests', '192.0.2.1', 'guests', 1)]);
  // The two sides alternate, so the fifth turn comes about tenth; counted apart, all 50 networks
  // would go before the first.
  expect(worked.lastIndexOf('192.0.2.1 guests')).toBeLessThan(12);
});

test('races go first, but never take all the time', async () => {
  const requests = flood(10, 'requests', 'ana', 'ana', 1);
  await Promise.all([...requests, ...flood(60, 'races', 'driver', 'driver', 1)]);
  expect(worked.indexOf('driver driver')).toBeLessThan(2);
  // At a third of the price, three races go between two requests, so the tenth request stands near
  // index 36.
  expect(worked.lastIndexOf('ana ana')).toBeGreaterThan(30);
  expect(worked.lastIndexOf('ana ana')).toBeLessThan(45);
});

test('once too many wait, the network that has most of them is told to come again, and nobody else is', async () => {
  const answers = flood(9010, 'requests', 'flood', 'guests', 0).map((each) => each.catch(({ status }) => status));
  const crowd = Array.from({ length: 3000 }, (_, person) => work('requests', `198.51.100.${person}`, 'newcomers', 0));
  // Nothing begins before all 12,010 are in line, 10 more than may wait. This would throw if one
  // of the crowd were turned away.
  await Promise.all(crowd);
  expect((await Promise.all(answers)).filter((status) => status === 503)).toHaveLength(10);
});

test('what players share is paid by whoever has used least: of their networks, then of the accounts in one', async () => {
  const callers = [
    { address: 'flood', who: 'guests' },
    { address: 'phones', who: 'greedy' },
    { address: 'phones', who: 'ana' },
  ];
  const waiting = callers.map(({ address, who }, index) => work('races', address, who, [9, 4, 1][index]));
  // Whoever waits for more is still known.
  const more = callers.map(({ address, who }) => work('races', address, who, 1));
  await Promise.all(waiting);
  // Phones has paid at most 5 ms against flood's 9, and behind it ana at most 1 against greedy's
  // 4.
  expect(turns.leastUsed('races', callers)).toBe(callers[2]);
  expect(turns.leastUsed('races', [])).toBeUndefined();
  await Promise.all(more);
});
