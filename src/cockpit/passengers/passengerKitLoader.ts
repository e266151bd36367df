/** Fetches what seats people in cars, when the first of them is needed. */
import { LazyModule } from '@/base/loading/LazyModule';
import { settledWithin } from '@/render/warmup/timeLimit';

export type PassengerKit = typeof import('./passengerKit');

/** Callers ask in every frame, so a failed download must not be repeated at once. */
const RETRY_MS = 30_000;

const kit = new LazyModule(() => import('./passengerKit'));
let nextTry = 0;

/** Null until it has been downloaded, which the first call starts. */
export function loadPassengerKit(): PassengerKit | null {
  if (!kit.module && performance.now() >= nextTry) void download();
  return kit.module;
}

/** For whoever would rather wait a little than build the people in full view. Null when the download has failed. */
export async function passengerKitWithin(patienceMs: number): Promise<PassengerKit | null> {
  if (!kit.module) await settledWithin(kit.load(), patienceMs);
  return kit.module;
}

async function download(): Promise<void> {
  nextTry = Number.POSITIVE_INFINITY;
  await kit.load();
  if (kit.module) return;
  console.warn('passageiros: não carregou');
  nextTry = performance.now() + RETRY_MS;
}
