/**
 * Has bodies cut in a worker, one at a time and the one asked for last first: who browses waits for no car that they
 * have passed. Where there is no worker to be had, or no second core for it, the answer is null, and the page cuts the
 * body itself.
 */
import type { CarTier } from '@/cars/build/builtCar';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { deviceNavigator } from '@/shell/device';

export interface BodyOrder {
  readonly spec: CarSpec;
  readonly tier: CarTier;
  readonly density?: CarTier;
}

/** A slow phone needs less than half of it. */
const SILENCE_LIMIT_MS = 10_000;

/** Broken or silent once, workers are given up for good. */
let failed = false;
let busy = false;
const turns: (() => void)[] = [];

function hasWorkers(): boolean {
  return !failed && typeof Worker === 'function' && deviceNavigator().hardwareConcurrency !== 1;
}

/** The body as a record. */
export async function cutAside(order: BodyOrder): Promise<ArrayBuffer | null> {
  if (busy) await new Promise<void>((turn) => turns.push(turn));
  busy = true;
  const record = hasWorkers() ? await cutInWorker(order).catch(() => null) : null;
  const next = turns.pop();
  if (next) next();
  else busy = false;
  return record;
}

/** Each body has a worker of its own, so that an idle game keeps none in memory. */
function cutInWorker(order: BodyOrder): Promise<ArrayBuffer | null> {
  return new Promise((resolve) => {
    const worker = new Worker(new URL('./bodyWorker.ts', import.meta.url), { type: 'module' });
    const settle = (record: ArrayBuffer | null): void => {
      clearTimeout(limit);
      worker.terminate();
      resolve(record);
    };
    const giveUp = (): void => {
      failed = true;
      settle(null);
    };
    const limit = setTimeout(giveUp, SILENCE_LIMIT_MS);
    worker.onmessage = ({ data }: MessageEvent<ArrayBuffer | null>) => settle(data);
    worker.onerror = giveUp;
    worker.postMessage(order);
  });
}
