// The part of the performance monitor that is always there. The monitor itself is fetched only when somebody asks for
// it, with "?perf=1" or by a choice that was stored.
import { readText } from '@/base/storage';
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

export async function perfPanelBoot(gameSource: PerfSource): Promise<void> {
  source = gameSource;
  const asked = new URLSearchParams(location.search).get('perf');
  if (asked !== '0' && asked !== '1' && readText(PERF_CHOICE_KEY) !== '1') return;
  try {
    (await import('./perfSwitch')).installPerfPanel(asked);
  } catch (error) {
    console.warn('[desempenho]', error);
  }
}

/** Answers whether the panel is on now. */
export async function perfPanelToggle(): Promise<boolean> {
  return (await import('./perfSwitch')).togglePerfPanel();
}
