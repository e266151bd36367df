/** The shape of a creator's code, for the fields and links that carry one and for the server that keeps it. */

export const CODE_LENGTH = { min: 4, max: 16 } as const;

export function isCreatorCode(value: unknown): value is string {
  return typeof value === 'string' && value.length >= CODE_LENGTH.min && maskCode(value) === value;
}

/** What is left of a typed text for a code. */
export function maskCode(typed: string): string {
  return typed.replace(/[^A-Za-z0-9]/g, '').slice(0, CODE_LENGTH.max);
}
