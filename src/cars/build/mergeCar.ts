/** Brings a built car down to a few draw calls: one mesh for each material, and one for each kind of lamp. */
import { Group, type Mesh } from 'three';
import { compactGroup } from '@/cars/geometry/compactGeometry';
import { mergeGroupByMaterial } from '@/cars/geometry/mergeGroup';
import type { BuildContext } from './buildContext';

const COMPACT_FROM_INDICES = 48;

function* mergeIntoOne({ body }: BuildContext, lamps: readonly Mesh[]): Generator<void, Mesh[]> {
  const group = new Group();
  body.add(group);
  for (const lamp of lamps) group.attach(lamp);
  const merged = [...(yield* mergeGroupByMaterial(group)).values()];
  for (const mesh of merged) body.add(mesh);
  group.removeFromParent();
  return merged;
}

/** Lamps are merged apart from the rest, since their material is swapped while driving. */
export function* mergeLamps(build: BuildContext): Generator<void, void> {
  build.headLights = yield* mergeIntoOne(build, build.headLights);
  build.tailLights = yield* mergeIntoOne(build, build.tailLights);
}

/** From here on no mesh of the car uses a geometry of the body cache. */
export function* mergeBody(build: BuildContext): Generator<void, void> {
  const lamps = new Set([...build.headLights, ...build.tailLights]);
  const merged = yield* mergeGroupByMaterial(build.body, (mesh) => lamps.has(mesh));
  const paint = merged.get(build.finishes.body);
  build.paintMeshes = paint ? [paint] : [];
}

export function compactCar({ root }: BuildContext): Generator<void, void> {
  return compactGroup(root, COMPACT_FROM_INDICES, true);
}
