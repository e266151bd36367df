/**
 * How much of the purely decorative scenery this device builds: one level per category, following the quality
 * setting unless the player chose otherwise. A piece that is "off" is never built, not merely hidden.
 */
import { asRecord, isOneOf } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';

const CATEGORIES = ['arvores', 'predios', 'beira', 'relevo'] as const;
const LEVELS = ['full', 'less', 'off'] as const;

export type AmbienteCategory = (typeof CATEGORIES)[number];
export type AmbienteLevel = (typeof LEVELS)[number];
type Overrides = Partial<Record<AmbienteCategory, AmbienteLevel>>;

/** A builder that can leave out everything added between the two calls. */
interface AmbienteScopes {
  ambPush?(category: AmbienteCategory): void;
  ambPop?(): void;
}

const STORAGE_KEY = 'corvena.ambiente';
const LOW_TIER_LEVELS = { arvores: 'less', predios: 'less', beira: 'off', relevo: 'off' } as const;

let qualityTier = 'medium';
let loadedOverrides: Overrides | null = null;
const listeners = new Set<() => void>();

function loadOverrides(): Overrides {
  const stored = asRecord(readRecord(STORAGE_KEY).o);
  const found: Overrides = {};
  for (const category of CATEGORIES) {
    const level = stored[category];
    if (isOneOf(level, LEVELS)) found[category] = level;
  }
  return found;
}

function overrides(): Overrides {
  loadedOverrides ??= loadOverrides();
  return loadedOverrides;
}

const hasOverrides = () => Object.keys(overrides()).length > 0;

function saveOverrides(): void {
  if (hasOverrides()) writeJson(STORAGE_KEY, { o: overrides() });
  else removeKey(STORAGE_KEY);
}

function defaultLevel(category: AmbienteCategory): AmbienteLevel {
  return qualityTier === 'low' ? LOW_TIER_LEVELS[category] : 'full';
}

/** Runs a change, and tells the listeners only when some level really moved: they rebuild the road. */
function changeLevels(change: () => void): void {
  const before = ambienteSignature();
  change();
  if (ambienteSignature() === before) return;
  for (const listener of listeners) {
    try {
      listener();
    } catch (error) {
      console.warn('[ambiente]', error);
    }
  }
}

export function ambienteLevel(category: AmbienteCategory): AmbienteLevel {
  return overrides()[category] ?? defaultLevel(category);
}

/** One letter per category ("ffff", "lloo"). Chunk templates carry it in their keys. */
export function ambienteSignature(): string {
  return CATEGORIES.map((category) => ambienteLevel(category)[0]).join('');
}

export function ambienteCustom(): boolean {
  return CATEGORIES.some((category) => ambienteLevel(category) !== defaultLevel(category));
}

export function setAmbienteTier(tier: string): void {
  if (tier === qualityTier) return;
  changeLevels(() => {
    qualityTier = tier;
  });
}

export function setAmbienteLevel(category: AmbienteCategory, level: AmbienteLevel): void {
  if (!CATEGORIES.includes(category) || !LEVELS.includes(level)) return;
  changeLevels(() => {
    if (level === defaultLevel(category)) delete overrides()[category];
    else overrides()[category] = level;
    saveOverrides();
  });
}

export function resetAmbiente(): void {
  if (!hasOverrides()) return;
  changeLevels(() => {
    loadedOverrides = {};
    saveOverrides();
  });
}

export function subscribeAmbiente(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Whether the `counter`-th piece of a category is built: "less" keeps every other one. */
export function ambienteKeep(category: AmbienteCategory, counter: number): boolean {
  const level = ambienteLevel(category);
  return level === 'full' || (level === 'less' && counter % 2 === 0);
}

/** Builds one optional piece of scenery; the builder decides whether what `build` adds is kept. */
export function withAmbiente<T>(builder: AmbienteScopes, category: AmbienteCategory, build: () => T): T {
  builder.ambPush?.(category);
  try {
    return build();
  } finally {
    builder.ambPop?.();
  }
}
