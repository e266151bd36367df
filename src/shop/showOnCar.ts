/** The player's own car beside the sheet of an item. */
import type { Game } from '@/core/Game';
import { previewItem } from '@/garage/preview/itemPreview';

/** Puts on the car what the sheet is about; with null, its own look. After a run there is no showroom to show it in. */
export function showOnCar(game: Game, item: string | null): void {
  if (game.state === 'menu' && (item || game.garage.preview.shopItem)) previewItem(game, item);
}
