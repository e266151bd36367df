/** What the road of a room with biomes is like for a car that is driven by the numbers, at any distance of the route. */
import type { Game } from '@/core/Game';
import { botKeep } from '@/road/forks/ForkRuntime';
import { syncZoneAt, withinPass } from '@/road/touge/passLimits';

/** Where a car that comes from `previousX` and wants to be at `x` may be, on the narrow road of a pass or in a fork. */
export function roomRoadX({ route, specials }: Game, d: number, x: number, previousX: number): number {
  return botKeep(specials.forks, d, withinPass(route, d, x), previousX);
}

/** The scheduled cars are not on the road here. */
export function roomHidden({ route }: Game, d: number): boolean {
  return syncZoneAt(route, d) !== null;
}
