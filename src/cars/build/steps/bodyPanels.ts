/** The dear half of a build, done once per model and quality: loft the shell, cut it into panels, and probe it. */
import type { Material } from 'three';
import { type BodyEntry, keepBody, lookupBody, takePreloadedBody } from '@/cars/body/bodyCache';
import type { BodyParts } from '@/cars/body/bodyRecord';
import { type BodyShell, buildBodyShell } from '@/cars/body/bodyShell';
import type { RegionSpec } from '@/cars/body/panelSplitter';
import { slattedOpenings } from '@/cars/body/regions/faceOpenings';
import { storeBody } from '@/cars/body/storedBodies';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import { cutPanels } from '@/cars/build/cutting/cutPanels';
import type { BodyPlan } from '@/cars/build/plan/bodyPlan';
import { bodyRegions } from '@/cars/build/plan/bodyRegions';
import { shellSpecOf } from '@/cars/build/plan/shellSpec';
import { simplifierFailed, simplifierReady } from '@/cars/geometry/meshSimplifier';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { panelMaterials } from '@/cars/paint/panelMaterials';

function* cutHere(plan: BodyPlan, shell: BodyShell, regions: readonly RegionSpec[]): Generator<void, BodyParts> {
  // While the simplifier is still on its way the body comes out heavy, and the device must not keep it like that.
  const isFinal = simplifierReady() || simplifierFailed();
  const parts = yield* cutPanels(plan, shell, regions);
  if (isFinal) storeBody(plan.key, parts);
  return parts;
}

function* buildBody(plan: BodyPlan): Generator<void, BodyEntry> {
  const shell = yield* buildBodyShell(shellSpecOf(plan));
  const regions = bodyRegions(plan, shell);
  yield;
  return {
    shell,
    materials: panelMaterials(regions),
    slats: slattedOpenings(plan.spec, plan.tier === 'low'),
    probeZ: yield* SurfaceProbeGrid.build(shell.geometry, 'z'),
    probeY: yield* SurfaceProbeGrid.build(shell.geometry, 'y'),
    surfaceMemo: new Map(),
    // Last, so that a build that is cancelled before leaves them to the next one.
    parts: new Map(takePreloadedBody(plan.key) ?? (yield* cutHere(plan, shell, regions))),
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
