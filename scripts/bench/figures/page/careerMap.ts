// What the career's map takes to build and to draw, and whether ten openings leave anything on the GPU.
import type careerMap from '../../../../workbench/scenes/screens/careerMap';
import { openWorkbench, showScene, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

/** One stretch of each kind of land. */
const REGIONS = ['aurora', 'litoranea', 'expressa', 'capital', 'serra', 'neve', 'terror', 'glitch'] as const;

/**
 * Shows the map once per region at the high tier and then at the low one, keeping the largest
 * counts, and afterwards opens it ten times for the build times and the leftovers. All of it
 * happens on one page, so the scenes are awaited one by one.
 */
type Report = Awaited<ReturnType<typeof careerMap.show>>;

export default (() =>
  withStudio(async (studio) => {
    const bench = await openWorkbench(studio, { width: 390, height: 844, gpu: false });
    const draws = async (tier: string): Promise<Figure[]> => {
      const reports: Report[] = [];
      for (const region of REGIONS)
        reports.push(await showScene<Report>(bench, 'careerMap', { region, tier, ahead: 1 }));
      // The maximum is taken for each kind alone, so the two may come from different regions: 90
      // calls in one and 50,000 triangles in another are reported side by side.
      const most = (kind: 'calls' | 'triangles') => Math.max(...reports.map((report) => report[kind]));
      return [
        { name: `draw calls at most, ${tier}`, value: most('calls'), unit: 'calls' },
        { name: `triangles at most, ${tier}`, value: most('triangles'), unit: '' },
      ];
    };
    const figures = [...(await draws('high')), ...(await draws('low'))];
    // This report brings its own baseline: the counts after the first opening are the budgets for
    // those after the last.
    const opened = await showScene<Report>(bench, 'careerMap', { at: 30, openings: 10 });
    return [
      { name: 'building the map', value: opened.buildMs, unit: 'ms' },
      { name: 'longest slice of the build', value: opened.longestSliceMs, unit: 'ms' },
      ...figures,
      { name: 'geometries after ten openings', value: opened.geometries, unit: '', budget: opened.firstGeometries },
      { name: 'textures after ten openings', value: opened.textures, unit: '', budget: opened.firstTextures },
    ];
  })) satisfies Measure;
