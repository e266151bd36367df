// What a first visit downloads until the menu stands.
import { serveBuiltGame, untilMenuStands } from '../../browser/builtGame';
import { openPage, withStudio } from '../../browser/studio';
import type { Measure } from '../figure';

/**
 * Serves the built game, opens it on a touch screen of phone size and adds up what the browser's
 * own timing entries say was transferred. The sum is read inside the page, before the studio and
 * then the site are closed.
 */
export default (async () => {
  const site = await serveBuiltGame();
  const bytes = await withStudio(async (studio) => {
    const visit = await openPage(studio, { width: 844, height: 390, touch: true });
    await visit.page.goto(site.url);
    await untilMenuStands(visit);
    return visit.page.evaluate(() => {
      // The document itself is listed only under navigation, so both kinds are needed.
      const loads = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
      return (loads as PerformanceResourceTiming[]).reduce((sum, load) => sum + load.transferSize, 0);
    });
  });
  site.close();
  return [{ name: 'transferred until the menu stands', value: bytes / 1024, unit: 'KB', budget: 1500 }];
}) satisfies Measure;
