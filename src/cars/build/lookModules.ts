/** The code that only some looks need, the factory kits and the livery, as one thing to wait for before a build. */
import type { CarLook } from '@/cars/look/carLook';
import { lacksLivery, livery } from './liveryLoader';
import { lacksUniqueParts, loadUniquePartsFor } from './uniquePartsLoader';

export function lacksLookModules(look: CarLook): boolean {
  return lacksUniqueParts(look) || lacksLivery(look);
}

/** Downloads what this look needs, and answers whether it can be built whole. Never rejects. */
export async function loadLookModules(look: CarLook): Promise<boolean> {
  await Promise.all([loadUniquePartsFor(look), lacksLivery(look) && livery.load()]);
  return !lacksLookModules(look);
}
