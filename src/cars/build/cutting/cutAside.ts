/**
 * Has bodies cut in a worker, one at a time and the one asked for last first, but before all others the one that the
 * player waits for. Where there is no worker to be had, or no second core for it, the answer is null, and the page cuts
 * the body itself.
 */
import { type PatientWorker, patientWorker } from '@/base/loading/patientWorker';
import type { CarTier } from '@/cars/build/builtCar';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { simplifierFile } from '@/cars/geometry/meshSimplifier';
import { deviceNavigator } from '@/shell/device';

export interface BodyOrder {
  /** Names the body in the caches. */
  readonly key: string;
  readonly spec: CarSpec;
  readonly tier: CarTier;
  readonly density?: CarTier;
}

export interface WorkerOrder extends BodyOrder {
  /** The file in which the page has it already. */
  readonly simplifier?: string;
}

/** A slow phone needs less than half of it. */
const SILENCE_LIMIT_MS = 10_000;

/** Silent once, a worker may have been out of luck. After the second time they are given up for good. */
const MOST_SILENCES = 2;

let silences = 0;
/** Of the cut under way: whether anybody still wants it. */
let underWay: (() => boolean) | null = null;
const turns: { key: string; begin(): void }[] = [];
/** The body that the player waits for, or has waited for last. */
let awaited = '';
/** Ends the cut under way, which then waits for another turn. */
let interrupt = (): void => {};

function hasWorkers(): boolean {
  return silences < MOST_SILENCES && typeof Worker === 'function' && deviceNavigator().hardwareConcurrency !== 1;
}

const awaitedTurn = (): number => turns.findIndex(({ key }) => key === awaited);

/** Now or as soon as it is asked for, this body is cut before any other. */
export function cutFirst(key: string): void {
  awaited = key;
  if (awaitedTurn() >= 0) interrupt();
}

function nextTurn(key: string): Promise<void> {
  return new Promise((begin) => {
    turns.push({ key, begin });
    if (key === awaited || !underWay?.()) interrupt();
  });
}

/** The body as a record. One that is not wanted any more when its turn comes is not cut. */
export async function cutAside(order: BodyOrder, isWanted = () => true): Promise<ArrayBuffer | null> {
  if (underWay) await nextTurn(order.key);
  underWay = isWanted;
  const record = isWanted() && hasWorkers() ? await cutInWorker(order).catch(() => null) : null;
  // Where nobody waits for any of them the index is -1, which takes the last.
  const [next] = turns.splice(awaitedTurn(), 1);
  if (next) next.begin();
  else underWay = null;
  return record === undefined ? cutAside(order, isWanted) : record;
}

/** Each body has a worker of its own, so that an idle game keeps none in memory. Undefined when it was interrupted. */
function cutInWorker(order: BodyOrder): Promise<ArrayBuffer | null | undefined> {
  return new Promise((resolve) => {
    const settle = (record?: ArrayBuffer | null): void => {
      clearTimeout(limit);
      worker.end();
      resolve(record);
    };
    const start = () => new Worker(new URL('./bodyWorker.ts', import.meta.url), { type: 'module' });
    const worker: PatientWorker<WorkerOrder> = patientWorker(start, settle);
    const limit = setTimeout(() => {
      silences++;
      settle(null);
    }, SILENCE_LIMIT_MS);
    interrupt = () => settle();
    worker.send({ ...order, simplifier: simplifierFile() });
  });
}
