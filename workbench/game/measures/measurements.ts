// What frames of the real game cost, which shaders they compile, and what runs leave behind on the GPU.
import type { Material, Mesh } from 'three';
import { html } from '@/base/dom/html';
import { oneOf } from '@/base/fields';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { perfBenchHost } from '@/coach/training/benchHost';
import { leaveBackdrop } from '@/core/gameover/resultBackdrop';
import { perfBenchQuality } from '@/core/graphics/qualitySwitch';
import { resetRoute, soloRouteOptions } from '@/core/run/routeReset';
import { crash } from '@/flow/run/crash';
import { toMenu } from '@/flow/run/returnToMenu';
import { programIdOf, programsOf } from '@/render/engineInternals';
import { perfInfo, renderFrame } from '@/render/GameRenderer';
import { heapMiB } from '@/render/perf/gpuDiary';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { QUALITY_TIERS } from '@/shell/gpuTier';
import type { SceneParams } from '../../scene';
import { realNow } from '../BenchClock';
import type { Drive } from '../Drive';
import { applySetups, distanceOfZone, enterRace } from '../race';
import startPursuit from '../setups/pursuit';

const FRAME_COSTS_S = { warmUp: 15, measured: 10 } as const;
const TOUR_S = { start: 4, approach: 5, nitro: 2, crash: 2 } as const;
/** Far enough before a stretch for it to be streamed in as it would be in a race. */
export const APPROACH_M = 200;
/** Long enough for the menu's warm-ups, which would otherwise count as growth. */
export const MENU_WARM_S = 20;
const BOT_RUN = {
  frames: 3600,
  options: { police: true, traffic: 'normal', slow: 1, obstacles: false },
  toast: 'Teste de desempenho',
} as const;
const LEAK_RUNS = { settling: 10, counted: 10, raceS: 1, menuS: 1 } as const;

const pressNitro = (type: 'keydown' | 'keyup') => dispatchEvent(new KeyboardEvent(type, { code: 'Space' }));

const UNDRAWN_BETWEEN_LOOKS_S = 0.5;

function crashAhead({ game }: Drive): void {
  crash(game, { x: game.player.x + 1, z: -3 });
}

/** What the GPU holds. */
export function heldBy({ game }: Drive) {
  const { geometries, textures, programs } = perfInfo(game.renderer);
  return { geometries, textures, programs };
}

/** Names each program that the engine has gained since the last look, by a material that uses it. */
export function programWatch({ game }: Drive): { late: string[]; look(): void } {
  const { renderer: engine, scene } = game.renderer;
  const known = new Set(programsOf(engine));
  const late: string[] = [];
  const describe = (id: number): string => {
    const uses = (material: Material) => programIdOf(engine, material) === id;
    const user = drawablesOf(scene).find(({ material }) => [material].flat().some(uses)) as Mesh | undefined;
    const material = [user?.material].flat()[0];
    return user
      ? `${user.type} "${user.name}" in "${user.parent?.name}", ${material?.type} "${material?.name}"`
      : 'off scene';
  };
  const look = (): void => {
    for (const program of programsOf(engine)) {
      if (!known.has(program))
        late.push(`${game.state} at ${Math.round(game.worldDistance)} m: ${describe(program.id)}`);
      known.add(program);
    }
  };
  return { late, look };
}

/** A race with everything that can happen in it. Answers the programs that were compiled after its countdown. */
export async function shaderTour(drive: Drive, params: SceneParams) {
  const { game } = drive;
  const switchTo = oneOf(params.text('switchTo', ''), QUALITY_TIERS, null);
  if (switchTo) await drive.clock.runUntil(perfBenchQuality(game, { quality: switchTo, lite: false }));
  await drive.play(params.number('menu', 0));
  await enterRace(drive, params, true);
  const { late, look } = programWatch(drive);
  const seen = { pursuit: false, tunnel: false, nitro: false, crash: false };
  const watch = (): void => {
    // The summary's backdrop is compiled then on purpose, before it is shown.
    if (game.state !== 'gameover') look();
    seen.pursuit ||= game.police.status === 'pursuit';
    seen.tunnel ||= game.zone.tunnelK > 0.5;
    seen.nitro ||= game.player.boosting;
    seen.crash ||= game.state === 'crashing';
  };

  await drive.play(TOUR_S.start, watch);
  startPursuit(drive, params);
  game.player.boost = 1;
  pressNitro('keydown');
  await drive.play(TOUR_S.nitro, watch);
  pressNitro('keyup');
  for (const startM of ['city', 'tunnel'].map((zone) => distanceOfZone(game.route, zone)).sort((a, b) => a - b)) {
    // The road alone jumps ahead: the server would refuse a run that claimed those metres.
    game.worldDistance = Math.max(game.worldDistance, startM - APPROACH_M);
    await drive.play(TOUR_S.approach, watch);
  }
  crashAhead(drive);
  await drive.play(TOUR_S.crash, watch);
  return { late, seen };
}

/** The first run, started the moment the menu stands and driven by its coach. Answers the programs that were compiled after its countdown. */
export async function filmShaders(drive: Drive) {
  const { game } = drive;
  dispatchEvent(new Event('corvena:tutorial'));
  while (game.state === 'countdown') await drive.frame(true);
  const { late, look } = programWatch(drive);
  const { take } = game.film;
  while (!take.ended && game.state === 'running') {
    await drive.frame(true);
    if (game.state === 'running') look();
    await drive.advance(UNDRAWN_BETWEEN_LOOKS_S);
  }
  if (!take.ended) throw new Error(`The film did not reach its end, in state "${game.state}".`);
  return { late };
}

/** Frame after frame over the same stretch, with the police behind. */
export async function frameCosts(drive: Drive, params: SceneParams) {
  const { game } = drive;
  await enterRace(drive, params, true);
  await applySetups(drive, params);
  const { start, end } = game.route.segmentAt(game.worldDistance);
  const costs = { ms: [] as number[], bytes: [] as number[], calls: [] as number[], triangles: [] as number[] };
  const { frame } = game.loop;
  const measuredFrame: FrameRequestCallback = (now) => {
    const heapBefore = heapMiB() ?? 0;
    const startedAt = realNow();
    frame(now);
    costs.ms.push(realNow() - startedAt);
    costs.bytes.push(((heapMiB() ?? 0) - heapBefore) * 2 ** 20);
    costs.calls.push(game.renderer.frameInfo.calls);
    costs.triangles.push(game.renderer.frameInfo.triangles);
  };
  const stayInScene = (): void => {
    if (game.police.status !== 'pursuit') startPursuit(drive, params);
    if (game.worldDistance > end) game.worldDistance = start;
  };
  await drive.play(FRAME_COSTS_S.warmUp, stayInScene);
  drive.clock.realWithinFrame = true;
  Object.assign(game.loop, { frame: measuredFrame });
  await drive.play(FRAME_COSTS_S.measured, stayInScene);
  Object.assign(game.loop, { frame });
  if (game.state !== 'running') throw new Error(`The race ended early, in state "${game.state}".`);
  return costs;
}

/** All such runs take the same road: other roads would fill other caches, and that would look like a leak. */
export async function raceAndReturn(drive: Drive, params: SceneParams): Promise<void> {
  const seed = params.number('seed', 1);
  drive.game.warm.nextSolo = withRandom(seededRandom(seed), () => new RouteGenerator(soloRouteOptions()));
  await enterRace(drive, params);
  await drive.play(LEAK_RUNS.raceS);
  crashAhead(drive);
  await drive.until(({ state }) => state === 'gameover');
  toMenu(drive.game);
  resetRoute(drive.game, { seed });
  await drive.play(LEAK_RUNS.menuS);
}

/** What the GPU holds in the menu once the caches have filled, and again ten runs later. */
export async function resourcesOverRuns(drive: Drive, params: SceneParams) {
  const afterRuns = async (runs: number) => {
    for (let run = 0; run < runs; run++) await raceAndReturn(drive, params);
    return heldBy(drive);
  };
  const idleInMenu = () => drive.play(params.number('menu', 0));
  await idleInMenu();
  // The studio for the cars' pictures is built in the menu too, but only after the first race.
  await afterRuns(1);
  await idleInMenu();
  return { before: await afterRuns(LEAK_RUNS.settling), after: await afterRuns(LEAK_RUNS.counted) };
}

/** What the GPU holds at the summary's petrol station: at first, ten visits later, and with the station disposed. */
export async function resourcesOverSummaries(drive: Drive, params: SceneParams) {
  const { game } = drive;
  const afterVisits = async (visits: number) => {
    for (let visit = 0; visit < visits; visit++) {
      leaveBackdrop(game);
      renderFrame(game.renderer);
      await drive.until(({ backdrop }) => backdrop.on);
      await drive.play(LEAK_RUNS.menuS);
    }
    return heldBy(drive);
  };
  await drive.play(MENU_WARM_S);
  await enterRace(drive, params);
  crashAhead(drive);
  const first = await afterVisits(LEAK_RUNS.settling);
  const last = await afterVisits(LEAK_RUNS.counted);
  const stage = game.backdrop.resultPosto;
  if (!stage) throw new Error('The summary has no backdrop.');
  const station = stage.stats();
  stage.dispose();
  return { first, last, disposed: heldBy(drive), station };
}

/** The game's own bot drives trainings with police, in any traffic that comes. A crash starts the next one. */
export async function botRunCosts(drive: Drive, params: SceneParams) {
  const host = perfBenchHost(drive.game);
  await host.setQuality({ quality: oneOf(params.text('switchTo', ''), QUALITY_TIERS, 'medium'), lite: false });
  const ms: number[] = [];
  let runs = 0;
  while (ms.length < BOT_RUN.frames) {
    if (!host.canStart() || !host.start(BOT_RUN.options, html`${BOT_RUN.toast}`)) throw new Error('No run can start.');
    runs++;
    // The countdown uploads what the first frames show, and would leave it to them if it were not drawn.
    while (host.state() !== 'running') await drive.frame(true);
    while (host.state() === 'running' && ms.length < BOT_RUN.frames) ms.push(await drive.frame(true));
    host.quit();
  }
  return { ms, runs, lang: document.documentElement.lang };
}
