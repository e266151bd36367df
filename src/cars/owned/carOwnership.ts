/** Who may drive which car. */
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS, CARRIOLA_ITEM, isCarriola, packOf } from '@/cars/catalogue/modelIds';
import { isS2Car } from '@/cars/catalogue/passS2Cars';
import type { LookRights } from './lookRights';
import { itemId, itemOwned } from './ownedItems';
import { isRainbowCar } from './rainbowSale';

/** A model of no family is free, like the hand-made cars: give it the model of a sanitised look. VIP gives no car. */
export function carOwned(model: string, { switches, vip, owned }: LookRights): boolean {
  const holds = (kind: string) => owned.includes(itemId(kind, model));
  // Not a grant but a lock, which car progression puts into the list.
  if (holds('pl')) return false;
  if (exclusiveVariant(model)) return holds('x');
  if (isRainbowCar(model)) return holds('car');
  if (isS2Car(model)) return switches.s2Cars && holds('car');
  if (isCarriola(model)) return switches.carriola && owned.includes(CARRIOLA_ITEM);
  const pack = packOf(model);
  return pack === null || holds('car') || itemOwned(CAR_PACKS[pack].item, vip, owned);
}
