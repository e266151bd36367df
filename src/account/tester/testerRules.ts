/** What page and server agree on about the store's closed test. */

export const TESTER_BONUS = { gold: 5000, tickets: 10 } as const;
/** In per cent, of what is paid with money. */
export const TESTER_OFF = 10;
export const TESTER_EMAIL = { shape: /^[^\s@]+@[^\s@]+\.[a-z]{2,}$/i, maxLength: 120 } as const;
