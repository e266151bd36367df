/** The dear half of a build, done once per model and quality: loft the shell, cut it into panels, and probe it. */
import type { BufferGeometry, Material } from 'three';
import { type BodyEntry, keepBody, lookupBody, takePreloadedBody } from '@/cars/body/bodyCache';
import type { BodyParts } from '@/cars/body/bodyRecord';
import { type BodyShell, buildBodyShell } from '@/cars/body/bodyShell';
import { type RegionSpec, splitByFields } from '@/cars/body/panelSplitter';
import { compactShell, dropSlivers, dropUnderside } from '@/cars/body/partCleanup';
import { slattedOpenings } from '@/cars/body/regions/faceOpenings';
import { storeBody } from '@/cars/body/storedBodies';
import { addMesh, type BodyPlan, type BuildContext } from '@/cars/build/buildContext';
import { bodyRegions } from '@/cars/build/plan/bodyRegions';
import { shellSpecOf } from '@/cars/build/plan/shellSpec';
import { compactGeometry } from '@/cars/geometry/compactGeometry';
import {
  type SimplifyOptions,
  simplifierFailed,
  simplifierReady,
  simplifyGeometry,
} from '@/cars/geometry/meshSimplifier';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';

/** Cleans, welds and simplifies freshly cut panels. Those with nothing left are dropped. */
export function* lightenParts(raw: BodyParts, simplify: SimplifyOptions): Generator<void, BodyParts> {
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

export function regionMaterials(regions: readonly RegionSpec[]): Map<string, Material> {
  return new Map(regions.flatMap(({ key, mat, pass }) => (mat && !pass ? [[key, mat] as const] : [])));
}

function* cutPanels(plan: BodyPlan, shell: BodyShell, regions: readonly RegionSpec[]): Generator<void, BodyParts> {
  const cut = yield* splitByFields(shell.geometry, regions, 'body', plan.quality.depth);
  // While the simplifier is still on its way the body comes out heavy, and the device must not keep it like that.
  const isFinal = simplifierReady() || simplifierFailed();
  const parts = yield* lightenParts(cut, plan.quality.simplify);
  if (isFinal) storeBody(plan.key, parts);
  return parts;
}

function* buildBody(plan: BodyPlan): Generator<void, BodyEntry> {
  const shell = yield* buildBodyShell(shellSpecOf(plan));
  const regions = bodyRegions(plan, shell);
  yield;
  const parts = takePreloadedBody(plan.key) ?? (yield* cutPanels(plan, shell, regions));
  yield;
  shell.geometry.deleteAttribute('normal');
  yield* compactShell(shell);
  yield;
  return {
    shell,
    parts: new Map(parts),
    materials: regionMaterials(regions),
    slats: slattedOpenings(plan.spec, plan.tier === 'low'),
    probeZ: yield* SurfaceProbeGrid.build(shell.geometry, 'z'),
    probeY: yield* SurfaceProbeGrid.build(shell.geometry, 'y'),
    surfaceMemo: new Map(),
  };
}

/** The cached body, or a new one. It is stored only when whole, so a cancelled build leaves nothing behind. */
export function* bodyPanelSteps(plan: BodyPlan): Generator<void, BodyEntry> {
  const entry = lookupBody(plan.key) ?? (yield* buildBody(plan));
  keepBody(plan.key, entry);
  return entry;
}

/** Dresses the panels and hangs them on the car, each named `shell:` and its key. */
export function addPanels(build: BuildContext): void {
  const { entry, finishes } = build;
  const materials = new Map<string, Material>([...entry.materials, ...Object.entries(finishes)]);
  for (const [key, geometry] of build.parts) {
    const panel = addMesh(build, geometry, materials.get(key) ?? finishes.body);
    panel.name = `shell:${key}`;
    if (key === 'head' || key === 'headRing') build.headLights.push(panel);
    if (key === 'tail') build.tailLights.push(panel);
  }
}
