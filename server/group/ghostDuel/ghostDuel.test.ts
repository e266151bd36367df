import { beforeEach, expect, test } from 'vitest';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import type { TestPlayer } from '../../testing/TestServer';

let relay: TestRelay;
let ana: TestPlayer;
let driver: TestClient;

beforeEach(async () => {
  relay = new TestRelay();
  ana = await relay.server.signUp('Ana');
  driver = await relay.enter({ token: ana.token, fm: 1 });
  driver.speed = 60;
});

const hasTag = () => ana.user().owned.includes('tag:ghost');
const finish = (result: 'win' | 'lose', distance = 3000, seconds = 50) =>
  driver.send({ t: 'fm', a: 'finish', result, distance, seconds });

/** Until the ghost asks. */
async function call(): Promise<void> {
  await relay.server.admin('ghost', 'Ana');
  relay.pass(1.1);
  expect(driver.last('fm')).toEqual({ t: 'fm', a: 'approach', ms: 15_000 });
}

async function race(seconds: number): Promise<void> {
  await driver.send({ t: 'fm', a: 'accept' });
  expect(driver.last('fm')).toMatchObject({ a: 'start' });
  relay.pass(3 + seconds);
}

test('the ghost comes once after two to six kilometres, and again after twenty minutes', async () => {
  relay.pass(30);
  expect(driver.all('fm')).toEqual([]);
  relay.pass(71);
  expect(driver.all('fm').map(({ a }) => a)).toContain('approach');
  relay.pass(20 * 60);
  expect(driver.all('fm').filter(({ a }) => a === 'approach')).toHaveLength(2);
});

test('the staff calls it also after the clock was set back', async () => {
  relay.pass(1);
  relay.server.advance(-3_600_000);
  await call();
});

test('a win that was driven gives the tag, once', async () => {
  for (const granted of [true, false]) {
    await call();
    await race(51);
    await finish('win');
    expect([driver.last('fm'), hasTag()]).toEqual([{ t: 'fm', a: 'result', result: 'win', granted }, true]);
  }
});

test('a line that is cut on the way costs nobody the win', async () => {
  const { room } = driver.last('match') ?? {};
  await relay.enter({ fm: 1 });
  await call();
  await race(20);
  const { d } = driver;
  driver.cut();
  relay.pass(5);
  driver = await relay.enter({ token: ana.token, fm: 1, room, re: {} });
  Object.assign(driver, { d: d + 5 * 60, speed: 60 });
  relay.pass(26);
  await finish('win');
  expect([driver.last('fm'), hasTag()]).toEqual([{ t: 'fm', a: 'result', result: 'win', granted: true }, true]);
});

test.each([
  ['was never driven', () => race(10)],
  [
    'followed a crash',
    async () => {
      await race(20);
      await driver.send({ t: 'state', d: driver.d, x: 0, v: 0, b: false, st: 'crash' });
      relay.pass(40);
    },
  ],
  [
    'was driven by no car',
    async () => {
      await race(1);
      driver.moveTo(driver.d + 5000);
    },
  ],
])('a win that %s is a loss', async (_, drive) => {
  await call();
  await drive();
  await finish('win');
  expect([driver.last('fm'), hasTag()]).toEqual([{ t: 'fm', a: 'result', result: 'lose', granted: false }, false]);
});

test('the others see the ghost, and a refusal sends it away', async () => {
  const other = await relay.enter({ fm: 1 });
  await call();
  await driver.send({ t: 'fm', a: 'refuse' });
  await driver.send({ t: 'fm', a: 'accept' });
  await finish('win');
  expect(driver.last('fm')).toMatchObject({ a: 'approach' });

  await call();
  await race(1);
  await driver.send({ t: 'fm', a: 'ghost', d: 200, x: 1.8 });
  expect(other.last('fm')).toEqual({ t: 'fm', a: 'ghost', d: 200, x: 1.8 });
  relay.pass(6 * 60);
  expect(driver.last('fm')).toEqual({ t: 'fm', a: 'gone' });
});
