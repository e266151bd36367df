// A car in kit, stripes, stickers and straps, in the real game: what it compiles late, and what changing it leaves behind.
import type { dressedShaders, resourcesOverDressing } from '../../../../workbench/game/measures/dressing';
import { type Studio, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';
import { measure, type ReportOf } from '../race/frame';

/**
 * Asks the running game for two reports and turns them into figures with budgets. The race report
 * is taken for the medium tier and then for the low one, and the dressing report last, each
 * awaited before the next begins. Programs compiled late are allowed none at all.
 */
const STRIPE_DRAWS = 2;

async function raceFigures(studio: Studio, tier: string): Promise<Figure[]> {
  const params = { what: 'dressedShaders', tier };
  const { late, stripeDraws } = await measure<ReportOf<typeof dressedShaders>>(studio, params);
  // The figure carries only the number of programs, so their names go to the error stream.
  for (const program of late) console.error(`Compiled late: ${program}`);
  return [
    { name: `${tier}: programs compiled after the countdown`, value: late.length, unit: '', budget: 0 },
    { name: `${tier}: draws of the stripes`, value: stripeDraws, unit: '', budget: STRIPE_DRAWS },
  ];
}

async function resourceFigures(studio: Studio): Promise<Figure[]> {
  const { before, after } = await measure<ReportOf<typeof resourcesOverDressing>>(studio, { what: 'dressing' });
  // The count before is the budget for the count after: 40 geometries that become 41 stand one
  // above it.
  return (['geometries', 'textures'] as const).map((kind) => ({
    name: `${kind} after a hundred more changes`,
    value: after[kind],
    unit: '',
    budget: before[kind],
  }));
}

export default (() =>
  withStudio(async (studio) => [
    ...(await raceFigures(studio, 'medium')),
    ...(await raceFigures(studio, 'low')),
    ...(await resourceFigures(studio)),
  ])) satisfies Measure;
