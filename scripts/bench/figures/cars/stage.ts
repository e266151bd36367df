// What ten visits leave behind on the GPU: to the petrol station behind the summary, to a menu's small stage, and to the
// stages of the prizes. And what the containers' hall costs, which draws nothing while it is still.
import type { studiosAlive } from '@/render/stage/Studio3D';
import type { resourcesOverSummaries } from '../../../../workbench/game/measures/measurements';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

/**
 * Runs a workbench scene for each subject, one after another, and compares what the GPU holds
 * after the last visit with what it held after the first. The first count serves as the budget, so
 * growth between visits shows up as a value above it. The petrol station is also counted once
 * disposed, and the containers' hall also reports its draws.
 */
const SCREEN = { width: 320, height: 180 };
const KINDS = ['geometries', 'textures', 'programs'] as const;

/**
 * Each scene gets a page of its own, closed before the report is returned, so one scene's
 * leftovers do not enter the counts of the next.
 */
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
  // Once disposed, the station's own meshes should be gone from the first count: 50 geometries
  // with 12 meshes give a budget of 38.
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

type Left = ReturnType<typeof studiosAlive>[];

async function smallStageFigures(studio: Studio): Promise<Figure[]> {
  const { left } = await show<{ left: Left }>(studio, 'studio', { visits: 10, quality: 'medium' });
  return visitFigures('small stage', left);
}

function visitFigures(name: string, left: Left): Figure[] {
  // The list must not be empty. With a single entry, first and last are the same and growth cannot
  // show.
  const [first, last] = [left[0], left[left.length - 1]];
  // Contexts are held to zero, not to the first visit's count as the other kinds are.
  return [
    { name: `${name}: contexts after ten visits`, value: last.contexts, unit: '', budget: 0 },
    ...KINDS.map((kind) => ({
      name: `${name}: ${kind} left to its renderer`,
      value: last[kind],
      unit: '',
      budget: first[kind],
    })),
  ];
}

async function prizeFigures(studio: Studio): Promise<Figure[]> {
  const visits = 10;
  // The hall is shown twice: here for its draws, and below for the visits, whose report has
  // another shape.
  const hall = await show<{ calls: number; triangles: number; drawsWhileStill: number }>(studio, 'prizes', {
    hall: 1,
    still: 1,
  });
  return [
    { name: 'containers’ hall: draw calls', value: hall.calls, unit: '' },
    { name: 'containers’ hall: triangles', value: hall.triangles, unit: '' },
    { name: 'containers’ hall: draws while it is still', value: hall.drawsWhileStill, unit: '', budget: 0 },
    ...visitFigures('containers’ hall', await show<Left>(studio, 'prizes', { hall: 1, visits })),
    ...visitFigures('prize reveal', await show<Left>(studio, 'prizes', { model: 'cofre_l', visits })),
  ];
}

export default (() =>
  withStudio(async (studio) => [
    ...(await summaryFigures(studio)),
    ...(await smallStageFigures(studio)),
    ...(await prizeFigures(studio)),
  ])) satisfies Measure;
