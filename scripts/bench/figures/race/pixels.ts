// What the pixels of a frame cost. They are really drawn here, by the software that stands in for a slow GPU, and
// counted in processor time: it does not depend on how many threads draw, nor on what else the machine does.
import { takeDrawingSlot } from '../../../browser/drawingSlots';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import { drawingTime } from '../../../browser/threadTime';
import { type Figure, type Measure, percentile } from '../../figure';

const SCREEN = { width: 1280, height: 720 };
const SEED = 3;
const PLACES = {
  'on the open road': { distance: 1500 },
  'behind traffic in the city': { zone: 'city', pack: 1 },
  'in a tunnel': { zone: 'tunnel' },
};
const FRAMES = { first: 3, measured: 15 } as const;

/** In the page. Reading a pixel back waits until all are drawn. */
async function drawFrame(): Promise<void> {
  const { drive } = window;
  await drive.frame(true);
  const gl = drive.game.renderer.renderer.getContext();
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
}

async function frameMs(studio: Studio, params: Record<string, string | number>): Promise<number> {
  const bench = await openWorkbench(studio, SCREEN);
  await showScene(bench, 'game', { seed: SEED, ...params });
  const leaveSlot = await takeDrawingSlot();
  const ms: number[] = [];
  for (let frame = 0; frame < FRAMES.first + FRAMES.measured; frame++)
    ms.push(await drawingTime(studio.browser, () => bench.page.evaluate(drawFrame)));
  leaveSlot();
  await bench.page.close();
  return percentile(ms.slice(FRAMES.first), 0.5);
}

export default (() =>
  withStudio(async (studio) => {
    const figures: Figure[] = [];
    for (const tier of ['low', 'medium']) {
      for (const [place, params] of Object.entries(PLACES)) {
        const value = await frameMs(studio, { tier, ...params });
        figures.push({ name: `${tier}: a frame ${place}, drawn in software`, value, unit: 'ms' });
      }
    }
    return figures;
  })) satisfies Measure;
