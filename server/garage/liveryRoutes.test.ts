/*
 * Follows stripes and sticker texts through the routes that save them, check them and show them on
 * a profile. `owner` sets up an account with the items needed, and the tests then try good and bad
 * input side by side, so that a refusal can be put down to the one thing that differs.
 */
import { expect, test } from 'vitest';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { stickerFields } from '../../tests/support/cars/liveries';
import { TestServer } from '../testing/TestServer';

const [double, banner, bolt] = ['a', 'h', 'k'].map((code) => stripeCode(stripeDefaults(code)));

/**
 * `cars` is a function because it asks the server anew at each call; a stored value would not show
 * what a later save did.
 */
async function owner() {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  server.give('Ana', { items: ['fx:jdm', 'decal:tovan01', 'plate:custom'] });
  return { server, ana, cars: async () => (await ana.ok('POST /api/faixas', {})).cars };
}

test("stripes are kept for one account's model, and a refused save changes nothing", async () => {
  const { server, ana, cars } = await owner();
  const kept = { fa1: double, fa2: banner, fat: 'Noite' };
  await ana.ok('POST /api/faixas/save', { car: 'kaze', ...kept });
  // Each entry is laid over a valid save and spoils it in one way. `constructor` is a name that
  // plain objects inherit, so a careless lookup by model would find something there.
  for (const forged of [{ fa2: bolt }, { fa1: 'zz' }, { fa2: banner, fat: 'p0rra' }, { car: 'constructor' }]) {
    expect((await ana.call('POST /api/faixas/save', { car: 'kaze', fa1: double, ...forged })).ok).toBe(false);
  }
  expect(await cars()).toEqual({ kaze: kept });
  const bia = await server.signUp('Bia');
  expect(await bia.ok('POST /api/faixas', {})).toMatchObject({ own: false, cars: {} });
  expect((await bia.ok('POST /api/faixas', {})).items).toContainEqual({ id: 'fx:jdm', gems: 200 });

  // A save that names no stripes clears the model, and its entry goes with them.
  await ana.ok('POST /api/faixas/save', { car: 'kaze' });
  expect(await cars()).toEqual({});
});

test.each(['POST /api/faixas/text', 'POST /api/decal/text'] as const)(
  '%s cleans a text or refuses it',
  async (check) => {
    const { ana } = await owner();
    // Brackets, digits and spare spaces go, while the accent in "São" stays.
    expect((await ana.ok(check, { text: ' <Noite>  São Paulo 1999' })).text).toBe('Noite São Paulo');
    // Signs alone, a swear word disguised by a digit or an accent, and a web address are refused
    // outright, not trimmed into something else.
    for (const text of ['<>!', 'P0RRA', 'pôrra', 'meusite.com'])
      expect((await ana.call(check, { text })).ok).toBe(false);
  },
);

test('a text that skipped the check does not reach the profile', async () => {
  const { ana } = await owner();
  // Sends the text straight to the profile car, without asking either check route first.
  const shown = async (text: string) => {
    await ana.ok('POST /api/profile/car', { look: { ...stickerFields(), fa1: banner, fat: text, dt: text } });
    const { look } = (await ana.ok('GET /api/profile', { name: 'Ana' })).profile;
    return [look?.fat, look?.dt];
  };
  // Shows that both fields do come through for this account, so their absence below is due to the
  // text.
  expect(await shown('Noite')).toEqual(['Noite', 'Noite']);
  expect(await shown('meusite.com')).toEqual([undefined, undefined]);
});
