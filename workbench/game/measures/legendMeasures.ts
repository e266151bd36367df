// What a haunted road costs: shaders compiled while it is seen, draws and script that it adds, and what it leaves behind.
import type { SceneParams } from '../../scene';
import { realNow } from '../BenchClock';
import type { Drive } from '../Drive';
import { layLenda } from '../legendRoad';
import { enterRace } from '../race';
import { heldBy } from './measurements';
import { watchDraws } from './roomMeasures';

/** Where the car jumps to, in metres from the start of a lenda, so that each of its moments is seen. */
const MOMENTS = [-2600, -1100, -200, 100, 900, 1600, 2700, 3050, 4600, 5700] as const;
const DRIVE_S = { approach: 1.5, moment: 0.7, leaving: 2 } as const;
const MEASURED_FRAMES = 120;
const MOST_WAIT = 600;

async function enterStillRoad(drive: Drive, params: SceneParams): Promise<void> {
  await enterRace(drive, params, true);
  await drive.game.lenda.warm();
  drive.stopRoad();
}

/** The scenery compiles on the approach, in real time. */
async function awaitScenery(drive: Drive): Promise<void> {
  const isReady = () => drive.game.lenda.inst?.stage.standing.every(({ prop }) => prop?.group.visible);
  for (let frame = 0; frame < MOST_WAIT && !isReady(); frame++) await drive.frame(true);
}

async function driveThrough(drive: Drive, kind: string): Promise<void> {
  const { run } = drive.game;
  const start = run.distance + 3000;
  layLenda(drive.game, kind, start);
  for (const moment of MOMENTS) {
    run.distance = start + moment;
    await drive.play(moment < -200 ? DRIVE_S.approach : DRIVE_S.moment);
    await awaitScenery(drive);
  }
}

async function frameCost(drive: Drive) {
  const { frameInfo } = drive.game.renderer;
  const ms: number[] = [];
  for (let frame = 0; frame < MEASURED_FRAMES; frame++) {
    const startedAt = realNow();
    await drive.frame(true);
    ms.push(realNow() - startedAt);
  }
  return { ms: ms.sort((a, b) => a - b)[MEASURED_FRAMES / 2], calls: frameInfo.calls, triangles: frameInfo.triangles };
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
  await drive.play(DRIVE_S.approach);
  await awaitScenery(drive);
  run.distance = start + 300;
  await drive.play(DRIVE_S.moment);
  return { late, before, inside: await frameCost(drive) };
}

/** What the GPU holds after two stretches and zones, and after ten more. */
export async function resourcesOverLendas(drive: Drive, params: SceneParams) {
  await enterStillRoad(drive, params);
  const heldAfter = async (count: number) => {
    for (let i = 0; i < count; i++) for (const kind of ['terror', 'zone']) await driveThrough(drive, kind);
    drive.game.lenda.inst?.reset(true);
    await drive.play(DRIVE_S.leaving);
    return heldBy(drive);
  };
  return { before: await heldAfter(2), after: await heldAfter(10) };
}
