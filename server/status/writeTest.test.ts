import { expect, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { testWriting } from './writeTest';

test('a database that cannot be written is told by the ping, and once in the log', async () => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const { app, backEnd } = new TestServer();
  const statusAfter = async (state: 'ON' | 'OFF') => {
    backEnd.store.db.pragma(`query_only = ${state}`);
    testWriting(backEnd);
    return (await app.request('/ping?g=sam')).status;
  };
  expect([await statusAfter('ON'), await statusAfter('ON'), await statusAfter('OFF')]).toEqual([503, 503, 200]);
  expect(said.mock.calls).toEqual([[expect.stringContaining('cannot be written')]]);
});
