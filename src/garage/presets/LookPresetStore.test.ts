// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { login } from '@/account/api/signIn';
import { clear } from '@/account/client/session';
import { lookFrom } from '@/cars/owned/pageLooks';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { LookPresetStore } from './LookPresetStore';

/**
 * Runs the store against a test server, with `fetch` swapped to lose answers, cut the line or hold
 * requests back. The tests follow looks from the device into the account: as a guest, after
 * signing in, and after a time offline. Each test starts with empty storage, a fresh server that
 * knows Ana, and a store that has not loaded yet.
 */
const LOOK = lookFrom({ model: 'kaze', paint: 'red' });

let server: TestServer;
let account: AccountClient;
let store: LookPresetStore;
const names = () => store.list.map(({ name }) => name);

beforeEach(async () => {
  localStorage.clear();
  server = new TestServer();
  await server.signUp('Ana');
  vi.stubGlobal('fetch', server.fetch);
  account = new AccountClient();
  store = new LookPresetStore(account);
});
afterEach(() => vi.unstubAllGlobals());

test('a guest keeps twenty looks on the device, and may still overwrite one', async () => {
  // The first name has nothing left after cleaning and becomes 'Meu carro'. New looks go in front,
  // so it ends up last, at index 19.
  for (let nth = 0; nth < 20; nth++) await store.save(nth === 0 ? ' <>&" ' : `Carro ${nth}`, LOOK);
  expect(await store.save('Mais um', LOOK)).toContain('20 predefinições');
  // Overwriting adds no entry, so the limit of twenty does not stop it.
  expect(await store.save('Outro', LOOK, store.list[1].id)).toBeNull();
  expect(await store.rename(store.list[0].id, '<>')).toBe('Escreva um nome.');
  // A new store reads the device again, which shows that the looks were really written there.
  store = new LookPresetStore(account);
  expect([names()[1], names()[19], store.list[0].look]).toEqual(['Outro', 'Meu carro', LOOK]);
  // `list` builds a new array on each read, so removing entries does not disturb the loop.
  for (const { id } of store.list) await store.remove(id);
  expect(localStorage.getItem('corvena.presets')).toBeNull();
});

test("a guest's looks reach the account once, though the first answer is lost", async () => {
  for (const name of ['Um', 'Dois', 'Três']) await store.save(name, LOOK);
  await login(account, 'Ana', TEST_PASSWORD);
  // The server carries out the POST and only its answer is lost, so the looks are in the account
  // while the device still holds them.
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const answer = await server.fetch(url, init);
    return init.method === 'POST' ? Promise.reject(new TypeError('lost')) : answer;
  });
  await store.load();
  vi.stubGlobal('fetch', server.fetch);
  // The failed import let the store load again. It sends the same three looks a second time, and
  // each must still appear once.
  await store.load();
  expect([store.cloud, names(), localStorage.getItem('corvena.presets')]).toEqual([true, ['Três', 'Dois', 'Um'], null]);
  // A later look at the list without a line takes nothing away.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')));
  // Without `force` a loaded store would not ask at all.
  await store.load(true);
  expect([store.cloud, names().length]).toEqual([true, 3]);
});

test('what is saved before the account could be reached moves into it by itself', async () => {
  await login(account, 'Ana', TEST_PASSWORD);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')));
  await store.load();
  await store.save('Sem linha', LOOK);
  vi.stubGlobal('fetch', server.fetch);
  // Matches the store's delay before it tries again to reach the account.
  await vi.advanceTimersByTimeAsync(20_000);
  await vi.waitFor(() => expect([store.cloud, names()]).toEqual([true, ['Sem linha']]));
});

test('what is saved without a line waits on the device, and moves into the account by itself', async () => {
  await login(account, 'Ana', TEST_PASSWORD);
  await store.load();
  await store.save('Antes', LOOK);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')));
  expect(await store.save('Sem linha', LOOK)).toBeNull();
  // The newest look waits on the device, so it can be renamed offline; 'Antes' belongs to the
  // account, and removing it needs the server.
  await store.rename(store.list[0].id, 'Na estrada');
  expect([store.cloud, names()]).toEqual([false, ['Na estrada', 'Antes']]);
  expect(await store.remove(store.list[1].id)).toContain('Sem conexão');

  vi.stubGlobal('fetch', server.fetch);
  await vi.advanceTimersByTimeAsync(20_000);
  await vi.waitFor(() => expect(store.cloud).toBe(true));
  expect([names(), localStorage.getItem('corvena.presets')]).toEqual([['Na estrada', 'Antes'], null]);
});

test('another car in the place of a saved one leaves it the name that another device has given', async () => {
  await login(account, 'Ana', TEST_PASSWORD);
  await store.load();
  await store.save('Antes', LOOK);
  const [{ id, name }] = store.list;
  const computer = server.withToken(account.token ?? '');
  await computer.ok('POST /api/presets', { act: 'rename', id, name: 'Drift' });
  // The name equals the one this store knows, so it is not sent, and the server keeps 'Drift'.
  await store.save(name, lookFrom({ model: 'ryu' }), id);
  expect(store.list).toMatchObject([{ name: 'Drift', look: { model: 'ryu' } }]);
});

test('an answer counts only for the account that asked', async () => {
  await server.signUp('Bia');
  await login(account, 'Ana', TEST_PASSWORD);
  await store.load();
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => held.then(() => server.fetch(url, init)));
  await server.withToken(account.token ?? '').ok('POST /api/presets', { act: 'save', name: 'Da Ana', look: LOOK });
  // Both requests start under Ana's token and stay held until Bia has signed in.
  const late = [store.load(true), store.save('Também', LOOK)];
  vi.stubGlobal('fetch', server.fetch);
  clear(account);
  await login(account, 'Bia', TEST_PASSWORD);
  await store.load();
  release();
  await Promise.all(late);
  // Neither Ana's list nor a device copy of 'Também' may turn up for Bia.
  expect(names()).toEqual([]);
});
