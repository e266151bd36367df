// What XP is earned for, how much of it in a day, and how much a level asks.
import type { RunCounts } from '../../runs/runGold';

const POINTS = { metres: 20, nearMiss: 2, escape: 10 } as const;
export const ONLINE_WIN_XP = 100;

/** Beyond `full`, a day's efforts bring half; beyond `cap` they bring nothing. */
export const XP_DAY = { full: 3000, cap: 6000 } as const;
const AFTER_FULL = 0.5;

export const HIGHEST_LEVEL = 999;
const XP_STEP = 20;

export function xpOfRun({ distance, nearMisses, escapes }: Pick<RunCounts, 'distance' | 'nearMisses' | 'escapes'>) {
  return Math.floor(distance / POINTS.metres) + nearMisses * POINTS.nearMiss + escapes * POINTS.escape;
}

/** What is left of an effort on a day that has already brought so much. */
export function withinDay(xp: number, earnedThatDay: number): number {
  const atFull = Math.min(xp, Math.max(0, XP_DAY.full - earnedThatDay));
  const credited = Math.floor(atFull + (xp - atFull) * AFTER_FULL);
  return Math.max(0, Math.min(credited, XP_DAY.cap - earnedThatDay));
}

/** The total XP at which a level begins. */
export const levelStart = (level: number): number => XP_STEP * level * (level - 1);

export function levelAt(xp: number): number {
  const level = Math.floor((1 + Math.sqrt(1 + (4 * xp) / XP_STEP)) / 2);
  return Math.min(HIGHEST_LEVEL, level);
}
