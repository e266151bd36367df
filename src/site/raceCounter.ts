/** How many races this device has started, and whether it ever raced online: a beginner is asked and told other things. */
import { readRecord, readText, writeJson, writeText } from '@/base/storage';

const KEY = 'corvena.fxruns';
/** Holds a 1 for each step into the game that has been taken. */
const STEPS_KEY = 'corvena.fx';

export function racesStarted(): number {
  return Math.max(0, Number.parseInt(readText(KEY) ?? '', 10) || 0);
}

export function racedOnline(): boolean {
  return Boolean(readRecord(STEPS_KEY).mp);
}

/** Whether this device has written in the global chat. */
export function hasChatted(): boolean {
  return Boolean(readRecord(STEPS_KEY).ch);
}

/** With every line there; only the first one counts. */
export function noteChatted(): void {
  if (!hasChatted()) writeJson(STEPS_KEY, { ...readRecord(STEPS_KEY), ch: 1 });
}

export function countRaceStart(isOnline: boolean): void {
  writeText(KEY, String(racesStarted() + 1));
  if (isOnline && !racedOnline()) writeJson(STEPS_KEY, { ...readRecord(STEPS_KEY), mp: 1 });
}
