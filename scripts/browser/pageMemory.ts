// What a page's process holds, by the books that Linux keeps.
import { readFileSync } from 'node:fs';
import type { CDPSession, Page } from 'playwright-core';
import type { Studio } from './studio';
import { processesOf } from './threadTime';

const COLLECTIONS = 3;
/** Freed memory goes back to the system a little later. */
const PAUSE_MS = 1000;

/** The way to the connection by which Playwright itself watches a page. */
interface Watcher {
  _connection: { toImpl(page: Page): { delegate: { _mainFrameSession: { _client: CDPSession } } } };
}

/**
 * Playwright has a page's process hold a copy of every file that the page fetches, which no player's does: some 15 MB
 * after many screens. For a page that has not fetched any yet.
 */
export async function holdNoCopies(page: Page): Promise<void> {
  const { delegate } = (page as unknown as Watcher)._connection.toImpl(page);
  const nothing = { maxTotalBufferSize: 0, maxResourceBufferSize: 0 };
  await delegate._mainFrameSession._client.send('Network.enable', nothing);
}

/**
 * In MB, with its share of what it has in common with others, as Android counts. The browser keeps a spare process too.
 */
export async function pageMemory({ browser }: Studio, page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  for (let time = 0; time < COLLECTIONS; time++) {
    await session.send('HeapProfiler.collectGarbage');
    await page.waitForTimeout(PAUSE_MS);
  }
  await session.detach();
  const sizes = (await processesOf(browser, 'renderer')).map((id) => {
    const [, kilobytes] = /^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8')) ?? [];
    return Number(kilobytes) / 1024;
  });
  return Math.max(...sizes);
}
