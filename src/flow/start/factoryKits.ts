/** Fetches the factory kits while the menu idles, and completes a car that had to be built without them. */
import {
  loadUniqueParts,
  uniquePartsLoaded,
  usesUniqueParts,
  whenUniquePartsLoaded,
} from '@/cars/build/uniquePartsLoader';
import type { Game } from '@/core/Game';
import { setLook } from '@/player/carModelSlot';
import { queueIdleTask } from '@/shell/idleTasks';

const LOAD_AFTER_MS = 1200;

export function warmFactoryKits(game: Game): void {
  if (uniquePartsLoaded()) return;
  queueIdleTask(LOAD_AFTER_MS, loadUniqueParts, 'metered');
  whenUniquePartsLoaded(() => {
    if (game.state === 'menu' && usesUniqueParts(game.look)) setLook(game.player, game.look);
  });
}
