/** What hangs on the player's car without being part of its model, kept in step with the look in every frame. */
import type { BuiltCar } from '@/cars/build/builtCar';
import { livery } from '@/cars/build/liveryLoader';
import { towOwned } from '@/cars/look/accessoryCodes';
import type { CarLook } from '@/cars/look/carLook';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import { GapcamUi } from '@/cockpit/gapcam/GapcamUi';
import type { GapcamView } from '@/cockpit/gapcam/GapcamView';
import type { Game } from '@/core/Game';
import { isCalm } from '@/shell/a11y/a11yState';

export class CarAccessories {
  /** The model and the look of the strap's last frame. */
  towModel: BuiltCar | null = null;
  towLook: CarLook | null = null;

  /** The pole's camera: its switch, and what it sees, once it has been downloaded. */
  readonly gapUi: GapcamUi;
  gapView: GapcamView | null = null;
  /** The model of the pole's last frame, and the key of the look that it was built from. */
  gapModel: BuiltCar | null = null;
  gapLookKey = '';

  constructor(game: Game) {
    this.gapUi = new GapcamUi(game);
  }
}

/** In the menu a strap shows even unowned, to be tried on. */
export function towFrame({ accessories, account, graphics, player, state }: Game, dt: number): void {
  const { model, slot } = player;
  const straps = livery.module;
  if (!straps || !model || !slot.shown) return;
  const { look } = slot.shown;
  const { towModel, towLook } = accessories;
  if (look.ts && towModel && model !== towModel && look === towLook) straps.shareTowFit(towModel, model);
  accessories.towModel = model;
  accessories.towLook = look;
  if (!look.ts && !straps.hasTowStrap(model)) return;

  const code = look.ts && (state === 'menu' || towOwned(look.ts, account.owned)) ? look.ts : null;
  const strap = straps.ensureTowStrap(model, code, graphics.micro || trafficTierLow());
  if (strap) straps.animateTowStrap(strap, dt, player.speed, player.steer, isCalm());
}
