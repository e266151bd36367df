/** What a player writes on a car is read by everybody, so it passes the chat's filter as well as the plates' own. */
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import type { CarLook } from '@/cars/look/carLook';
import { plateBlocked } from '@/cars/look/plateText';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import type { LookSwitches } from '@/cars/owned/lookRights';

const LETTERED_FIELDS = ['plateText', 'dt', 'fat'] as const;

export function letteringBlocked(text: string): boolean {
  return plateBlocked(text) || chatBlockReason(text) !== '';
}

/** A valid look from whatever was sent, less any plate, sticker or banner text that is refused. */
export function filteredLook(sent: unknown, switches: LookSwitches): CarLook {
  const look = sanitizeLook(sent, switches);
  for (const field of LETTERED_FIELDS) if (letteringBlocked(look[field] ?? '')) look[field] = '';
  return sanitizeLook(look, switches);
}
