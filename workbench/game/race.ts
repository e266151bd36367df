// Brings the game into a race at the place and in the situation that the address asks for.
import { seededRandom } from '@/base/seededGenerators';
import { soloRouteOptions } from '@/core/run/routeReset';
import { startRace } from '@/flow/run/runStart';
import { clearCount } from '@/hud/race/Notices';
import { snapRig } from '@/player/camera/CameraRig';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { laneX, PLAYER_CAR_TUNING } from '@/track/tuning';
import type { SceneParams } from '../scene';
import type { Drive } from './Drive';

/** Forces one situation when its parameter is in the address. Each is a file in `setups`, named as the parameter. */
export type Setup = (drive: Drive, params: SceneParams) => unknown;

const SETUPS = import.meta.glob<Setup>('./setups/*.ts', { import: 'default' });
const ZONE = { searchedM: 200_000, intoM: 150 } as const;

export async function applySetups(drive: Drive, params: SceneParams): Promise<void> {
  for (const key of params.query.keys()) {
    const setup = await SETUPS[`./setups/${key}.ts`]?.();
    await setup?.(drive, params);
  }
}

/** Starts a run and drives it past the countdown. The road is a solo road, repeatable through the page's seed. */
export async function enterRace(drive: Drive, params: SceneParams, drawn = false): Promise<void> {
  const { game } = drive;
  // The boot draws more or fewer numbers by tier; the same seed is to give the same road on all of them.
  Math.random = seededRandom(params.number('seed', 1));
  const road = params.number('road', 0);
  game.warm.nextSolo = road ? new RouteGenerator({ ...soloRouteOptions(), seed: road }) : null;
  startRace(game);
  while (drawn && game.state === 'countdown') await drive.frame(true);
  await drive.until(({ state }) => state === 'running');
  clearCount(game.hud);
  const distance = distanceAskedFor(game.route, params);
  if (distance > 0) game.worldDistance = game.run.distance = distance;
  game.player.speed = PLAYER_CAR_TUNING.cruiseStart;
  if (params.flag('clear', true)) game.player.x = drive.keepClearAt = laneX(params.number('lane', 2));
  snapRig(game.rig, game.player);
}

function distanceAskedFor(route: RouteGenerator, params: SceneParams): number {
  const zone = params.text('zone', '');
  if (!zone) return params.number('distance', 0);
  return distanceOfZone(route, zone, params.number('nth', 0)) + params.number('into', ZONE.intoM);
}

/** Where the nth stretch of a zone type or a biome begins. */
export function distanceOfZone(route: RouteGenerator, zone: string, nth = 0): number {
  for (let searchedM = 0; searchedM < ZONE.searchedM; searchedM = route.cursor) {
    route.ensure(searchedM);
    const segment = route.segments.filter(({ type, biome }) => (biome ?? type) === zone).at(nth);
    if (segment) return segment.start;
  }
  throw new Error(`This road has no such ${zone}: try another seed.`);
}
