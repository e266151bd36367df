import { beforeEach, expect, test } from 'vitest';
import { sha256 } from '../../secrets';
import { makeFriends } from '../../social/friends/friendships';
import { TEST_PASSWORD, type TestPlayer, TestServer } from '../../testing/TestServer';
import { DAY_MS, MINUTE_MS } from '../../time/calendar';
import { findAccountById } from '../accounts';
import { beginEnd } from './accountEnd';

let server: TestServer;
let ana: TestPlayer;
beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
});

test('a new nickname is free once, then waits a week and costs the price of the server', async () => {
  const rename = (name: string, price: number) => ana.call('POST /api/rename', { name, price });
  expect(await rename(' Ana   Lú ', 0)).toMatchObject({ user: { name: 'Ana Lú' } });
  server.give('Ana Lú', { gems: 30 });
  expect((await rename('Aninha', 50)).ok).toBe(false);

  server.advance(7 * DAY_MS);
  expect(await rename('Aninha', 0)).toMatchObject({ ok: false, rename: { price: 50 } });
  expect(await rename('Aninha', 50)).toMatchObject({ ok: false, need: 20 });
  server.setSwitch('renamePromo', 25);
  expect(await rename('Ana', 25)).toMatchObject({ user: { name: 'Ana', gems: 5 } });
});

test('a nickname that was given up rests for thirty days', async () => {
  await ana.ok('POST /api/rename', { name: 'Aninha', price: 0 });
  await expect(server.signUp('ÁNA')).rejects.toThrow('em uso');
  server.advance(30 * DAY_MS);
  await server.signUp('ÁNA');
});

test('a title is for a VIP, and passes the filter', async () => {
  const accepts = async (title: string) => (await ana.call('POST /api/title', { title })).ok;
  expect(await accepts('Rei da Pista')).toBe(false);
  server.give('Ana', { vipDays: 1 });
  for (const title of ['<b>oi</b>', 'a'.repeat(15), 'caralho', 'oi\u202e'])
    expect(await accepts(title), title).toBe(false);
  expect(await accepts('Rei da Pista')).toBe(true);
});

test("the export needs the password, and holds the player's own data without any secret", async () => {
  await server.signUp('Beatriz');
  const caio = await server.signUp('Caio');
  makeFriends(server.backEnd, ana.id, caio.id);
  server.give('Ana', { gold: 4321 });
  await ana.ok('POST /api/recovery', { act: 'codes', password: TEST_PASSWORD });
  expect((await ana.call('POST /api/account/export', { password: 'errada' })).ok).toBe(false);

  const copy = (await ana.ok('POST /api/account/export', { password: TEST_PASSWORD })).export;
  expect(copy).toMatchObject({ account: { name: 'Ana' }, friends: ['Caio'], tables: { wallets: [{ gold: 4321 }] } });
  const text = JSON.stringify(copy);
  // It is read in parts, and none of them is lost or told twice.
  for (let nth = 1; nth < 50; nth++) server.give('Ana', { gold: nth });
  const { ledger } = (await ana.ok('POST /api/account/export', { password: TEST_PASSWORD })).export.tables;
  expect(ledger.map(({ change }) => change)).toEqual([4321, ...Array.from({ length: 49 }, (_, nth) => nth + 1)]);
  for (const secret of ['Beatriz', 'scrypt', ana.token, sha256(ana.token)]) expect(text).not.toContain(secret);
  expect(text).not.toMatch(/[0-9a-f]{32}/);
});

test('deletion takes the nickname as its confirmation, and leaves no row that points to the account', async () => {
  server.give('Ana', { gold: 10 });
  expect((await ana.call('POST /api/account/delete', { confirm: 'Bia' })).ok).toBe(false);
  await ana.ok('POST /api/account/delete', { confirm: 'Ana' });
  expect((await ana.call('GET /api/me')).status).toBe(401);

  const { store } = server.backEnd;
  expect(store.count`SELECT COUNT(*) FROM ledger WHERE account_id IS NULL`).toBe(1);
  const leftBehind = store.column`
    SELECT tables.name FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND columns.name = 'account_id' AND NOT EXISTS (
      SELECT 1 FROM pragma_foreign_key_list(tables.name)
      WHERE "from" = 'account_id' AND on_delete IN ('CASCADE', 'SET NULL'))`;
  expect(leftBehind).toEqual([]);
});

test('a deletion that was interrupted is finished by the server, and nobody can stop it halfway', async () => {
  const { backEnd } = server;
  for (let nth = 0; nth < 30; nth++) server.give('Ana', { gold: 10 });
  await beginEnd(backEnd, ana.id, async () => {});
  expect(ana.user().gold).toBe(300);
  server.advance(10 * MINUTE_MS);
  await server.admin('check');
  expect(findAccountById(backEnd, ana.id)).toBeNull();
  expect(backEnd.store.count`SELECT COUNT(*) FROM ledger WHERE account_id IS NULL`).toBe(30);
});
