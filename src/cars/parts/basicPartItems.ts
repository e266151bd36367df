/** The parts that used to be free, the items that they are while the basic-parts rule is on, and who may fit them. */
import { isOneOf, keysOf } from '@/base/fields';
import type { LookRights } from '@/cars/owned/lookRights';

export const BASIC_PARTS = {
  wing: ['duck', 'lip', 'hoop', 'gt', 'pedestal', 'roof'],
  bumperF: ['sport', 'track', 'triple'],
  bumperR: ['sport', 'track'],
  skirts: ['sport'],
  exhaust: ['dual', 'center'],
  hood: ['vents', 'scoop'],
  mirrors: ['race', 'aero'],
} as const;

const BASIC_PART_KINDS = {
  wing: 'wing',
  bumperF: 'bumper',
  bumperR: 'rbumper',
  skirts: 'skirt',
  exhaust: 'exhaust',
  hood: 'hood',
  mirrors: 'mirror',
} as const;

export const BASIC_SLOTS = keysOf(BASIC_PARTS);

/** The item that an option is while the rule is on; null for any option that is no basic part. */
export function basicPartItem(slot: string, id: unknown): string | null {
  if (!isOneOf(slot, BASIC_SLOTS) || !isOneOf(id, BASIC_PARTS[slot])) return null;
  return `${BASIC_PART_KINDS[slot]}:${id}`;
}

/** The items of the basic parts that a look wears. */
export function basicItemsOf(look: { readonly [Slot in keyof typeof BASIC_PARTS]?: unknown }): string[] {
  return BASIC_SLOTS.flatMap((slot) => basicPartItem(slot, look[slot]) ?? []);
}

export function basicPartAllowed(item: string, rights: LookRights): boolean {
  const { switches, vip, owned, basicTrialMs = 0, keptParts = [] } = rights;
  return !switches.basicParts || vip || owned.includes(item) || basicTrialMs > 0 || keptParts.includes(item);
}
