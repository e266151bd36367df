/** How many races this device has started, and whether it ever raced online: a beginner is asked and told other things. */
import { readRecord, readText, writeText } from '@/base/storage';

const KEY = 'corvena.fxruns';
/** Holds a 1 for each step into the game that has been reported. */
const STEPS_KEY = 'corvena.fx';

export function racesStarted(): number {
  return Math.max(0, Number.parseInt(readText(KEY) ?? '', 10) || 0);
}

/** Answers how many there are now; 0 where they cannot be counted. */
export function addRaceStart(): number {
  const races = racesStarted() + 1;
  return writeText(KEY, String(races)) ? races : 0;
}

export function racedOnline(): boolean {
  return Boolean(readRecord(STEPS_KEY).mp);
}

/** Whether this device has written in the global chat. */
export function hasChatted(): boolean {
  return Boolean(readRecord(STEPS_KEY).ch);
}
