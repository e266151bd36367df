/**
 * Hills over the film's tunnel. The road gives a tunnel one mountain at its mouth and leaves the rest of the tube
 * bare, which no driver sees; the last shot flies high enough to look over that mountain.
 */
import type { Object3D } from 'three';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { massifGeometry } from '@/scenery/props/massif';

/** Grows out of the back of the portal's mountain, and stays under the helicopter's lowest flight along the tube. */
const RIDGE = {
  wallHeight: 12,
  footY: -1,
  cutFromX: 14,
  halfWidth: 260,
  rise: 44,
  depth: 600,
  saddle: { rise: 1.5, fromX: 16, toX: 110 },
} as const;
const BEHIND_PORTAL_M = 110;

let ridge: Object3D | undefined;

/** Its origin is the portal. There is one, kept for a player who repeats the tutorial. */
export function tunnelRidge(kit: WorldMaterials): Object3D {
  if (ridge) return ridge;
  const builder = new ChunkBuilder();
  builder.add(massifGeometry(RIDGE), sceneryKit(kit).ridge, [0, 0, -BEHIND_PORTAL_M]);
  ridge = builder.build();
  ridge.traverse((node) => {
    node.frustumCulled = false;
  });
  return ridge;
}
