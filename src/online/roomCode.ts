/** A private room's number as players pass it on: six characters that cannot be misread. */

const ROOM_CODE_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
const BASE = ROOM_CODE_ALPHABET.length;
export const ROOM_CODE_LENGTH = 6;
/** Public rooms count up from 1. Private ones have the codes that do not begin with a zero. */
export const ROOM_NUMBERS = {
  firstPrivate: BASE ** (ROOM_CODE_LENGTH - 1),
  last: BASE ** ROOM_CODE_LENGTH - 1,
} as const;

export function roomCode(room: number): string {
  const digit = (place: number) => ROOM_CODE_ALPHABET[Math.floor(room / BASE ** place) % BASE];
  return Array.from({ length: ROOM_CODE_LENGTH }, (_, index) => digit(ROOM_CODE_LENGTH - 1 - index)).join('');
}

/** What of a typed text can belong to a code. */
export function codeCharacters(text: string): string {
  return text.toUpperCase().replace(/[^0-9A-Z]/g, '');
}

/** The room of a typed code, or 0. Letters that look like a digit are read as that digit. */
export function parseRoomCode(text: string): number {
  const code = codeCharacters(text).replaceAll('O', '0').replace(/[IL]/g, '1');
  const digits = [...code].map((character) => ROOM_CODE_ALPHABET.indexOf(character));
  if (digits.length !== ROOM_CODE_LENGTH || digits.includes(-1)) return 0;
  return digits.reduce((room, digit) => room * BASE + digit, 0);
}
