// The 500 km event over a race. The game boots once, and each picture begins the event anew and runs on to its moment.
import { E5_RUN } from '@/live/event500/event500Records';
import { setE5State } from '@/live/event500/event500State';
import { BEND_UNIFORMS } from '@/render/bend/worldBend';
import { renderFrame } from '@/render/GameRenderer';
import { setA11y } from '@/shell/a11y/a11yState';
import { realNow } from '../../game/BenchClock';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';
import { enterRace } from '../../game/race';
import type { SceneParams } from '../../scene';

const MOST_SECONDS = 60;
const COST = { rounds: 20, steps: 100 } as const;
/** How far the road has left the straight line by the end of its samples, in metres. */
const SHARP_BEND_M = 70;

/** Before the workbench's clock takes over. */
const realFrame = requestAnimationFrame.bind(window);

async function enterEventRace(drive: Drive, params: SceneParams): Promise<void> {
  await drive.until(({ event500 }) => event500.fx?.warm.warmDone);
  await enterRace(drive, params);
}

/** Where the road is straight, or where it bends sharply to one side. */
async function reachBend(drive: Drive, side: string): Promise<void> {
  const sign = { left: -1, right: 1 }[side];
  if (sign) await drive.until(() => (BEND_UNIFORMS.uBendX.value.at(-1) ?? 0) * sign > SHARP_BEND_M, MOST_SECONDS * 4);
}

/** The real milliseconds that one step of the event takes, on a machine that may be busy with other things too. */
function stepCost({ game: { event500, rig } }: Drive): number {
  let least = Infinity;
  for (let round = 0; round < COST.rounds; round++) {
    const startedAt = realNow();
    for (let step = 0; step < COST.steps; step++) event500.fx?.update(1 / 60, rig.camera, true, 0);
    least = Math.min(least, (realNow() - startedAt) / COST.steps);
  }
  return least;
}

export default gameScene({
  about:
    'The 500 km event in a race: at (none, count, emerge, live, boom, crumble, each with @seconds), km, bend, calm; cost: what it adds',
  prepare: enterEventRace,
  async show(drive, params) {
    const { event500, renderer } = drive.game;
    const scene = event500.fx;
    if (!scene) throw new Error('The event is switched off.');
    const [phase, age = '1'] = params.text('at', 'live').split('@');
    const live = { n: params.text('name', 'Piloto'), d: 1000 * params.number('km', 730), v: 50, st: 'live', more: 2 };
    const reach = (wanted: string) => drive.until(() => scene.phase === wanted, MOST_SECONDS);
    setA11y('motion', params.flag('calm') ? 'on' : 'off');
    // Told in every frame, since the back end knows of no such run and says so.
    const tell = (report: object | null) => {
      drive.beforeFrame = () => setE5State(report);
    };
    tell(null);
    await reach('off');
    if (phase !== 'none') {
      tell(live);
      await reach(phase === 'count' || phase === 'emerge' ? phase : 'live');
      if (phase === 'boom') tell({ ...live, d: E5_RUN.toM, st: 'boom' });
      if (phase === 'crumble') tell({ ...live, st: 'end' });
      await reach(phase);
    }
    await drive.until(() => scene.pt >= Number(age) || phase === 'none', MOST_SECONDS);
    await reachBend(drive, params.text('bend', ''));
    // The banner has come down, and the alerts have made room for it.
    drive.settleAnimations();
    await new Promise(realFrame);
    await drive.advance(0.05);
    const drawn = await drive.draw();
    if (!params.flag('cost')) return drawn;
    const scriptMs = stepCost(drive);
    scene.rock.root.visible = scene.night.atmo.visible = false;
    renderFrame(renderer);
    const { frameInfo } = renderer;
    return { calls: drawn.calls - frameInfo.calls, triangles: drawn.triangles - frameInfo.triangles, scriptMs };
  },
});
