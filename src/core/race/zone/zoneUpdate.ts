/** Reads the road under the car and hands what it finds to the car, the traffic, the sky and the HUD. */
import { damp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { placeText } from '@/hud/race/placeText';
import { showHighway } from '@/hud/race/RaceWidgets';
import { addBoost } from '@/player/carNitro';
import { inForkTunnel } from '@/road/forks/ForkRuntime';
import { clearIslandLane } from '@/road/hazards/AvenueIslands';
import { MOUNTAIN_HIGHWAY, ZONE_TRAFFIC } from '@/road/route/highwayThemes';
import { feedSpeedGantry } from '@/road/signs/speedGantry';
import { inTougeTaper, tougeInfinite, tougeZone } from '@/road/touge/TougeDirector';
import { setTheme } from '@/road/world/roadLook';
import { setSkyTheme } from '@/scenery/sky/SkyEnvironment';
import { setSkyTunnel } from '@/scenery/sky/skyAir';
import { tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import type { Highway, HighwayTheme, RouteSegment } from '@/track/routeModel';
import { quietBeforeRoadblock } from '../police/roadblocks';
import { shapeRoadForCar } from '../road/roadContact';
import { noteHeavyLoad } from './heavyLoad';
import { updateWeather } from './weather';
import { updateZoneSigns } from './zoneSigns';
import { resetZoneSky, updateZoneSky, ZoneSky } from './zoneSky';

const NO_HIGHWAY = -1;
/** The walls of a curve are harmless for this long after the start. */
const WALL_GRACE_M = 200;
const TUNNEL_EASING_RATE = 3;
/** In bottles a second, while a mountain pass makes the nitro endless. */
const PASS_NITRO_REFILL = 0.5;

export class ZoneState {
  highwayIndex = NO_HIGHWAY;
  /** The stretch has no speed limit. */
  autobahn = false;
  /** How far inside a tunnel the car is, easing from 0 to 1. */
  tunnelK = 0;
  /** The chip of a mountain pass, while it makes the nitro endless. */
  nitroLabel: string | null = null;
  readonly sky = new ZoneSky();
}

/** A new route: its first highway's colours apply at once, and its name is still to be announced. */
export function resetZone(game: Game): void {
  game.zone.highwayIndex = NO_HIGHWAY;
  // Or a run that ended in a tunnel would lend the next its echo and its fog.
  game.zone.tunnelK = 0;
  resetZoneSky(game);
  applyTheme(game, game.route.highways[0].theme, true);
}

export function updateZone(game: Game, dt: number): void {
  const segment = game.route.segmentAt(game.worldDistance);
  shapeRoadForCar(game.player, game.route, game.worldDistance, wallsBite(game));
  applySpeedLimit(game, segment, dt);
  scaleTraffic(game, segment);
  quietBeforeRoadblock(game);
  playSpecials(game, dt);
  easeIntoTunnel(game, segment, dt);
  updateWeather(game, dt);
  noteHeavyLoad(game);
  followHighway(game, segment);
  updateZoneSigns(game, segment);
}

function wallsBite({ state, run, specials, worldDistance }: Game): boolean {
  const drivenM = run.distance - run.startOffset;
  return state === 'running' && drivenM > WALL_GRACE_M && !inTougeTaper(specials.touge, worldDistance);
}

function applySpeedLimit(game: Game, segment: RouteSegment, dt: number): void {
  const { zone, route, worldDistance, player, state } = game;
  zone.autobahn = segment.type === 'autobahn' && !route.inFork(worldDistance);
  zone.nitroLabel = nitroLabel(game);
  player.rules.infiniteBoost = state === 'running' && (zone.autobahn || zone.nitroLabel !== null);
  if (state === 'running' && zone.nitroLabel) addBoost(player, PASS_NITRO_REFILL * dt);
}

/** In the career the fase decides, and not the stretch of road. */
function nitroLabel({ careerRun: { crStart }, specials, worldDistance }: Game): string | null {
  if (!crStart) return tougeInfinite(specials.touge, worldDistance);
  return crStart.fase.pista.touge ? tr('race.zone.touge') : null;
}

function scaleTraffic({ traffic, onb, treino, film, online, careerRun }: Game, segment: RouteSegment): void {
  const ofMode = onb.trafficScale * treino.trafficScale * film.trafficScale * careerRun.crTraffic;
  traffic.densityScale = online.emptyRoad ? 0 : (segment.traffic ?? ZONE_TRAFFIC[segment.type]) * ofMode;
  traffic.truckScale = (segment.trucks ?? 1) * (careerRun.crStart?.fase.pista.caminhoes ?? 1);
}

function playSpecials({ specials, route, worldDistance, player, state }: Game, dt: number): void {
  tougeZone(specials.touge, worldDistance, dt, state === 'running');
  clearIslandLane(specials.islands, worldDistance);
  if (route.b3Blocks.length > 0) feedSpeedGantry(route, worldDistance, player.speed, dt);
}

function easeIntoTunnel(game: Game, segment: RouteSegment, dt: number): void {
  const { zone, env, rig, specials, worldDistance, film } = game;
  const inside = segment.type === 'tunnel' || inForkTunnel(specials.forks, worldDistance);
  zone.tunnelK = damp(zone.tunnelK, inside ? 1 : 0, TUNNEL_EASING_RATE, dt);
  // The film's last shots stay outside.
  setSkyTunnel(env, film.phase === 'exit' ? 0 : zone.tunnelK);
  rig.tunnel = zone.tunnelK;
}

function followHighway(game: Game, segment: RouteSegment): void {
  const highway = game.route.highwayAt(game.worldDistance);
  if (highway.index !== game.zone.highwayIndex) enterHighway(game, highway);
  const { name, serra } = highway.theme;
  game.env.serraSky = name === MOUNTAIN_HIGHWAY || serra === true || segment.biome === 'serra';
  updateZoneSky(game, segment, highway.theme);
}

function enterHighway(game: Game, highway: Highway): void {
  const { zone, hud } = game;
  const first = zone.highwayIndex === NO_HIGHWAY;
  zone.highwayIndex = highway.index;
  applyTheme(game, highway.theme, first);
  if (!isDriving(game)) return;
  const kicker = game.route.circuit ? tr('race.hw.qn') : tr('race.hw.n', { n: highway.index + 1 });
  showHighway(hud, placeText(highway.name), kicker);
  // In the career a bottle is earned.
  if (first || game.careerRun.crStart) return;
  game.player.boost = 1;
  showToast(hud, trHtml('race.hw.done'));
  playEscape(game.audio);
}

function applyTheme({ env, world }: Game, theme: HighwayTheme, instant: boolean): void {
  setSkyTheme(env, theme, instant);
  setTheme(world, theme, instant);
}
