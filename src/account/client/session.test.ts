// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buyWithCoins } from '@/account/api/money/shop';
import { chooseStarter } from '@/cars/owned/starterCar';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { AccountClient } from '../AccountClient';
import { login, logout, register } from '../api/signIn';
import { grantVip } from '../api/staff';
import { captureReferral, deviceId, referralCode } from './deviceId';
import { call } from './serverCall';
import { clear, followWallet, recheckSession, refresh } from './session';

let server: TestServer;
const network = vi.fn<typeof fetch>();

beforeEach(() => {
  localStorage.clear();
  server = new TestServer({ env: { STAFF_KEY: 'chave' } });
  vi.stubGlobal('fetch', network.mockReset().mockImplementation(server.fetch));
});
afterEach(() => vi.useRealTimers());

async function signedIn(name: string): Promise<AccountClient> {
  const account = new AccountClient();
  expect(await register(account, name, TEST_PASSWORD, true)).toBeNull();
  return account;
}

/** The next request is answered by the server at once, but the answer arrives only when it is released. */
function holdNextAnswer(): () => void {
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  network.mockImplementationOnce(async (...request) => (await Promise.all([server.fetch(...request), released]))[0]);
  return release;
}

test('a session comes back after a reload, until the server says that it is over', async () => {
  const first = await signedIn('Ana');
  const reloaded = new AccountClient();
  await refresh(reloaded);
  expect(reloaded.user?.name).toBe('Ana');

  await logout(first);
  const onChange = vi.spyOn(reloaded, 'onChange');
  await refresh(reloaded);
  expect(onChange).toHaveBeenCalledExactlyOnceWith(null);
  expect(new AccountClient().hasSession).toBe(false);
});

test('whatever a tab asks first tells it that its session is over, and it leaves the one that another tab has begun', async () => {
  const first = await signedIn('Ana');
  const second = new AccountClient();
  await refresh(second);
  await logout(first);
  await login(first, 'Ana', TEST_PASSWORD);
  await call(second, 'GET /api/friends');
  expect([second.user, second.token, new AccountClient().token]).toEqual([null, null, first.token]);
});

test('a sign-out on a dead line is one at once', async () => {
  const account = await signedIn('Ana');
  network.mockReturnValue(new Promise(() => {}));
  void logout(account);
  expect([account.user, new AccountClient().hasSession]).toEqual([null, false]);
});

test('every new player on a device gets the first car that was chosen there', async () => {
  chooseStarter('aero');
  for (const name of ['Ana', 'Bia']) {
    const account = await signedIn(name);
    await vi.waitFor(() => expect(account.user?.starter).toBe('aero'));
    await logout(account);
  }
});

test.each([
  ['the user', false],
  ['a 401', true],
])('a late answer with %s does not touch the next player', async (_, sessionOver) => {
  await server.signUp('Bia');
  const account = await signedIn('Ana');
  if (sessionOver) await call(account, 'POST /api/logout');
  const release = holdNextAnswer();
  const late = refresh(account);
  clear(account);
  await login(account, 'Bia', TEST_PASSWORD);
  release();
  await late;
  expect(account.user?.name).toBe('Bia');
});

test('whoever signs up again after a lost answer gets the account that was made', async () => {
  await server.signUp('Bia');
  const account = new AccountClient();
  const signUp = (name: string, password = TEST_PASSWORD) => register(account, name, password, true);
  network.mockImplementationOnce((...request) =>
    server.fetch(...request).then(() => Promise.reject(new Error('lost'))),
  );
  expect([await signUp('Ana'), account.loggedIn]).toEqual([expect.stringContaining('Sem conexão'), false]);
  expect([await signUp('Bia', 'outra-senha'), account.loggedIn]).toEqual([expect.any(String), false]);
  expect([await signUp('Ana'), account.user?.name]).toEqual([null, 'Ana']);
});

test('an answer that a purchase has overtaken does not bring the spent gems back', async () => {
  const account = await signedIn('Ana');
  server.setSwitch('perso2', true);
  server.give('Ana', { gems: 200 });
  const release = holdNextAnswer();
  const late = refresh(account);
  await buyWithCoins(account, 'ui:rosa');
  release();
  await late;
  expect(account.user?.gems).toBe(140);
});

test('a server that counts lower, as after going back to its last version, is believed, and its late answers still are not', async () => {
  const account = await signedIn('Ana');
  server.setSwitch('perso2', true);
  server.give('Ana', { gems: 200 });
  await refresh(account);
  account.userTurn *= 1000;
  const release = holdNextAnswer();
  const late = refresh(account);
  await buyWithCoins(account, 'ui:rosa');
  expect(account.user?.gems).toBe(140);
  release();
  await late;
  expect(account.user?.gems).toBe(140);
});

test('what was paid while nobody asked is told by the next answers, whatever they are about, and fetched once', async () => {
  const account = await signedIn('Ana');
  account.onWallet = (balances) => void followWallet(account, balances);
  server.give('Ana', { gold: 20 });
  network.mockClear();
  await Promise.all([call(account, 'GET /api/friends'), call(account, 'GET /api/rename')]);
  await vi.waitFor(() => expect(account.user?.gold).toBe(20));
  await call(account, 'GET /api/friends');
  expect(network).toHaveBeenCalledTimes(4);
});

test('while the server is away the user is asked for after 20, 40, 80, 120 and 120 s, and at once when it is back', async () => {
  await signedIn('Ana');
  vi.useFakeTimers();
  const askedAt: number[] = [];
  network.mockImplementation(async () => {
    askedAt.push(Date.now() / 1000);
    throw new TypeError('offline');
  });
  const account = new AccountClient();
  await refresh(account);
  await vi.advanceTimersByTimeAsync(400_000);
  expect(askedAt.slice(1).map((at, i) => Math.round(at - askedAt[i]))).toEqual([20, 40, 80, 120, 120]);

  network.mockImplementation(server.fetch);
  recheckSession(account);
  await vi.waitFor(() => expect(account.loggedIn).toBe(true));
});

test.each([
  [
    new Response('<html>', { status: 200 }),
    { net: true, offline: true, error: expect.stringContaining('Sem conexão') },
  ],
  [new Response('null'), { net: true, offline: true, error: expect.stringContaining('Sem conexão') }],
  [Response.json({ ok: false, error: 'Em obras.' }, { status: 503 }), { net: true, error: 'Em obras.' }],
  [Response.json({ ok: false, error: 'Não.', user: 7 }, { status: 400 }), { error: 'Não.' }],
])('broken answer %#', async (response, failure) => {
  network.mockResolvedValueOnce(response);
  expect(await call(new AccountClient(), 'GET /api/launch')).toEqual({ ok: false, ...failure });
});

test('a purchase whose answer was lost succeeds when tried again, and is paid once', async () => {
  const account = await signedIn('Ana');
  server.setSwitch('perso2', true);
  server.give('Ana', { gems: 200 });
  network.mockImplementationOnce((...request) =>
    server.fetch(...request).then(() => Promise.reject(new Error('lost'))),
  );
  expect(await buyWithCoins(account, 'ui:rosa')).toMatchObject({ net: true });
  expect(await buyWithCoins(account, 'ui:rosa')).toMatchObject({ ok: true });
  expect(account.user).toMatchObject({ gems: 140, owned: ['ui:rosa'] });
});

test('VIP given to another player does not make the giver that player', async () => {
  await server.signUp('Bia');
  const account = await signedIn('Ana');
  expect(await grantVip(account, 'chave', 'bia', 3)).toContain('Bia agora é VIP até');
  expect(account.user).toMatchObject({ name: 'Ana', vip: false });
  await grantVip(account, 'chave', 'ana', 3);
  expect(account.vip).toBe(true);
});

test('an invitation is kept for 30 days, for every valid nickname; a broken device id is replaced for good', () => {
  vi.useFakeTimers();
  for (const ref of ['João P.-2', 'ab']) {
    history.replaceState(null, '', `?${new URLSearchParams({ ref })}`);
    captureReferral();
  }
  expect(referralCode()).toBe('João P.-2');
  vi.advanceTimersByTime(31 * 86_400_000);
  expect(referralCode()).toBe('');

  localStorage.setItem('corvena.dev', 'ABCDEFGHIJKL');
  expect(deviceId()).toMatch(/^[a-z0-9]{12}$/);
  expect(deviceId()).toBe(deviceId());
});
