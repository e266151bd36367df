/**
 * The part of the performance monitor that is always there. The monitor itself is fetched only when somebody asks for
 * it, with "?perf=1" or by a choice that was stored.
 */
import { readText } from '@/base/storage';
import { keepPerfSource, PERF_CHOICE_KEY } from './activeMonitor';
import type { PerfSource } from './PerfMonitor';

export async function perfPanelBoot(gameSource: PerfSource): Promise<void> {
  keepPerfSource(gameSource);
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
