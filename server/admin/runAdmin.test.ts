import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { timeOf } from '../time/calendar';

test('a running server sees at once what the tool changes in its file', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-admin-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const env = { DATABASE: join(home, 'game.sqlite') };
  const [server, tool] = [new TestServer({ env }), new TestServer({ env })];
  const ana = await server.signUp('Ana');

  for (const command of ['clock 2025-01-31 23:59', 'clock +2m', 'set heli off', 'role ana mod']) {
    await tool.admin(...command.split(' '));
  }
  for (const gift of ['gold 70', 'spins 3', 'vip 1', 'item paint:chrome'])
    await tool.admin('give', 'ana', ...gift.split(' '));

  const { user } = await ana.ok('GET /api/me');
  expect(user).toMatchObject({ gold: 70, tickets: 3, vip: true, eqRole: 'mod', owned: ['paint:chrome'] });
  expect((await ana.ok('POST /api/live')).now).toBe(timeOf('2025-02-01 00:01'));
  expect((await ana.ok('GET /api/launch')).launch.heli).toBe(false);
  expect(await tool.admin('set', 'heli', 'default')).toBe('heli: true');
  expect(await tool.admin('show', 'Ana')).toMatch(/Bem-vindo.*waiting[\s\S]*\+70 gold = 70/);
});

test('a backup takes the place of a lost database, and of an older backup', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-backup-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const copy = join(home, 'new folder', 'monday.sqlite');
  const server = new TestServer({ env: { DATABASE: join(home, 'game.sqlite') } });
  const ana = await server.signUp('Ana');
  await server.admin('backup', copy);
  expect(await new TestServer({ env: { DATABASE: copy }, leavesOlder: true }).admin('check')).toContain('sound');
  await server.admin('give', 'ana', 'gold', '70');
  await server.admin('backup', copy);
  await server.admin('give', 'ana', 'gold', '5');

  const restored = new TestServer({ env: { DATABASE: copy } });
  expect(await restored.withToken(ana.token).ok('GET /api/me')).toMatchObject({ user: { gold: 70 } });
  // Now it is a database that a server uses.
  expect(await server.admin('backup', copy)).toContain('is no backup');
});

test('the tool leaves the tables alone while a server may still run on the older ones', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-older-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const env = { DATABASE: join(home, 'game.sqlite') };
  const server = new TestServer({ env });
  server.backEnd.store.db.exec('DELETE FROM migrations WHERE name = (SELECT max(name) FROM migrations)');

  const tool = new TestServer({ env, leavesOlder: true });
  expect(await tool.admin('set', 'heli', 'off')).toContain('older version');
  expect(await tool.admin('restart', '120')).toContain('announced');
  expect(readdirSync(home).filter((file) => file.includes('before'))).toEqual([]);
});

test('a letter brings any reward, and the ads can be taken away', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  await server.admin('mail', 'ana', 'Valeu!', 'Pelo <b>relato</b>.', 'gems=30', 'item=paint:matte', 'vip=2');
  await server.admin('mail', 'ana', 'Oi', 'Sem prêmio.');
  await server.admin('give', 'ana', 'noAds');
  await server.admin('give', 'ana', 'item', 'pack:visual');
  expect(ana.user().owned).toContain('neon:rgb');
  const [plain, letter] = (await ana.ok('GET /api/mail')).mail;
  expect([plain.reward, letter.reward]).toEqual([
    undefined,
    { gems: 30, goods: [{ id: 'paint:matte', name: 'Pintura Preto fosco' }], vipDays: 2 },
  ]);
  await ana.ok('POST /api/mail', { act: 'claim', id: letter.id });
  expect(ana.user()).toMatchObject({ gems: 30, vip: true, noAds: true });
  expect(await server.admin('mail', 'ana', 'Oi', 'Olá', 'luck=5')).toContain('Usage');
});

test('mistakes are explained and change nothing; check finds money that did not pass the ledger', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  for (const command of [
    'give Bia gold 5',
    'give Ana gold -5',
    'give Ana luck 5',
    'clock tomorrow',
    'set heli maybe',
    'set heli 5',
    'set chatTradutr on',
    'give Ana item paint:crome',
    'give Ana tag testr',
  ]) {
    expect(await server.admin(...command.split(' '))).toContain('Usage:');
  }
  server.give('Ana', { gems: 1 });
  server.backEnd.store.run`UPDATE wallets SET gold = 9 WHERE account_id = ${ana.id}`;
  expect(await server.admin('check')).toMatch(/^Ana: .* by 9 gold\.\nUsage/);
});

test('a command that fails half-way leaves what it had begun to change', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const wins = async () => Object.keys((await ana.ok('POST /api/carreira', { act: 'estado' })).carreira.fases);
  await server.admin('career', 'ana', 'c1-03');
  server.backEnd.store.db.exec(`
    CREATE TRIGGER full BEFORE INSERT ON career_phases WHEN NEW.phase = 'c1-05' BEGIN SELECT RAISE(ABORT, 'full'); END`);
  await expect(server.admin('career', 'ana', 'c1-09')).rejects.toThrow('full');
  expect(await wins()).toEqual(['c1-01', 'c1-02']);
});
