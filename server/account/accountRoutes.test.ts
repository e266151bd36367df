import { expect, test } from 'vitest';
import { TERMS_VERSION } from '@/account/terms/terms';
import { TEST_PASSWORD, TestServer } from '../testing/TestServer';
import { DAY_MS, MINUTE_MS } from '../time/calendar';
import { accountById } from './accounts';

const form = { name: 'Bia', password: TEST_PASSWORD, terms: TERMS_VERSION };

test('a new account collects its welcome gift once, signs out, and signs in again in any spelling', async () => {
  const server = new TestServer();
  const host = await server.signUp('Bia');
  const joao = await server.signUp('João Paulo', { ref: 'bia' });
  expect(accountById(server.backEnd, joao.id).invitedBy).toBe(host.id);

  const [letter] = (await joao.ok('GET /api/mail')).mail;
  expect(await host.call('POST /api/mail', { act: 'claim', id: letter.id })).toMatchObject({ ok: false });
  await joao.ok('POST /api/mail', { act: 'delete', id: '*' });
  await joao.ok('POST /api/mail', { act: 'claim', id: letter.id });
  const again = await joao.ok('POST /api/mail', { act: 'claim', id: '*' });
  expect(again).toMatchObject({ got: [], user: { gold: 1000, tickets: 2, gems: 20 } });

  await joao.ok('POST /api/logout');
  expect(await joao.call('GET /api/me')).toMatchObject({ ok: false, status: 401 });
  const { token } = await server.guest.ok('POST /api/login', { name: ' joao  PAULO', password: TEST_PASSWORD });
  expect((await server.withToken(token).ok('GET /api/me')).user).toMatchObject({ name: 'João Paulo', gold: 1000 });

  const file = server.backEnd.store.db.serialize();
  for (const secret of [TEST_PASSWORD, token, joao.token]) expect(file.includes(secret)).toBe(false);
});

test.each([
  [{ name: 'ÂNA' }, 'name.taken'],
  [{ name: '<b>x</b>' }, 'name.shape'],
  [{ password: '12345' }, 'password.length'],
  [{ terms: '2020-01-01' }, 'signup.terms'],
])('%o makes no account', async (fault, key) => {
  const server = new TestServer();
  await server.signUp('Ana');
  const answer = await server.guest.call('POST /api/register', { ...form, ...fault });
  expect(answer).toMatchObject({ ok: false, i18n: { error: expect.arrayContaining([key]) } });
});

test('of two who want one name at the same moment, one gets it; an address makes five accounts a day', async () => {
  const server = new TestServer({ env: { STAND_INS: '' } });
  const register = async (name: string) => (await server.guest.call('POST /api/register', { ...form, name })).status;
  expect((await Promise.all(['Bia', 'bia'].map(register))).sort()).toEqual([200, 409]);
  const statuses = await Promise.all(['Caio', 'Duda', 'Enzo', 'Fabi', 'Gabi'].map(register));
  expect(statuses.sort()).toEqual([200, 200, 200, 200, 429]);
  server.advance(DAY_MS);
  expect(await register('Hugo')).toBe(200);
});

test('guessing is slowed down, also all at once, and an unknown name fares like a wrong password', async () => {
  const server = new TestServer();
  await server.signUp('Ana');
  const login = (name: string, password = 'errada') => server.guest.call('POST /api/login', { name, password });
  const tenTries = (name: string) => Promise.all(Array.from({ length: 10 }, () => login(name)));

  const known = await tenTries('Ana');
  expect(await tenTries('Ninguem')).toEqual(known);
  expect(known.filter(({ status }) => status === 429)).toHaveLength(2);

  server.advance(MINUTE_MS);
  await login('Ana');
  expect(await login('Ana', TEST_PASSWORD)).toMatchObject({ status: 429, error: expect.stringContaining('2 min') });
  server.advance(2 * MINUTE_MS);
  expect(await login('Ana', TEST_PASSWORD)).toMatchObject({ ok: true });
});

test('the eleventh session ends the oldest', async () => {
  const server = new TestServer();
  const first = await server.signUp('Bia');
  for (let sessions = 1; sessions <= 10; sessions++) {
    expect((await first.call('GET /api/me')).ok).toBe(true);
    await server.guest.ok('POST /api/login', form);
  }
  expect((await first.call('GET /api/me')).status).toBe(401);
});

test.each([
  ['', '', false],
  ['chave', 'outra', false],
  ['chave', 'chave', true],
])('with the staff key %j, VIP for the key %j: %s', async (STAFF_KEY, key, vip) => {
  const server = new TestServer({ env: { STAFF_KEY } });
  const ana = await server.signUp('Ana');
  await ana.call('POST /api/admin/vip', { key, name: 'ana', days: 2 });
  expect(ana.user().vip).toBe(vip);
  server.advance(2 * DAY_MS);
  expect(ana.user().vip).toBe(false);
});
