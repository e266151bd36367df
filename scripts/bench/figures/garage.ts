// What a tap in the garage takes, and what browsing its cars leaves behind on the GPU.
import type garageCosts from '../../../workbench/scenes/garageCosts';
import { openWorkbench, showScene, withStudio } from '../../browser/studio';
import { type Measure, percentile } from '../figure';

/** A round builds every body anew, and a round of all cars outlasts the studio's patience on a busy machine. */
const CARS = 8;

export default (() =>
  withStudio(async (studio) => {
    const bench = await openWorkbench(studio, { width: 320, height: 180, gpu: false });
    type Report = Awaited<ReturnType<typeof garageCosts.show>>;
    const { repaints, paints, bodiesBuilt, first, second } = await showScene<Report>(bench, 'garageCosts', {
      cars: CARS,
    });
    return [
      { name: 'renderGarage, median', value: percentile(repaints, 0.5), unit: 'ms' },
      { name: 'a change of paint, median', value: percentile(paints, 0.5), unit: 'ms' },
      { name: 'bodies built in steps to warmed neighbours', value: bodiesBuilt, unit: '', budget: 0 },
      ...(['geometries', 'textures'] as const).map((kind) => ({
        name: `${kind} after a second round of ${CARS} cars`,
        value: second[kind],
        unit: '',
        budget: first[kind],
      })),
    ];
  })) satisfies Measure;
