/** Reads the road under the car and hands what it finds to the car, the traffic, the sky and the HUD. */
import { damp } from '@/base/maths';
import { showToast } from '@/hud/race/Notices';
import { showHighway } from '@/hud/race/RaceWidgets';
import { ZONE_TRAFFIC } from '@/road/route/highwayThemes';
import type { Highway, HighwayTheme, RouteSegment } from '@/road/route/routeModel';
import { setTheme } from '@/road/world/roadLook';
import { setSkyTheme, setSkyTunnel } from '@/scenery/sky/SkyEnvironment';
import { tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/GameCues';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { shapeRoadForCar } from './roadContact';
import { updateWeather } from './weather';
import { updateZoneSigns } from './zoneSigns';

const NO_HIGHWAY = -1;
/** The walls of a curve are harmless for this long after the start. */
const WALL_GRACE_M = 200;
const TUNNEL_EASING_RATE = 3;
const MOUNTAIN_HIGHWAY = 'Rodovia da Serra';

export class ZoneState {
  highwayIndex = NO_HIGHWAY;
  /** The stretch has no speed limit. */
  autobahn = false;
  /** How far inside a tunnel the car is, easing from 0 to 1. */
  tunnelK = 0;
}

/** A new route: its first highway's colours apply at once, and its name is still to be announced. */
export function resetZone(game: Game): void {
  game.zone.highwayIndex = NO_HIGHWAY;
  applyTheme(game, game.route.highways[0].theme, true);
}

export function updateZone(game: Game, dt: number): void {
  const segment = game.route.segmentAt(game.worldDistance);
  shapeRoadForCar(game.player, game.route, game.worldDistance, wallsBite(game));
  applySpeedLimit(game, segment);
  scaleTraffic(game, segment);
  easeIntoTunnel(game, segment, dt);
  updateWeather(game, dt);
  followHighway(game, segment);
  updateZoneSigns(game, segment);
}

function wallsBite({ state, run }: Game): boolean {
  return state === 'running' && run.distance > WALL_GRACE_M;
}

function applySpeedLimit({ zone, route, worldDistance, player, state }: Game, segment: RouteSegment): void {
  zone.autobahn = segment.type === 'autobahn' && !route.inFork(worldDistance);
  player.rules.infiniteBoost = zone.autobahn && state === 'running';
}

function scaleTraffic({ traffic }: Game, segment: RouteSegment): void {
  traffic.densityScale = segment.traffic ?? ZONE_TRAFFIC[segment.type];
  traffic.truckScale = segment.trucks ?? 1;
}

function easeIntoTunnel({ zone, env, rig }: Game, segment: RouteSegment, dt: number): void {
  zone.tunnelK = damp(zone.tunnelK, segment.type === 'tunnel' ? 1 : 0, TUNNEL_EASING_RATE, dt);
  setSkyTunnel(env, zone.tunnelK);
  rig.tunnel = zone.tunnelK;
}

function followHighway(game: Game, segment: RouteSegment): void {
  const highway = game.route.highwayAt(game.worldDistance);
  if (highway.index !== game.zone.highwayIndex) enterHighway(game, highway);
  game.env.serraSky = highway.theme.name === MOUNTAIN_HIGHWAY || segment.biome === 'serra';
}

function enterHighway(game: Game, highway: Highway): void {
  const { zone, hud } = game;
  const first = zone.highwayIndex === NO_HIGHWAY;
  zone.highwayIndex = highway.index;
  applyTheme(game, highway.theme, first);
  if (!isDriving(game)) return;
  showHighway(hud, highway.name, tr('race.hw.n', { n: highway.index + 1 }));
  if (first) return;
  game.player.boost = 1;
  showToast(hud, trHtml('race.hw.done'));
  playEscape(game.audio);
}

function applyTheme({ env, world }: Game, theme: HighwayTheme, instant: boolean): void {
  setSkyTheme(env, theme, instant);
  setTheme(world, theme, instant);
}
