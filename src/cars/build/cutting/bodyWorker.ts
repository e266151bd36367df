/** Cuts bodies beside the page. A body that it cannot make light, or not make at all, is answered with null. */
import { runSync } from '@/base/loading/slicedJobs';
import { encodeBody } from '@/cars/body/bodyRecord';
import { buildBodyShell } from '@/cars/body/bodyShell';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { bodyRegions } from '@/cars/build/plan/bodyRegions';
import { shellSpecOf } from '@/cars/build/plan/shellSpec';
import { loadSimplifier, simplifierReady } from '@/cars/geometry/meshSimplifier';
import type { WorkerOrder } from './cutAside';
import { cutPanels } from './cutPanels';

/**
 * Loading comes first because the cut below runs straight through, with no pause in which the
 * simplifier could still arrive.
 */
async function cut({ spec, tier, density, simplifier }: WorkerOrder): Promise<ArrayBuffer | null> {
  await loadSimplifier(simplifier);
  if (!simplifierReady()) return null;
  const plan = planBody(spec, tier, density);
  // No page waits on this thread, so `runSync` drives the generators to their end without a break
  // between steps.
  const shell = runSync(buildBodyShell(shellSpecOf(plan)));
  return encodeBody(runSync(cutPanels(plan, shell, bodyRegions(plan, shell))), '', plan.key);
}

self.onmessage = async ({ data }: MessageEvent<WorkerOrder>) => {
  // Any error becomes a null answer, so the page need not wait for a time limit to learn that it
  // must cut the body itself.
  const record = await cut(data).catch(() => null);
  // The buffer is moved, not copied, and cannot be used here afterwards. Null cannot be moved,
  // hence the empty list.
  self.postMessage(record, { transfer: record ? [record] : [] });
};
