/** What stands in the columns of a replay: recorder and player agree here on the order, the units and the flags. */

/** What one unit of a value is stored as: times in milliseconds, angles in ten-thousandths of a radian. */
export const SCALE = { time: 1000, distance: 100, place: 1000, angle: 10_000, speed: 100 } as const;

export const OWN = { t: 0, d: 1, x: 2, y: 3, yaw: 4, roll: 5, pitch: 6, speed: 7, flags: 8, columns: 9 } as const;
export const OTHER = { t: 0, d: 1, x: 2, speed: 3, flags: 4, w: 5, columns: 6 } as const;
/** `a`, `b` and `c` depend on the kind. */
export const EVENT = { t: 0, kind: 1, a: 2, b: 3, c: 4, columns: 5 } as const;

export const OWN_FLAG = { braking: 1, nitro: 2, flash: 4, out: 8, spectating: 16 } as const;
/** In the files that players keep, the run state stands above two flags: a third has to go above the state. */
export const OTHER_FLAG = { nitro: 1, flash: 2, stateBits: 2, stateMask: 7 } as const;
export const EVENT_KIND = { start: 1, crash: 2, yield: 3, finish: 4 } as const;

export const RUN_STATES = ['run', 'crash', 'busted', 'finish', 'out'] as const;
export type ReplayRunState = (typeof RUN_STATES)[number];
