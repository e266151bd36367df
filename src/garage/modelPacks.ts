/** The garage's cars in the groups that its tabs show. */
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { isCarriola, type PackKey, packOf } from '@/cars/catalogue/modelIds';
import { isS2Car } from '@/cars/catalogue/passS2Cars';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { garageModels } from '@/cars/owned/pageLooks';
import { isRainbowCar } from '@/cars/owned/rainbowSale';

/** `roleta` holds everything that is won and not sold. */
export type ModelPack = PackKey | 'free' | 'roleta' | 'rainbow';

export function modelPackOf(model: string): ModelPack {
  if (isRainbowCar(model)) return 'rainbow';
  if (exclusiveVariant(model) || isS2Car(model) || isCarriola(model)) return 'roleta';
  return packOf(model) ?? 'free';
}

/** Without the cars that this player may not see yet. */
export function packModels(pack: ModelPack, owned: OwnedList = []): string[] {
  return garageModels(owned).filter((model) => modelPackOf(model) === pack);
}
