/** The dear half of a build, done once per model and quality: loft the shell, cut it into panels, and probe it. */
import type { BufferGeometry, Material } from 'three';
import { type BodyEntry, keepBody, lookupBody } from '@/cars/body/bodyCache';
import { buildBodyShell } from '@/cars/body/bodyShell';
import { type RegionSpec, splitByFields } from '@/cars/body/panelSplitter';
import { compactShell, dropSlivers, dropUnderside } from '@/cars/body/partCleanup';
import { slattedOpenings } from '@/cars/body/regions/faceOpenings';
import { compactGeometry } from '@/cars/geometry/compactGeometry';
import { simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { bodyRegions } from './bodyRegions';
import { addMesh, type BodyPlan, type BuildContext } from './buildContext';
import { shellSpecOf } from './shellSpec';

function* lightenParts(plan: BodyPlan, raw: Map<string, BufferGeometry>): Generator<void, Map<string, BufferGeometry>> {
  const parts = new Map<string, BufferGeometry>();
  for (const [key, soup] of raw) {
    yield;
    const visible = dropUnderside(dropSlivers(soup));
    yield;
    const compact = yield* compactGeometry(visible);
    if (!compact) continue;
    yield;
    parts.set(key, simplifyGeometry(compact, plan.quality.simplify));
  }
  return parts;
}

function regionMaterials(regions: readonly RegionSpec[]): Map<string, Material> {
  return new Map(regions.flatMap(({ key, mat, pass }) => (mat && !pass ? [[key, mat] as const] : [])));
}

function* buildBody(plan: BodyPlan): Generator<void, BodyEntry> {
  const shell = yield* buildBodyShell(shellSpecOf(plan));
  const regions = bodyRegions(plan, shell);
  yield;
  const parts = yield* lightenParts(plan, yield* splitByFields(shell.geometry, regions, 'body', plan.quality.depth));
  yield;
  shell.geometry.deleteAttribute('normal');
  yield* compactShell(shell);
  yield;
  return {
    shell,
    parts,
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
  for (const [key, geometry] of entry.parts) {
    const panel = addMesh(build, geometry, materials.get(key) ?? finishes.body);
    panel.name = `shell:${key}`;
    if (key === 'head' || key === 'headRing') build.headLights.push(panel);
    if (key === 'tail') build.tailLights.push(panel);
  }
}
