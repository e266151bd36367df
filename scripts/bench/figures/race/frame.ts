// A frame of the real game in the city, with traffic and a pursuit. The pixels are not filled in: a software GPU would
// only take the processor from the script that is being timed.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type {
  botRunCosts,
  frameCosts,
  resourcesOverRuns,
  shaderTour,
} from '../../../../workbench/game/measures/measurements';
import { bundleSite } from '../../../browser/bundledSite';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import { type Figure, type Measure, percentile } from '../../figure';

export type ReportOf<Measurement extends (...args: never[]) => unknown> = Awaited<ReturnType<Measurement>>;

const SCREEN = { width: 1280, height: 720 };
const SCENE = { seed: 3, pursuit: 1, raster: 0, parallel: 1 };
export const FRAME_BUDGETS = {
  medium: { calls: 150, triangles: 300_000 },
  low: { calls: 90, triangles: 150_000 },
} as const;
export const SCRIPT_MS = { median: 2, worst: 6 } as const;
/** A page's clock counts in these steps. */
const CLOCK_TICK_MS = 0.1;
const ALLOCATED_KB = 49;
/** Long enough for the menu's warm-ups, which would otherwise count as growth. */
const MENU_S = 20;

export async function measure<Report>(
  studio: Studio,
  params: Record<string, string | number>,
  locale?: string,
): Promise<Report> {
  const bench = await openWorkbench(studio, { ...SCREEN, locale });
  const report = await showScene<Report>(bench, 'measure', { ...SCENE, ...params });
  await bench.page.close();
  return report;
}

/** Finer than the clock: where the median lies within its tick follows from how many frames share that tick. */
function medianTime(ms: readonly number[]): number {
  const tick = percentile(ms, 0.5);
  const before = ms.filter((time) => time < tick - CLOCK_TICK_MS / 2).length;
  const within = ms.filter((time) => Math.abs(time - tick) < CLOCK_TICK_MS / 2).length;
  return tick + CLOCK_TICK_MS * ((ms.length / 2 - before) / within - 0.5);
}

export function allocatedFigure(tier: string, bytes: readonly number[]): Figure {
  // The heap shrinks in a frame in which it was collected.
  const grown = bytes.filter((growth) => growth >= 0);
  return {
    name: `${tier}: allocated a frame, median`,
    value: percentile(grown, 0.5) / 1024,
    unit: 'KB',
    budget: ALLOCATED_KB,
  };
}

async function costFigures(studio: Studio, tier: keyof typeof FRAME_BUDGETS): Promise<Figure[]> {
  const costs = await measure<ReportOf<typeof frameCosts>>(studio, { what: 'frames', tier, zone: 'city' });
  const { calls, triangles } = FRAME_BUDGETS[tier];
  return [
    { name: `${tier}: draw calls, at most`, value: Math.max(...costs.calls), unit: '', budget: calls },
    { name: `${tier}: triangles, at most`, value: Math.max(...costs.triangles), unit: '', budget: triangles },
    { name: `${tier}: script, median`, value: medianTime(costs.ms), unit: 'ms', budget: SCRIPT_MS.median },
    { name: `${tier}: script, 99 %`, value: percentile(costs.ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
    allocatedFigure(tier, costs.bytes),
  ];
}

/** In a browser such as Firefox, where a call draws one range. */
async function singleDrawFigure(studio: Studio): Promise<Figure> {
  const params = { what: 'frames', tier: 'medium', zone: 'city', multidraw: 0 };
  const { calls } = await measure<ReportOf<typeof frameCosts>>(studio, params);
  const name = 'medium, without multi-draw: draw calls, at most';
  return { name, value: Math.max(...calls), unit: '', budget: FRAME_BUDGETS.medium.calls };
}

/** A minute as it comes, from the start line on: new road, new cars and all. */
async function botFigures(studio: Studio, locale: string): Promise<Figure[]> {
  const { ms, lang } = await measure<ReportOf<typeof botRunCosts>>(studio, { what: 'bot' }, locale);
  const minute = `the bot's minute in ${lang}`;
  return [
    { name: `${minute}: script, median`, value: medianTime(ms), unit: 'ms', budget: SCRIPT_MS.median },
    { name: `${minute}: script, 99 %`, value: percentile(ms, 0.99), unit: 'ms', budget: SCRIPT_MS.worst },
  ];
}

async function shaderFigure(studio: Studio, what: 'shaders' | 'filmShaders', name: string): Promise<Figure> {
  const { late } = await measure<ReportOf<typeof shaderTour>>(studio, { what });
  for (const program of late) console.error(`Compiled late: ${program}`);
  return { name, value: late.length, unit: '', budget: 0 };
}

async function resourceFigures(studio: Studio): Promise<Figure[]> {
  const params = { what: 'resources', menu: MENU_S };
  const { before, after } = await measure<ReportOf<typeof resourcesOverRuns>>(studio, params);
  return (['geometries', 'textures', 'programs'] as const).map((kind) => ({
    name: `${kind} after ten more runs`,
    value: after[kind],
    unit: '',
    budget: before[kind],
  }));
}

async function measureIn(siteFolder: string): Promise<Figure[]> {
  const work = async (studio: Studio) => [
    ...(await costFigures(studio, 'medium')),
    ...(await costFigures(studio, 'low')),
    await singleDrawFigure(studio),
    ...(await botFigures(studio, 'pt-BR')),
    ...(await botFigures(studio, 'en')),
    await shaderFigure(studio, 'shaders', 'programs compiled after the countdown'),
    await shaderFigure(studio, 'filmShaders', 'programs compiled in the first run'),
    ...(await resourceFigures(studio)),
  ];
  return withStudio(work, undefined, siteFolder);
}

/** In the code that players get: the minifier, too, can make a frame slower or leave garbage behind. */
export default (async () => {
  const siteFolder = mkdtempSync(join(tmpdir(), 'corvena-bench-'));
  try {
    await bundleSite(siteFolder, true);
    return await measureIn(siteFolder);
  } finally {
    rmSync(siteFolder, { recursive: true });
  }
}) satisfies Measure;
