/** Before the shell is cut, how finely each region is to be followed; afterwards, dropping triangles that nobody sees. */
import { BufferAttribute, BufferGeometry, Triangle, Vector3 } from 'three';
import type { AnyAttribute } from '@/cars/geometry/vertexBuffers';
import type { RegionSpec } from './panelSplitter';
import { DEFAULT_DETAIL } from './split/channels';

const CLEANUP = { sliverM: 0.00005, undersideBelowM: 0.35, undersideNormalY: -0.98 } as const;
const REFINE = { skipAboveFactor: 10, exactLampsAboveFactor: 1.5, toleranceM: 0.0004 } as const;

export const LAMP_KEYS: ReadonlySet<string> = new Set([
  'head',
  'headBowl',
  'headRing',
  'amber',
  'headLens',
  'headHousing',
  'tail',
  'tailDim',
  'tailLens',
  'tailHousing',
  'tailPanel',
]);

/** Lets regions stop refining where a straight cut is good enough. Lamps that are coarse already stay exact. */
export function refineRegions(
  regions: readonly RegionSpec[],
  factor: number,
  lampFactor = factor,
): readonly RegionSpec[] {
  if (factor > REFINE.skipAboveFactor) return regions;
  return regions.map((region) => {
    const lamp = LAMP_KEYS.has(region.key);
    if (lamp && lampFactor > REFINE.exactLampsAboveFactor) return region.pass ? region : { ...region, keep: true };
    if ((region.detail ?? DEFAULT_DETAIL) >= 1) return region;
    return region.thin
      ? { ...region, cover: true }
      : { ...region, tol: REFINE.toleranceM * (lamp ? lampFactor : factor) };
  });
}

/**
 * Only the splitter's own output is filtered: no index, and nothing but positions and normals. The answer takes over
 * its arrays, unless nothing is dropped or nothing is left: then the input stays as it was.
 */
function keepTriangles(geometry: BufferGeometry, keep: (triangle: Triangle) => boolean): BufferGeometry {
  const { position, normal, ...others } = geometry.attributes;
  if (geometry.index || !normal || Object.keys(others).length > 0) return geometry;
  const triangle = new Triangle();
  const dropped: number[] = [];
  for (let first = 0; first < position.count; first += 3) {
    if (!keep(triangle.setFromAttributeAndIndices(position, first, first + 1, first + 2))) dropped.push(3 * first);
  }
  if (dropped.length === 0) return geometry;
  const closeGaps = ({ array }: AnyAttribute) => {
    for (let i = 0; i < dropped.length; i++) array.copyWithin(dropped[i] - 9 * i, dropped[i] + 9, dropped[i + 1]);
    return new BufferAttribute(array.subarray(0, array.length - 9 * dropped.length), 3);
  };
  return new BufferGeometry().setAttribute('position', closeGaps(position)).setAttribute('normal', closeGaps(normal));
}

/** Drops the triangles that are no higher than `tolerance` over their longest edge. */
export function dropSlivers(geometry: BufferGeometry, tolerance: number = CLEANUP.sliverM): BufferGeometry {
  return keepTriangles(geometry, (triangle) => {
    const { a, b, c } = triangle;
    const longestSq = Math.max(a.distanceToSquared(b), b.distanceToSquared(c), c.distanceToSquared(a));
    return (2 * triangle.getArea()) ** 2 > tolerance ** 2 * longestSq;
  });
}

/** Drops the floor pan, unless the part is nothing else. */
export function dropUnderside(geometry: BufferGeometry): BufferGeometry {
  const normal = new Vector3();
  const visible = keepTriangles(geometry, (triangle) => {
    const low = Math.max(triangle.a.y, triangle.b.y, triangle.c.y) < CLEANUP.undersideBelowM;
    return !low || triangle.getNormal(normal).y >= CLEANUP.undersideNormalY;
  });
  return visible.attributes.position.count > 0 ? visible : geometry;
}
