import { expect, test } from 'vitest';
import { logRun } from '../../runs/runLog';
import { TestServer } from '../../testing/TestServer';
import { DAY_MS } from '../../time/calendar';

async function driver() {
  const server = new TestServer();
  server.setSwitch('merito', true);
  const ana = await server.signUp('Ana');
  const drive = (runs: number, distance: number) => {
    const counts = { distance, seconds: 60, nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 };
    const run = { accountId: ana.id, startedAt: server.backEnd.clock.now(), mode: 'solo', model: 'aero', ...counts };
    for (let n = 0; n < runs; n++) logRun(server.backEnd, run as Parameters<typeof logRun>[1], 0);
  };
  const whyNot = async (prize: string) => (await ana.ok('GET /api/merito')).items.find(({ id }) => id === prize)?.why;
  const trade = (id: string, pick = '', nonce?: string) => ana.call('POST /api/merito', { id, pick, nonce });
  return { server, ana, drive, whyNot, trade };
}

test('cones need merit, are traded once for a nonce, and only so often a week', async () => {
  const { server, ana, drive, whyNot, trade } = await driver();
  server.give('Ana', { tickets: 8 });
  drive(50, 999);
  expect(await whyNot('ouro')).toBe('Falta mérito.');
  expect(await trade('ouro')).toMatchObject({ ok: false, tickets: 8, stats: { runs: 0, km: 0 } });
  drive(5, 2000);
  expect(await trade('ouro', '', 'n1')).toMatchObject({ prize: { kind: 'gold', amount: 2000, cost: 3 }, tickets: 5 });
  expect(await trade('ouro', '', 'n1')).toMatchObject({ ok: true, tickets: 5, user: { gold: 2000, tickets: 5 } });
  expect(await trade('ouro')).toMatchObject({ tickets: 2 });
  expect(await whyNot('ouro')).toBe('Limite desta semana atingido.');
  // That was a Wednesday.
  server.setTime('2026-10-18 23:59');
  expect(await whyNot('ouro')).toBe('Limite desta semana atingido.');
  server.setTime('2026-10-19 00:00');
  expect(await whyNot('ouro')).toBe('Falta 1 cone.');
  server.advance(30 * DAY_MS);
  expect([await whyNot('ouro'), ana.user().tickets]).toEqual(['Falta mérito.', 2]);
});

test('a car is picked from those that are missing; without merit prizes nothing is traded', async () => {
  const { server, ana, drive, whyNot, trade } = await driver();
  server.give('Ana', { tickets: 60, items: ['cars:jdm'] });
  drive(60, 5000);
  expect((await trade('carro', 'car:senko')).ok).toBe(false);
  expect((await trade('carro', 'x:hiperion')).ok).toBe(false);
  expect(await trade('carro', 'car:brasa')).toMatchObject({ prize: { kind: 'car', item: 'car:brasa' } });
  expect([ana.user().owned, ana.user().tickets]).toEqual([['car:brasa', 'cars:jdm'], 48]);
  const { events } = await server.guest.ok('GET /api/feed');
  expect(events).toMatchObject([{ t: 'merit', car: 'brasa', name: 'Ana' }]);
  server.give('Ana', { items: ['x:kaze_rubi', 'x:ryu_rubi', 'x:stallion_rubi', 'x:tubarao_rubi'] });
  expect(await whyNot('rubi')).toBe('Você já tem todos.');
  server.setSwitch('merito', false);
  expect((await trade('ouro')).ok).toBe(false);
});
