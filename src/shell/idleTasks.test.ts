// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { installDevice } from '../../tests/support/standIns/device';

async function openQueue(connection?: object) {
  installDevice({ navigator: { connection } });
  vi.useFakeTimers();
  // The import comes after the fake device and timers, and `bootMark` is from the same `perfLog`
  // that the queue listens to.
  const [queue, { bootMark }] = await Promise.all([import('./idleTasks'), import('@/base/perfLog')]);
  const ran: string[] = [];
  const ranAfter = async (ms: number): Promise<string> => {
    await vi.advanceTimersByTimeAsync(ms);
    return ran.join('');
  };
  // A job returns the new length of `ran`, so its result also tells how many jobs have run so far.
  return { ...queue, showMenu: () => bootMark('menu'), job: (name: string) => () => ran.push(name), ranAfter };
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('jobs run in order, timed from the first menu, and wait for a new player and for a race', async () => {
  const { queueIdleTask, setIdleHold, setIdleBusy, showMenu, job, ranAfter } = await openQueue();
  let racing = false;
  setIdleHold(() => true, 45_000);
  setIdleBusy(() => racing);
  queueIdleTask(1200, job('b'));
  queueIdleTask(600, job('a'), 'no', true);
  expect(await ranAfter(9000)).toBe('');
  showMenu();
  // At 590 ms "a" is not yet due. It is urgent, so it runs soon after 600 ms, while "b", due at
  // 1200, is held until the 45,000 ms window closes.
  expect([await ranAfter(590), await ranAfter(44_000), await ranAfter(2000)]).toEqual(['', 'a', 'ab']);
  racing = true;
  queueIdleTask(1500, job('c'));
  expect(await ranAfter(60_000)).toBe('ab');
  racing = false;
  // A busy queue looks again every 1500 ms, so one such wait is enough for "c".
  expect(await ranAfter(1500)).toBe('abc');
});

test('a job that throws or never ends does not stop the later ones', async () => {
  const { queueIdleTask, showMenu, job, ranAfter } = await openQueue();
  showMenu();
  for (const run of [() => JSON.parse('{'), () => new Promise(() => {}), job('a')]) queueIdleTask(0, run);
  // The throw is caught at once, but the endless job keeps its turn for 30 s: "a" is still waiting
  // at 10 s and has run by 40 s.
  expect([await ranAfter(10_000), await ranAfter(30_000)]).toEqual(['', 'a']);
});

test('a screen that a broken line has lost is made later', async () => {
  const { makeWhenIdle, showMenu, job, ranAfter } = await openQueue();
  showMenu();
  const fetchBadge = job('a');
  const badge = {
    ready: false,
    async warm() {
      // The first fetch returns 1 and leaves the badge unready, so a retry follows a minute later.
      // The second returns 2, which ends the retries.
      badge.ready = fetchBadge() > 1;
    },
  };
  makeWhenIdle(0, badge);
  expect([await ranAfter(5000), await ranAfter(300_000)]).toEqual(['a', 'aa']);
});

test.each([
  [undefined, 'nml'],
  [{ type: 'cellular' }, 'nl'],
  [{ effectiveType: '3g' }, 'nl'],
  [{ saveData: true }, 'n'],
])('on the connection %j only "%s" are kept', async (connection, kept) => {
  const { queueIdleTask, showMenu, job, ranAfter } = await openQueue(connection);
  showMenu();
  // Each job is named by the first letter of its skip mode, and the connection is judged at the
  // moment of queueing.
  for (const skip of ['no', 'metered', 'likely'] as const) queueIdleTask(0, job(skip[0]), skip);
  expect(await ranAfter(5000)).toBe(kept);
});
