// Driving from inside: what its frames cost, which shaders it compiles in sight, what twenty cabins leave behind, and
// how long the longest step of building one is.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { buildInterior } from '@/cockpit/interior/buildInterior';
import { factoryInterior } from '@/cockpit/interior/interiorChoice';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import type { cabinShaders, resourcesOverCabins } from '../../../../workbench/game/measures/cabinMeasures';
import type { frameCosts } from '../../../../workbench/game/measures/measurements';
import { type Studio, withStudio } from '../../../browser/studio';
import { type Figure, type Measure, percentile } from '../../figure';
import { allocatedFigure, FRAME_BUDGETS, measure, type ReportOf, SCRIPT_MS } from './frame';

const INSIDE = { cockpit: 1, zone: 'city' };
/**
 * The medium budget holds for both tiers measured here, high included.
 */
const { calls, triangles } = FRAME_BUDGETS.medium;

/**
 * The maximum of the draw calls carries the budget and the median is there to compare. For the
 * script the 99 % value is taken instead of the maximum, so that one stray frame does not decide
 * it.
 */
async function frameFigures(studio: Studio, tier: string): Promise<Figure[]> {
  const costs = await measure<ReportOf<typeof frameCosts>>(studio, { what: 'frames', tier, ...INSIDE });
  return [
    { name: `${tier}: draw calls, median`, value: percentile(costs.calls, 0.5), unit: '' },
    { name: `${tier}: draw calls with the mirror, at most`, value: Math.max(...costs.calls), unit: '', budget: calls },
    { name: `${tier}: triangles, at most`, value: Math.max(...costs.triangles), unit: '', budget: triangles },
    { name: `${tier}: script, median`, value: percentile(costs.ms, 0.5), unit: 'ms', budget: SCRIPT_MS.median },
    { name: `${tier}: script, 99 %`, value: percentile(costs.ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
    allocatedFigure(tier, costs.bytes),
  ];
}

/**
 * Names each late program on the error output, since the figure gives only their number and a
 * budget of 0 is broken by the first one.
 */
async function shaderFigure(studio: Studio): Promise<Figure> {
  const params = { what: 'cabinShaders', tier: 'medium', cockpit: 1 };
  const { late } = await measure<ReportOf<typeof cabinShaders>>(studio, params);
  for (const program of late) console.error(`Compiled late: ${program}`);
  return { name: 'programs compiled in sight', value: late.length, unit: '', budget: 0 };
}

/**
 * What is held before the twenty cabins is the budget for what is held after them, so growth by
 * one is already over it.
 */
async function resourceFigures(studio: Studio): Promise<Figure[]> {
  const params = { what: 'cabins', tier: 'medium', cockpit: 1 };
  const { before, after } = await measure<ReportOf<typeof resourcesOverCabins>>(studio, params);
  return (['geometries', 'textures', 'programs'] as const).map((kind) => ({
    name: `${kind} after twenty more cabins`,
    value: after[kind],
    unit: '',
    budget: before[kind],
  }));
}

/**
 * Runs in Node and not in the page, so these times cover the script of the building alone. They
 * carry no budget.
 */
function buildFigures(): Figure[] {
  const stepMs: number[] = [];
  const cabinMs: number[] = [];
  // Every catalogue car that is not a carriola is built once, with its own factory interior and at
  // the high level.
  for (const spec of Object.values(CAR_SPECS).filter(({ id }) => !isCarriola(id))) {
    const steps = buildInterior(spec, false, factoryInterior(spec), 'high');
    let taken = 0;
    // buildInterior hands out its work in steps, and each call of next does one. The call that
    // reports done is timed as well, because it runs what follows the last yield: three yields
    // make four timed steps.
    for (let done = false; !done; ) {
      const startedAt = performance.now();
      done = steps.next().done === true;
      stepMs.push(performance.now() - startedAt);
      taken += performance.now() - startedAt;
    }
    // One total for each cabin, whereas stepMs mixes the steps of all cabins. The median is thus
    // over cars, and the 99 % value over steps.
    cabinMs.push(taken);
  }
  return [
    { name: 'building a cabin, median', value: percentile(cabinMs, 0.5), unit: 'ms' },
    { name: 'one step of it, 99 %', value: percentile(stepMs, 0.99), unit: 'ms' },
    { name: 'one step of it, at most', value: Math.max(...stepMs), unit: 'ms' },
  ];
}

export default (() =>
  withStudio(async (studio) => {
    // Node has no canvas of its own, and buildFigures builds its interiors here. The list below is
    // worked off in order, so the building starts only when the measurements in the page are over.
    installCanvas();
    return [
      ...(await frameFigures(studio, 'medium')),
      ...(await frameFigures(studio, 'high')),
      await shaderFigure(studio),
      ...(await resourceFigures(studio)),
      ...buildFigures(),
    ];
  })) satisfies Measure;
