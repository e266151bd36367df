/** Turns the shoulder widths that an insert wants in each chunk into a road edge without steps, and its warnings. */
import { onSide, SIDES, type Side, type SidePair } from '@/track/routeModel';

/** A shoulder that loses this much within a chunk ends there, as far as a driver is concerned. */
const SQUEEZE_M = 0.75;
/** What warns of a narrowing: 3 to 1 count the chunks down to it, and the last code is that of the chunk itself. */
export const WARN = { none: 0, next: 1, soon: 2, ahead: 3, here: 9 } as const;

export function isSqueeze(before: number, after: number): boolean {
  return before - after >= SQUEEZE_M;
}

/** The widths at every chunk boundary, both ends included. Between two chunks the narrower one holds. */
export function boundaryWidths(rows: readonly SidePair[], first: number, last: number): SidePair[] {
  const inner = rows
    .slice(1)
    .map(([left, right], k): SidePair => [Math.min(left, rows[k][0]), Math.min(right, rows[k][1])]);
  return [[first, first], ...inner, [last, last]];
}

export function narrowsAcross(boundaries: readonly SidePair[], chunk: number, side: Side): boolean {
  if (chunk + 1 >= boundaries.length) return false;
  return isSqueeze(onSide(boundaries[chunk], side), onSide(boundaries[chunk + 1], side));
}

/** The codes for the left and the right of a chunk. */
export function warnCodes(boundaries: readonly SidePair[], chunk: number): number[] {
  return SIDES.map((side) => {
    for (let ahead = 0; ahead <= WARN.ahead; ahead++) {
      if (narrowsAcross(boundaries, chunk + ahead, side)) return ahead || WARN.here;
    }
    return WARN.none;
  });
}
