/**
 * The short code that the app and the site's sign-in page both show. Whoever opens a link that somebody else sent has
 * no app showing that code, and so does not hand over an account.
 */

/** A verifier, and its challenge: 32 bytes in base64url. */
export const APP_CHALLENGE = /^[\w-]{43}$/;

const CODE_RANGE = 1_000_000;

/** "042 917". The challenge is a digest already, so folding it is enough. */
export function appSignInCode(challenge: string): string {
  const folded = [...challenge].reduce((sum, character) => (sum * 131 + character.charCodeAt(0)) % CODE_RANGE, 0);
  const digits = String(folded).padStart(6, '0');
  return `${digits.slice(0, 3)} ${digits.slice(3)}`;
}
