/** Who may drive which car, and which cars the garage lists. */
import { exclusiveVariant, visibleExclusiveIds } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS, MODEL_IDS, packOf, RAINBOW_IDS } from '@/cars/catalogue/modelIds';
import { isS2Car, ownedS2Cars, s2CarUsable } from '@/cars/catalogue/passS2Cars';
import { carriolaList, carriolaOwned, isCarriola } from './lookSwitches';
import { itemId, itemOwned, type OwnedList } from './ownedItems';
import { isRainbowCar, rainbowState } from './rainbowSale';

/** A model of no family is free, like the hand-made cars: give it the model of a sanitised look. VIP gives no car. */
export function carOwned(model: string, vip: boolean, owned: OwnedList): boolean {
  const holds = (kind: string) => owned.includes(itemId(kind, model));
  // Not a grant but a lock, which car progression puts into the list.
  if (holds('pl')) return false;
  if (exclusiveVariant(model)) return holds('x');
  if (isRainbowCar(model)) return holds('car');
  if (isS2Car(model)) return s2CarUsable(model, owned);
  if (isCarriola(model)) return carriolaOwned(owned);
  const pack = packOf(model);
  return pack === null || holds('car') || itemOwned(CAR_PACKS[pack].item, vip, owned);
}

/** In the garage's order. Cars that are secret, prizes or not on sale so far show only to their owners. */
export function garageModels(owned: OwnedList): string[] {
  return [
    ...MODEL_IDS.filter((id) => !exclusiveVariant(id) && !isRainbowCar(id)),
    ...visibleExclusiveIds(owned),
    ...ownedS2Cars(owned),
    ...carriolaList(owned),
    ...RAINBOW_IDS.filter((id) => rainbowState(id) !== 'soon' || owned.includes(itemId('car', id))),
  ];
}
