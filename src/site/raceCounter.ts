/** How many races this device has started, and whether it ever raced online: a beginner is asked and told other things. */
import { readRecord, readText, writeText } from '@/base/storage';
import { SENT_STEPS_KEY } from './funnelTable';

const KEY = 'corvena.fxruns';

export function racesStarted(): number {
  return Math.max(0, Number.parseInt(readText(KEY) ?? '', 10) || 0);
}

/** Answers how many there are now; 0 where they cannot be counted. */
export function addRaceStart(): number {
  const races = racesStarted() + 1;
  return writeText(KEY, String(races)) ? races : 0;
}

export function racedOnline(): boolean {
  return Boolean(readRecord(SENT_STEPS_KEY).mp);
}

/** Whether this device has written in the global chat. */
export function hasChatted(): boolean {
  return Boolean(readRecord(SENT_STEPS_KEY).ch);
}
