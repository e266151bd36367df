// What a first visit downloads until the menu stands.
import { serveBuiltGame, untilMenuStands } from '../../../browser/builtGame';
import { openPage, withStudio } from '../../../browser/studio';
import type { Measure } from '../../figure';

/** Only an app needs the title, and only another language the translator and its packs. */
const NOT_FOR_THIS_VISIT = /\/(AppBoot-|domTranslator-|i18n\/)/;

export default (async () => {
  const site = await serveBuiltGame();
  const files = await withStudio(async (studio) => {
    const visit = await openPage(studio, { width: 844, height: 390, touch: true });
    await visit.page.goto(site.url);
    await untilMenuStands(visit);
    return visit.page.evaluate(() => {
      const loads = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
      return (loads as PerformanceResourceTiming[]).map(({ name, transferSize }) => ({ name, transferSize }));
    });
  });
  site.close();
  const bytes = files.reduce((sum, { transferSize }) => sum + transferSize, 0);
  const needless = files.filter(({ name }) => NOT_FOR_THIS_VISIT.test(name));
  return [
    { name: 'transferred until the menu stands', value: bytes / 1024, unit: 'KB', budget: 1200 },
    { name: 'files of the title or of other languages among it', value: needless.length, unit: '', budget: 0 },
  ];
}) satisfies Measure;
