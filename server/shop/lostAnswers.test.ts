import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { TestServer } from '../testing/TestServer';

test('purchases whose answers get lost, on a server that stops in between: none is lost, none is charged twice', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-lost-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const env = { DATABASE: join(home, 'game.sqlite') };
  let server = new TestServer({ env });
  const { token } = await server.signUp('Ana');
  const restart = () => {
    server.close();
    server = new TestServer({ env });
  };
  const payer = { name: 'Ana Souza', cpf: '52998224725', email: 'ana@example.com', holder: 'ANA' };
  const card = { ...payer, item: 'coins:480', card: 'tok-paid-0123456789abcdef' };

  const rounds = 24;
  for (let round = 0; round < rounds; round++) {
    for (let asked = 0; asked <= round % 3; asked++) {
      const ana = server.withToken(token);
      const nonce = `n${round}`;
      if (round % 2 === 0) await ana.ok('POST /api/card/pay', { ...card, nonce });
      else await ana.ok('POST /api/shop/buy', { item: 'vip:30', currency: 'gems', nonce });
      if (round % 8 === 5) restart();
    }
  }
  const { user } = await server.withToken(token).ok('GET /api/me');
  const purchases = rounds / 2;
  // The first pack is doubled.
  expect(user?.gems).toBe((purchases + 1) * 480 - purchases * 250);
  expect(await server.admin('check')).toContain('Every wallet');
  server.close();
});
