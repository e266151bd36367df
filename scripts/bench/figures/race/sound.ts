// Ten minutes of pursuit through the real audio graph: the cost of a frame's sound, and whether nodes pile up.
import type { SoundCost } from '../../../../workbench/scenes/measures/soundCost';
import { openWorkbench, showScene, withStudio } from '../../../browser/studio';
import type { Measure } from '../../figure';

export default (async () => {
  const { meanFrameMs, nodesByMinute } = await withStudio(async (studio) => {
    return showScene<SoundCost>(await openWorkbench(studio, { width: 160, height: 90 }), 'soundCost', { minutes: 10 });
  });
  const [early, late] = [Math.max(...nodesByMinute.slice(0, 3)), Math.max(...nodesByMinute.slice(-3))];
  return [
    { name: 'sound update', value: meanFrameMs, unit: 'ms/frame', budget: 0.3 },
    { name: 'live audio nodes, first minutes', value: early, unit: 'nodes' },
    // A leak of one node a lap would add more than this.
    { name: 'live audio nodes, last minutes', value: late, unit: 'nodes', budget: early + 20 },
  ];
}) satisfies Measure;
