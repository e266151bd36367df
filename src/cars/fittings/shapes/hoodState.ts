/** What a look has done to the hood, which decides what else may stand on it. */
import type { CarLook } from '@/cars/look/carLook';

/** Raised or taken off, so that the engine shows. */
export function isHoodOpen({ hood }: CarLook): boolean {
  return hood === 'open' || hood === 'engine';
}

/** No room for the factory's scoops, vents and stripes. */
export function isHoodBusy(look: CarLook): boolean {
  return isHoodOpen(look) || look.hood === 'blower';
}
