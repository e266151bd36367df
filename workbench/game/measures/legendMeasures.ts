// What a haunted road costs: shaders compiled while it is seen, draws and script that it adds, and what it leaves behind.
import { perfInfo } from '@/render/GameRenderer';
import type { SceneParams } from '../../scene';
import { realNow } from '../BenchClock';
import type { Drive } from '../Drive';
import { layLenda } from '../legendRoad';
import { enterRace } from '../race';
import { watchDraws } from './roomMeasures';

/** Where the car jumps to, in metres from the start of a lenda, so that each of its moments is seen. */
const MOMENTS = [-2600, -1100, -200, 100, 900, 1600, 2700, 3050, 4600, 5700] as const;
const FRAMES = { approach: 90, moment: 40, costs: 120 } as const;
const MOST_WAIT = 600;

async function enterStillRoad(drive: Drive, params: SceneParams): Promise<void> {
  const { game } = drive;
  await enterRace(drive, params, true);
  await game.lenda.warm();
  // New road and its signs would come and go in the counts.
  const { worldDistance } = game;
  Object.defineProperty(game, 'worldDistance', { get: () => worldDistance, set: () => undefined });
}

async function play(drive: Drive, frames: number): Promise<void> {
  for (let frame = 0; frame < frames; frame++) await drive.frame(true);
}

/** The scenery compiles on the approach, in real time. */
async function awaitScenery({ game: { lenda } }: Drive, next: () => Promise<unknown>): Promise<void> {
  const isReady = () => lenda.inst?.stage.standing.every(({ prop }) => prop?.group.visible);
  for (let frame = 0; frame < MOST_WAIT && !isReady(); frame++) await next();
}

async function driveThrough(drive: Drive, kind: string): Promise<void> {
  const { run } = drive.game;
  const start = run.distance + 3000;
  layLenda(drive.game, kind, start);
  for (const moment of MOMENTS) {
    run.distance = start + moment;
    await play(drive, moment < -200 ? FRAMES.approach : FRAMES.moment);
    await awaitScenery(drive, () => drive.frame(true));
  }
}

async function frameCost(drive: Drive) {
  const { frameInfo } = drive.game.renderer;
  const ms: number[] = [];
  for (let frame = 0; frame < FRAMES.costs; frame++) {
    const startedAt = realNow();
    await drive.frame(true);
    ms.push(realNow() - startedAt);
  }
  return { ms: ms.sort((a, b) => a - b)[FRAMES.costs / 2], calls: frameInfo.calls, triangles: frameInfo.triangles };
}

/** One lenda: the programs that a draw had to compile, and a frame before it and inside. */
export async function lendaCosts(drive: Drive, params: SceneParams) {
  await enterStillRoad(drive, params);
  const kind = params.text('kind', 'terror');
  const before = await frameCost(drive);
  const late = watchDraws(drive);
  await driveThrough(drive, kind);
  const { run } = drive.game;
  const start = run.distance + 2000;
  layLenda(drive.game, kind, start);
  run.distance = start - 1000;
  await play(drive, FRAMES.approach);
  await awaitScenery(drive, () => drive.frame(true));
  run.distance = start + 300;
  await play(drive, FRAMES.moment);
  return { late, before, inside: await frameCost(drive) };
}

/** What the GPU holds after two stretches and zones, and after ten more. */
export async function resourcesOverLendas(drive: Drive, params: SceneParams) {
  await enterStillRoad(drive, params);
  const heldAfter = async (count: number) => {
    for (let i = 0; i < count; i++) for (const kind of ['terror', 'zone']) await driveThrough(drive, kind);
    drive.game.lenda.inst?.reset(true);
    await play(drive, FRAMES.costs);
    const { geometries, textures, programs } = perfInfo(drive.game.renderer);
    return { geometries, textures, programs };
  };
  return { before: await heldAfter(2), after: await heldAfter(10) };
}
