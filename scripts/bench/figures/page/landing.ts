// What the landing page downloads until its first screen stands, on a phone.
import { serveBuiltGame } from '../../../browser/builtGame';
import { openPage, withStudio } from '../../../browser/studio';
import type { Measure } from '../../figure';

/** The chunks of the game and of its 3D library. */
const GAME_CODE = /\/assets\/(game|three|main|index)-.*\.js$/;

export default (async () => {
  const site = await serveBuiltGame();
  const files = await withStudio(async (studio) => {
    const { page } = await openPage(studio, { width: 390, height: 844, touch: true, gpu: false });
    await page.goto(`${site.url}/en/`);
    return page.evaluate(() => {
      // The navigation entry is the HTML document itself, which the resource entries do not
      // contain, so it is put in front of them below and counted too.
      const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
      const loads = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      // Both times count from the start of the navigation. By default goto waits for the load
      // event, so loadEventStart is set by now. A request that begins later is left out.
      const first = loads.filter(({ startTime }) => startTime <= visit.loadEventStart);
      return [visit, ...first].map(({ name, transferSize }) => ({ name, transferSize }));
    });
  });
  site.close();
  // transferSize is what crosses the network, headers and compressed body; 307,200 bytes make the
  // 300 KB of the budget.
  const bytes = files.reduce((sum, { transferSize }) => sum + transferSize, 0);
  const ofGame = files.filter(({ name }) => GAME_CODE.test(name));
  return [
    { name: 'transferred for the first view', value: bytes / 1024, unit: 'KB', budget: 300 },
    { name: 'files of the game among it', value: ofGame.length, unit: '', budget: 0 },
  ];
}) satisfies Measure;
