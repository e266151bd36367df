/**
 * What the menu does while the player looks at it: in the small turns that the warm gate grants, it builds and
 * compiles what the next race will need. Every job steps back for a race and goes on afterwards.
 */
import type { Object3D } from 'three';
import { sleep } from '@/base/frames';
import { gateTurn, warmReset, warmTimed } from '@/base/loading/warmGate';
import { disposeSample, makeCarShaderSample } from '@/cars/thumbs/shaderSamples';
import { effectSamples } from '@/render/effects/effectSamples';
import { preparoActive } from '@/render/warmup/preparo';
import { compileNow, prepareObject, touchPrograms } from '@/render/warmup/shaderWarmup';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { warmTouge } from '@/road/touge/TougeDirector';
import { warmStart } from '@/road/world/templateWarmUp';
import { paintSignAtlasIdle } from '@/scenery/kit/signAtlas';
import { skyFxWarmSample } from '@/scenery/sky/SkyFx';
import { setIdleBusy, setIdleHold } from '@/shell/idleTasks';
import { switchOn } from '@/shell/launch/launchSwitches';
import { warmRoadblock } from '@/traffic/police/BlitzRoadblock';
import { prebuildRivals } from '@/traffic/rivals/StreetRivals';
import { warmStep } from '@/traffic/trafficSpawning';
import type { Game } from '../Game';
import { isDriving, isNewPlayer } from '../gameQueries';
import { isRouteOf, prepareSnow, soloRouteOptions } from '../run/routeReset';
import { trafficWarmed, trafficWarmupSteps, warmTrafficStep } from './trafficWarmup';

const MENU_POLL_MS = 1000;
const SKY_PATIENCE_MS = 4000;
const ROUTE_EXTRAS_REST_MS = 10_000;
const POOL_REST_MS = 8000;
const CAR_SET_RETRY_MS = 5000;
const NEW_PLAYER_HOLD_MS = 45_000;
const START_ROUTES = { seed: 1, sliceMs: 6, restMs: 6000, startsWithinM: 400, wideM: 3.2, narrowM: 1.4 } as const;

/** Spread out, so that the first seconds of the menu belong to the player. */
const IDLE_JOBS: readonly [delayMs: number, job: (game: Game) => Promise<void>][] = [
  [0, ({ rivals }) => prebuildRivals(rivals)],
  [1200, warmTrafficIdle],
  [2000, warmEffectsIdle],
  [3000, warmStartIdle],
  [4000, warmPoolIdle],
  [6000, warmSkyIdle],
  [8000, warmCarSet],
  [9000, warmRouteExtras],
];

export function startIdleWarmups(game: Game): void {
  setIdleHold(() => isNewPlayer(game), NEW_PLAYER_HOLD_MS);
  setIdleBusy(() => isDriving(game) || game.state === 'crashing');
  if (switchOn('biomes')) paintSignAtlasIdle();
  for (const [delayMs, job] of IDLE_JOBS) {
    sleep(delayMs)
      .then(() => job(game))
      .catch((error) => console.warn('[aquecimento]', error));
  }
}

/** Work for the menu rests while the player races. */
export async function untilMenu(game: Game): Promise<void> {
  while (game.state !== 'menu' || game.graphics.qualitySwitching) await sleep(MENU_POLL_MS);
}

/** Waits for a turn of the gate that falls in the lobby, and answers its budget in ms. The garage has work of its own. */
async function menuTurn(game: Game): Promise<number> {
  for (;;) {
    await untilMenu(game);
    while (game.garage.garageOpen) await sleep(MENU_POLL_MS);
    const budgetMs = await gateTurn(1);
    if (game.state === 'menu' && !game.garage.garageOpen) return budgetMs;
  }
}

export async function prepareInMenu(game: Game, object: Object3D): Promise<void> {
  // Whoever asks has just built the object, which was work enough for one task.
  await sleep(0);
  await untilMenu(game);
  await prepareObject(game.renderer, object);
}

/** Again after every change of tier. The run behind the menu waits for it, and whatever copies its cars. */
async function warmTrafficIdle(game: Game): Promise<void> {
  const { traffic } = game.batches;
  for (; ; await sleep(MENU_POLL_MS)) {
    if (trafficWarmed(traffic)) continue;
    const steps = trafficWarmupSteps(traffic);
    do await menuTurn(game);
    while (!warmTimed(() => steps.next().done));
  }
}

/** For a run that starts before the menu got to it. */
export function warmTrafficNow(game: Game): void {
  while (!warmTrafficStep(game.batches.traffic));
}

/** Bakes the chunks that a run can start on, and keeps the next solo road generated. */
async function warmStartIdle(game: Game): Promise<void> {
  await menuTurn(game);
  const routes = [startRoute(), withOtherShoulder(startRoute())];
  for (;;) {
    game.world.warm.biomeWarmSoon = switchOn('biomes');
    for (const route of routes) await bakeStartOf(game, route);
    const options = soloRouteOptions();
    if (!isRouteOf(game.warm.nextSolo, options)) game.warm.nextSolo = warmTimed(() => new RouteGenerator(options));
    warmReset(1);
    await sleep(START_ROUTES.restMs);
  }
}

function startRoute(): RouteGenerator {
  return new RouteGenerator({ seed: START_ROUTES.seed, biomes: switchOn('biomes'), solo: true });
}

/** A run starts on a wide or on a narrow shoulder, and its chunks are baked for both. */
function withOtherShoulder(route: RouteGenerator): RouteGenerator {
  const { startsWithinM, wideM, narrowM } = START_ROUTES;
  for (const segment of route.segments) {
    if (segment.start < startsWithinM) segment.shoulder = segment.shoulder === wideM ? narrowM : wideM;
  }
  return route;
}

async function bakeStartOf(game: Game, route: RouteGenerator): Promise<void> {
  for (let baked = false; !baked; ) {
    const sliceMs = Math.min(START_ROUTES.sliceMs, await menuTurn(game));
    baked = warmTimed(() => warmStart(game.world, route, performance.now() + sliceMs));
  }
}

/** Fills the pool of traffic cars, linking any waiting shader first. */
async function warmPoolIdle(game: Game): Promise<void> {
  for (;;) {
    await menuTurn(game);
    if (!trafficWarmed(game.batches.traffic) || touchPrograms(game.renderer, 1, 1) > 0) continue;
    if (warmTimed(() => warmStep(game.traffic) && warmRoadblock(game.blitz))) await sleep(POOL_REST_MS);
  }
}

/** The pools wait in the scene, empty and hidden; what is made on first use has a stand-in. */
async function warmEffectsIdle(game: Game): Promise<void> {
  const { fx, sparks, crashFx, skid } = game.effects;
  const streaks = game.settings.quality === 'low' ? fx.streakMesh : fx.group;
  const effects: Object3D[] = [
    streaks,
    sparks.points,
    skid.group,
    crashFx.group,
    game.weather.rain.group,
    effectSamples(),
  ];
  if (switchOn('halloween26')) effects.push(fx.darkSample());
  for (const effect of effects) await prepareInMenu(game, effect);
}

/** What a mountain pass and the snow will show, again whenever the quality or their switches change. */
async function warmRouteExtras(game: Game): Promise<void> {
  for (let warmedFor = ''; ; await sleep(ROUTE_EXTRAS_REST_MS)) {
    await menuTurn(game);
    const { touge, neve } = soloRouteOptions();
    const key = [game.world.lowScenery, game.settings.quality, touge, neve].join();
    if (key === warmedFor || !trafficWarmed(game.batches.traffic)) continue;
    warmedFor = key;
    const objects: Object3D[] = [];
    if (touge) warmTimed(() => warmTouge(game.specials.touge, (object) => objects.push(object)));
    if (neve) warmTimed(() => prepareSnow(game, (object) => objects.push(object)));
    for (const object of objects) await prepareInMenu(game, object);
  }
}

async function warmSkyIdle(game: Game): Promise<void> {
  await untilMenu(game);
  await prepareObject(game.renderer, skyFxWarmSample(), SKY_PATIENCE_MS, { level: 2 });
}

/** Compiles every material that a car can wear, once for each quality that the game is set to. */
async function warmCarSet(game: Game): Promise<void> {
  for (let carSetDone = ''; ; await sleep(CAR_SET_RETRY_MS)) {
    const key = `${game.renderer.quality}|${game.graphics.micro}`;
    if (key === carSetDone || game.state !== 'menu' || preparoActive() || !trafficWarmed(game.batches.traffic))
      continue;
    const sample = makeCarShaderSample();
    for (const mesh of sample.children) {
      do await menuTurn(game);
      while (touchPrograms(game.renderer, Infinity, 1) > 0);
      warmTimed(() => compileNow(game.renderer, mesh));
    }
    disposeSample(sample);
    carSetDone = key;
  }
}
