/**
 * What the menu does while the player looks at it: in the small turns that the warm gate grants, it builds and
 * compiles what the next race will need. Every job steps back for a race and goes on afterwards.
 */
import type { Object3D } from 'three';
import { sleep } from '@/base/frames';
import { gateTurn, warmReset, warmTimed } from '@/base/warmGate';
import { batchesPending, prepareBatches } from '@/render/batch/hostedBatches';
import { warmTrafficStep } from '@/render/batch/trafficWarmup';
import { prepareObject, touchPrograms } from '@/render/shaderWarmup';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { warmStart } from '@/road/world/templateWarmUp';
import { skyFxWarmSample } from '@/scenery/sky/SkyFx';
import { biomesOn } from '@/shell/launch/launchSwitches';
import { warmStep } from '@/traffic/trafficSpawning';
import type { Game } from '../Game';

const MENU_POLL_MS = 1000;
const BATCHES_PATIENCE_MS = 3000;
const SKY_PATIENCE_MS = 4000;
const POOL_REST_MS = 8000;
const START_ROUTES = { seed: 1, sliceMs: 6, restMs: 6000, startsWithinM: 400, wideM: 3.2, narrowM: 1.4 } as const;

/** Spread out, so that the first seconds of the menu belong to the player. */
const IDLE_JOBS: readonly [delayMs: number, job: (game: Game) => Promise<void>][] = [
  [1200, warmTrafficIdle],
  [3000, warmStartIdle],
  [4000, warmPoolIdle],
  [6000, warmSkyIdle],
];

export function startIdleWarmups(game: Game): void {
  for (const [delayMs, job] of IDLE_JOBS) {
    sleep(delayMs)
      .then(() => job(game))
      .catch((error) => console.warn('[aquecimento]', error));
  }
}

async function untilMenu(game: Game): Promise<void> {
  while (game.state !== 'menu') await sleep(MENU_POLL_MS);
}

/** Waits for a turn of the gate that falls in the menu, and answers its budget in ms. */
async function menuTurn(game: Game): Promise<number> {
  for (;;) {
    await untilMenu(game);
    const budgetMs = await gateTurn(1);
    if (game.state === 'menu') return budgetMs;
  }
}

export async function prepareInMenu(game: Game, object: Object3D): Promise<void> {
  await untilMenu(game);
  await prepareObject(game.renderer, object);
}

export async function batchesReady({ renderer }: Game): Promise<void> {
  const deadline = performance.now() + BATCHES_PATIENCE_MS;
  prepareBatches(renderer);
  while (batchesPending(renderer) && performance.now() < deadline) await sleep(0);
}

async function warmTrafficIdle(game: Game): Promise<void> {
  do await menuTurn(game);
  while (!warmTimed(() => warmTrafficStep(game.batches.traffic)));
}

/** For a run that starts before the menu got to it. */
export function warmTrafficNow(game: Game): void {
  while (!warmTrafficStep(game.batches.traffic));
}

/** Bakes the chunks that a run can start on, and keeps the next solo road generated. */
async function warmStartIdle(game: Game): Promise<void> {
  const routes = [startRoute(false), startRoute(true)];
  for (;;) {
    for (const route of routes) await bakeStartOf(game, route);
    const biomes = biomesOn();
    if (game.warm.nextSolo?.biomes !== biomes) {
      game.warm.nextSolo = warmTimed(() => new RouteGenerator({ biomes, solo: true }));
    }
    warmReset(1);
    await sleep(START_ROUTES.restMs);
  }
}

/** A run starts on a wide or on a narrow shoulder; the two routes cover both. */
function startRoute(otherShoulder: boolean): RouteGenerator {
  const { seed, startsWithinM, wideM, narrowM } = START_ROUTES;
  const route = new RouteGenerator({ seed, biomes: biomesOn(), solo: true });
  for (const segment of route.segments) {
    if (otherShoulder && segment.start < startsWithinM) segment.shoulder = segment.shoulder === wideM ? narrowM : wideM;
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
    if (touchPrograms(game.renderer, 1, 1) > 0) continue;
    if (warmTimed(() => warmStep(game.traffic))) await sleep(POOL_REST_MS);
  }
}

async function warmSkyIdle(game: Game): Promise<void> {
  await untilMenu(game);
  await prepareObject(game.renderer, skyFxWarmSample(), SKY_PATIENCE_MS, 2);
}
