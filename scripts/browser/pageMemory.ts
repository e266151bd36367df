// What a page's process holds, by the books that Linux keeps.
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import type { Studio } from './studio';
import { processesOf } from './threadTime';

const COLLECTIONS = 3;
/** Freed memory goes back to the system a little later. */
const PAUSE_MS = 1000;

/**
 * In MB, with its share of what it has in common with others, as Android counts. The browser keeps a spare process, and
 * in the page's own a copy of every file that the page fetches, for Playwright: some 15 MB after many screens.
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
