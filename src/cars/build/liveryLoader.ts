/** Keeps stripes, stickers and the tow strap out of the first download, since most cars wear none. */
import { LazyModule } from '@/base/loading/LazyModule';
import type { CarLook } from '@/cars/look/carLook';
import { hasDecalKit } from '@/cars/look/decals';
import { hasStripes } from '@/cars/look/stripes';

export const livery = new LazyModule(() => import('./steps/carLivery'));

/** Whether a car built now would come out without something that it wears. */
export function lacksLivery(look: CarLook): boolean {
  return !livery.module && (hasStripes(look) || hasDecalKit(look) || Boolean(look.ts));
}
