/** Cuts a shell into the panels of a body and makes them light. It needs no page and no materials: a worker does it too. */
import type { BufferGeometry } from 'three';
import type { BodyParts } from '@/cars/body/bodyRecord';
import type { BodyShell } from '@/cars/body/bodyShell';
import { type RegionSpec, splitByFields } from '@/cars/body/panelSplitter';
import { dropSlivers, dropUnderside } from '@/cars/body/partCleanup';
import type { BodyPlan } from '@/cars/build/plan/bodyPlan';
import { compactGeometry } from '@/cars/geometry/compactGeometry';
import { type SimplifyOptions, simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { creaseNormals } from '@/cars/geometry/shapes/creaseNormals';

/** Cleans, welds and simplifies freshly cut panels. Those with nothing left are dropped. */
function* lightenParts(raw: BodyParts, simplify: SimplifyOptions): Generator<void, BodyParts> {
  const parts = new Map<string, BufferGeometry>();
  for (const [key, soup] of raw) {
    yield;
    const sound = dropSlivers(soup);
    yield;
    const visible = dropUnderside(sound);
    yield;
    const compact = yield* compactGeometry(visible);
    if (!compact) continue;
    yield;
    parts.set(key, simplifyGeometry(compact, simplify));
  }
  return parts;
}

export function* cutPanels(
  { quality }: BodyPlan,
  shell: BodyShell,
  regions: readonly RegionSpec[],
): Generator<void, BodyParts> {
  const skin = yield* creaseNormals(shell.geometry, shell.creaseAngle);
  yield;
  const cut = yield* splitByFields(skin, regions, 'body', quality.depth);
  return yield* lightenParts(cut, quality.simplify);
}
