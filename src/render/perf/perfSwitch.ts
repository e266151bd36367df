/** Turns the performance monitor and its panel on and off. */
import { perfLogSwitch } from '@/base/perfLog';
import { removeKey, writeText } from '@/base/storage';
import { activePerfMonitor, keptPerfSource, PERF_CHOICE_KEY, registerPerfMonitor } from './activeMonitor';
import { PerfMonitor, type PerfSource } from './PerfMonitor';
import { PerfOverlay } from './PerfOverlay';
import { type PerfReport, perfReport } from './perfReport';

declare global {
  interface Window {
    /** For a remote console. */
    __perfReport?: () => PerfReport | null;
  }
}

/** A measurement is being taken: closing the panel must not end it. */
let collecting = false;

function startMonitor(source: PerfSource): PerfMonitor {
  const monitor = activePerfMonitor() ?? new PerfMonitor(source);
  perfLogSwitch.on = true;
  registerPerfMonitor(monitor);
  window.__perfReport = () => (activePerfMonitor() === monitor ? perfReport(monitor) : null);
  return monitor;
}

function showPanel(monitor: PerfMonitor): void {
  monitor.panel ??= new PerfOverlay(monitor, () => setPerfPanel(false));
}

function stopWatching(monitor: PerfMonitor): void {
  monitor.panel?.remove();
  monitor.panel = null;
  if (collecting) return;
  perfLogSwitch.on = false;
  registerPerfMonitor(null);
}

function setPerfPanel(on: boolean, store = true): void {
  if (store && on) writeText(PERF_CHOICE_KEY, '1');
  else if (store) removeKey(PERF_CHOICE_KEY);
  const monitor = activePerfMonitor();
  const source = monitor?.source ?? keptPerfSource();
  if (on && source) showPanel(startMonitor(source));
  else if (monitor) stopWatching(monitor);
}

/** `asked` is the address's "perf": "0" forgets the stored choice, and anything else is for this visit only. */
export function installPerfPanel(asked: string | null): void {
  setPerfPanel(asked !== '0', asked === '0');
}

export function togglePerfPanel(): boolean {
  setPerfPanel(!activePerfMonitor()?.panel);
  return Boolean(activePerfMonitor()?.panel);
}

/** Records without a panel, for automated measurements. */
export function perfCollector(source: PerfSource): PerfMonitor {
  collecting = true;
  return startMonitor(keptPerfSource() ?? source);
}
