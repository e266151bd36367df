/** What a rival's car costs to draw: its level of detail by its size on screen, and lite materials on the low tier. */
import type { Group, Object3D, PerspectiveCamera } from 'three';
import { atEveryLevel, screenScaleAt, setModelLod } from '@/cars/build/carLod';
import { liteKeepSet, liteMat, liteMeshes } from '@/cars/lite/liteMaterials';
import { registerLiteShade, registerLiteShadeTree } from '@/cars/traffic/fogThinning';
import type { StreetRival } from './streetRivalCars';

const NEAREST_M = 0.5;
const RETRY_MS = 3000;

export class RivalDetail {
  /** What they are seen through, and the picture's height in page pixels. Without a camera they keep full detail. */
  camera: PerspectiveCamera | null = null;
  viewportHeight = Infinity;
  lite = false;
  /** Compiles the shaders of a car in its lite materials, and answers whether it came to the end. */
  warmLite: ((group: Group) => Promise<boolean>) | null = null;
  /** The rival being warmed, which must not take to the road meanwhile. */
  warming: StreetRival | null = null;
  retryAt = 0;
}

export function showsLite({ fullMaterials }: StreetRival): boolean {
  return fullMaterials.size > 0;
}

export function wearLite(rival: StreetRival, on: boolean): void {
  const { build, fullMaterials } = rival;
  for (const [mesh, material] of fullMaterials) mesh.material = material;
  fullMaterials.clear();
  if (!on) return;
  for (const mesh of liteMeshes(build)) {
    fullMaterials.set(mesh, mesh.material);
    mesh.material = liteMat(mesh.material);
  }
  const lamps: ReadonlySet<Object3D> = liteKeepSet(build);
  registerLiteShadeTree(build.group, (object) => lamps.has(object));
  registerLiteShade(rival.neon.material, true);
}

export function setLite(detail: RivalDetail, pool: readonly StreetRival[], on: boolean): void {
  if (detail.lite === on) return;
  detail.lite = on;
  for (const rival of pool) wearLite(rival, on && rival.liteOk);
}

async function warm(detail: RivalDetail, rival: StreetRival): Promise<void> {
  detail.warming = rival;
  wearLite(rival, true);
  try {
    rival.liteOk = await atEveryLevel(rival.build, async () => (await detail.warmLite?.(rival.group)) ?? false);
  } finally {
    if (!rival.liteOk) detail.retryAt = performance.now() + RETRY_MS;
    wearLite(rival, detail.lite && rival.liteOk);
    detail.warming = null;
  }
}

/** In every frame of the menu: one car at a time gets its lite materials compiled. */
export function warmLites(detail: RivalDetail, pool: readonly StreetRival[]): void {
  if (!detail.lite || detail.warming || performance.now() < detail.retryAt) return;
  for (const rival of pool) {
    if (rival.liteOk || rival.active) continue;
    void warm(detail, rival);
    return;
  }
}

export function chooseDetail(
  { camera, viewportHeight, lite }: RivalDetail,
  { build, group, exhaust }: StreetRival,
): void {
  if (!camera) return;
  setModelLod(build, build.width * viewportHeight * screenScaleAt(camera, group.position, NEAREST_M));
  exhaust.setMouth(!(lite && build.far?.on));
}
