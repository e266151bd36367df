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
const FALLBACK_GAP_MS = 30;

/** Undefined until the first job; null, for good, when there is no worker to be had. */
let worker: Worker | null | undefined;
let silenceTimer: ReturnType<typeof setTimeout> | undefined;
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
  if (inFlight.size === 1) watchForSilence();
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
  watchForSilence();
  if (!order) return;
  if (d) order.deliver(d);
  else renderHere(order);
}

function watchForSilence(): void {
  clearTimeout(silenceTimer);
  if (inFlight.size > 0) silenceTimer = setTimeout(giveUpWorker, SILENCE_LIMIT_MS);
}

function giveUpWorker(): void {
  clearTimeout(silenceTimer);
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
