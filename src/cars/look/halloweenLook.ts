/** Recognises a car that wears something from Halloween 2026. */
import { asRecord } from '@/base/fields';

/** An item id that begins with the event's mark, alone or after a separator. */
const HW26_ITEM = /(^|[:_.,|])hw26/;

export function isHw26Look(look: unknown): boolean {
  return Object.values(asRecord(look)).some((value) => typeof value === 'string' && HW26_ITEM.test(value));
}
