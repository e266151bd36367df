/**
 * Has samples rendered in a worker. Where there is none, or it fails or falls silent, the same jobs are rendered on the
 * main thread, one between every few frames; callers cannot tell the difference.
 */
import { type RenderJob, renderJob, type SynthAnswer, type SynthJob } from './renderJob';
import type { Samples } from './sampleTools';

interface Order {
  readonly job: RenderJob;
  readonly deliver: (samples: Samples) => void;
}

/** A worker that owes answers and gives none for this long is given up. */
const SILENCE_LIMIT_MS = 4000;
/** One that owes none ends: it would hold several MB, and the next takes a moment to start. */
const REST_AFTER_MS = 10_000;
const FALLBACK_GAP_MS = 30;

/** Undefined while there are no jobs; null, for good, when there is no worker to be had. */
let worker: Worker | null | undefined;
let workerTimer: ReturnType<typeof setTimeout> | undefined;
let lastId = 0;
const inFlight = new Map<number, Order>();
const fallbackQueue: Order[] = [];
let pumping = false;

/** `deliver` is called later and once; never, if the job cannot be rendered at all. */
export function synthJob(job: RenderJob, deliver: (samples: Samples) => void): void {
  if (worker === undefined) worker = startSynthWorker();
  if (!worker) {
    renderHere({ job, deliver });
    return;
  }
  inFlight.set(++lastId, { job, deliver });
  if (inFlight.size === 1) watchWorker();
  worker.postMessage({ id: lastId, job } satisfies SynthJob);
}

function startSynthWorker(): Worker | null {
  if (typeof Worker !== 'function') return null;
  try {
    const started = new Worker(new URL('./synthWorker.ts', import.meta.url), { type: 'module' });
    started.onmessage = ({ data }: MessageEvent<SynthAnswer>) => takeAnswer(data);
    started.onerror = giveUpWorker;
    return started;
  } catch {
    return null;
  }
}

function takeAnswer({ id, d }: SynthAnswer): void {
  const order = inFlight.get(id);
  inFlight.delete(id);
  watchWorker();
  if (!order) return;
  if (d) order.deliver(d);
  else renderHere(order);
}

function watchWorker(): void {
  clearTimeout(workerTimer);
  workerTimer = inFlight.size > 0 ? setTimeout(giveUpWorker, SILENCE_LIMIT_MS) : setTimeout(endWorker, REST_AFTER_MS);
}

function endWorker(): void {
  worker?.terminate();
  worker = undefined;
}

function giveUpWorker(): void {
  clearTimeout(workerTimer);
  worker?.terminate();
  worker = null;
  for (const order of inFlight.values()) renderHere(order);
  inFlight.clear();
}

function renderHere(order: Order): void {
  fallbackQueue.push(order);
  if (pumping) return;
  pumping = true;
  setTimeout(pump, 0);
}

function pump(): void {
  const order = fallbackQueue.shift();
  pumping = order !== undefined;
  if (!order) return;
  try {
    order.deliver(renderJob(order.job));
  } catch (error) {
    console.warn('[áudio] amostra não gerada', error);
  }
  setTimeout(pump, FALLBACK_GAP_MS);
}
