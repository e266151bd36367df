/** How long a password is, for the forms and for the server. */

export const PASSWORD_LENGTH = { min: 6, max: 64 } as const;

/** "confirma": the confirmation is still empty. */
type PasswordFault = 'curta' | 'longa' | 'confirma' | 'diferente';

export function checkPassword(password: string, confirmation: string): PasswordFault | null {
  if (password.length < PASSWORD_LENGTH.min) return 'curta';
  if (password.length > PASSWORD_LENGTH.max) return 'longa';
  if (confirmation === '') return 'confirma';
  return confirmation === password ? null : 'diferente';
}

export function hasPasswordLength(password: string): boolean {
  return checkPassword(password, password) === null;
}
