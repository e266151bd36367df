/** What the game's texts promise for playing, and its server pays. */

/** The most gold that the runs of a day bring. */
export const RUN_GOLD = { aDay: 400 } as const;
/** With a new account. */
export const WELCOME_GIFT = { gold: 1000, tickets: 2, gems: 20 } as const;
/** In its place, while play earns no gems. */
export const WELCOME_GEMS = { gems: 40 } as const;
/** With the reward of each day. */
export const VIP_GEMS = { gems: 5 } as const;
export const CLUB_GEMS = { gems: 20 } as const;
/** Of the club, where it does not renew by itself. */
export const CLUB_TERM = { days: 30 } as const;
