/** How far a remote car is faded, since it would hide the player's own. */
import type { BuiltCar } from '@/cars/build/builtCar';
import { OPAQUE } from './fadedMaterials';

export class CarFade {
  /** From 1 down to the opacity that the player has chosen, and the quarter of it that the car wears. */
  level = 1;
  step: number = OPAQUE;
  /** The car was in the way in the last frame. */
  isIn = false;
  /** When its materials were last chosen, on the receive clock; −∞ asks for them again. */
  wornAt = Number.NEGATIVE_INFINITY;
  /** The model whose see-through materials are compiled; and whether some are on their way. */
  warmFor: BuiltCar | null = null;
  isWarming = false;
}
