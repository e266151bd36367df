import { expect, test } from 'vitest';
import type { CarreiraResultado } from '@/career/rules/phaseRecord';
import { TEST_PASSWORD, type TestPlayer, TestServer } from '../testing/TestServer';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { partsOf } from './careerParts';

const ROUTE = 'POST /api/carreira';
const WON: CarreiraResultado = { fim: 'chegou', d: 1500, t: 23, raspoes: 5, nitro: 9, fugas: 0, rivais: [23.65] };

async function withAna() {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  server.give('Ana', { gold: 1000 });
  return { server, ana, drive: driver(server, ana) };
}

/** Drives a fase: it takes a minute, and is started unless told otherwise. */
function driver(server: TestServer, player: TestPlayer) {
  return async (fase: string, run: Partial<CarreiraResultado> = {}, { starts = true, takesMs = 60_000 } = {}) => {
    const { tentativa = '' } = await player.ok(ROUTE, { act: 'preparar', fase, car: 'aero' });
    if (starts) await player.ok(ROUTE, { act: 'largar', tentativa });
    server.advance(takesMs);
    const finish = { act: 'terminar', tentativa, r: { ...WON, ...run } } as const;
    return { finish, ...(await player.ok(ROUTE, finish)) };
  };
}

test('a first win pays with its estrelas and opens the next fase once, also when told again hours later', async () => {
  const { server, ana, drive } = await withAna();
  const first = await drive('c1-01');
  expect(first).toMatchObject({
    venceu: true,
    estrelas: 3,
    pos: 1,
    proxima: 'c1-02',
    user: { gold: 1108 },
    partes: [
      ['vitoria', 55],
      ['estrela2', 21],
      ['estrela3', 32],
    ],
    carreira: { atual: 'c1-02', fases: { 'c1-01': { e: 3 } }, tent: null },
  });
  server.advance(2 * HOUR_MS);
  const again = await ana.ok(ROUTE, { ...first.finish, r: { ...WON, fim: 'bateu' } });
  expect(again).toMatchObject({ venceu: true, partes: first.partes, user: { gold: 1108 } });
  await expect(server.admin('check')).resolves.not.toContain('Usage');
});

test('repeated wins pay a little, up to the limit of the day', async () => {
  const { server, drive } = await withAna();
  await drive('c1-01', { raspoes: 0 });
  expect((await drive('c1-01')).partes).toEqual([
    ['repete', 6],
    ['estrela2', 21],
    ['estrela3', 32],
  ]);
  for (let i = 0; i < 19; i++) expect((await drive('c1-01')).partes).toEqual([['repete', 6]]);
  expect(await drive('c1-01')).toMatchObject({
    venceu: true,
    partes: [],
    carreira: { repeteHoje: 120, repeteDia: 120 },
  });
  server.advance(DAY_MS);
  expect((await drive('c1-01')).partes).toEqual([['repete', 6]]);
});

test('what was not driven is not paid', async () => {
  const { drive } = await withAna();
  const refused = { venceu: false, estrelas: 0, partes: [], user: { gold: 1000 }, carreira: { atual: 'c1-01' } };
  const madeUp: Partial<CarreiraResultado>[] = [
    ...[{ t: 12 }, { t: Number.NaN }, { t: -1 }, { t: 90 }, { d: 900 }],
    ...[{ raspoes: 5000 }, { nitro: 60 }, { fugas: 40 }],
  ];
  for (const run of madeUp)
    expect(await drive('c1-01', run), JSON.stringify(run)).toMatchObject({ ...refused, recusada: true });
  const leftBeforeTheStart = await drive('c1-01', { fim: 'desistiu', d: 0, t: 0 }, { starts: false });
  expect(leftBeforeTheStart).toMatchObject({ ...refused, semLargada: true, gastas: [] });
  for (const fim of ['bateu', 'preso', 'desistiu'] as const) {
    const lost = await drive('c1-01', { fim, d: 300, t: 8 });
    expect(lost).toMatchObject({ ...refused, pos: 2 });
    expect(lost.recusada).toBeUndefined();
  }
});

test('a part works for five starts, however they end, and a repeated start is one', async () => {
  const { ana, drive } = await withAna();
  const purchase = { act: 'comprar', peca: 'turbina', nonce: 'one-tap' } as const;
  for (const order of [purchase, purchase]) expect(await ana.ok(ROUTE, order)).toMatchObject({ user: { gold: 650 } });
  const { carreira } = await ana.ok(ROUTE, { act: 'estado' });
  expect(carreira.pecas).toEqual([expect.objectContaining({ t: 'turbina', left: 5, max: 5, st: 'boa' })]);
  const [{ id }] = carreira.pecas;
  expect(await ana.call(ROUTE, { act: 'equipar', slot: 'nitro', id })).toMatchObject({ ok: false, status: 404 });
  await ana.ok(ROUTE, { act: 'equipar', slot: 'motor', id });

  const { tentativa = '', fx, pecas } = await ana.ok(ROUTE, { act: 'preparar', fase: 'c1-01', car: 'aero' });
  expect({ fx, left: pecas?.map(({ left }) => left) }).toEqual({ fx: { cruise: 0.03, boostAccel: 0.08 }, left: [5] });
  // The page was closed in the middle of this one.
  for (let sent = 0; sent < 3; sent++) await ana.ok(ROUTE, { act: 'largar', tentativa });
  expect((await ana.ok(ROUTE, { act: 'estado' })).carreira).toMatchObject({ tent: tentativa, procurado: { n: 1 } });

  expect((await drive('c1-01', { t: 0 }, { starts: false })).carreira.pecas[0].left).toBe(4);
  // The word of this start was lost.
  expect((await drive('c1-01', {}, { starts: false })).gastas).toMatchObject([{ left: 3 }]);
  for (const left of [2, 1]) expect((await drive('c1-01', { fim: 'desistiu' })).gastas).toMatchObject([{ left }]);
  const last = await drive('c1-01');
  expect(last).toMatchObject({ gastas: [{ left: 0 }], carreira: { eq: {}, pecas: [{ st: 'gasta' }] } });
  expect((await ana.ok(ROUTE, { act: 'preparar', fase: 'c1-01', car: 'aero' })).fx).toEqual({});
});

test('the last run of an old part tells of it, however many newer ones are worn out', async () => {
  const { server, ana, drive } = await withAna();
  server.give('Ana', { gold: 2000 });
  for (let i = 0; i < 8; i++) await ana.ok(ROUTE, { act: 'comprar', peca: 'turbina', nonce: `part-${i}` });
  const [oldest, ...newer] = partsOf(server.backEnd, ana.id).reverse();
  for (const { id } of newer) server.backEnd.store.update('career_parts', id, { usesLeft: 0 });
  server.backEnd.store.update('career_parts', oldest.id, { usesLeft: 1 });
  await ana.ok(ROUTE, { act: 'equipar', slot: 'motor', id: String(oldest.id) });
  const { gastas, carreira } = await drive('c1-01');
  expect([gastas, carreira.pecas.length]).toEqual([[expect.objectContaining({ left: 0 })], 6]);
});

test('five runs raise the wanted level, more police comes, and the escape race lowers it', async () => {
  const { server, ana, drive } = await withAna();
  const prepare = (fase: string) => ana.ok(ROUTE, { act: 'preparar', fase, car: 'aero' });
  expect(await ana.call(ROUTE, { act: 'preparar', fase: 'fuga', car: 'aero' })).toMatchObject({ status: 409 });
  for (let run = 1; run <= 5; run++) await drive('c1-01');
  expect((await ana.ok(ROUTE, { act: 'estado' })).carreira.procurado).toEqual({ lv: 1, n: 0, por: 5 });
  const escaped = await drive('fuga', { d: 1900, t: 36 });
  expect(escaped).toMatchObject({
    fugiu: true,
    procurado: 0,
    partes: [],
    proxima: 'c1-02',
    carreira: { procurado: { n: 0 } },
  });
  expect(await ana.ok(ROUTE, escaped.finish)).toMatchObject({ procurado: 0, carreira: { procurado: { lv: 0 } } });

  await server.admin('career', 'Ana', 'c1-18');
  expect((await prepare('c1-01')).policia).toEqual({ modo: 'sem', spawnMul: 1, heli: false });
  expect((await prepare('c1-18')).policia).toEqual({ modo: 'muita', spawnMul: 0.05, heli: true });
  await server.admin('wanted', 'Ana', '3');
  expect((await prepare('c1-01')).policia).toEqual({ modo: 'normal', spawnMul: 0.62, heli: true });
  expect(await prepare('fuga')).toMatchObject({ procurado: 3, policia: { modo: 'perseguicao' } });
});

test('a fase wants to be open, with an own car of its level, and an attempt belongs to its account', async () => {
  const { server, ana } = await withAna();
  const bia = await server.signUp('Bia');
  const prepare = (fase: string, car = 'aero') => ana.call(ROUTE, { act: 'preparar', fase, car });
  expect(await prepare('c1-02')).toMatchObject({ ok: false, status: 403 });
  expect(await prepare('c13-01')).toMatchObject({ ok: false, status: 404 });
  for (const car of ['vierrs', 'bicycle', ''])
    expect(await prepare('c1-01', car)).toMatchObject({ ok: false, status: 403 });

  await server.admin('career', 'Ana', 'c2-01');
  expect(await prepare('c2-01')).toMatchObject({ ok: false, status: 409, error: expect.stringContaining('10') });
  await server.admin('tune', 'Ana', 'aero', '12');
  const { tentativa = '' } = await ana.ok(ROUTE, { act: 'preparar', fase: 'c2-01', car: 'aero' });
  expect(await ana.call(ROUTE, { act: 'preparar', fase: 'c2-01', car: 'aero' })).toMatchObject({ nivel: 12, adapt: 1 });
  expect(await bia.call(ROUTE, { act: 'largar', tentativa })).toMatchObject({ ok: false, status: 404 });
  expect(await bia.call(ROUTE, { act: 'terminar', tentativa, r: WON })).toMatchObject({ ok: false, status: 404 });
});

test('after a sign-out only the result of a run that began before it is taken', async () => {
  const { server, ana } = await withAna();
  const prepare = (player: Pick<TestPlayer, 'call'>) =>
    player.call(ROUTE, { act: 'preparar', fase: 'c1-01', car: 'aero' }) as Promise<{ tentativa: string }>;
  const { tentativa } = await prepare(ana);
  const { token } = await server.guest.ok('POST /api/login', { name: 'Ana', password: TEST_PASSWORD });
  server.advance(60_000);
  await ana.ok('POST /api/logout');
  server.advance(1);
  const later = await prepare(server.withToken(token));
  expect(await ana.call(ROUTE, { act: 'terminar', tentativa: later.tentativa, r: WON })).toMatchObject({ status: 401 });
  expect(await ana.call(ROUTE, { act: 'comprar', peca: 'turbina', nonce: 'one-tap' })).toMatchObject({ status: 401 });
  expect(await ana.call(ROUTE, { act: 'terminar', tentativa, r: WON })).toMatchObject({ venceu: true });
  expect(ana.user().gold).toBe(1108);
});

test('rivals wait for newcomers, and longer for whoever loses again and again', async () => {
  const { drive, ana } = await withAna();
  const adapt = async (fase: string) => (await ana.ok(ROUTE, { act: 'preparar', fase, car: 'aero' })).adapt;
  for (const eased of [1.2, 1.3, 1.4, 1.5, 1.5]) {
    expect(await adapt('c1-01')).toBe(eased);
    await drive('c1-01', { fim: 'bateu' });
  }
  await drive('c1-01');
  expect([await adapt('c1-01'), await adapt('c1-02')]).toEqual([0.95, 1.2]);
});
