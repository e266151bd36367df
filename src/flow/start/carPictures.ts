/** Hands the game's renderer to the thumbnails, and tells them when there is time to spare. */
import { initThumbs, warmThumbStudio } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { racesStarted } from '@/site/raceCounter';

export function startCarPictures(game: Game): void {
  const racesAtStart = racesStarted();
  const inPlainMenu = () => game.state === 'menu' && !game.rig.showroom.on;
  initThumbs(game.renderer, inPlainMenu);
  // Nothing may stand between a player and the first race.
  void warmThumbStudio(game.renderer, () => inPlainMenu() && racesStarted() > racesAtStart);
}
