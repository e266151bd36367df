// The siege behind the lobby. It is what most players on a weak phone see first, so it keeps to a race's budgets.
import type { resourcesOverSieges, siegeCosts } from '../../../../workbench/game/measures/siegeCosts';
import { type Studio, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';
import { FRAME_BUDGETS, measure, type ReportOf } from '../race/frame';

const TIERS = ['micro', 'low', 'medium', 'high'] as const;
/** The menu goes on drawing between two steps, at thirty frames a second on such a phone. */
const LONGEST_STEP_MS = 33;

async function tierFigures(studio: Studio, tier: (typeof TIERS)[number]): Promise<Figure[]> {
  const { late, calls, triangles, longestStepMs } = await measure<ReportOf<typeof siegeCosts>>(studio, {
    what: 'siege',
    tier,
  });
  for (const program of late) console.error(`Compiled late: ${program}`);
  const budget = FRAME_BUDGETS[tier === 'micro' || tier === 'low' ? 'low' : 'medium'];
  return [
    { name: `${tier}: draw calls, at most`, value: calls, unit: '', budget: budget.calls },
    { name: `${tier}: triangles, at most`, value: triangles, unit: '', budget: budget.triangles },
    { name: `${tier}: longest step of its building`, value: longestStepMs, unit: 'ms', budget: LONGEST_STEP_MS },
    { name: `${tier}: programs compiled once it shows`, value: late.length, unit: '', budget: 0 },
  ];
}

async function leftBehind(studio: Studio): Promise<Figure[]> {
  const { before, after } = await measure<ReportOf<typeof resourcesOverSieges>>(studio, {
    what: 'sieges',
    tier: 'low',
  });
  return (['geometries', 'textures', 'programs'] as const).map((kind) => ({
    name: `${kind} after twenty more changes of scene`,
    value: after[kind],
    unit: '',
    budget: before[kind],
  }));
}

export default (() =>
  withStudio(async (studio) => {
    const figures: Figure[] = [];
    for (const tier of TIERS) figures.push(...(await tierFigures(studio, tier)));
    return [...figures, ...(await leftBehind(studio))];
  })) satisfies Measure;
