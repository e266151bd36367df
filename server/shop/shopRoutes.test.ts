import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { TestServer } from '../testing/TestServer';

async function shopper(gems: number) {
  const server = new TestServer();
  server.setSwitch('perso2', true);
  const ana = await server.signUp('Ana');
  server.give('Ana', { gems, gold: 10_000 });
  const buy = (item: string, nonce?: string, currency: 'gold' | 'gems' = 'gems') =>
    ana.call('POST /api/shop/buy', { item, currency, nonce });
  return { server, ana, buy };
}

test('a purchase is paid once for its nonce, and its repeat tells the wallet as it is by then', async () => {
  const { server, buy } = await shopper(50);
  expect(await buy('ui:rosa', 'n1')).toMatchObject({ ok: false, need: 10, currency: 'gems' });
  server.give('Ana', { gems: 100 });
  expect(await buy('ui:rosa', 'n1')).toMatchObject({ ok: true, user: { gems: 90, owned: ['ui:rosa'] } });
  await buy('ui:verde', 'n2');
  expect(await buy('ui:rosa', 'n1')).toMatchObject({ ok: true, user: { gems: 30 } });
  expect(await buy('ui:ciano', 'n1')).toMatchObject({ ok: false, status: 409 });
  expect(await server.admin('check')).toContain('Every wallet');
});

test('nothing is sold that is owned, unknown, switched off or priced in the other currency', async () => {
  const { server, ana, buy } = await shopper(1000);
  const refusal = async (answer: ReturnType<typeof buy>) => ((await answer) as { error?: string }).error;
  expect(await refusal(buy('ui:rosa', undefined, 'gold'))).toContain('nessa moeda');
  expect(await refusal(buy('constructor'))).toContain('não está à venda');
  server.setSwitch('perso2', false);
  expect(await refusal(buy('ui:all'))).toContain('não está à venda');
  server.setSwitch('perso2', true);
  await buy('ui:all');
  for (const item of ['ui:all', 'ui:rosa']) expect(await refusal(buy(item))).toContain('já tem');
  expect(ana.user()).toMatchObject({ gems: 750, gold: 10_000 });
});

test('purchases that are asked again after a restart get their first answer, and cost nothing more', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-shop-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const env = { DATABASE: join(home, 'game.sqlite') };
  const first = new TestServer({ env });
  const { token } = await first.signUp('Ana');
  first.give('Ana', { gold: 10_000 });
  const buyAndStop = async (server: TestServer) => {
    const ana = server.withToken(token);
    await ana.ok('POST /api/shop/buy', { item: 'rim:blade', currency: 'gold', nonce: 'n1' });
    const { user } = await ana.ok('POST /api/perf/buy', { car: 'aero', stage: 1, currency: 'gold', nonce: 'n2' });
    server.close();
    return user;
  };

  const gold = (await buyAndStop(first))?.gold;
  expect(gold).toBeLessThan(10_000);
  const again = await buyAndStop(new TestServer({ env }));
  expect(again).toMatchObject({ gold, owned: ['rim:blade'], perf: { aero: { motor: 1 } } });
});
