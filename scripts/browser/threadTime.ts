// How busy a thread of the pages is, by the books that Linux keeps.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';

/** Linux cuts a name off after 15 letters. */
export type PageThread = 'AudioOutputDevi';

async function pageProcesses(browser: Browser): Promise<number[]> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  return processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => id);
}

/** In ns, since the threads of that name began. */
function processorTime(processes: readonly number[], thread: PageThread): number {
  const tasks = processes.flatMap((id) => readdirSync(`/proc/${id}/task`).map((task) => `/proc/${id}/task/${task}`));
  const named = tasks.filter((task) => readFileSync(join(task, 'comm'), 'utf8').trim() === thread);
  return named.reduce((sum, task) => sum + Number.parseInt(readFileSync(join(task, 'schedstat'), 'utf8'), 10), 0);
}

/** The share of one core, in per cent, that the thread takes in the next seconds. */
export async function threadLoad(browser: Browser, thread: PageThread, seconds: number): Promise<number> {
  const processes = await pageProcesses(browser);
  const [startedAt, before] = [performance.now(), processorTime(processes, thread)];
  await sleep(1000 * seconds);
  return (processorTime(processes, thread) - before) / (performance.now() - startedAt) / 1e4;
}
