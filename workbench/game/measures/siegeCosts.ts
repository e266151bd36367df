// What the siege behind the lobby costs: to build, to draw, and once it has come and gone many times.
import { cercoTier } from '@/lobby/scenes/SiegeBackdrop';
import { CYCLE_S } from '@/lobby/scenes/siege/film/siegeCamera';
import { siegeSteps } from '@/lobby/scenes/siege/siegeStation';
import { programIdOf, programsOf } from '@/render/engineInternals';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import type { Settings } from '@/shell/settings/settings';
import type { SceneParams } from '../../scene';
import { realNow } from '../BenchClock';
import type { Drive } from '../Drive';
import { MENU_WARM_S } from './measurements';

/** The warm-up's samples stay until they have been drawn for a while. */
const SAMPLES_GONE_S = 7;
const LOOK_EVERY_S = 0.5;
const BUILDS = 5;
const CHANGES = { settling: 6, counted: 20 } as const;

function choose({ game }: Drive, scene: Settings['lobbyScene']): void {
  game.commands.applySetting('lobbyScene', scene);
}

async function enterSiege(drive: Drive): Promise<void> {
  // The network keeps real time.
  await import('@/lobby/scenes/siege/SiegeStage');
  choose(drive, 'cerco');
  await drive.until(({ siege }) => siege.cercoReady);
}

/** The milliseconds of each step between which the menu draws. What is built is thrown away. */
function buildStepsMs({ game }: Drive): number[] {
  const steps = siegeSteps(cercoTier(game));
  const taken: number[] = [];
  for (let done = false; !done; ) {
    const startedAt = realNow();
    done = steps.next().done === true;
    taken.push(realNow() - startedAt);
  }
  return taken;
}

/** Other work on the machine interrupts a step now and then, but not the same one every time. */
function longestBuildStep(drive: Drive): number {
  const builds = Array.from({ length: BUILDS }, () => buildStepsMs(drive));
  return Math.max(...builds[0].map((_, step) => Math.min(...builds.map((taken) => taken[step]))));
}

/** Names what the siege draws with a program that did not exist when it came. The menu goes on warming up others. */
function lateProgramWatch({ game }: Drive): { late: Set<string>; look(): void } {
  const { renderer: engine } = game.renderer;
  const ready = new Set(programsOf(engine).map(({ id }) => id));
  const late = new Set<string>();
  const look = (): void => {
    const { siege, batches } = game;
    const roots = [siege.cerco?.scene.root ?? game.scene, batches.traffic.group, game.player.root];
    for (const { name, type, material } of roots.flatMap(drawablesOf)) {
      for (const used of [material].flat()) {
        const program = programIdOf(engine, used);
        if (program > 0 && !ready.has(program)) late.add(`${type} "${name}", ${used.type} "${used.name}"`);
      }
    }
  };
  return { late, look };
}

/** One whole cycle of shots. */
export async function siegeCosts(drive: Drive) {
  const { game } = drive;
  choose(drive, 'chase');
  await drive.advance(MENU_WARM_S);
  await drive.play(SAMPLES_GONE_S);
  await enterSiege(drive);
  const { late, look } = lateProgramWatch(drive);
  const most = { calls: 0, triangles: 0 };
  for (let time = 0; time < CYCLE_S; time += LOOK_EVERY_S) {
    await drive.advance(LOOK_EVERY_S);
    await drive.frame(true);
    look();
    most.calls = Math.max(most.calls, game.renderer.frameInfo.calls);
    most.triangles = Math.max(most.triangles, game.renderer.frameInfo.triangles);
  }
  if (!game.siege.cercoOn) throw new Error('The siege has left before its last shot.');
  return { late: [...late], ...most, longestStepMs: longestBuildStep(drive) };
}

/** What the GPU holds behind the lobby, and again after many changes from the film to the siege and back. */
export async function resourcesOverSieges(drive: Drive, _params: SceneParams) {
  const { game } = drive;
  const heldAfter = async (changes: number) => {
    for (let change = 0; change < changes; change++) {
      await enterSiege(drive);
      await drive.draw();
      choose(drive, 'chase');
      await drive.draw();
    }
    const { memory, programs } = game.renderer.renderer.info;
    return { ...memory, programs: programs?.length ?? 0 };
  };
  drive.stopRoad();
  game.warm.bootAt = Number.POSITIVE_INFINITY;
  await drive.advance(MENU_WARM_S);
  return { before: await heldAfter(CHANGES.settling), after: await heldAfter(CHANGES.counted) };
}
