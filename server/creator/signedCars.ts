// The car that a partner creator has signed. Only the creator's supporters can buy it.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { CARRIOLA_ITEM, PACK_MODELS } from '@/cars/catalogue/modelIds';
import { itemId } from '@/cars/owned/ownedItems';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../BackEnd';
import { creatorOf } from './creators';
import { supportOf } from './supports';

const GEMS = { kart: 250, packCar: 70 } as const;

export const SIGNABLE_CARS: readonly ShopEntry[] = [
  { id: CARRIOLA_ITEM, kind: 'car', name: CAR_SPECS.carriola.name, model: 'carriola', gems: GEMS.kart },
  ...Object.values(PACK_MODELS)
    .flat()
    .map(
      (model): ShopEntry => ({
        id: itemId('car', model),
        kind: 'car',
        name: CAR_SPECS[model].name,
        model,
        gems: GEMS.packCar,
      }),
    ),
];

export function signedCarFor(backEnd: BackEnd, accountId: number): ShopEntry | undefined {
  const support = supportOf(backEnd, accountId);
  const item = support && creatorOf(backEnd, support.creatorId)?.car;
  return SIGNABLE_CARS.find(({ id }) => id === item);
}
