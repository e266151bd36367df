/**
 * Keeps the factory kits out of the first download, since most looks use none. Until their module has arrived, every
 * `unica` slot is built as stock.
 */
import { LazyModule } from '@/base/loading/LazyModule';
import type { ResolvedLook } from '@/cars/kits/uniqueParts';
import type { CarLook } from '@/cars/look/carLook';
import { UNICA, UNICA_SLOTS } from '@/cars/parts/partSlots';
import type { BuildContext } from './buildContext';

const FAILURES_KEPT = 20;

/** The newest parts whose recipe threw, as "model:slot". */
export const uniqueFailures: string[] = [];

const kits = new LazyModule(() => import('@/cars/kits/uniqueParts'));

export function loadUniqueParts(): Promise<void> {
  return kits.load();
}

export function uniquePartsLoaded(): boolean {
  return kits.module !== null;
}

export function whenUniquePartsLoaded(callback: () => void): void {
  kits.whenLoaded(callback);
}

function usesUniqueParts(look: CarLook): boolean {
  return UNICA_SLOTS.some((slot) => look[slot] === UNICA);
}

/** Whether a car built now would come out without the factory parts that it wears. */
export function lacksUniqueParts(look: CarLook): boolean {
  return !uniquePartsLoaded() && usesUniqueParts(look);
}

/** To wait for before a build: loads the kits if this look needs them, and answers whether it can be built whole. */
export async function loadUniquePartsFor(look: CarLook): Promise<boolean> {
  if (lacksUniqueParts(look)) await loadUniqueParts();
  return !lacksUniqueParts(look);
}

/** The look as the fittings must see it, and the factory parts to add to them. */
export function resolveUniqueLook(asked: CarLook): ResolvedLook {
  if (!lacksUniqueParts(asked)) return kits.module?.uniqueLook(asked) ?? { look: asked, state: null };
  const look = { ...asked };
  for (const slot of UNICA_SLOTS) if (look[slot] === UNICA) look[slot] = 'stock';
  return { look, state: null };
}

function noteFailure(part: string): void {
  if (uniqueFailures.push(part) > FAILURES_KEPT) uniqueFailures.shift();
}

export function* buildUniquePartsIfLoaded(build: BuildContext): Generator<void, void> {
  if (kits.module && build.unique)
    build.uniquePipes = yield* kits.module.buildUniqueParts(build, build.unique, noteFailure);
}
