/** The player's own car beside the sheet of an item. */
import type { Game } from '@/core/Game';
import { previewItem } from '@/garage/preview/itemPreview';

/** It wears what the sheet is about; null gives it its own look back. After a run there is no showroom to show it in. */
export function showOnCar(game: Game, item: string | null): void {
  if (game.state === 'menu' && (item || game.garage.preview.shopItem)) previewItem(game, item);
}
