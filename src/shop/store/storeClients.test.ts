// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { MINUTE_MS } from '@/base/durations';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { type TestPlayer, TestServer } from '../../../server/testing/TestServer';
import { FakeStore } from '../../../tests/support/standIns/fakeStore';
import { AppStoreClient } from './AppStoreClient';
import { PlayBillingClient } from './PlayBillingClient';

const CLIENTS = { apple: AppStoreClient, play: PlayBillingClient };
const STORES = ['apple', 'play'] as const;

let server: TestServer;
let ana: TestPlayer;
let account: AccountClient;
let isOnline: boolean;

/**
 * The same account object is changed in place, so clients that already hold it see the other
 * player at once.
 */
const signIn = (player: TestPlayer) => Object.assign(account, { token: player.token, user: player.user() });

/** The app has just been started. */
async function openApp(store: FakeStore) {
  const client = new CLIENTS[store.name](account);
  client.onDelivered = vi.fn();
  await client.load();
  return client;
}

beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
  account = new AccountClient();
  signIn(ana);
  isOnline = true;
  // `isOnline` is read at each request, so a test can cut the connection and bring it back while a
  // client is in use.
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    isOnline ? server.fetch(url, init) : Promise.reject(new TypeError('offline')),
  );
  takeLaunchSwitches({ playBilling: true, clube: true, clubeIos: true, clubePlay: true });
  server.setSwitch('clube', true);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each(STORES)(
  'what was paid in %s arrives once: at once, when approved, and after the app was closed',
  async (name) => {
    const store = new FakeStore(server, name);
    const client = await openApp(store);
    const [small, next] = client.list;
    expect([client.ready, small.amount < next.amount, small.price]).toEqual([
      true,
      true,
      expect.stringContaining('R$'),
    ]);
    expect(await client.buy(small.id)).toMatchObject({ ok: true, credited: 200, owner: 'Ana' });
    expect([store.held, account.user?.gems]).toEqual([[], 200]);

    store.buyer = 'cancels';
    expect(await client.buy(small.id)).toEqual({ ok: false, cancelled: true });
    store.buyer = 'asks';
    expect(await client.buy(small.id)).toEqual({ ok: false, pending: true });
    if (name === 'play') {
      // A plain PENDING carries no error, so this passes only if the second order is answered with
      // words.
      expect(await client.buy(small.id)).toMatchObject({ error: expect.stringContaining('Você já tinha uma compra') });
    }
    store.approve();
    // The approved purchase arrives through a drain. The 200 gems bought above were the answer to
    // a tap and must not be announced here.
    await vi.waitFor(() => expect(client.onDelivered).toHaveBeenCalledExactlyOnceWith(100));

    store.buyer = 'buys';
    isOnline = false;
    expect(await client.buy(next.id)).toMatchObject({ ok: false, error: expect.stringContaining('Compra feita!') });
    // Without an answer from the server the purchase is neither finished nor consumed, so the
    // store must still hold it.
    expect(store.held).toHaveLength(1);
    isOnline = true;
    await openApp(store);
    // 200 from the first purchase and 100 from the approved one make 300; the pack paid offline
    // comes on top, delivered by the drain of the newly opened app.
    await vi.waitFor(() => expect([store.held, ana.user().gems]).toEqual([[], 300 + next.amount]));
    expect(await server.admin('check')).toContain('Every wallet');
  },
);

test.each([
  ['the connection is back', () => dispatchEvent(new Event('online'))],
  ['two minutes have passed', () => vi.advanceTimersByTimeAsync(2 * MINUTE_MS)],
])('what was paid while the server was away arrives once %s', async (_, comeBack) => {
  const client = await openApp(new FakeStore(server, 'play'));
  // Faked before the purchase, because `order` sets the retry timer when it ends. Its first step
  // is two minutes, the time that the second case lets pass.
  vi.useFakeTimers();
  isOnline = false;
  expect(await client.buy(client.list[0].id)).toMatchObject({ ok: false });
  isOnline = true;
  await comeBack();
  vi.useRealTimers();
  await vi.waitFor(() => expect(client.onDelivered).toHaveBeenCalledExactlyOnceWith(200));
});

test.each(STORES)('gems from %s are told once, also when the first answer was lost', async (name) => {
  const store = new FakeStore(server, name);
  const client = await openApp(store);
  // The request reaches the server and is carried out; only the answer to a posted receipt is
  // lost. The client sees a failed connection, while the wallet already has its gems.
  const receipts = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const answer = await server.fetch(String(url), init ?? {});
    return String(url).includes('/iap/') && init?.method === 'POST' ? Promise.reject(new TypeError('offline')) : answer;
  });
  expect(await client.buy(client.list[0].id)).toMatchObject({ ok: false });
  expect(ana.user().gems).toBe(200);
  receipts.mockRestore();
  // Copied now, since the drain empties the store's list.
  const held = [...store.held];
  await client.drain();
  // The server calls the receipt already known, but the client had noted it as unanswered, so the
  // 200 gems are still announced.
  expect(client.onDelivered).toHaveBeenCalledExactlyOnceWith(200);
  // The store has not noted that it is over.
  store.held.push(...held);
  await client.drain();
  // By now the note is gone, so the same receipt counts for 0 gems and nothing is announced.
  expect(client.onDelivered).toHaveBeenCalledOnce();
});

test.each(STORES)('%s never sells with the token of the account before', async (name) => {
  const client = await openApp(new FakeStore(server, name));
  const [{ id }] = client.list;
  account.user = { ...ana.user(), name: 'Ana Lu' };
  // A new nickname leaves the player's key as it was, so the stock stays valid.
  expect(client.ready, 'under a new nickname').toBe(true);
  const bia = await server.signUp('Bia');
  signIn(bia);
  // The stock in memory is still Ana's. It is hidden because it was loaded for another key.
  expect([client.ready, client.clubeSub, client.offerFor('starter')]).toEqual([false, null, null]);
  isOnline = false;
  // Offline, `buy` cannot load Bia's terms, and `order` refuses to go on with Ana's token.
  // `buySub` fails earlier, as there is no club to offer.
  for (const result of [await client.buy(id), await client.buySub()]) {
    expect(result).toMatchObject({ ok: false, error: expect.stringContaining('não está disponível') });
  }
  isOnline = true;
  // Back online, the forced load inside `buy` fetches Bia's token, so the gems reach her and Ana's
  // wallet stays at 0.
  expect(await client.buy(id)).toMatchObject({ ok: true, owner: 'Bia' });
  expect([ana.user().gems, bia.user().gems]).toEqual([0, 200]);
});

test.each(STORES)('the club is bought in %s, and restored on another device', async (name) => {
  const store = new FakeStore(server, name);
  const client = await openApp(store);
  expect(await client.buySub()).toMatchObject({ ok: true });
  expect(account.user?.clube).toMatchObject({ active: true, src: name });
  const other = await openApp(store);
  // Repeated until it fits, as the drain begun by `openApp` may be verifying the same
  // subscription, which `restore` would then not count.
  await vi.waitFor(async () => expect(await other.restore()).toEqual({ ok: true, found: 1 }));
});

test('what Google Play keeps as bought is never used up, and is handed in once', async () => {
  const store = new FakeStore(server, 'play');
  const client = await openApp(store);
  const { id = '' } = client.offerFor('semanuncios') ?? {};
  expect(await client.buy(id)).toMatchObject({ ok: true, credited: 0 });
  expect([account.user?.noAds, store.held.map(({ product }) => product)]).toEqual([true, ['sem_anuncios']]);
  // Watched only from here on, so that the requests of the purchase itself do not count. The drain
  // finds the item still held, sees that the account has it, and asks nothing.
  const verify = vi.spyOn(server, 'fetch');
  await client.drain();
  expect(verify).not.toHaveBeenCalled();
});

test('failing deliveries are tried again ever later, and from the start once one went well', async () => {
  const store = new FakeStore(server, 'apple');
  const client = await openApp(store);
  vi.useFakeTimers();
  store.isBroken = true;
  await client.drain();
  // The second 60 shows that the last step repeats: the sixth failure would have index 5, which is
  // held at 4.
  for (const minutes of [2, 5, 15, 30, 60, 60]) {
    const { asked } = store;
    // One millisecond short of the time nothing may have been asked; the last one sets off exactly
    // one try.
    await vi.advanceTimersByTimeAsync(minutes * MINUTE_MS - 1);
    expect(store.asked).toBe(asked);
    await vi.advanceTimersByTimeAsync(1);
    expect(store.asked).toBe(asked + 1);
  }
  store.isBroken = false;
  // A drain that goes well sets the step back to the first. Without that, the next failure would
  // wait 60 minutes instead of 2.
  await client.drain();
  store.isBroken = true;
  await client.drain();
  const { asked } = store;
  await vi.advanceTimersByTimeAsync(2 * MINUTE_MS);
  expect(store.asked).toBe(asked + 1);
});
