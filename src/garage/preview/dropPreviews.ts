/** Gives the car its own look back, whatever it was showing instead. */
import type { Game } from '@/core/Game';
import { setLook } from '@/player/model/carModelSlot';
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

export function endGalpaoPreview(game: Game): void {
  game.garage.preview.galpaoPv = false;
  document.body.classList.remove('gp-pv-on');
  endShopPreview(game);
}

/** Before anything that leaves the menu: nobody drives off in what was only being shown. */
export function dropPreviews(game: Game): void {
  dropTryOn(game);
  if (game.garage.preview.galpaoPv) {
    endGalpaoPreview(game);
    game.screens.galpao.inst?.closeSheet();
  }
  if (game.garage.preview.marketLook) game.screens.market.inst?.closeSheet();
  if (game.garage.preview.shopItem) endShopPreview(game);
}
