/**
 * See-through copies of the materials that cars wear, one for each quarter of opacity. They are shared as their sources
 * are, and follow them.
 */
import type { Material } from 'three';
import { hasOwnHook, type LiveMaterial } from '@/render/batch/materialSignature';
import { fogFactorOf, setFogFactor } from '@/render/bend/worldBend';
import { materialMarks } from '@/render/marks';

/** A car is shown at so many quarters of its opacity; at all four it wears its own materials. */
export const OPAQUE = 4;

interface FadedCopy {
  readonly material: LiveMaterial;
  readonly source: LiveMaterial;
  readonly step: number;
  /** Seconds. */
  usedAt: number;
}

/** In seconds: how long a copy follows its source after it was last asked for, and how long it stays once there are many. */
const COPIES = { followFor: 1.5, many: 400, keepFor: 30 } as const;

const copies: FadedCopy[] = [];
const copiesOf = new WeakMap<Material, Map<number, FadedCopy>>();
const faded = new WeakSet<Material>();
/** A batch pays only for the step at which faded cars come to rest. */
let batchedStep: number = OPAQUE;

export function isFaded(material: Material): boolean {
  return faded.has(material);
}

/** The source at this opacity: one copy for everybody who asks for the two. */
export function fadeMaterial(source: Material, step: number, now: number): Material {
  const steps = copiesOf.get(source) ?? followSource(source);
  const copy = steps.get(step) ?? makeCopy(source, step);
  steps.set(step, copy);
  copy.usedAt = now;
  return copy.material;
}

function followSource(source: Material): Map<number, FadedCopy> {
  const steps = new Map<number, FadedCopy>();
  copiesOf.set(source, steps);
  source.addEventListener('dispose', () => {
    for (const copy of steps.values()) dropCopy(copy);
  });
  return steps;
}

function makeCopy(source: Material, step: number): FadedCopy {
  const material = source.clone();
  if (hasOwnHook(source)) {
    material.onBeforeCompile = source.onBeforeCompile;
    material.customProgramCacheKey = source.customProgramCacheKey;
  }
  material.transparent = true;
  material.depthWrite = false;
  material.forceSinglePass = true;
  materialMarks(material).batchRelease = true;
  const copy = { material, source, step, usedAt: 0 };
  chooseBatching(copy);
  followLook(copy);
  copies.push(copy);
  faded.add(material);
  return copy;
}

function dropCopy(copy: FadedCopy): void {
  copiesOf.get(copy.source)?.delete(copy.step);
  copies.splice(copies.indexOf(copy), 1);
  copy.material.dispose();
}

function chooseBatching({ material, source, step }: FadedCopy): void {
  materialMarks(material).noBatch = step !== batchedStep || materialMarks(source).noBatch;
}

function followLook({ material, source, step }: FadedCopy): void {
  material.opacity = ((source.opacity ?? 1) * step) / OPAQUE;
  material.visible = source.visible;
  if (source.color) material.color?.copy(source.color);
  setFogFactor(material, fogFactorOf(source));
}

export function setBatchedFadeStep(step: number): void {
  if (step === batchedStep) return;
  batchedStep = step;
  copies.forEach(chooseBatching);
}

/** Once a frame while any car is faded. With `prune`, a crowd of copies loses those that nobody wears any more. */
export function syncFadedMaterials(now: number, prune: boolean): void {
  const pruning = prune && copies.length > COPIES.many;
  for (let i = copies.length - 1; i >= 0; i--) {
    const idle = now - copies[i].usedAt;
    if (idle < COPIES.followFor) followLook(copies[i]);
    else if (pruning && idle > COPIES.keepFor) dropCopy(copies[i]);
  }
}

/** When the last car has gone. */
export function releaseFadedMaterials(): void {
  while (copies.length > 0) dropCopy(copies[copies.length - 1]);
}
