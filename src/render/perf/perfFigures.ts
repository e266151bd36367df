/** The monitor's counts as the rounded figures that the report and the panel show. */
import { roundTo } from '@/base/maths';
import type { Statistic } from './frameStatistics';
import { heapMiB } from './gpuDiary';
import type { Minute, PerfMonitor, PerfSession, PerfSource, Stretch } from './PerfMonitor';

/**
 * Stands in a report where a browser gives no figure, so that it is not mistaken for a measured 0.
 */
export const UNAVAILABLE = 'indisponível';

export type MinuteReport = ReturnType<typeof minuteReport>;

/** Null for what is not a number. */
export function tenths(value: number): number | null {
  // NaN comes from empty statistics and infinity from a division by zero; neither is a figure to
  // show.
  return Number.isFinite(value) ? roundTo(value, 1) : null;
}

export function heapMB(): number | typeof UNAVAILABLE {
  // An unknown heap goes through NaN and null to the word for unavailable, so one path serves both
  // cases.
  return tenths(heapMiB() ?? Number.NaN) ?? UNAVAILABLE;
}

function spread(times: Statistic) {
  return { p50: tenths(times.quantile(0.5)), p95: tenths(times.quantile(0.95)), p99: tenths(times.quantile(0.99)) };
}

/**
 * The rate comes from the mean interval, not from a mean of rates: 20 ms gives 50 fps. GPU times
 * get their own check because they can be missing while frames are counted.
 */
function timeFigures({ iv, cpu, render, gpu }: Record<'iv' | 'cpu' | 'render' | 'gpu', Statistic>) {
  const { p50, p95 } = spread(render);
  return {
    frames: iv.count,
    fps: tenths(1000 / iv.mean()),
    intervalMs: spread(iv),
    cpuMs: spread(cpu),
    renderCpuMs: { p50, p95 },
    gpuMs: gpu.count > 0 ? spread(gpu) : UNAVAILABLE,
  } as const;
}

/**
 * Times cover the recent samples, but the draw calls and triangles are whatever `frameInfo` says
 * at the moment of asking. A quantile of 1 is the longest interval.
 */
export function recentFigures({ session: { recent }, source }: PerfMonitor) {
  const times = timeFigures(recent);
  const { calls, triangles } = source.frameInfo();
  const intervalMs = { ...times.intervalMs, max: tenths(recent.iv.quantile(1)) };
  return { ...times, intervalMs, drawCalls: calls, triangles };
}

/**
 * 1000 frames in 20,000 ms are 50 fps, and 25 of them over 25 ms are 2.5 percent. A stretch
 * without frames divides 0 by 0 and gets null.
 */
export function stretchFigures({ frames, sumMs, over25, over50, maxMs, programsAdded }: Stretch) {
  const fps = tenths((1000 * frames) / sumMs);
  return { frames, fps, over25Pct: tenths((100 * over25) / frames), over50, maxMs: tenths(maxMs), programsAdded };
}

/**
 * Hitches are counted by state only, so the totals are summed here. One of 120 ms is in both
 * counts, one of 60 ms only in `over50`.
 */
export function hitchTotals({ hitchesByState }: PerfSession) {
  const total = (key: 'over50' | 'over100') => [...hitchesByState.values()].reduce((sum, of) => sum + of[key], 0);
  return { over50: total('over50'), over100: total('over100') };
}

/**
 * Turns the maps into plain objects, which JSON can hold, and copies the counters, so later frames
 * do not change a finished report. `seconds` runs on the clock since the start and therefore
 * includes pauses that the frame times leave out.
 */
export function sessionFigures(session: PerfSession) {
  return {
    seconds: Math.round((performance.now() - session.startedAt) / 1000),
    ...timeFigures(session.total),
    hitches: hitchTotals(session),
    hitchesByState: Object.fromEntries([...session.hitchesByState].map(([state, hitches]) => [state, { ...hitches }])),
    programsAdded: Object.fromEntries(session.programsByState),
    byTrecho: Object.fromEntries([...session.stretches].map(([name, stretch]) => [name, stretchFigures(stretch)])),
  };
}

/**
 * The times and counts are the minute's own, but the state, the km, the heap and the render
 * figures are read when this is called, so call it as the minute ends.
 */
export function minuteReport(min: number, minute: Minute, source: PerfSource) {
  const { state, km, caches } = source.extra();
  const { pixelRatio, programs, geometries, textures } = source.render();
  const { fps, intervalMs, cpuMs, gpuMs } = timeFigures(minute.times);
  // Divides by the number of CPU samples, since a frame can have one without having an interval.
  // 4000 calls in 100 frames give 40; the 1 keeps an empty minute from dividing by 0.
  const perFrame = (sum: number): number => Math.round(sum / Math.max(1, minute.times.cpu.count));
  return {
    min,
    state,
    km,
    fps,
    iv50: intervalMs.p50,
    iv95: intervalMs.p95,
    iv99: intervalMs.p99,
    hitch50: minute.hitches.over50,
    hitch100: minute.hitches.over100,
    programsAdded: minute.programsAdded,
    cpu50: cpuMs.p50,
    cpu95: cpuMs.p95,
    gpu50: gpuMs === UNAVAILABLE ? gpuMs : gpuMs.p50,
    gpu95: gpuMs === UNAVAILABLE ? gpuMs : gpuMs.p95,
    calls: perFrame(minute.calls),
    tris: perFrame(minute.triangles),
    heapMB: heapMB(),
    pixelRatio,
    programs,
    geometries,
    textures,
    caches,
  };
}
