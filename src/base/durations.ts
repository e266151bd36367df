/** Lengths of time, in milliseconds. */

export const SECOND_MS = 1000;
export const MINUTE_MS = 60 * SECOND_MS;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/** A time that is left, in whole days and what is over in each smaller unit. Nothing is left of a time that has passed. */
export function timeParts(ms: number): Record<'d' | 'h' | 'm' | 's', number> {
  const left = Math.max(0, ms);
  return {
    d: Math.floor(left / DAY_MS),
    h: Math.floor((left % DAY_MS) / HOUR_MS),
    m: Math.floor((left % HOUR_MS) / MINUTE_MS),
    s: Math.floor((left % MINUTE_MS) / SECOND_MS),
  };
}
