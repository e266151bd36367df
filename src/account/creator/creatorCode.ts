/** A creator's code: its shape, for the fields and links that carry one and for the server that keeps it, and its worth. */

export const CODE_LENGTH = { min: 4, max: 16 } as const;
/** More gems for whoever tops up with one, in per cent. */
export const BUYER_BONUS_PCT = 10;
/** So many players top up with a creator's code until it earns the tag. */
export const BUYERS_FOR_THE_TAG = 10;
/** So long it is known on which network a creator's link was opened. */
export const LINK_REMEMBERED = { hours: 48 } as const;

export function isCreatorCode(value: unknown): value is string {
  return typeof value === 'string' && value.length >= CODE_LENGTH.min && maskCode(value) === value;
}

/** What is left of a typed text for a code. */
export function maskCode(typed: string): string {
  return typed.replace(/[^A-Za-z0-9]/g, '').slice(0, CODE_LENGTH.max);
}
