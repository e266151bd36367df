// The fullest HUD: what a pursuit's frame costs with it, and how often and how dearly its alerts are laid out.
import type { frameCosts } from '../../../../workbench/game/measures/measurements';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import { type Figure, type Measure, percentile } from '../../figure';
import { measure, type ReportOf, SCRIPT_MS } from './frame';

const FULL_HUD = { 'set.distCounter': 'true', 'set.hudStyle': 'simple', goal: 1, captions: 1 };
const RECHECK_S = 2.8;
const WATCHED_RECHECKS = 4;
const TIMED_PASSES = 100;

async function pursuitFigures(studio: Studio): Promise<Figure[]> {
  const { ms } = await measure<ReportOf<typeof frameCosts>>(studio, { what: 'frames', zone: 'city', ...FULL_HUD });
  const name = 'pursuit with counter, icons, goal and captions: script';
  return [
    { name: `${name}, median`, value: percentile(ms, 0.5), unit: 'ms', budget: SCRIPT_MS.median },
    { name: `${name}, 99 %`, value: percentile(ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
  ];
}

/** In the page. A pass marks the HUD while it measures. */
async function countPasses(ms: number): Promise<number> {
  let passes = 0;
  const observer = new MutationObserver(() => passes++);
  window.__avisos?.();
  observer.observe(document.body, { attributeFilter: ['data-measuring'], subtree: true });
  await new Promise((wake) => setTimeout(wake, ms));
  return passes;
}

/** In the page. */
function timePasses(count: number): number[] {
  return Array.from({ length: count }, () => {
    const start = performance.now();
    window.__avisos?.();
    return performance.now() - start;
  });
}

async function layoutFigures(studio: Studio): Promise<Figure[]> {
  const bench = await openWorkbench(studio, { width: 844, height: 390, touch: true, gpu: false });
  await showScene(bench, 'alerts', { moment: 'all' });
  const ms = await bench.page.evaluate(timePasses, TIMED_PASSES);
  // The toasts leave by themselves, and each one that does is a change.
  await bench.page.waitForSelector('.toast-item', { state: 'detached' });
  await bench.page.waitForTimeout(1000);
  const passes = await bench.page.evaluate(countPasses, (WATCHED_RECHECKS + 0.25) * RECHECK_S * 1000);
  return [
    { name: 'a layout of every alert at once, median', value: percentile(ms, 0.5), unit: 'ms' },
    { name: `layouts in ${RECHECK_S} s while nothing changes`, value: passes / WATCHED_RECHECKS, unit: '', budget: 1 },
  ];
}

export default (() =>
  withStudio(async (studio) => [
    ...(await pursuitFigures(studio)),
    ...(await layoutFigures(studio)),
  ])) satisfies Measure;
