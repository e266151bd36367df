/** How many fit into a party, the code by which it is found, and how long somebody has to stay away. */
export const PARTY_PLACES = 4;
export const PARTY_CODE_LENGTH = 6;
export const PARTY_CODE = new RegExp(`^[0-9A-Z]{${PARTY_CODE_LENGTH}}$`);
/** Whom the leader has removed cannot come back by a convoy's card for so long. */
export const CONVOY_BAN = { minutes: 5 } as const;

/** What a player has typed or followed, without what no code has in it. */
export const tidyPartyCode = (typed: string): string => typed.toUpperCase().replace(/[^0-9A-Z]/g, '');
