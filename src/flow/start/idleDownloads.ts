/** Fetches the factory kits and the livery while the menu idles, and completes a car that had to be built without. */
import { livery } from '@/cars/build/liveryLoader';
import { loadUniqueParts, whenUniquePartsLoaded } from '@/cars/build/uniquePartsLoader';
import type { Game } from '@/core/Game';
import { prepareInMenu } from '@/core/start/idleWarmups';
import { completeShown } from '@/player/carModelSlot';
import { queueIdleTask } from '@/shell/idleTasks';
import { perso2On } from '@/shell/launch/featureSwitches';

const LOAD_AFTER_MS = 1200;

export function warmLookModules(game: Game): void {
  const completeCar = () => {
    if (game.state === 'menu') completeShown(game.player);
  };
  queueIdleTask(LOAD_AFTER_MS, loadUniqueParts, 'metered');
  queueIdleTask(LOAD_AFTER_MS, () => perso2On() && livery.load(), 'metered');
  whenUniquePartsLoaded(completeCar);
  livery.whenLoaded(() => {
    completeCar();
    if (livery.module && perso2On()) void prepareInMenu(game, livery.module.liverySamples());
  });
}
