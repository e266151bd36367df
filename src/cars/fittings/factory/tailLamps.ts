/** Swaps a car's flat tail-lamp panels for the raised lamps under their cover. */
import type { BodyEntry } from '@/cars/body/bodyCache';
import { buildTailLampVolumes, type LampPiece, TAIL_LAMP_KEYS } from '@/cars/body/tailLampVolumes';
import { AS_IS } from '@/cars/build/asIsModels';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import { nearOnly, panelOf } from '@/cars/fittings/shapes/placing';
import { lampCoverMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS } from '@/cars/paint/carMaterials';

/** The lamps of each body. They hold for every look, and go when the body leaves the cache. */
const volumes = new WeakMap<BodyEntry, readonly LampPiece[]>();

/**
 * Pieces are worked out once for each body entry and reused by later builds, so they are shared
 * between cars. Models in AS_IS and the low tier keep their flat panels.
 */
export function* raiseTailLamps(build: BuildContext): Generator<void, void> {
  const { spec, tier, entry, measures } = build;
  if (AS_IS.has(spec.id) || tier === 'low') return;
  const panels = new Map(
    TAIL_LAMP_KEYS.flatMap((key) => {
      const panel = panelOf(build, key);
      return panel ? [[key, panel] as const] : [];
    }),
  );
  const parts = new Map([...panels].map(([key, { geometry }]) => [key, geometry]));
  // A body that yields no lamps stores an empty list, which is not nullish, so the search is not
  // repeated for it.
  const pieces = volumes.get(entry) ?? (yield* buildTailLampVolumes(spec, measures.rearZ, parts));
  volumes.set(entry, pieces);
  if (pieces.length === 0) return;

  for (const panel of panels.values()) panel.removeFromParent();
  // The flat tail panel has just left the body, so it must leave this list too; its raised
  // successors join below.
  build.tailLights = build.tailLights.filter((lamp) => lamp !== panels.get('tail'));
  for (const { key, geo, under } of pieces) {
    const mesh = addMesh(
      build,
      geo,
      key === 'cover' ? lampCoverMat : (entry.materials.get(key) ?? CAR_MATS.lensHousing),
    );
    // This name lets panelOf and the lamp tape find the piece the way they find a flat panel.
    if (under) mesh.name = `shell:${key}`;
    if (key === 'tail') build.tailLights.push(mesh);
    else if (!under) nearOnly(mesh).userData.lampVol = true;
  }
}
