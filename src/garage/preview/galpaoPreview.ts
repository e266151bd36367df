/** An offer of the warehouse on the player's own car. Every other screen steps aside for it. */
import type { Game } from '@/core/Game';
import { endGalpaoPreview } from './dropPreviews';
import { previewItem } from './itemPreview';

/** Null ends it. Answers whether the car shows the item now: it can only in the menu, outside the garage. */
export function galpaoPreview(game: Game, item: string | null): boolean {
  const { garageOpen, preview } = game.garage;
  if (!item) {
    if (preview.galpaoPv) endGalpaoPreview(game);
    return false;
  }
  if (game.state !== 'menu' || garageOpen) return false;
  if (!preview.galpaoPv) {
    preview.shopTrail = 0;
    preview.shopPlate = 0;
    preview.shopRim = 0;
    preview.shopCar = null;
  }
  preview.galpaoPv = true;
  document.body.classList.add('gp-pv-on');
  previewItem(game, item);
  return true;
}
