/*
 * Runs the funnel from a page's first report to a payment against a test server, and reads the
 * result as the text of the admin tool's `funnel` command. The first test moves a clock of its
 * own, so a second day and the end of the storage time can be reached at once. Its steps build on
 * each other: the figures expected near the end add up everything reported before. The second test
 * covers signing up with a malformed origin.
 */
import { expect, test } from 'vitest';
import type { FunnelOrigin } from '@/site/funnelTable';
import { TestServer } from '../../testing/TestServer';
import { DAY_MS } from '../../time/calendar';

const DEV = 'abcdef123456';
const AD: FunnelOrigin = { src: 'tiktok', cmp: 'noite', set: '', ad: '', plt: 'android', land: 'en' };
/**
 * The default origin of `report`. Only the first report sends `AD`, so figures under "tiktok ·
 * noite" show that later origins do not replace it.
 */
const GAME: FunnelOrigin = { ...AD, src: 'direto', cmp: '', land: 'jogo' };

test('a device counts by its first origin, each step once, up to its account and what it pays', async () => {
  let now = Date.parse('2026-10-14T12:00Z');
  const server = new TestServer({ realTime: () => now });
  const report = (body: object) =>
    server.app.request('/api/fx', { method: 'POST', body: JSON.stringify({ dev: DEV, seg: GAME, ...body }) });
  await report({ step: 'bx', seg: AD, utm: { utm_source: 'tiktok', odd: 1 } });
  // `js` is sent twice and must still count once.
  for (const step of ['v', 'js', 'js', 'r1']) await report({ step });
  await report({ step: 'ld', ms: 6200 });
  await report({ step: 'car', m: 'falke8' });
  // The repeated `v` adds no step, but as it falls on another day the device becomes "seen again
  // 1".
  now += DAY_MS;
  await report({ step: 'v' });
  // Each body has one fault. The valid `dev` added below is overridden only by the entry that
  // tests a bad one.
  const refused = [
    { step: 'nope' },
    { step: 'js', dev: "x' OR 1" },
    { step: 'js', seg: { ...AD, src: 'x'.repeat(201) } },
    { step: 'js', fill: 'x'.repeat(4096) },
  ];
  for (const body of refused) expect((await (await report({ dev: 'another00000', ...body })).json()).ok).toBe(false);

  const terms = '2026-10-07';
  const { token } = await server.guest.ok('POST /api/register', {
    name: 'Ana',
    password: 'senha-da-ana',
    dev: DEV,
    seg: AD,
    terms,
  });
  const tracking = { utm_source: 'tiktok', utm_campaign: 'noite' };
  await server.withToken(token).ok('POST /api/shop/pix', { item: 'coins:480', tracking });
  await server.admin('pay', 'Ana');
  expect((await server.admin('funnel')).split('\n')).toEqual([
    'tiktok · noite: devices 1, seen again 1, accounts 1',
    '  v 1, bx 1, js 1, ld 1 (6.2 s), car falke8 1, r1 1',
    expect.stringMatching(/^tiktok · noite: paid R\$ \d+\.\d\d$/),
  ]);
  // More than the 365 days for which a device is kept after its last report.
  now += 366 * DAY_MS;
  await server.guest.call('GET /api/launch');
  expect(await server.admin('funnel', '999')).not.toContain('devices');
});

test('nobody fails to sign up for an odd origin', async () => {
  const server = new TestServer();
  // The cast lets a number and missing fields past the type check, as a faulty page could send
  // them.
  const seg = { src: 1 } as unknown as FunnelOrigin;
  const form = { name: 'Bia', password: 'senha-da-bia', terms: '2026-10-07', seg };
  expect(await server.guest.call('POST /api/register', form)).toMatchObject({ ok: true });
});
