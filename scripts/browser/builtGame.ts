// The built game behind the real back end, for whoever needs to meet it as a player does.
import { createApp } from '../../server/app';
import { listen } from '../../server/listen';
import { buildWhenChanged, DIST } from '../build/buildGame';
import type { WatchedPage } from './studio';

export async function serveBuiltGame(): Promise<{ url: string; close(): void }> {
  await buildWhenChanged();
  const server = await listen(createApp({ siteFolder: DIST }), 0);
  if (!server.ok) throw new Error(server.error);
  return server;
}

export async function untilMenuStands({ page }: WatchedPage): Promise<void> {
  await page.waitForFunction('window.__corvenaBootDone');
}
