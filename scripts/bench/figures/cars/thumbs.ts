// What one thumbnail of a dressed car takes, and what a hundred of them leave behind on the GPU.
import type thumbCosts from '../../../../workbench/scenes/measures/thumbCosts';
import { openWorkbench, showScene, withStudio } from '../../../browser/studio';
import { type Measure, percentile } from '../../figure';

export default (() =>
  withStudio(async (studio) => {
    const bench = await openWorkbench(studio, { width: 320, height: 180 });
    type Report = Awaited<ReturnType<typeof thumbCosts.show>>;
    const { before, after, times } = await showScene<Report>(bench, 'thumbCosts');
    return [
      { name: 'one thumbnail from look to file, median', value: percentile(times, 0.5), unit: 'ms' },
      ...(['geometries', 'textures'] as const).map((kind) => ({
        name: `${kind} after a hundred more`,
        value: after[kind],
        unit: '',
        budget: before[kind],
      })),
    ];
  })) satisfies Measure;
