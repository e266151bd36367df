// Haunted roads: what they add to a frame, whether anything is compiled while it is seen, and whether they leave things
// behind on the GPU.
import type { lendaCosts, resourcesOverLendas } from '../../../../workbench/game/measures/legendMeasures';
import { type Studio, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';
import { measure, type ReportOf } from './frame';

/**
 * `calls` and `triangles` limit what is added to the frame, not the whole of it; `ms` holds for
 * both kinds.
 */
const BUDGETS = { terror: { calls: 24, triangles: 50_000 }, zone: { calls: 14, triangles: 12_000 }, ms: 1 } as const;

async function costFigures(studio: Studio, kind: 'terror' | 'zone'): Promise<Figure[]> {
  const report = await measure<ReportOf<typeof lendaCosts>>(studio, { what: 'legend', kind, zone: 'open', road: 2 });
  // Both are taken from one report, and the figures are their differences: 80 draw calls before
  // and 100 inside are 20 added, against a budget of 24 for terror.
  const { late, before, inside } = report;
  // The figure carries just the count, so the names go to the error output for whoever has to find
  // the program.
  for (const program of late) console.error(`Compiled by a draw: ${program}`);
  const { calls, triangles } = BUDGETS[kind];
  return [
    { name: `${kind}: programs compiled by a draw`, value: late.length, unit: '', budget: 0 },
    { name: `${kind}: draw calls added`, value: inside.calls - before.calls, unit: '', budget: calls },
    { name: `${kind}: triangles added`, value: inside.triangles - before.triangles, unit: '', budget: triangles },
    { name: `${kind}: script added`, value: inside.ms - before.ms, unit: 'ms/frame', budget: BUDGETS.ms },
  ];
}

/**
 * Differences rather than totals: 40 textures before and 43 after are a gain of 3, against a
 * budget of 2 for each kind of resource.
 */
async function leftBehind(studio: Studio): Promise<Figure[]> {
  const { before, after } = await measure<ReportOf<typeof resourcesOverLendas>>(studio, { what: 'legends', road: 2 });
  return (['geometries', 'textures', 'programs'] as const).map((what) => ({
    name: `gained over ten stretches and ten zones: ${what}`,
    value: after[what] - before[what],
    unit: '',
    budget: 2,
  }));
}

export default (() =>
  withStudio(async (studio) => [
    ...(await costFigures(studio, 'terror')),
    ...(await costFigures(studio, 'zone')),
    ...(await leftBehind(studio)),
  ])) satisfies Measure;
