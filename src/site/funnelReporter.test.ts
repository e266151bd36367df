/*
 * Checks what the reporter sends by opening made-up pages. A visit stubs the device, the previous
 * address and further globals first, then imports the reporter, whose module reads them while
 * loading and sends or holds the page's first step. Its beacons land in one shared list, emptied
 * after each test. Stored items can be handed to a second visit, and a stubbed shell answers for
 * the app's install referrer.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DAY_MS } from '@/base/durations';
import { type FakeDevice, installDevice } from '../../tests/support/standIns/device';
import type { FunnelReporter } from './funnelTable';

const reports: { step: string; dev: string; seg: Record<string, string>; utm?: object; ms?: number }[] = [];
/**
 * Reading also empties the list, so a check of whole reports has to come before it.
 */
const steps = () => reports.splice(0).map(({ step }) => step);

afterEach(() => {
  reports.length = 0;
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Opens a page with the reporter as its first script. */
async function visit(
  device: FakeDevice,
  { referrer = '', ...globals }: { referrer?: string; [name: string]: unknown } = {},
) {
  // The list's new length is at least 1, so the beacon counts as accepted and the reporter does
  // not turn to fetch.
  const sendBeacon = (_url: string, body: string) => reports.push(JSON.parse(body)) > 0;
  const storage = installDevice({ ...device, navigator: { userAgent: 'Desktop', ...device.navigator, sendBeacon } });
  vi.stubGlobal('document', { referrer });
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value);
  await import('./funnelReporter');
  return { storage, nfx: (globalThis as unknown as { nfx: FunnelReporter }).nfx };
}

test('a visit from an ad is told with its origin, and each step once, also from the next page', async () => {
  const url = 'https://corvena.test/en/?utm_source=TikTok&utm_campaign=noite&utm_medium=feed&ref=Jo%C3%A3o%20P.-2';
  const { storage, nfx } = await visit({ url, navigator: { userAgent: 'Android' } });
  nfx('bxc');
  nfx('bxc');
  const seg = { src: 'tiktok', cmp: 'noite', set: 'feed', ad: '', plt: 'android', land: 'en' };
  const utm = { utm_source: 'TikTok', utm_campaign: 'noite', utm_medium: 'feed' };
  // Loading /en/ sends bx and the first call bxc; the second bxc is already in the sent set. The
  // source is lower-cased in seg but stays TikTok in utm.
  expect(reports).toEqual(['bx', 'bxc'].map((step) => ({ step, dev: nfx.dev(), seg, utm })));
  expect(nfx.dev()).toMatch(/^[a-z0-9]{12}$/);
  steps();

  const next = await visit({ stored: Object.fromEntries(storage.items), url: 'https://corvena.test/' });
  for (const step of ['bxc', 'js', 'js'] as const) next.nfx(step);
  next.nfx('ld', { ms: 900 });
  expect(reports.at(-1)).toMatchObject({ ms: 900, dev: nfx.dev() });
  // The v comes from loading the page. The stored steps hold back bxc, and the page's own set
  // drops the second js.
  expect(steps()).toEqual(['v', 'js', 'ld']);
});

// netflix.com ends in x.com, but a short domain must be the whole host or follow a dot, so the
// host itself becomes the source.
test.each([
  ['an invitation with blank, accent and point', { url: 'https://corvena.test/?ref=Jo%C3%A3o%20P.' }, '', 'convite'],
  ['no nickname', { url: 'https://corvena.test/?ref=ab' }, '', 'direto'],
  ['a short link', {}, 'https://t.co/x', 'twitter'],
  ['a name that only ends like one', {}, 'https://www.netflix.com/', 'site:netflix.com'],
  ['our own site', {}, 'https://www.corvena.test/en/', 'direto'],
  ['a kept campaign', { stored: { 'corvena.utm': { at: Date.now(), utm_source: 'kwai' } } }, '', 'kwai'],
  ['an old one', { stored: { 'corvena.utm': { at: Date.now() - 31 * DAY_MS, utm_source: 'kwai' } } }, '', 'direto'],
])('the origin: %s', async (_, device, referrer, src) => {
  await visit(device, { referrer });
  expect(reports[0].seg.src).toBe(src);
});

test("a creator's page names its creator; without storage a page keeps one device code, and sends a step once", async () => {
  const { storage, nfx } = await visit({ url: 'https://corvena.test/duda' }, { JX_CRIADOR: 'Duda1' });
  const utm = { utm_source: 'criador', utm_campaign: 'duda1' };
  expect(reports[0]).toMatchObject({ step: 'bx', seg: { src: 'criador', cmp: 'duda1', land: 'criador' }, utm });
  // Blocked only after bx has gone out. From here the set in memory alone stops the second js,
  // which leaves bx, js and ld.
  storage.state = 'blocked';
  nfx('js');
  nfx('js');
  nfx('ld');
  expect(reports).toHaveLength(3);
  expect(reports[1].dev).toBe(reports[2].dev);
});

const PLAY = { navigator: { userAgent: 'CorvenaApp CorvenaPlay' } };
const shellThat = (call: () => Promise<unknown>) => ({ corvenaShell: { hasPlugin: () => true, call } });

test('an install from the store is told with the link that led to it', async () => {
  const referrer = 'utm_source=tiktok&utm_campaign=noite&ref=Ana+B&apoio=DUDA1';
  const { storage, nfx } = await visit(
    PLAY,
    shellThat(async () => ({ referrer })),
  );
  nfx('js');
  await vi.waitFor(() => expect(reports).toHaveLength(2));
  // The origin is worked out when a held step is sent, so even the v from loading carries the
  // store's campaign.
  expect(reports[0]).toMatchObject({ step: 'v', seg: { src: 'tiktok', cmp: 'noite', plt: 'app' } });
  const kept = ['corvena.ref', 'corvena.apoio', 'corvena.irf'].map((key) => storage.json(key));
  expect(kept).toMatchObject([{ ref: 'Ana B' }, { code: 'duda1', hit: false }, 1]);
});

// A reply without a campaign still counts as read and leaves the mark; a failure leaves none, so a
// later page asks again.
test.each([
  ['the store names itself', async () => ({ referrer: 'utm_source=(not set)' }), '1'],
  ['the plugin fails', () => Promise.reject(new Error('failed')), undefined],
])('the visit is told when %s', async (_, call, isRead) => {
  const { storage } = await visit(PLAY, shellThat(call));
  await vi.waitFor(() => expect(reports).toHaveLength(1));
  expect([reports[0].seg.src, storage.items.get('corvena.irf')]).toEqual(['direto', isRead]);
});

test('a store that does not answer holds up fifty steps for four seconds', async () => {
  // This comes before the visit, since the reporter starts its four-second timer while loading.
  vi.useFakeTimers();
  const { storage, nfx } = await visit(
    PLAY,
    shellThat(() => new Promise(() => {})),
  );
  // With the v from loading, 61 steps are offered and the first 50 held. As v is no once-only
  // step, its repeats are not dropped.
  for (let i = 0; i < 60; i++) nfx('v');
  await vi.advanceTimersByTimeAsync(3999);
  expect(reports).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(1);
  expect([reports.length, storage.items.has('corvena.irf')]).toEqual([50, false]);
});
