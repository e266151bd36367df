/** How many races this device has started: the game asks nothing of a player who has hardly played. */
import { readText, writeText } from '@/base/storage';

const KEY = 'corvena.fxruns';

export function racesStarted(): number {
  return Math.max(0, Number.parseInt(readText(KEY) ?? '', 10) || 0);
}

export function countRaceStart(): void {
  writeText(KEY, String(racesStarted() + 1));
}
