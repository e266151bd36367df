/*
 * Checks the region that ends a relay route against a stubbed fetch, in which enam alone answers
 * well. Each test opens the page with its own storage and switch, then reads the query and counts
 * the pings.
 */
import { expect, it, vi } from 'vitest';
import { installDevice } from '../../tests/support/standIns/device';

async function openPage(regioes: boolean, stored: Record<string, unknown>) {
  installDevice({ stored });
  const fetch = vi.fn(async (url: string) => new Response('{}', { status: url.endsWith('enam') ? 200 : 503 }));
  vi.stubGlobal('fetch', fetch);
  (await import('@/shell/launch/launchSwitches')).takeLaunchSwitches({ regioes });
  return { fetch, ...(await import('./regions')) };
}

const pings = (ageMs: number, p: object) => ({ 'corvena.regionPing': { at: Date.now() - ageMs, p } });

// An unknown choice such as xyz counts as auto. Times of 0 and 5000 lie outside the believed
// range, which leaves weur with its 200.
it.each([
  ['switched off', false, () => ({ 'corvena.region': 'weur' }), ''],
  ['chosen', true, () => ({ 'corvena.region': 'weur' }), '&g=weur'],
  ['a tie', true, () => ({ 'corvena.region': 'xyz', ...pings(0, { sam: 80, enam: 80, weur: 200 }) }), '&g=sam'],
  ['times that cannot be', true, () => pings(0, { sam: 0, enam: 5000, weur: 200 }), '&g=weur'],
])('measures nothing: %s', async (_, isOn, stored, query) => {
  const { fetch, regionQuery } = await openPage(isOn, stored());
  expect([regionQuery(), fetch.mock.calls]).toEqual([query, []]);
});

it('measures once in the background when its times are old, and gives up on a region at its first failure', async () => {
  const { fetch, regionQuery, refreshRegionPings } = await openPage(true, pings(900_001, { sam: 10 }));
  expect(regionQuery()).toBe('');
  // Joins the measurement that regionQuery has just begun, hence 1 + 3 + 1 fetches and not twice
  // as many.
  await refreshRegionPings(true);
  expect([regionQuery(), fetch.mock.calls.length]).toEqual(['&g=enam', 5]);
});
