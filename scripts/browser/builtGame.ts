// The built game behind the real back end, for whoever needs to meet it as a player does.
import type { Socket } from 'node:net';
import { listen } from '../../server/listen';
import { TestServer } from '../../server/testing/TestServer';
import { buildWhenChanged, DIST } from '../build/buildGame';
import type { WatchedPage } from './studio';

interface BuiltGame {
  url: string;
  close(): void;
  /** How many bytes have gone over its line so far. A page doesn't tell what its workers have fetched. */
  sentBytes(): number;
}

export async function serveBuiltGame(): Promise<BuiltGame> {
  await buildWhenChanged();
  const { app, sockets } = new TestServer({ siteFolder: DIST, realTime: Date.now, newcomers: true });
  const lines: Socket[] = [];
  const server = await listen(app, 0, undefined, (http) => {
    http.on('connection', (line) => lines.push(line));
    return sockets(http);
  });
  if (!server.ok) throw new Error(server.error);
  return { ...server, sentBytes: () => lines.reduce((sum, line) => sum + line.bytesWritten, 0) };
}

export async function untilMenuStands({ page }: WatchedPage): Promise<void> {
  await page.waitForFunction('window.__corvenaBootDone');
}
