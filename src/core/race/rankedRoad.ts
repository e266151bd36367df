/** What is different on the road of a ranked duel: it gets fast sooner, and its traffic is denser where the road is wide. */
import { clamp, lerp } from '@/base/maths';
import { ZONE_TRAFFIC } from '@/road/route/highwayThemes';
import { RouteGenerator, type RouteOptions } from '@/road/route/RouteGenerator';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { ZoneTraffic } from '@/traffic/schedule/ZoneTraffic';
import type { Game } from '../Game';

/** Of the way to the line, until the cars have their full speed. */
const FULL_SPEED_AT = 0.5;

export function isFastRanked({ online: { match } }: Pick<Game, 'online'>): boolean {
  return match?.rk?.rf === 1;
}

/** The cruise speed at this distance; null in any other race. */
export function rkCruise(game: Pick<Game, 'online' | 'run'>): number | null {
  const { online, run } = game;
  const { match } = online;
  if (!match || !isFastRanked(game)) return null;
  const r = clamp(run.distance / Math.max(1, match.goal * FULL_SPEED_AT), 0, 1);
  return lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, 1 - (1 - r) ** 2);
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
