// How busy the browser's processes are, or one thread of them, by the books that Linux keeps.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';

/** Linux cuts a name off after 15 letters. */
export type PageThread = 'AudioOutputDevi';

export async function processesOf(browser: Browser, kind: 'renderer' | 'GPU'): Promise<number[]> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  return processInfo.filter(({ type }) => type === kind).map(({ id }) => id);
}

/** In ns, since the threads of that name began, or all of them. */
function processorTime(processes: readonly number[], thread?: PageThread): number {
  const tasks = processes.flatMap((id) => readdirSync(`/proc/${id}/task`).map((task) => `/proc/${id}/task/${task}`));
  const named = tasks.filter((task) => !thread || readFileSync(join(task, 'comm'), 'utf8').trim() === thread);
  return named.reduce((sum, task) => sum + Number.parseInt(readFileSync(join(task, 'schedstat'), 'utf8'), 10), 0);
}

/** The share of one core, in per cent, that the thread takes in the next seconds. */
export async function threadLoad(browser: Browser, thread: PageThread, seconds: number): Promise<number> {
  const processes = await processesOf(browser, 'renderer');
  const [startedAt, before] = [performance.now(), processorTime(processes, thread)];
  await sleep(1000 * seconds);
  return (processorTime(processes, thread) - before) / (performance.now() - startedAt) / 1e4;
}

/** The milliseconds of processor time that the emulated GPU takes for the work. */
export async function drawingTime(browser: Browser, work: () => Promise<unknown>): Promise<number> {
  const processes = await processesOf(browser, 'GPU');
  const before = processorTime(processes);
  await work();
  return (processorTime(processes) - before) / 1e6;
}
