/** How many fit into a party, and the code by which it is found. */
export const PARTY_PLACES = 4;
export const PARTY_CODE_LENGTH = 6;
export const PARTY_CODE = /^[0-9A-Z]{6}$/;

/** What a player has typed or followed, without what no code has in it. */
export const tidyPartyCode = (typed: string): string => typed.toUpperCase().replace(/[^0-9A-Z]/g, '');
