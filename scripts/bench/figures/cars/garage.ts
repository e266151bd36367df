// What a tap in the garage takes, and what browsing its cars leaves behind on the GPU.
import type garageCosts from '../../../../workbench/scenes/measures/garageCosts';
import type garageRound from '../../../../workbench/scenes/measures/garageRound';
import { openWorkbench, showScene, withStudio } from '../../../browser/studio';
import { type Measure, percentile } from '../../figure';

type Costs = Awaited<ReturnType<typeof garageCosts.show>>;
type Round = Awaited<ReturnType<typeof garageRound.show>>;

export default (() =>
  withStudio(async (studio) => {
    const bench = await openWorkbench(studio, { width: 320, height: 180, gpu: false });
    const { repaints, paints, warmAfterMs, bodiesBuilt } = await showScene<Costs>(bench, 'garageCosts');
    // A round builds every body anew, and those of this tier are the quickest.
    const round = () => showScene<Round>(bench, 'garageRound', { tier: 'low' });
    const [first, second] = [await round(), await round()];
    return [
      { name: 'renderGarage, median', value: percentile(repaints, 0.5), unit: 'ms' },
      { name: 'a change of paint, median', value: percentile(paints, 0.5), unit: 'ms' },
      { name: 'until the next car is warm, longest', value: Math.max(...warmAfterMs), unit: 'ms' },
      { name: 'bodies built in steps to warmed neighbours', value: bodiesBuilt, unit: '', budget: 0 },
      ...(['geometries', 'textures'] as const).map((kind) => ({
        name: `${kind} after a second round of all ${second.cars} cars`,
        value: second[kind],
        unit: '',
        budget: first[kind],
      })),
    ];
  })) satisfies Measure;
