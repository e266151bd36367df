/** How long codes and sign-ins are good for, as the texts tell it and the server keeps it. */

export const MAIL_CODE = { digits: 6, minutes: 10 } as const;
/** Of support, for a player whose claim to the account it has checked. */
export const SUPPORT_CODE = { minutes: 30 } as const;
/** So long after a sign-in, the player need not prove again who they are. */
export const FRESH_SIGN_IN = { minutes: 15 } as const;
/** So long a way to recover the account waits that was made after that: somebody else may sit at the device. */
export const RECOVERY_WAIT = { hours: 24 } as const;
/** Without access to its mailbox, so long an address stays with the account. */
export const ADDRESS_STAYS = { days: 7 } as const;
