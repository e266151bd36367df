/** Turns a track's batches into its five meshes, in materials and with banners that belong to that venue alone. */
import { type Material, Mesh, MeshBasicMaterial, MeshLambertMaterial, MeshStandardMaterial, type Texture } from 'three';
import { keysOf } from '@/base/fields';
import { withPolyOffset } from '@/cars/paint/carMaterials';
import type { OwnedResources } from '@/render/stage/OwnedResources';
import { radialTexture } from '@/render/textures/GradTex';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import { bannerTexture } from '../bannerTexture';
import { poolMaterial } from '../postoMaterials';
import type { PitSlot } from '../VenueSet';
import { BAY_M, type TrackBatches } from './trackParts';

const ON_ROAD_LAYER = 2;
const POOL = {
  size: 64,
  stops: [
    [0, 1],
    [0.45, 0.45],
    [1, 0],
  ],
} as const;
const BANNER_BOX_PX = 240;

function poolTexture(): Texture {
  return radialTexture(
    POOL.size,
    POOL.stops.map(([at, alpha]) => [at, `rgba(255,255,255,${alpha})`]),
    { srgb: false },
  );
}

function trackMaterials(tier: VenueTier, banner: Texture, pool: Texture): Record<keyof TrackBatches, Material> {
  const painted = { vertexColors: true } as const;
  return {
    solid: isRich(tier)
      ? new MeshStandardMaterial({ ...painted, roughness: 0.8, metalness: 0.05 })
      : new MeshLambertMaterial(painted),
    lit: new MeshBasicMaterial(painted),
    deck: withPolyOffset(new MeshLambertMaterial(painted), ON_ROAD_LAYER),
    banner: new MeshBasicMaterial({ map: banner }),
    pool: withPolyOffset(poolMaterial(pool), ON_ROAD_LAYER),
  };
}

/** Meshes that are always drawn: a venue that is not wanted leaves the scene as a whole. */
export function trackMeshes(
  batches: TrackBatches,
  tier: VenueTier,
  words: readonly string[],
  owned: OwnedResources,
): Mesh[] {
  const textures = [bannerTexture(words, BANNER_BOX_PX), poolTexture()] as const;
  const materials = trackMaterials(tier, ...textures);
  for (const texture of textures) owned.tex.add(texture);
  return keysOf(materials).map((name) => {
    const mesh = new Mesh(batches[name].geometry(), materials[name]);
    mesh.name = name;
    mesh.frustumCulled = false;
    owned.geo.add(mesh.geometry);
    owned.mat.add(materials[name]);
    return mesh;
  });
}

const SLOTS = { count: 30, columns: [3.4, 8.6] } as const;

/** Two rows of bays that fill up from the middle, facing away from the road. */
export function pitSlots(x0: number, middle: number): PitSlot[] {
  return Array.from({ length: SLOTS.count }, (_, place) => {
    const pair = Math.floor(place / 2);
    const row = pair % 2 === 0 ? pair / 2 : -(pair + 1) / 2;
    return { x: x0 + SLOTS.columns[place % 2], z: middle + BAY_M * row, ry: -Math.PI / 2 };
  });
}
