/** Gives the car its own look back, whatever it was showing instead. */
import type { Game } from '@/core/Game';
import { setLook } from '@/player/carModelSlot';
import { setStudio } from '../showroom/showroom';
import { dropTryOn } from './tryOn';

export function endShopPreview(game: Game): void {
  const { preview } = game.garage;
  preview.stopDemos?.();
  preview.stopDemos = preview.shopItem = preview.shopCar = preview.shopPvKind = null;
  preview.pvName = '';
  setLook(game.player, game.look);
  setStudio(game, false);
}

/** Before anything that leaves the menu: nobody drives off in what was only being shown. */
export function dropPreviews(game: Game): void {
  dropTryOn(game);
  if (game.garage.preview.shopItem) endShopPreview(game);
}
