/**
 * Has samples rendered in a worker. Where there is none, or it fails or falls silent, the same jobs are rendered on the
 * main thread, one between every few frames; callers cannot tell the difference.
 */
import { type PatientWorker, patientWorker } from '@/base/loading/patientWorker';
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

/** One that was given up may only have been slow to download, and the next jobs get another. */
let worker: PatientWorker<SynthJob> | null = null;
let workerTimer: ReturnType<typeof setTimeout> | undefined;
let lastId = 0;
const inFlight = new Map<number, Order>();
const fallbackQueue: Order[] = [];
let pumping = false;

/** `deliver` is called later and once; never, if the job cannot be rendered at all. */
export function synthJob(job: RenderJob, deliver: (samples: Samples) => void): void {
  worker ??= startSynthWorker();
  if (!worker) {
    renderHere({ job, deliver });
    return;
  }
  inFlight.set(++lastId, { job, deliver });
  if (inFlight.size === 1) watchWorker();
  worker.send({ id: lastId, job });
}

function startSynthWorker(): PatientWorker<SynthJob> | null {
  if (typeof Worker !== 'function') return null;
  try {
    const start = () => new Worker(new URL('./synthWorker.ts', import.meta.url), { type: 'module' });
    return patientWorker(start, (answer: SynthAnswer | null) => (answer ? takeAnswer(answer) : giveUpWorker()));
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
  clearTimeout(workerTimer);
  worker?.end();
  worker = null;
}

function giveUpWorker(): void {
  endWorker();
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
