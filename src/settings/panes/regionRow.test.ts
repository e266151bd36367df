// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { chosenRegion } from '@/online/regions';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { REGION_ROW } from './regionRow';

// Mounts the region row over a faked network, waits for the measured labels, then presses a region
// and checks both the stored choice and the active button.
it('measures the regions when it is shown, and keeps the one that is pressed', async () => {
  takeLaunchSwitches({ regioes: true });
  // Only the address ending in `enam` succeeds, so the automatic choice must name EUA and the
  // others must read as giving no reply.
  vi.stubGlobal('fetch', async (url: string) => new Response('{}', { status: url.endsWith('enam') ? 200 : 503 }));
  const root = document.createElement('div');
  REGION_ROW.mount(root, {} as Game)?.show?.(new AbortController().signal);
  await vi.waitFor(
    () => expect(root.textContent).toMatch(/Automática \(EUA\).*Sul · sem resposta.*EUA · \d+ ms/),
    30_000,
  );
  root.querySelector<HTMLElement>('[data-region="weur"]')?.click();
  expect([chosenRegion(), root.querySelector('.active')?.textContent]).toEqual(['weur', 'Europa · sem resposta']);
});
