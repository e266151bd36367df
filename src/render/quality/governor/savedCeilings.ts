/** The resolution at which this device was found too slow, kept for each highest ratio that it has played at. */
import { asRecord, isFiniteNumber, type RawRecord } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { GAME_VERSION } from '@/shell/buildSettings';

const KEY = 'corvena.autoResTeto';
/** Ratios have two decimals: closer than this, they are the same. */
const SAME_RATIO = 0.01;

export function isBelow(ratio: number, other: number): boolean {
  return ratio < other - SAME_RATIO;
}

/** A new version may be faster, and starts without them. */
function storedCeilings(): RawRecord {
  const { v, by } = readRecord(KEY);
  return asRecord(v === GAME_VERSION ? by : null);
}

/** The ceiling under `max`, or `max` itself when there is none. */
export function loadCeiling(max: number): number {
  const ceiling = storedCeilings()[max];
  return isFiniteNumber(ceiling) && ceiling > 0 && isBelow(ceiling, max) ? ceiling : max;
}

export function saveCeiling(max: number, ceiling: number): void {
  const by = { ...storedCeilings(), [max]: isBelow(ceiling, max) ? ceiling : undefined };
  writeJson(KEY, { v: GAME_VERSION, by });
}
