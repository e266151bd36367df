/** A ranking as a goal: what the boards of a race share. */
import type { Markup } from '@/base/dom/html';
import { fmtDistance } from '@/shell/text/formats';
import type { BoardRow } from '../api/rankings';
import { goldName, readNameLine } from '../tags/nameLine';
import { vipName } from '../tags/playerName';

export const TOP = 10;

export function bestFirst(entries: readonly BoardRow[] | null): BoardRow[] {
  return [...(entries ?? [])].sort((a, b) => b.value - a.value);
}

/** How many of a sorted list the player has not passed. A tie is not a pass. */
export function entriesAhead(list: readonly BoardRow[], distanceM: number): number {
  let ahead = 0;
  while (ahead < list.length && list[ahead].value >= distanceM) ahead++;
  return ahead;
}

/** What is left to drive to be past `valueM`. */
export function gapText(valueM: number, distanceM: number): string {
  return fmtDistance(Math.max(1, valueM - distanceM + 1));
}

export function entryName(entry: BoardRow): Markup {
  return vipName(entry.name, goldName(readNameLine(entry)));
}
