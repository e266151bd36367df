/** What this device remembers of the view from inside the car. It is asked before any of the cabin is downloaded. */
import { DAY_MS } from '@/base/durations';
import { readText, writeText } from '@/base/storage';
import type { GameState } from '@/core/gameStates';

/** Where the view, once switched on, takes the camera. */
export const COCKPIT_STATES: ReadonlySet<GameState> = new Set<GameState>([
  'countdown',
  'running',
  'finished',
  'paused',
]);

const KEYS = { view: 'corvena.cockpit', button: 'corvena.cockpitBtn', used: 'corvena.ckUsado' } as const;
const RECENT_MS = 14 * DAY_MS;

export function cockpitChosen(): boolean {
  return readText(KEYS.view) === '1';
}

export function storeCockpitChosen(on: boolean): void {
  writeText(KEYS.view, on ? '1' : '0');
}

/** Whether the race has a button for the view. Unless told otherwise, whoever has ever switched the view gets one. */
export function cockpitButtonShown(): boolean {
  const stored = readText(KEYS.button);
  return stored === '1' || (stored !== '0' && readText(KEYS.view) !== null);
}

export function storeButtonShown(shown: boolean): void {
  writeText(KEYS.button, shown ? '1' : '0');
}

/** A cabin is worth preparing for whoever has lately driven in one. */
export function usedRecently(): boolean {
  const at = Number(readText(KEYS.used));
  return at > 0 && Number.isFinite(at) && Date.now() - at < RECENT_MS;
}

export function markUsed(): void {
  writeText(KEYS.used, String(Date.now()));
}
