/** Plain placed primitives, and merging for shapes of mixed make, as mechanical parts are put together from. */
import { BoxGeometry, type BufferGeometry, CylinderGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** A copy without index that holds only positions and normals. The source is released. */
export function stripToPositionNormal(geometry: BufferGeometry): BufferGeometry {
  const stripped = geometry.index ? geometry.toNonIndexed() : geometry.clone();
  for (const name of Object.keys(stripped.attributes)) {
    if (name !== 'position' && name !== 'normal') stripped.deleteAttribute(name);
  }
  if (!stripped.hasAttribute('normal')) stripped.computeVertexNormals();
  geometry.dispose();
  return stripped;
}

export function mergeStripped(geometries: readonly BufferGeometry[]): BufferGeometry {
  return mergeGeometries(geometries.map(stripToPositionNormal));
}

export function boxAt(width: number, height: number, depth: number, x = 0, y = 0, z = 0): BufferGeometry {
  return new BoxGeometry(width, height, depth).translate(x, y, z);
}

export function cylinderZ(radius: number, length: number, x = 0, y = 0, z = 0, segments = 16): BufferGeometry {
  return new CylinderGeometry(radius, radius, length, segments).rotateX(Math.PI / 2).translate(x, y, z);
}

export function cylinderX(radius: number, length: number, x = 0, y = 0, z = 0, segments = 16): BufferGeometry {
  return new CylinderGeometry(radius, radius, length, segments).rotateZ(Math.PI / 2).translate(x, y, z);
}
