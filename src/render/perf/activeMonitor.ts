/** The performance monitor that is running, if any. The frame asks for it without loading it. */
import type { PerfMonitor, PerfSource } from './PerfMonitor';

export const PERF_CHOICE_KEY = 'corvena.perf';

let source: PerfSource | null = null;
let monitor: PerfMonitor | null = null;

export function activePerfMonitor(): PerfMonitor | null {
  return monitor;
}

export function registerPerfMonitor(next: PerfMonitor | null): void {
  monitor = next;
}

/** What the monitor reads the game through; null before the game exists. */
export function keptPerfSource(): PerfSource | null {
  return source;
}

export function keepPerfSource(gameSource: PerfSource): void {
  source = gameSource;
}
