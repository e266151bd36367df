/** A performance kit that works for some days: the whole car drives at its stage. */
import { type CarPerf, PART_MAX_LEVEL, PERF_PARTS } from './carPerf';

/** No part gets worse by it. */
export function withKit(perf: CarPerf, stage: number): CarPerf {
  const least = Math.min(PART_MAX_LEVEL, Math.floor(stage));
  const raised = PERF_PARTS.map((part) => [part, Math.max(perf[part], least)]);
  return { ...perf, ...Object.fromEntries(raised) };
}
