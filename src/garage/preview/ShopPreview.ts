/** An item of the shop on the player's own car. The look is never touched: the car only wears another for a while. */
import type { CarLook } from '@/cars/look/carLook';

export class ShopPreview {
  shopItem: string | null = null;
  /** The item that is shown is an offer of the warehouse. */
  galpaoPv = false;
  /** A build of the players' market stands in the showroom instead. */
  marketLook: CarLook | null = null;
  /** Which variant shows. The plate, the rim and the trail are remembered from one preview to the next. */
  shopCar: string | null = null;
  shopPlate = 0;
  shopRim = 0;
  shopTrail = 0;
  shopPart = 0;
  /** What a showcase should dwell on: `neon`, `paint`, `car` or a camera pose. */
  shopPvKind: string | null = null;
  /** "Sakura · 2 de 5", or empty. */
  pvName = '';
  /** Puts out the flames and the engine demo that the preview has started. */
  stopDemos: (() => void) | null = null;
}
