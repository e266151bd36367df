/** What an invitation brings either friend, as the game promises it and its server pays it. */
export const INVITATION_REWARD = { gold: 500, tickets: 5 } as const;
/** What the newcomer does for it. */
export const INVITATION_GOAL = { races: 3 } as const;
