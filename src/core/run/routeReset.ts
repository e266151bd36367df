/** Lays a new road under the car, for a run or for the menu. */
import { compactBatches } from '@/render/batch/hostedBatches';
import { RouteGenerator, type RouteOptions } from '@/road/route/RouteGenerator';
import { resetWorld } from '@/road/world/WorldStreamer';
import type { Game } from '../Game';
import { resetWeather } from '../race/weather';
import { resetZone } from '../race/zoneUpdate';

/** Without a seed the road is a random one. */
export function resetRoute(game: Game, options: RouteOptions = {}): void {
  resetWeather(game);
  game.player.draftSpeed = 0;
  game.route = takeRoute(game, { ...options, solo: options.seed === undefined });
  game.worldDistance = 0;
  resetWorld(game.world, game.route);
  compactBatches(game.renderer);
  resetZone(game);
}

/** The menu generates the next solo road in idle time. It serves once, and only when it is the kind asked for. */
function takeRoute({ warm }: Game, options: RouteOptions): RouteGenerator {
  const prebuilt = warm.nextSolo;
  warm.nextSolo = null;
  return prebuilt && options.solo && prebuilt.biomes === Boolean(options.biomes)
    ? prebuilt
    : new RouteGenerator(options);
}
