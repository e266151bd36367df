/*
 * Plays out tuning through the server's routes with a player named Ana: buying upgrades, fitting
 * owned pieces, the speed allowed in a run, locks by level and timed kits. Time passes only when a
 * test advances the server's clock, which is how the deal of the day and the kits' remaining days
 * are brought to a known point. Kits, and the levels of one car, are written straight into the
 * store, so that no test has to earn them first.
 */
import { expect, test } from 'vitest';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { TestServer } from '../testing/TestServer';
import { DAY_MS } from '../time/calendar';
import { setCarPerf } from './carPerf';
import { addKit, perfExtrasOf } from './perfExtras';

async function withAna(wallet: { gold?: number; gems?: number }) {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  server.give('Ana', wallet);
  // Goes forward a day at a time until the wanted part is on offer. The deals take turns, so this
  // ends within one round, but only for a part that is among them.
  const dealOn = async (part: string) => {
    while ((await ana.ok('GET /api/perf')).perf.deal?.part !== part) server.advance(DAY_MS);
  };
  // Prices depend on the day, so each test starts on the same deal and can expect fixed numbers.
  await dealOn('tires');
  return { server, ana, dealOn };
}

const forGold = { car: 'aero', currency: 'gold' } as const;

test('stages and levels are sold in order, at the price of the day, and once to a key', async () => {
  const { ana, dealOn } = await withAna({ gold: 1000, gems: 9 });
  const buy = (body: object) => ana.call('POST /api/perf/buy', { ...forGold, ...body } as never);

  const first = { stage: 1, nonce: 'a'.repeat(16) };
  // Both answers show 920 gold: the second request has the same nonce and is not charged again.
  for (const body of [first, first]) expect(await buy(body)).toMatchObject({ price: 80, user: { gold: 920 } });
  // Sent without a nonce, these are judged as new purchases. Stage 1 is already there, while stage
  // 3 and motor level 3 each skip a step.
  const refused = [{ stage: 1 }, { stage: 3 }, { part: 'motor', level: 3 }, { tire: 'rua' }, { asp: 'stock' }];
  for (const body of refused) expect(await buy(body)).toMatchObject({ ok: false, status: 409 });
  // The price in the body has no effect; 20 is what the server's table says.
  expect(await buy({ part: 'motor', level: 2, price: 0 })).toMatchObject({ price: 20 });
  // The motor is already at level 2, yet stage 2 can still be bought for the rest of the car.
  expect(await buy({ stage: 2 })).toMatchObject({ price: 60 });
  expect(await buy({ stage: 3, currency: 'gems' })).toMatchObject({ price: 9, levels: { motor: 3, susp: 3 } });

  expect(await buy({ tire: 'drift' })).toMatchObject({ price: 80, levels: { tire: 'drift' } });
  // Moves on from the tires' day, so the next set is sold without their discount.
  await dealOn('ind');
  expect(await buy({ tire: 'semi' })).toMatchObject({ price: 100 });
  expect(await buy({ asp: 'sc', currency: 'gems' })).toMatchObject({ ok: false, need: 4, currency: 'gems' });
  // 1000 less 80, 20, 60, 80 and 100 leaves 660 gold. The induction is still 'stock', so the
  // purchase that failed for want of gems changed nothing.
  expect(ana.user()).toMatchObject({ gold: 660, gems: 0, perf: { aero: { type: 'stock', tire: 'semi' } } });
});

test('only an own car is tuned, and it changes only to what it owns', async () => {
  const { server, ana } = await withAna({ gold: 1000 });
  await server.admin('loan', 'Ana', 'cars:jdm', '60');
  // None of these is Ana's for good. The loan does not help, because `ownsCar` leaves lent items
  // out.
  for (const car of ['senko', 'vierrs', 'bicycle']) {
    expect(await ana.call('POST /api/perf/buy', { ...forGold, car, stage: 1 })).toMatchObject({ status: 403 });
  }
  expect(await ana.call('POST /api/perf/type', { car: 'aero', type: 'turbo' })).toMatchObject({ status: 403 });
  await ana.ok('POST /api/perf/buy', { ...forGold, asp: 'turbo' });
  // Going back costs nothing and gives nothing up: the turbo stays in `aspOwn` and the gold stays
  // at 900.
  await ana.ok('POST /api/perf/type', { car: 'aero', type: 'stock' });
  expect(ana.user()).toMatchObject({ gold: 900, perf: { aero: { type: 'stock', aspOwn: ['turbo'] } } });
});

test("a run may be as fast as its car's tuning allows", async () => {
  const { server, ana } = await withAna({ gold: 100 });
  const scoreAt110 = async () => {
    const { ticket } = await ana.ok('POST /api/progress/start', { dev: '' });
    // The clock moves by the same 100 seconds that the score claims, so that the speed, 11,000 /
    // 100 = 110, is the only thing left to object to.
    server.advance(100_000);
    return ana.call('POST /api/score', { ticket, distance: 11_000, seconds: 100, car: 'aero' });
  };
  expect(await scoreAt110()).toMatchObject({ ok: false, why: 'speed' });
  // The same run is accepted once the tires are bought: the limit comes from the car's stored
  // tuning.
  await ana.ok('POST /api/perf/buy', { ...forGold, tire: 'slick' });
  expect(await scoreAt110()).toMatchObject({ ok: true });
});

test('car progression locks the cars of later levels until gems are paid, but no car that was tuned', async () => {
  const { server, ana } = await withAna({ gold: 80, gems: 60 });
  // Tuned while the progression is still off. This is what keeps 'ryu' free of a lock further
  // down.
  await ana.ok('POST /api/perf/buy', { ...forGold, car: 'ryu', stage: 1 });
  expect(ana.user().pc).toBeUndefined();
  server.setSwitch('progCarros', true);
  expect(ana.user().pc?.next).toEqual({ m: 'quadrado', l: 2 });
  // An entry with 'pl:' in `owned` stands for a lock, not for something gained: it is there while
  // the car is refused and goes away once it is unlocked.
  expect(ana.user().owned).toContain('pl:kaze');
  expect(ana.user().owned).not.toContain('pl:ryu');
  expect(await ana.call('POST /api/perf/buy', { ...forGold, car: 'kaze', stage: 1 })).toMatchObject({ status: 403 });

  const unlock = (model: string) => ana.call('POST /api/prog/unlock', { model });
  expect(await unlock('kaze')).toMatchObject({ price: 50 });
  // 60 gems less 50 leaves 10, and asking again takes nothing more.
  expect(await unlock('kaze')).toMatchObject({ already: true, user: { gems: 10 } });
  expect(await unlock('fulmine')).toMatchObject({ ok: false, need: 190 });
  expect(await unlock('senko')).toMatchObject({ ok: false });
  expect(ana.user().owned).not.toContain('pl:kaze');
});

test('a kit is used by what it is, and for something', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  // The nonce is built from the position, the stage and the car, so that different uses are not
  // taken for repeats of one another.
  const use = (i: number, kit?: { s: number; d: number }, car = 'aero') =>
    ana.call('POST /api/passe2/kit', { car, i, kit, nonce: `${i} ${kit?.s} ${car}` });
  for (const kit of [
    [2, 3],
    [4, 1],
    [3, 5],
  ] as const)
    addKit(server.backEnd, ana.id, kit);

  // Another device has used the first one since the list was drawn.
  await use(0);
  // Half of the stage 2 kit's three days are over, which leaves 1.5.
  server.advance(1.5 * DAY_MS);
  expect(await use(1, { s: 3, d: 5 })).toMatchObject({ ok: true });
  expect(ana.user().perfT.aero).toMatchObject({ s: 3 });
  // The better kit took over, and the 1.5 days left of the old one came back rounded up to 2, at
  // the end of the list. The stage 4 kit was not touched.
  expect(perfExtrasOf(server.backEnd, ana.id).kits).toEqual([
    { s: 4, d: 1 },
    { s: 2, d: 2 },
  ]);
  // The only kit like this was used just now, so it is refused as gone and no other is taken in
  // its place.
  expect(await use(2, { s: 3, d: 5 })).toMatchObject({ ok: false, status: 409 });

  // Every part is at 2 or above, so a stage 2 kit would raise nothing. One part below 2 would be
  // enough for it to be accepted.
  const level = { motor: 2, ind: 2, tank: 2, brakes: 2, susp: 3 };
  setCarPerf(server.backEnd, ana.id, 'kaze', { ...STOCK_PERF, ...level });
  expect(await use(1, { s: 2, d: 2 }, 'kaze')).toMatchObject({
    ok: false,
    error: 'Este carro já chegou ao estágio desse kit.',
  });
  // A refused kit is not used up.
  expect(perfExtrasOf(server.backEnd, ana.id).kits).toHaveLength(2);
});
