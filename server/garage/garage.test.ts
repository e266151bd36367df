/*
 * Checks what an account may show and claim: the look on its profile, lent items, the starter car
 * and the basic parts. Most of it saves something through a route, then changes a switch or the
 * clock, and reads the profile again. That second reading shows that rights are judged when a
 * profile is read, not just when it is saved.
 */
import { expect, test } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { type TestPlayer, TestServer } from '../testing/TestServer';
import { DAY_MS, MINUTE_MS } from '../time/calendar';

/**
 * Saves as the player but reads as a guest, so the result is what others see. The name in capitals
 * also checks that profiles are found whatever the case of the letters.
 */
async function afterRoundTrip(server: TestServer, player: TestPlayer, look: object) {
  await player.ok('POST /api/profile/car', { look });
  return (await server.guest.ok('GET /api/profile', { name: player.name.toUpperCase() })).profile.look;
}

test('a profile keeps of a look what its own account may use, by the switches of the server', async () => {
  const server = new TestServer();
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  const paid = { model: 'carriola', paint: 'chrome', ts: 'rl1', fa1: stripeCode(stripeDefaults('a')) };
  server.give('Ana', { items: ['xc:carriola', 'paint:chrome', 'tow:red', 'fx:dupla'] });

  expect((await ana.ok('GET /api/profile', { name: 'Ana' })).profile.look).toBeUndefined();
  // The unusable `rim` falls back to its default and the unknown `extra` disappears, while the
  // four fields that Ana has items for stay.
  expect(await afterRoundTrip(server, ana, { ...paid, rim: '<b>', extra: 1 })).toEqual({ ...LOOK_DEFAULTS, ...paid });
  expect(await afterRoundTrip(server, bia, paid)).toEqual(LOOK_DEFAULTS);
  // Only the model depends on this switch: it falls back to `aero`, and the chrome paint stays.
  server.setSwitch('carriola', false);
  expect(await afterRoundTrip(server, ana, paid)).toMatchObject({ model: 'aero', paint: 'chrome' });
  expect(await ana.call('GET /api/profile', { name: 'Caio' })).toMatchObject({ ok: false, status: 404 });
});

test("a loan counts until the server's clock has passed it, and is never owned", async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  await server.admin('loan', 'Ana', 'paint:chrome,neon:rgb', '60');
  // The loan was given in seconds and `left` is in milliseconds: 60,000 - 59,000 = 1000.
  server.advance(59_000);
  expect(ana.user()).toMatchObject({ owned: [], loans: [{ id: 'paint:chrome', ids: ['neon:rgb'], left: 1000 }] });
  expect(await afterRoundTrip(server, ana, { paint: 'chrome', neon: 'rgb' })).toMatchObject({ neon: 'rgb' });

  server.advance(1000);
  expect(ana.user().loans).toEqual([]);
  // Nothing was saved since the loan ran out, so the stored look must be cut down as it is read.
  expect((await ana.ok('GET /api/profile', { name: 'Ana' })).profile.look).toEqual(LOOK_DEFAULTS);
});

test('a lent car on the profile gives way to the own one, which nobody else is told of before', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  server.give('Ana', { items: ['paint:matte'] });
  await server.admin('loan', 'Ana', 'car:hachi,paint:chrome', '60');
  const [look, own] = [
    { model: 'hachi', paint: 'chrome' },
    { model: 'kaze', paint: 'matte', neon: 'red' },
  ];
  await ana.ok('POST /api/profile/car', { look, own });
  const page = (viewer: Pick<TestPlayer, 'ok'>) => viewer.ok('GET /api/profile', { name: 'Ana' });
  expect(await page(ana)).toMatchObject({ profile: { look }, own });
  expect(await page(server.guest)).not.toHaveProperty('own');
  // Exactly the 60 seconds of the loan. The next reading must show the own car without another
  // save.
  server.advance(MINUTE_MS);
  expect((await page(server.guest)).profile.look).toMatchObject(own);
});

test('a new account gets one starter car, with its induction', async () => {
  const server = new TestServer();
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  // `kaze` is no starter model. The refusal must not use up the one claim, which the next line
  // needs.
  expect((await ana.call('POST /api/starter', { model: 'kaze' })).ok).toBe(false);
  const { user } = await ana.ok('POST /api/starter', { model: 'stallion' });
  expect(user).toMatchObject({ starter: 'stallion', perf: { stallion: { type: 'sc', aspOwn: ['sc'], ind: 0 } } });
  // A second claim is answered without an error, but the user record stays as it was, `stallion`
  // included.
  expect((await ana.ok('POST /api/starter', { model: 'aero' })).user).toEqual(user);

  // Bia has not claimed yet, so her age alone decides, and exactly 7 days is no longer new.
  server.advance(7 * DAY_MS);
  expect(await bia.call('POST /api/starter', { model: 'aero' })).toMatchObject({ ok: false, notNew: true });
});

test('the basic parts of the first car stay on it after the trial, one of a kind and nothing else', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const claim = (...parts: string[]) => ana.call('POST /api/starter', { model: 'falke8', parts });
  // `swan` belongs to no basic slot, so 0 slots are found for 1 item. `gt` and `lip` share a slot,
  // which makes 1 for 2. Both lists are refused before the starter is stored, so the claim below
  // still works.
  for (const list of [['wing:swan'], ['wing:gt', 'wing:lip']])
    expect(await claim(...list)).toMatchObject({ ok: false });
  expect(await claim('wing:gt', 'skirt:sport')).toMatchObject({ ok: true });
  // Succeeds but gives nothing: the account has its starter, so the route returns before it looks
  // at the parts. That is why the hood ends as `stock`.
  await claim('hood:vents');
  // The whole length of the trial, so from here on the look depends on what was kept.
  server.advance(30 * MINUTE_MS);
  const look = { model: 'falke8', wing: 'gt', skirts: 'sport', hood: 'vents' };
  expect(await afterRoundTrip(server, ana, look)).toMatchObject({ ...look, hood: 'stock' });
});
