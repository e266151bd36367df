/** The world's share of a step: the road is generated, bent and streamed to where the car now is, under its sky. */

import type { Game } from '@/core/Game';
import { stepRoadRelief } from '@/core/race/road/roadRelief';
import { stepEventDecor } from '@/core/run/eventScene';
import { kitTick } from '@/garage/look/engineKits';
import { setFarolClaridade } from '@/player/carLights';
import { sampleBend } from '@/render/bend/worldBend';
import { frameForks } from '@/road/forks/ForkRuntime';
import { tougeEvents } from '@/road/touge/TougeDirector';
import { updateWorld } from '@/road/world/WorldStreamer';
import { updateSky } from '@/scenery/sky/SkyEnvironment';
import { updateRoadblock } from '@/traffic/police/BlitzRoadblock';

export function stepWorld(game: Game): void {
  streamRoad(game);
  // What plays again on the road is where it was recorded, and nothing else may move it.
  const replayed = game.replay.instant.playing;
  if (!replayed) stepRoadRelief(game);
  stepEventDecor(game);
  kitTick(game, game.tick.dt);
  updateSky(game.env, game.tick.dt);
  if (game.state !== 'running' && !replayed) passObstacles(game);
}

/** A running race moves these itself, since there they can be hit. */
function passObstacles({ blitz, specials, player, worldDistance, tick }: Game): void {
  updateRoadblock(blitz, tick.sceneDt, worldDistance, player, false);
  tougeEvents(specials.touge, tick.sceneDt, worldDistance, false);
}

function streamRoad({ route, world, player, specials, lookups, worldDistance, tick }: Game): void {
  route.ensure(worldDistance);
  sampleBend(lookups.curvOf, lookups.hillOf, worldDistance, route.b3Blocks.length > 0 ? lookups.gradeOf : null);
  frameForks(specials.forks, worldDistance);
  updateWorld(world, worldDistance, tick.dt);
  setFarolClaridade(player, world.look.clara);
}
