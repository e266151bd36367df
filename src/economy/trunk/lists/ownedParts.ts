/** The body parts that a player has beyond the free ones, as cards that go onto any of their cars. */
import type { AccountUser } from '@/account/accountUser';
import type { CarLook } from '@/cars/look/carLook';
import { PART_SLOTS, type PartKey, PREMIUM_KIT_ITEM, partItemOwned } from '@/cars/parts/partSlots';
import { dataText } from '@/shell/text/dataTexts';

export interface OwnedPart {
  readonly item: string;
  /** The field of the look that it fills, and with what. */
  readonly key: PartKey;
  readonly value: string;
  readonly name: string;
  readonly group: string;
  /** The item whose picture shows it. */
  readonly picture: string;
  /** On the car now. */
  readonly on: boolean;
  /** The part goes when the VIP ends. */
  readonly vipOnly: boolean;
}

export function ownedBodyParts(user: AccountUser | null, look: CarLook): OwnedPart[] {
  const vip = user?.vip === true;
  const owned = user?.owned ?? [];
  return PART_SLOTS.flatMap(({ key, label, options }) =>
    options.flatMap(({ id, name, item, premium }) => {
      if (!item || !partItemOwned(item, vip, owned)) return [];
      return {
        item,
        key,
        value: id,
        name: dataText(name),
        group: dataText(label),
        picture: premium ? PREMIUM_KIT_ITEM : item,
        on: look[key] === id,
        vipOnly: vip && !partItemOwned(item, false, owned),
      };
    }),
  );
}
