/** The player's choices for the frame counter, as they are stored. */
import { asRecord, isFiniteNumber, oneOf } from '@/base/fields';
import { clamp, roundTo } from '@/base/maths';
import { readRecord, removeKey, writeJson } from '@/base/storage';

export interface FpsHudPrefs {
  on: boolean;
  /** The size. */
  k: 's' | 'm' | 'l';
  /** The frame time shows too. */
  ms: boolean;
  /** A place of the player's own, as fractions of the free screen. Both or neither. */
  x?: number;
  y?: number;
}

const KEY = 'corvena.fpsHud';
const SNAP_MARGIN_PX = 14;

const thousandths = (fraction: number): number => roundTo(clamp(fraction, 0, 1), 3);

export function parseFpsHudPrefs(raw: unknown): FpsHudPrefs {
  const { on, k, ms, x, y } = asRecord(raw);
  const place = isFiniteNumber(x) && isFiniteNumber(y) ? { x: thousandths(x), y: thousandths(y) } : null;
  return { on: on === true, k: oneOf(k, ['s', 'm', 'l'], 'm'), ms: ms === true, ...place };
}

export function loadFpsHudPrefs(): FpsHudPrefs {
  return parseFpsHudPrefs(readRecord(KEY));
}

export function saveFpsHudPrefs(prefs: FpsHudPrefs): void {
  const untouched = !prefs.on && !prefs.ms && prefs.k === 'm' && prefs.x === undefined;
  if (untouched) removeKey(KEY);
  else writeJson(KEY, prefs);
}

/** A dragged position as a fraction of its range, drawn to the ends and to the middle. */
export function snapEdgeFraction(position: number, length: number, margin = SNAP_MARGIN_PX, middle = true): number {
  if (length <= 0 || position <= margin) return 0;
  if (position >= length - margin) return 1;
  return middle && Math.abs(position - length / 2) <= margin ? 0.5 : thousandths(position / length);
}
