/** Brings a built car down to a few draw calls: one mesh for each material, and one for each kind of lamp. */
import { Group, type Mesh } from 'three';
import { AS_IS } from '@/cars/build/asIsModels';
import type { BuildContext } from '@/cars/build/buildContext';
import { compactGroup } from '@/cars/geometry/compactGeometry';
import { mergeGroupByMaterial } from '@/cars/geometry/mergeGroup';
import { referenceParts } from '@/cars/geometry/sharing/partReferences';
import { applyPalette } from '@/cars/paint/paletteAtlas';

const COMPACT_FROM_INDICES = 48;

function* mergeIntoOne({ body, mergedInto }: BuildContext, lamps: readonly Mesh[]): Generator<void, Mesh[]> {
  const group = new Group();
  body.add(group);
  for (const lamp of lamps) group.attach(lamp);
  const merged = [...(yield* mergeGroupByMaterial(group, null, mergedInto)).values()];
  for (const mesh of merged) body.add(mesh);
  group.removeFromParent();
  return merged;
}

/** Lamps are merged apart from the rest, since their material is swapped while driving. */
export function* mergeLamps(build: BuildContext): Generator<void, void> {
  build.headLights = yield* mergeIntoOne(build, build.headLights);
  build.tailLights = yield* mergeIntoOne(build, build.tailLights);
}

/** The paint stays out, even a plain one: owners swap it, and some paints change their colour. */
export function foldTrim({ body, finishes, spec, tier, density }: BuildContext): void {
  applyPalette(body, ({ material }) => material === finishes.body, density !== tier && !AS_IS.has(spec.id));
}

/** From here on no mesh of the car uses a geometry of the body cache. */
export function* mergeBody(build: BuildContext): Generator<void, void> {
  const lamps = new Set([...build.headLights, ...build.tailLights]);
  const merged = yield* mergeGroupByMaterial(build.body, (mesh) => lamps.has(mesh), build.mergedInto);
  const paint = merged.get(build.finishes.body);
  build.paintMeshes = paint ? [paint] : [];
}

export function compactCar({ root }: BuildContext): Generator<void, void> {
  return compactGroup(root, COMPACT_FROM_INDICES, true);
}

/** The cache need not hold a second copy of what this car's meshes hold. */
export function lendPanelsToCache({ entry, parts, mergedInto }: BuildContext): void {
  referenceParts(entry.parts, parts, mergedInto);
}
