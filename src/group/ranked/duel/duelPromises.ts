/** What the ranked duel's texts promise, and its server judges by. */

/** More points for a win with others of the party. */
export const DUO_BONUS = { percent: 20 } as const;
/** So far ahead of the other side a crash wins at once, and so does one ahead of somebody slower than this. */
export const CRASH_LEAD = { metres: 400, kmh: 80 } as const;
