/** The coarse bodies behind the distant levels of detail: cutting them, fetching them ahead, and keeping them. */
import { LruMap } from '@/base/collections/LruMap';
import { bodyPartsOf, hasBody } from '@/cars/body/bodyCache';
import type { BodyParts } from '@/cars/body/bodyRecord';
import { buildBodyShell } from '@/cars/body/bodyShell';
import { fetchBody, fetchPrebakedBody } from '@/cars/body/storedBodies';
import { AS_IS } from '@/cars/build/asIsModels';
import type { CarTier } from '@/cars/build/builtCar';
import { cutPanels } from '@/cars/build/cutting/cutPanels';
import { type BodyPlan, bodyKey, planBody } from '@/cars/build/plan/bodyPlan';
import { bodyRegions } from '@/cars/build/plan/bodyRegions';
import { shellSpecOf } from '@/cars/build/plan/shellSpec';
import type { CarSpec } from '@/cars/catalogue/CarSpec';

const FAR_QUALITY = {
  slices: 16,
  ring: 0.25,
  detail: 40,
  light: 40,
  depth: 1,
  simplify: { maxErr: 0.02, normalW: 0.15 },
} as const;
const KEPT = { far: 16, prefetched: 4, mid: 16 } as const;

/** The full car's own lamps shine at every level. */
export const LIT_KEYS: ReadonlySet<string> = new Set(['head', 'headRing', 'tail']);

// Cars copy these parts as they merge, so none of them reaches the GPU and a cache can simply forget them.
const farParts = new LruMap<string, BodyParts>(KEPT.far);
const prefetchedFarParts = new LruMap<string, BodyParts>(KEPT.prefetched);
const midParts = new LruMap<string, BodyParts>(KEPT.mid);
const fetching = new Set<string>();

export function farKey(model: string, tier: CarTier): string {
  return `${bodyKey(model, tier)}#far`;
}

const midKey = (model: string) => bodyKey(model, 'low', 'micro');

/** A mid model is worth having only where the full car is dearest for the device, and not coarse already. */
function wantsMid({ spec, tier, density }: BodyPlan): boolean {
  return tier === 'low' && density === tier && !AS_IS.has(spec.id);
}

async function fetchInto(cache: LruMap<string, BodyParts>, key: string, load: typeof fetchBody): Promise<void> {
  if (fetching.has(key) || cache.get(key)) return;
  fetching.add(key);
  const parts = await load(key);
  fetching.delete(key);
  if (parts && !farParts.get(key)) cache.set(key, parts);
}

/** At the start of a build: what arrives before its end saves it the work. */
export function prefetchDistantParts(plan: BodyPlan): void {
  const { id } = plan.spec;
  if (!farShellPartsOf(id, plan.tier)) void fetchInto(prefetchedFarParts, farKey(id, plan.tier), fetchPrebakedBody);
  if (wantsMid(plan) && !hasBody(id, 'low', 'micro')) void fetchInto(midParts, midKey(id), fetchBody);
}

export function* cutFarShell(spec: CarSpec): Generator<void, BodyParts> {
  const plan = { ...planBody(spec, 'low'), quality: FAR_QUALITY };
  const shell = yield* buildBodyShell({ ...shellSpecOf(plan), extraSlices: [] });
  yield;
  const flatRegions = bodyRegions(plan, shell)
    .filter(({ key, pass }) => !pass && !LIT_KEYS.has(key))
    .map((region) => ({ ...region, relief: undefined }));
  yield;
  return yield* cutPanels(plan, shell, flatRegions);
}

export function farShellPartsOf(model: string, tier: CarTier): BodyParts | null {
  return farParts.get(farKey(model, tier)) ?? null;
}

export function* farShellParts({ spec, tier }: BodyPlan): Generator<void, BodyParts> {
  const key = farKey(spec.id, tier);
  const parts = farParts.get(key) ?? prefetchedFarParts.take(key) ?? (yield* cutFarShell(spec));
  farParts.set(key, parts);
  return parts;
}

/** The model's coarsest full body, if it is at hand. It is never cut for this purpose. */
export function midPartsOf(plan: BodyPlan): BodyParts | null {
  if (!wantsMid(plan)) return null;
  const key = midKey(plan.spec.id);
  const parts = midParts.get(key) ?? bodyPartsOf(plan.spec.id, 'low', 'micro');
  if (parts) midParts.set(key, parts);
  return parts;
}
