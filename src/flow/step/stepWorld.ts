/** The world's share of a step: the road is generated, bent and streamed to where the car now is, under its sky. */
import type { Game } from '@/core/Game';
import { stepRoadRelief } from '@/core/race/road/roadRelief';
import { stepEventDecor } from '@/core/run/eventScene';
import { kitTick } from '@/garage/look/engineKits';
import { stepMeet } from '@/group/meet/meetRace';
import { e5Frame } from '@/live/event500/runTicks';
import { stepLendas } from '@/live/legendLoader';
import { setFarolClaridade } from '@/player/carLights';
import { sampleBend } from '@/render/bend/worldBend';
import { frameForks } from '@/road/forks/ForkRuntime';
import { tougeEvents } from '@/road/touge/TougeDirector';
import { warmBiomesIdle } from '@/road/world/templateWarmUp';
import { prebuildWorld, updateWorld } from '@/road/world/WorldStreamer';
import { updateSky } from '@/scenery/sky/SkyEnvironment';
import { updateRoadblock } from '@/traffic/police/BlitzRoadblock';

const PREBUILD_MS = 1;

export function stepWorld(game: Game): void {
  if (game.siege.cercoOn) keepRoadReady(game);
  else streamRoad(game);
  // What plays again on the road is where it was recorded, and nothing else may move it.
  const replayed = game.replay.instant.playing;
  if (!replayed && !game.siege.cercoOn) stepRoadRelief(game);
  stepEventDecor(game);
  stepLendas(game);
  kitTick(game, game.tick.dt);
  updateSky(game.env, game.tick.dt);
  e5Frame(game);
  stepMeet(game);
  if (game.state !== 'running' && !replayed) passObstacles(game);
}

/** A running race moves these itself, since there they can be hit. */
function passObstacles({ blitz, specials, player, worldDistance, tick }: Game): void {
  updateRoadblock(blitz, tick.sceneDt, worldDistance, player, false);
  tougeEvents(specials.touge, tick.sceneDt, worldDistance, false);
}

/** The siege stands in the road's place. What little is missing of the road is built meanwhile. */
function keepRoadReady({ world, worldDistance }: Game): void {
  warmBiomesIdle(world);
  prebuildWorld(world, worldDistance, performance.now() + PREBUILD_MS);
}

function streamRoad({ route, world, player, specials, lookups, worldDistance, tick }: Game): void {
  route.ensure(worldDistance);
  sampleBend(lookups.curvOf, lookups.hillOf, worldDistance, route.b3Blocks.length > 0 ? lookups.gradeOf : null);
  frameForks(specials.forks, worldDistance);
  updateWorld(world, worldDistance, tick.dt);
  setFarolClaridade(player, world.look.clara);
}
