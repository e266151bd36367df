// What a page's main thread does, task by task. Counted in processor time: on a busy machine the clock would tell more
// about its neighbours than about the game.
import type { Page } from 'playwright-core';
import type { Studio } from '../browser/studio';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** In microseconds; `tdur` is the thread's own time. */
  ts: number;
  tdur?: number;
}

export interface Task {
  /** After the mark; before it, less than 0. */
  atMs: number;
  cpuMs: number;
}

const CATEGORIES = ['-*', 'disabled-by-default-devtools.timeline', 'blink.user_timing'];

/** The tasks of the thread that sets the performance mark, while `work` goes on. */
export async function tasksAround(
  mark: string,
  { browser }: Studio,
  page: Page,
  work: () => Promise<void>,
): Promise<Task[]> {
  await browser.startTracing(page, { categories: CATEGORIES });
  await work();
  const trace = await browser.stopTracing();
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(trace.toString());
  const marked = traceEvents.find(({ name }) => name === mark);
  if (!marked) throw new Error(`The page never set the mark "${mark}"`);
  return traceEvents
    .filter(({ name, pid, tid }) => name === 'RunTask' && pid === marked.pid && tid === marked.tid)
    .map(({ ts, tdur = 0 }) => ({ atMs: (ts - marked.ts) / 1000, cpuMs: tdur / 1000 }));
}
