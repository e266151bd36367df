// What ten visits to the editor of the player's doll leave behind: each has a GPU context of its own.
import { openWorkbench, showScene, withStudio } from '../../../browser/studio';
import type { Measure } from '../../figure';

const VISITS = 10;

export default (() =>
  withStudio(async (studio) => {
    const bench = await openWorkbench(studio, { width: 320, height: 180 });
    const { opened, alive } = await showScene<{ opened: number; alive: number }>(bench, 'doll', { visits: VISITS });
    return [
      { name: 'contexts opened', value: opened, unit: '' },
      { name: 'contexts left', value: alive, unit: '', budget: 0 },
    ];
  })) satisfies Measure;
