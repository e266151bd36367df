import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Store } from '../store/Store';
import { TEST_TIME, TestServer } from '../testing/TestServer';
import { DAY_MS } from '../time/calendar';

/** Whatever is written fails, but only once all has been done. */
function fillDisk(store: Store): void {
  const run = store.transaction.bind(store);
  vi.spyOn(store, 'transaction').mockImplementation((work) => {
    const isWhole = !store.db.inTransaction;
    const before = store.changes;
    return run(() => {
      const result = work();
      if (isWhole && store.changes !== before) throw Object.assign(new Error('full'), { code: 'SQLITE_FULL' });
      return result;
    });
  });
}

test('on a full disk players see what they have and may start a run, and nothing is kept that was not written', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const server = new TestServer();
  server.setTime('2026-11-05 12:00');
  const ana = await server.signUp('Ana');
  fillDisk(server.backEnd.store);
  server.advance(DAY_MS);
  const answers = [
    await ana.call('GET /api/me'),
    await ana.call('GET /api/progress'),
    await ana.call('GET /api/passe2'),
    await ana.call('POST /api/progress/start', {}),
    await ana.call('POST /api/privacy', { hideRank: true }),
  ];
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200, 200, 500]);
  expect(ana.user().hideRank).toBe(false);
});

test('an open page takes the user record of a restarted server for the newer one, however much was written before', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-turns-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const startAt = (realTime: number) =>
    new TestServer({ env: { DATABASE: join(home, 'game.sqlite') }, realTime: () => realTime });
  const before = startAt(TEST_TIME);
  const { token } = await before.signUp('Ana');
  before.backEnd.store.db.exec(`
    CREATE TEMP TABLE rows AS WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 80000) SELECT i FROM n;
    UPDATE rows SET i = 0`);
  const turnOf = async (server: TestServer) => (await server.withToken(token).ok('GET /api/me')).userTurn ?? 0;
  const turn = await turnOf(before);
  expect(await turnOf(startAt(TEST_TIME + 5000))).toBeGreaterThan(turn);
});
