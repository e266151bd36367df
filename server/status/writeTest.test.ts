/*
 * Checks that faults reach the log without flooding it, through a `TestServer` and a silenced
 * `console.error` whose calls are counted.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { MINUTE_MS } from '../time/calendar';
import { logFault } from './logFault';
import { testWriting } from './writeTest';

afterEach(() => void vi.restoreAllMocks());

test('a database that cannot be written is told by the ping, and once in the log', async () => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const { app, backEnd } = new TestServer();
  const statusAfter = async (state: 'ON' | 'OFF') => {
    // SQLite then refuses writes but still reads, much as on a full disk.
    backEnd.store.db.pragma(`query_only = ${state}`);
    testWriting(backEnd);
    return (await app.request('/ping?g=sam')).status;
  };
  // The second failure finds `canWrite` already false and logs nothing; the write that succeeds
  // turns the ping back to 200.
  expect([await statusAfter('ON'), await statusAfter('ON'), await statusAfter('OFF')]).toEqual([503, 503, 200]);
  expect(said.mock.calls).toEqual([[expect.stringContaining('cannot be written')]]);
});

test('a fault that comes with every request is written once a minute, and hides no other', () => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {});
  const server = new TestServer();
  // Each error is made at this one spot, so the stacks match although the messages differ. The one
  // made below has its own place, and its own allowance.
  const fail = (nth: number) => logFault(server.backEnd, 'A request failed.', new Error(`of player ${nth}`));
  for (let nth = 0; nth < 3; nth++) fail(nth);
  logFault(server.backEnd, 'A request failed.', new Error('elsewhere'));
  server.advance(MINUTE_MS);
  fail(3);
  const messages = said.mock.calls.map(([, error]) => error.message);
  expect(messages).toEqual(['of player 0', 'elsewhere', 'of player 3']);
});
