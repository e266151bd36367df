/** Hands the game's renderer to the thumbnails, and tells them when there is time to spare. */
import { initThumbs, warmThumbStudio } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { prefetchShowcaseCars } from '@/shop/showcaseLooks';
import { racesStarted } from '@/site/raceCounter';

export function startCarPictures(game: Game): void {
  const racesAtStart = racesStarted();
  const inPlainMenu = () => game.state === 'menu' && !game.rig.showroom.on;
  initThumbs(game.renderer, inPlainMenu);
  void prefetchShowcaseCars(game.account, inPlainMenu);
  // Nothing may stand between a player and the first race.
  void warmThumbStudio(game.renderer, () => inPlainMenu() && racesStarted() > racesAtStart);
}
