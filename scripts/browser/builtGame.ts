// The built game behind the real back end, for whoever needs to meet it as a player does.
import { listen } from '../../server/listen';
import { TestServer } from '../../server/testing/TestServer';
import { buildWhenChanged, DIST } from '../build/buildGame';
import type { WatchedPage } from './studio';

export async function serveBuiltGame(): Promise<{ url: string; close(): void }> {
  await buildWhenChanged();
  const { app, sockets } = new TestServer({ siteFolder: DIST, realTime: Date.now, newcomers: true });
  const server = await listen(app, 0, undefined, sockets);
  if (!server.ok) throw new Error(server.error);
  return server;
}

export async function untilMenuStands({ page }: WatchedPage): Promise<void> {
  await page.waitForFunction('window.__corvenaBootDone');
}
