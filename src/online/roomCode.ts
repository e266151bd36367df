/** A private room's number as players pass it on: six characters that cannot be misread. */

const ROOM_CODE_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
const BASE = ROOM_CODE_ALPHABET.length;
const LENGTH = 6;

export function roomCode(room: number): string {
  const digit = (place: number) => ROOM_CODE_ALPHABET[Math.floor(room / BASE ** place) % BASE];
  return Array.from({ length: LENGTH }, (_, index) => digit(LENGTH - 1 - index)).join('');
}
