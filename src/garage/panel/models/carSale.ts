/** Where the shop sells a car that the player does not have: by itself, in the exclusive cars' window, or with its pack. */
import { type HtmlValue, html } from '@/base/dom/html';
import { exclusiveTier, isRankedOrPass } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS, packOf } from '@/cars/catalogue/modelIds';
import { carOwned } from '@/cars/owned/carOwnership';
import { itemId } from '@/cars/owned/ownedItems';
import { isRainbowCar, rainbowState } from '@/cars/owned/rainbowSale';
import { dualPriceHtml } from '@/economy/currency';
import { tr } from '@/shell/text/texts';
import { priceOf } from '@/shop/prices';
import type { GarageView } from '../panelPart';

export interface CarSale {
  /** What the shop opens at. */
  target: string;
  label: HtmlValue;
}

/** Null for the player's own cars, and for those that can only be won. */
export function carSale({ look: { model }, rights }: GarageView): CarSale | null {
  if (carOwned(model, rights)) return null;
  if (isRainbowCar(model)) {
    return rainbowState(model) === 'sale' ? { target: itemId('car', model), label: tr('garh.seeShop') } : null;
  }
  if (exclusiveTier(model)) {
    return isRankedOrPass(model) ? null : { target: itemId('x', model), label: tr('garh.seeShowcase') };
  }
  const pack = packOf(model);
  if (!pack) return null;
  const { item } = CAR_PACKS[pack];
  const price = priceOf(item);
  return { target: item, label: html`${tr('garh.unlock')} ${price && dualPriceHtml(price)}` };
}
