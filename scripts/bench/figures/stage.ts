// What ten visits leave behind on the GPU: to the petrol station behind the summary, and to a menu's small stage.
import type { studiosAlive } from '@/render/stage/Studio3D';
import type { resourcesOverSummaries } from '../../../workbench/game/measurements';
import { openWorkbench, type Studio, showScene, withStudio } from '../../browser/studio';
import type { Figure, Measure } from '../figure';

/**
 * Each scene runs on a workbench page of its own, one after the other in the same studio, and
 * reports the counts it read after its visits. The counts of the first visit become the budgets of
 * the last, so the figures judge growth and not size: 40 textures at first allow 40 at the end.
 */
const SCREEN = { width: 320, height: 180 };
const KINDS = ['geometries', 'textures', 'programs'] as const;

async function show<Report>(studio: Studio, scene: string, params: Record<string, string | number>): Promise<Report> {
  const bench = await openWorkbench(studio, SCREEN);
  const report = await showScene<Report>(bench, scene, params);
  await bench.page.close();
  return report;
}

async function summaryFigures(studio: Studio): Promise<Figure[]> {
  type Report = Awaited<ReturnType<typeof resourcesOverSummaries>>;
  const { first, last, disposed, station } = await show<Report>(studio, 'measure', {
    what: 'summaries',
    raster: 0,
    parallel: 1,
  });
  // The last figure takes one geometry per mesh of the station off the first count: with 90
  // geometries at first and 30 meshes, 60 may remain once it is disposed.
  return [
    { name: 'station: triangles', value: station.tris, unit: '' },
    ...KINDS.map((kind) => ({
      name: `station: ${kind} after ten more visits`,
      value: last[kind],
      unit: '',
      budget: first[kind],
    })),
    {
      name: 'station: geometries once disposed',
      value: disposed.geometries,
      unit: '',
      budget: first.geometries - station.meshes,
    },
  ];
}

async function smallStageFigures(studio: Studio): Promise<Figure[]> {
  const { left } = await show<{ left: ReturnType<typeof studiosAlive>[] }>(studio, 'studio', {
    visits: 10,
    quality: 'medium',
  });
  // Only the two ends are compared. Contexts are the exception: their budget is 0, whatever the
  // first entry says.
  const [first, last] = [left[0], left[left.length - 1]];
  return [
    { name: 'small stage: contexts after ten visits', value: last.contexts, unit: '', budget: 0 },
    ...KINDS.map((kind) => ({
      name: `small stage: ${kind} left to its renderer`,
      value: last[kind],
      unit: '',
      budget: first[kind],
    })),
  ];
}

export default (() =>
  withStudio(async (studio) => [
    ...(await summaryFigures(studio)),
    ...(await smallStageFigures(studio)),
  ])) satisfies Measure;
