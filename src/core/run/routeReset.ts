/** Lays a new road under the car, for a run or for the menu. */
import type { Object3D } from 'three';
import { isOneOf } from '@/base/fields';
import type { CarreiraFase } from '@/career/rules/phaseRecord';
import { compactBatches } from '@/render/batch/hostedBatches';
import { B3_BIOMES } from '@/road/route/biomeTable';
import { RouteGenerator, type RouteOptions } from '@/road/route/RouteGenerator';
import { radarPlan } from '@/road/signs/radarPlan';
import { resetWorld } from '@/road/world/WorldStreamer';
import { prepareBiomeSky } from '@/scenery/sky/skyNight';
import { SNOW_SKY } from '@/scenery/sky/skyThemes';
import { devOverride, devParam } from '@/shell/launch/devParams';
import { switchOn } from '@/shell/launch/launchSwitches';
import { clearRoadblock } from '@/traffic/police/BlitzRoadblock';
import { resetEngineEvents } from '../audio/engineEvents';
import type { Game } from '../Game';
import { qmAttach } from '../race/road/roadRelief';
import { detachRoadExtras, prepareForRoute } from '../race/road/roadSpecials';
import { ensureSnow, resetWeather } from '../race/zone/weather';
import { resetZone } from '../race/zone/zoneUpdate';
import { applyEventScene } from './eventScene';

/** A duel's speed camera must not stand in a tunnel, nor be seen only on leaving one. Metres before it and after. */
const NO_TUNNEL_AT = [300, 100, 0, -40] as const;

const ROUTE_FLAGS = ['solo', 'tutorial', 'biomes', 'touge', 'neve', 'velmirReal', 'b3'] as const;

/** What the road of a solo run may hold, as the switches stand now. */
export function soloRouteOptions(): RouteOptions {
  const stretch = devParam('biomas3');
  return {
    solo: true,
    biomes: switchOn('biomes'),
    touge: switchOn('touge'),
    neve: switchOn('bioNeve'),
    velmirReal: switchOn('velmirReal'),
    b3: switchOn('biomas3'),
    showFirst: isOneOf(stretch, B3_BIOMES) ? stretch : devOverride('touge') ? 'touge' : undefined,
  };
}

export function tutorialRouteOptions(): RouteOptions {
  return { solo: true, tutorial: true, biomes: switchOn('biomes'), neve: switchOn('bioNeve') };
}

/** A seeded road leaves out what only solo roads have, so that it is the same for everybody. */
export function seededRouteOptions(seed: number): RouteOptions {
  return { seed, biomes: switchOn('biomes'), touge: switchOn('touge') };
}

/** A fase of the career has a plan for its first highway, and nothing that the plan does not ask for. */
export function careerRouteOptions({ seed, pista }: CarreiraFase): RouteOptions {
  return { seed, biomes: switchOn('biomes'), touge: pista.touge, neve: pista.bioma === 'neve', plan: pista };
}

export function isRouteOf(route: RouteGenerator | null, options: RouteOptions): route is RouteGenerator {
  return ROUTE_FLAGS.every((flag) => route?.[flag] === Boolean(options[flag]));
}

/** A duel's road has speed cameras, and that of a race which asks for them; a meet's has none. */
function matchHasRadars({ online: { match } }: Game): boolean {
  return Boolean(match && !match.qn && (match.mode === 'racha' || match.rr));
}

/** Without a seed the road is a random one. */
export function resetRoute(game: Game, options: RouteOptions = {}, hasRadars = matchHasRadars(game)): void {
  detachRoadExtras(game);
  resetWeather(game);
  resetEngineEvents(game);
  clearRoadblock(game.blitz);
  game.route = takeRoute(game, { ...options, solo: options.seed === undefined });
  game.worldDistance = 0;
  game.world.radars = game.run.rachaRadars = hasRadars ? radarsOf(game.route) : [];
  applyEventScene(game);
  qmAttach(game);
  resetWorld(game.world, game.route);
  compactBatches(game.renderer);
  resetZone(game);
  if (game.route.neve) prepareSnow(game, (object) => prepareForRoute(game, object));
}

function radarsOf(route: RouteGenerator): readonly number[] {
  const inTunnel = (at: number) => route.segmentAt(Math.max(0, at)).type === 'tunnel';
  return radarPlan(route.seed ?? 0).filter((at) => !NO_TUNNEL_AT.some((before) => inTunnel(at - before)));
}

/** Makes the snow and its sky, and hands `warm` whatever has a shader to compile. */
export function prepareSnow(game: Game, warm: (object: Object3D) => void): void {
  warm(ensureSnow(game).points);
  prepareBiomeSky(game.env, SNOW_SKY, warm);
}

/** The menu generates the next solo road in idle time. It serves once, and only when it is the kind asked for. */
function takeRoute({ warm }: Game, options: RouteOptions): RouteGenerator {
  const prebuilt = warm.nextSolo;
  warm.nextSolo = null;
  return isRouteOf(prebuilt, options) ? prebuilt : new RouteGenerator(options);
}
