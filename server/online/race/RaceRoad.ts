// The road of a match for the cars that drive themselves, worked out from its record as every player's game does.
import { MATCH_FORKS, matchBiomeMode, matchRouteOptions } from '@/road/biomes/matchBiomes';
import { offMedian } from '@/road/forks/ForkLanes';
import { ForkPlanner } from '@/road/forks/ForkPlanner';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { syncZoneAt, withinPass } from '@/road/touge/passLimits';
import type { BotRoad } from '@/traffic/rivals/botChoices';
import type { MatchRecord } from '../frames/serverFrames';

export type MatchRoad = Pick<MatchRecord, 'mode' | 'seed' | 'fx' | 'tk' | 'bm'>;

export class RaceRoad implements BotRoad {
  /** Only a road with biomes has forks and passes. */
  private readonly route: RouteGenerator | null = null;
  private readonly forks: ForkPlanner | null = null;

  constructor(readonly match: MatchRoad) {
    if (!matchBiomeMode(match.bm, false).on) return;
    this.route = new RouteGenerator(matchRouteOptions(match));
    this.forks = new ForkPlanner(this.route, MATCH_FORKS);
  }

  lim(d: number, x: number, previousX: number): number {
    const { route, forks } = this;
    if (!route || !forks) return x;
    route.ensure(d);
    forks.update();
    const inPass = withinPass(route, d, x);
    const fork = forks.around(d, 0, 0);
    return fork ? offMedian(fork, d, inPass, previousX) : inPass;
  }

  hidden(p: number): boolean {
    return this.match.mode === 'racha' || (this.route !== null && syncZoneAt(this.route, p) !== null);
  }
}
