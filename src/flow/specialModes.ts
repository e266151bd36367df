/** Features that are downloaded only when the server switches them on. */

import type { Game } from '@/core/Game';
import { heliHost } from '@/core/race/police/helicopter';
import { heliOn } from '@/shell/launch/launchSwitches';

/** Until it has loaded the game runs without a helicopter. After a failed download, the next call tries again. */
export async function initHeli(game: Game): Promise<void> {
  if (game.heli || game.warm.heliLoading || !heliOn()) return;
  game.warm.heliLoading = true;
  try {
    const { HeliDirector } = await import('@/traffic/helicopter/HeliDirector');
    game.heli = new HeliDirector(heliHost(game));
  } catch (error) {
    console.warn('[helicóptero]', error);
  }
  game.warm.heliLoading = false;
}
