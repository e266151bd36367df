/** The code by which a party is found. */
export const PARTY_CODE_LENGTH = 6;

/** What a player has typed or followed, without what no code has in it. */
export const tidyPartyCode = (typed: string): string => typed.toUpperCase().replace(/[^0-9A-Z]/g, '');
