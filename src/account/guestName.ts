/** What a player without an account is called online. It is kept among the device's preferences for online play. */
import { textOr } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { NICK_LENGTH } from './nickname';

export const ONLINE_RECORD_KEY = 'tavexo.mp';

/** Empty when the guest has no name yet. */
export function guestName(): string {
  return textOr(readRecord(ONLINE_RECORD_KEY).name, NICK_LENGTH.max, '').trim();
}

export function setGuestName(name: string): void {
  writeJson(ONLINE_RECORD_KEY, { ...readRecord(ONLINE_RECORD_KEY), name: name.slice(0, NICK_LENGTH.max) });
}

export function madeUpName(random = Math.random): string {
  return `Piloto${100 + Math.floor(random() * 900)}`;
}

/** The name, unless it is one that the game made up. */
export function ownChoiceOf(name: string): string {
  return /^Piloto\d{3}$/.test(name) ? '' : name;
}
