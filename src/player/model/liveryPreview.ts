/** Repaints the stickers or the stripes of the car on screen while they are edited, which is too often for a rebuild. */
import type { BuiltCar } from '@/cars/build/builtCar';
import { livery } from '@/cars/build/liveryLoader';
import type { DecalSurface } from '@/cars/decals/paintSurfaces';
import type { CarLook } from '@/cars/look/carLook';
import { DECAL_FIELDS } from '@/cars/look/decals';
import { STRIPE_FIELDS } from '@/cars/look/stripes';
import type { PlayerCar } from '../PlayerCar';
import { relabelShown } from './carModelSlot';

/** The full model, also while its lighter copy is worn; null while another is on its way. */
function settledModel({ slot, raceCopy, model }: PlayerCar): BuiltCar | null {
  return slot.want ? null : (raceCopy.fullCar ?? model);
}

/** False when the car cannot take them in place, and the look must be applied in full. */
export function previewDecals(car: PlayerCar, look: CarLook): boolean {
  const decals = settledModel(car)?.decals;
  if (!decals) return false;
  void livery.module?.updateDecals(decals, look);
  relabelShown(car, look, DECAL_FIELDS);
  return true;
}

export function previewFaixas(car: PlayerCar, look: CarLook): boolean {
  const faixas = settledModel(car)?.faixas;
  if (!faixas) return false;
  livery.module?.updateFaixas(faixas, look);
  relabelShown(car, look, STRIPE_FIELDS);
  return true;
}

/** Where stickers may go on this body; null while it wears none. */
export function decalSurf({ raceCopy, model }: PlayerCar): DecalSurface | null {
  return (raceCopy.fullCar ?? model)?.decals?.surf ?? null;
}
