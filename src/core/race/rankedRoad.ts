/** What is different on the road of a ranked duel: it gets fast sooner, and its traffic is denser where the road is wide. */
import { lerp } from '@/base/maths';
import { ZONE_TRAFFIC } from '@/road/route/highwayThemes';
import { RouteGenerator, type RouteOptions } from '@/road/route/RouteGenerator';
import { PLAYER_CAR_TUNING, rankedRamp } from '@/track/tuning';
import { ZoneTraffic } from '@/traffic/schedule/ZoneTraffic';
import type { Game } from '../Game';

export function isFastRanked({ online: { match } }: Pick<Game, 'online'>): boolean {
  return match?.rk?.rf === 1;
}

/** The cruise speed at this distance; null in any other race. */
export function rkCruise(game: Pick<Game, 'online' | 'run'>): number | null {
  const { online, run } = game;
  const { match } = online;
  if (!match || !isFastRanked(game)) return null;
  return lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, rankedRamp(run.distance, match.goal));
}

/** The traffic reads a road of its own, since it is asked for far ahead of the one that is driven. */
export function rkTraffic(road: RouteOptions & { seed: number }): ZoneTraffic {
  const route = new RouteGenerator(road);
  return new ZoneTraffic(road.seed, (distance) => {
    route.ensure(distance);
    const { traffic, trucks, type } = route.segmentAt(distance);
    return { mul: traffic ?? ZONE_TRAFFIC[type], trucks: trucks ?? 1 };
  });
}
