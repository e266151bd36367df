// The car that a partner creator has signed. Only the creator's supporters can buy it.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { CARRIOLA_ITEM } from '@/cars/catalogue/modelIds';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../BackEnd';
import { SINGLE_CARS } from '../shop/reducedPrices';
import { creatorOf } from './creators';
import { supportOf } from './supports';

const KART_GEMS = 250;

/** For gems only; the cars of the packs cost as many as in the shop. */
export const SIGNABLE_CARS: readonly ShopEntry[] = [
  { id: CARRIOLA_ITEM, kind: 'car', name: CAR_SPECS.carriola.name, model: 'carriola', gems: KART_GEMS },
  ...SINGLE_CARS.map(({ gold: _, ...car }) => car),
];

export function signedCarFor(backEnd: BackEnd, accountId: number): ShopEntry | undefined {
  const support = supportOf(backEnd, accountId);
  const item = support && creatorOf(backEnd, support.creatorId)?.car;
  return SIGNABLE_CARS.find(({ id }) => id === item);
}
