// What the 500 km event adds to a frame of every player's race, when its leader has almost reached the end.
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

const SCREEN = { width: 640, height: 360 };
const SCENE = { raster: 0, parallel: 1, cost: 1, zone: 'open', km: 990, at: 'live@3' };

/**
 * The type argument of `showScene` is not checked at run time, so these names have to match what
 * the 'event500' scene reports.
 */
interface Added {
  calls: number;
  triangles: number;
  scriptMs: number;
}

/**
 * Each tier gets a page of its own, closed before the figures are returned. The calls below are
 * awaited one after the other, so the second tier's page does not open until the first has gone.
 */
async function addedFigures(studio: Studio, tier: string): Promise<Figure[]> {
  const bench = await openWorkbench(studio, SCREEN);
  const { calls, triangles, scriptMs } = await showScene<Added>(bench, 'event500', { ...SCENE, tier });
  await bench.page.close();
  return [
    { name: `${tier}: draw calls`, value: calls, unit: '', budget: 24 },
    { name: `${tier}: triangles`, value: triangles, unit: '', budget: 6000 },
    { name: `${tier}: script`, value: scriptMs, unit: 'ms/step', budget: 0.1 },
  ];
}

export default (() =>
  withStudio(async (studio) => [
    ...(await addedFigures(studio, 'medium')),
    ...(await addedFigures(studio, 'low')),
  ])) satisfies Measure;
