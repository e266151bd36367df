// What weather and seasons add to a frame: their script in Node, and the draw calls and triangles of the real game,
// which must stay within the budget of a plain frame.
import { makeDecor } from '@/scenery/seasons/makeDecor';
import type { VisitContext } from '@/scenery/seasons/visits';
import { RainFx } from '@/scenery/weather/RainFx';
import { SnowFx } from '@/scenery/weather/SnowFx';
import { objectsPerCall } from '../../../../tests/support/allocations';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import { type Figure, type Measure, percentile, timeEach } from '../../figure';
import { FRAME_BUDGETS } from '../race/frame';

const DT = 1 / 60;
const SPEED = 70;
/** Long enough for every visitor to come. */
const STEPS = 12_000;
const SCREEN = { width: 640, height: 360 };
const SCENE = { seed: 3, zone: 'open', raster: 0, parallel: 1 };
/** An event and its busiest moment. The first is the road that the others add to. */
const SHOTS = ['none:road', 'none:rain', 'none:snow', 'halloween:ghost', 'criancas:balloon'];

/**
 * Builds the decor once and answers a step that drives it. The context is one object, changed in
 * place, so that the step itself adds nothing to the objects counted.
 */
function seasonStep(set: string): () => void {
  const decor = makeDecor({ set, density: 1, lowDensity: 0.5, particles: 1, lightning: true }, 'high', 1);
  const ctx: VisitContext = {
    running: true,
    raceTime: 0,
    speed: SPEED,
    playerX: 0,
    clearSky: 1,
    tunnel: 0,
    calm: false,
    cars: [],
    siren: false,
  };
  return () => {
    // The clock has to advance for visits that depend on race time: 12,000 steps make 200 seconds.
    ctx.raceTime += DT;
    // The road covered is speed times time, 70 / 60 or about 1.17 a step, and both calls get the
    // same.
    decor?.visit(DT, SPEED * DT, ctx);
    decor?.update(DT, SPEED * DT, 0, false);
  };
}

async function scriptFigures(): Promise<Figure[]> {
  installCanvas();
  const [rain, snow] = [new RainFx(420), new SnowFx(false)];
  const steps = {
    rain: () => rain.update(DT, 1, SPEED),
    snow: () => snow.update(DT, 1, SPEED, 0, true),
    halloween: seasonStep('halloween'),
    criancas: seasonStep('criancas'),
  };
  const figures: Figure[] = [];
  for (const [name, step] of Object.entries(steps)) {
    // The same step function serves both figures, in this order: objects are counted after 12,000
    // steps, when first-time setup is over.
    figures.push(
      { name: `${name}: script`, value: percentile(timeEach(STEPS, step), 0.5), unit: 'ms/step', budget: 0.1 },
      { name: `${name}: objects made`, value: await objectsPerCall(step), unit: '/step', budget: 0.5 },
    );
  }
  return figures;
}

async function drawFigures(studio: Studio, tier: keyof typeof FRAME_BUDGETS): Promise<Figure[]> {
  // One page serves all shots of a tier and is closed before the next tier opens its own.
  const bench = await openWorkbench(studio, SCREEN);
  const budget = FRAME_BUDGETS[tier];
  const figures: Figure[] = [];
  for (const shot of SHOTS) {
    const frame = await showScene<Record<keyof typeof budget, number>>(bench, 'seasons', { ...SCENE, tier, shot });
    figures.push(
      { name: `${tier}, ${shot}: draw calls`, value: frame.calls, unit: '', budget: budget.calls },
      { name: `${tier}, ${shot}: triangles`, value: frame.triangles, unit: '', budget: budget.triangles },
    );
  }
  await bench.page.close();
  return figures;
}

export default (async () => [
  ...(await scriptFigures()),
  ...(await withStudio(async (studio) => [
    ...(await drawFigures(studio, 'medium')),
    ...(await drawFigures(studio, 'low')),
  ])),
]) satisfies Measure;
