/** What the game reports of a player's first steps, through the reporter that its page's first script has made. */
import { readText, writeText } from '@/base/storage';
import { pixelEvent } from './ads/adsPixel';
import { trackOnce } from './ads/installAttribution';
import type { FunnelOrigin, FunnelReporter, FunnelStep } from './funnelTable';
import { addRaceStart } from './raceCounter';

const TRAINED_KEY = 'corvena.fxtr';
const RACE_STEPS: Readonly<Record<number, FunnelStep>> = { 1: 'r1', 2: 'r2', 3: 'r3', 10: 'r10' };

let trained = false;

/** Nothing on a page without a reporter, such as the workbench. */
const reporter = () => (globalThis as { nfx?: FunnelReporter }).nfx;

export function funnel(step: FunnelStep, extra?: object): void {
  reporter()?.(step, extra);
}

/** Where the player came from, for the account that is being made. */
export function funnelSegment(): FunnelOrigin | undefined {
  return reporter()?.seg();
}

/** At every start of a race that is no training. */
export function countFunnelRace(isOnline: boolean): void {
  const races = addRaceStart();
  if (races in RACE_STEPS) funnel(RACE_STEPS[races]);
  if (races === 1) trackOnce('first_race');
  if (races === 3) pixelEvent('Jogou3Corridas');
  if (isOnline) funnel('mp');
}

export function funnelRunEnd(seconds: number): void {
  funnel('e1', { s: Math.max(0, Math.floor(seconds)) });
}

export function funnelTrainingOnce(): void {
  if (trained || readText(TRAINED_KEY)) return;
  trained = true;
  writeText(TRAINED_KEY, '1');
  funnel('tr');
}
