// What the road and the sky of each biome cost to draw, at its busiest place. Cars and effects share the same budget.
import { openWorkbench, showScene, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

const BUDGETS = {
  medium: { calls: 150, triangles: 300_000 },
  low: { calls: 90, triangles: 150_000 },
} as const;

/** As the workbench's `road` scene names them. */
const PLACES = {
  avenue: 'velmir.corredor@20',
  riverside: 'marginal.gantry@-40',
  seafront: 'orla@250',
  'monumental axis': 'monumental.portico@-60',
  mountain: 'serra.curva@150',
  'mountain pass': 'serra.tg-curva@150',
  snow: 'neve.reta@-60',
  descent: 'descida.reta@30',
  trench: 'tunel.b3-boca@-150',
  tunnel: 'tunel.b3-nicho@100',
  'bridge and port': 'ponte@120',
} as const;

export default (() =>
  withStudio(async (studio) => {
    const bench = await openWorkbench(studio, { width: 320, height: 180 });
    const figures: Figure[] = [];
    for (const [tier, budget] of Object.entries(BUDGETS)) {
      for (const [biome, zone] of Object.entries(PLACES)) {
        const frame = await showScene<Record<keyof typeof budget, number>>(bench, 'road', { zone, tier });
        figures.push(
          { name: `${biome}, ${tier}`, value: frame.calls, unit: 'calls', budget: budget.calls },
          { name: `${biome}, ${tier}`, value: frame.triangles, unit: 'triangles', budget: budget.triangles },
        );
      }
    }
    return figures;
  })) satisfies Measure;
