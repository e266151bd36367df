// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { containersState } from '@/account/api/money/economy';
import { register } from '@/account/api/signIn';
import { initRewarded, refreshAdsConfig } from '@/economy/ads/rewardedAds';
import { WebAds } from '@/economy/ads/WebAds';
import { listen, tell } from '../../../server/standIns/browser/plugins/pluginEvents';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import './containerTexts';
import { adOpenFlow } from './videoOpening';

/** How the video ends: whether it was watched, and whether the ad network says so at once. */
let watched: boolean;
let confirms: boolean;
let server: TestServer;
let account: AccountClient;
/**
 * Set when a video is prepared, and read by `confirm`, which thereby speaks of the latest video.
 */
let nonce = '';
let videos = 0;
const silence = vi.fn();

/**
 * Plays the part of the ad network, telling the server that the video with this nonce was watched.
 */
const confirm = () => server.guest.ok('POST /api/stand-ins/video', { nonce });

const AdMob: Record<string, (options: { customData?: string }) => unknown> = {
  consentInfo: () => ({ status: 'obtained', canRequestAds: true }),
  initialize: () => ({}),
  prepareRewarded({ customData = '' }) {
    nonce = customData;
  },
  async showRewarded() {
    videos++;
    if (watched) tell('AdMob', 'rewarded');
    // Comes before the dismissal, so that the server already knows of the video when the player is
    // back from it.
    if (watched && confirms) await confirm();
    tell('AdMob', 'dismissed');
  },
};

/**
 * One tap on the first container that is not ready yet, with the state freshly read from the
 * server. It gives the message the player would see, or else the states of all containers, such as
 * 'ready,idle,idle'.
 */
async function tap(): Promise<string | undefined> {
  const state = await containersState(account);
  if (!state.ok) throw new Error(state.error);
  const waiting = state.containers.find((container) => container.state !== 'ready');
  const opening = adOpenFlow(account, state.cxAd ?? null, waiting?.id ?? '', state.speedUpAd);
  // The clock is a fake one and stands still by itself. The flow may wait for timers, so the loop
  // below moves it on in steps of 100 ms until the flow has settled.
  let isOver = false;
  void opening.finally(() => {
    isOver = true;
  });
  // The server answers between two moves of the clock.
  while (!isOver) await vi.advanceTimersByTimeAsync(100);
  const { message, reply } = await opening;
  return message ?? (reply?.ok ? reply.containers.map(({ state }) => state).join() : undefined);
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('navigator', { userAgent: 'CorvenaApp' });
  const call = async (_: string, method: string, options: object) => AdMob[method](options);
  vi.stubGlobal('corvenaShell', { listen, call, hasPlugin: () => true });
  [watched, confirms, videos] = [true, true, 0];
  // Each test gets its own server, but the remembered video lives in the module of `videoOpening`
  // and is not reset here. The tests that leave one behind redeem it in their last tap.
  server = new TestServer();
  // Stubbed before the account is made, since registering already goes through it. The containers
  // can be given only after that, when the player exists.
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
    server.fetch(url, { ...init, headers: { ...init?.headers, 'User-Agent': 'CorvenaApp' } }),
  );
  account = new AccountClient();
  await register(account, 'Ana', TEST_PASSWORD, true);
  for (const tier of ['mochila', 'caixote', 'container']) await server.admin('container', 'Ana', tier);
  initRewarded({ web: new WebAds(silence, silence), account });
  await refreshAdsConfig(true);
});
afterEach(() => vi.useRealTimers());

test('a watched video makes one container ready, and one that was closed early makes none', async () => {
  watched = false;
  expect(await tap()).toBe('Fechou antes do fim: o container só abre com o vídeo inteiro.');
  watched = true;
  expect(await tap()).toBe('ready,idle,idle');
  expect(await tap()).toBe('ready,ready,idle');
  expect(await tap()).toBe('O limite de hoje já foi usado. Amanhã tem mais.');
  // Three videos for four taps: the one closed early and the two watched. The fourth tap meets the
  // limit before a video starts. Each video calls `silence` twice, as it is passed in twice.
  expect([videos, silence.mock.calls.length]).toEqual([3, 6]);
});

test('a video that is confirmed late opens the container at a later tap, without another one', async () => {
  confirms = false;
  // This tap leaves the nonce remembered. The next one is told that it is still unconfirmed and
  // keeps it, and the last one redeems it, so the count of videos stays at 1.
  expect(await tap()).toMatch(/^Vídeo visto!/);
  expect(await tap()).toMatch(/^O vídeo ainda não foi confirmado/);
  await confirm();
  expect([await tap(), videos]).toEqual(['ready,idle,idle', 1]);
});

test('a lost connection does not lose the video', async () => {
  const online = fetch;
  // Only the request that opens the container fails. The confirmation still arrives, so the second
  // tap can redeem the same video.
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
    String(init?.body).includes('adopen') ? Promise.reject(new Error('offline')) : online(url, init),
  );
  expect(await tap()).toMatch(/^Sem conexão/);
  vi.stubGlobal('fetch', online);
  expect([await tap(), videos]).toEqual(['ready,idle,idle', 1]);
});
