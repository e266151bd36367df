// What a first visit costs a phone: the download until the menu stands, and the work of the page's main thread.
import { serveBuiltGame, untilMenuStands } from '../../../browser/builtGame';
import { openPage, type Studio, withStudio } from '../../../browser/studio';
import { type Figure, type Measure, percentile } from '../../figure';
import { type Task, tasksAround } from '../../mainThread';

const PHONE = { width: 844, height: 390, touch: true } as const;
/** Only an app needs the title, and only another language the translator and its packs. */
const NOT_FOR_THIS_VISIT = /\/(AppBoot-|domTranslator-|i18n\/)/;
/**
 * Each cost is reported as its median over these visits, so one slow visit out of three does not
 * decide a figure.
 */
const VISITS = 3;
/**
 * The name of the last figure in scriptFigures says these 15 s in words, so the two change
 * together.
 */
const AFTER_MENU_MS = 15_000;
const SCRIPT_MS = { untilMenu: 1200, longestTask: 100 } as const;

async function downloadFigures(studio: Studio, url: string): Promise<Figure[]> {
  const visit = await openPage(studio, PHONE);
  await visit.page.goto(url);
  await untilMenuStands(visit);
  // Read once the menu stands, so the list holds what was loaded up to then, also after the load
  // event. The document's own entry is added, as the resources leave it out.
  const files = await visit.page.evaluate(() => {
    const loads = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    return (loads as PerformanceResourceTiming[]).map(({ name, transferSize }) => ({ name, transferSize }));
  });
  await visit.page.close();
  const bytes = files.reduce((sum, { transferSize }) => sum + transferSize, 0);
  const needless = files.filter(({ name }) => NOT_FOR_THIS_VISIT.test(name));
  return [
    { name: 'transferred until the menu stands', value: bytes / 1024, unit: 'KB', budget: 1200 },
    { name: 'files of the title or of other languages among it', value: needless.length, unit: '', budget: 0 },
  ];
}

/**
 * The leading 0 is the answer for an empty list, where Math.max alone would give -Infinity. Tasks
 * of 12 and 80 ms give 80.
 */
const longestOf = (tasks: readonly Task[]): number => Math.max(0, ...tasks.map(({ cpuMs }) => cpuMs));

/** Without drawing, and each time as a new player. */
export async function visitCosts(studio: Studio, url: string) {
  const visit = await openPage(studio, { ...PHONE, gpu: false });
  // The visit happens inside the callback, so that its tasks are recorded from the first request
  // on. The atMs of a task is relative to the mark: below 0 lies before the menu, from 0 on after
  // it.
  const tasks = await tasksAround('corvena:menu', studio, visit.page, async () => {
    await visit.page.goto(url);
    await untilMenuStands(visit);
    // Keeps the recording open after the menu stands; longestAfter has no other source than the
    // tasks of this wait.
    await visit.page.waitForTimeout(AFTER_MENU_MS);
  });
  await visit.page.close();
  const before = tasks.filter(({ atMs }) => atMs < 0);
  // The work until the menu is a sum, while the two others are single tasks: 40, 90 and 20 ms
  // before the mark give 150 in all and 90 as the longest.
  return {
    untilMenu: before.reduce((sum, { cpuMs }) => sum + cpuMs, 0),
    longest: longestOf(before),
    longestAfter: longestOf(tasks.filter(({ atMs }) => atMs >= 0)),
  };
}

async function scriptFigures(studio: Studio, url: string): Promise<Figure[]> {
  const visits: Awaited<ReturnType<typeof visitCosts>>[] = [];
  // One visit after the other, since visits side by side would compete for the processor and
  // lengthen each other's tasks.
  for (let visit = 0; visit < VISITS; visit++) visits.push(await visitCosts(studio, url));
  // Takes the median of each cost by itself, so the three figures may come from different visits.
  const figure = (name: string, cost: keyof (typeof visits)[number], budget: number): Figure => ({
    name,
    value: percentile(
      visits.map((visit) => visit[cost]),
      0.5,
    ),
    unit: 'ms',
    budget,
  });
  return [
    figure('main thread until the menu stands, undrawn', 'untilMenu', SCRIPT_MS.untilMenu),
    figure('its longest task until then', 'longest', SCRIPT_MS.longestTask),
    figure('its longest task in the next 15 s', 'longestAfter', SCRIPT_MS.longestTask),
  ];
}

export default (async () => {
  const site = await serveBuiltGame();
  const figures = await withStudio(async (studio) => [
    ...(await downloadFigures(studio, site.url)),
    ...(await scriptFigures(studio, site.url)),
  ]);
  // Only after withStudio has finished, because every visit loads from this site.
  site.close();
  return figures;
}) satisfies Measure;
