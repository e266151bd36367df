/** The world's share of a step: the road is generated, bent and streamed to where the car now is, under its sky. */
import { setFarolClaridade } from '@/player/carLights';
import { type RouteLookup, sampleBend } from '@/road/bend/worldBend';
import { updateWorld } from '@/road/world/WorldStreamer';
import { updateSky } from '@/scenery/sky/SkyEnvironment';
import type { Game } from '../Game';

/** The shape of whichever route is current, as functions made once. */
export class RoadLookups {
  readonly curvOf: RouteLookup;
  readonly hillOf: RouteLookup;

  constructor(game: Game) {
    this.curvOf = (distance) => game.route.curvatureAt(distance);
    this.hillOf = (distance) => game.route.hillAt(distance);
  }
}

export function stepWorld(game: Game): void {
  streamRoad(game);
  updateSky(game.env, game.tick.dt);
}

function streamRoad({ route, world, player, lookups, worldDistance, tick }: Game): void {
  route.ensure(worldDistance);
  sampleBend(lookups.curvOf, lookups.hillOf, worldDistance);
  updateWorld(world, worldDistance, tick.dt);
  setFarolClaridade(player, world.look.clara);
}
