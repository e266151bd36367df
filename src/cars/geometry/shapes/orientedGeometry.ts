/** Hand-made surfaces from loose triangles, wound by the way that they should face and not by the order of corners. */
import { BufferGeometry, Triangle, Vector3 } from 'three';

export type Corner = readonly [x: number, y: number, z: number];

/** The two triangles of a quad whose corners are given in order around it. */
export function quadCorners(a: Corner, b: Corner, c: Corner, d: Corner): Corner[] {
  return [a, b, c, a, c, d];
}

/** Flat-shaded triangles (three corners each), every one turned to face along `direction` of its centre. */
export function orientedGeometry(corners: readonly Corner[], direction: (centre: Vector3) => Corner): BufferGeometry {
  const points = corners.map((corner) => new Vector3(...corner));
  const triangle = new Triangle();
  const normal = new Vector3();
  const centre = new Vector3();
  for (let i = 0; i + 2 < points.length; i += 3) {
    triangle.setFromPointsAndIndices(points, i, i + 1, i + 2).getNormal(normal);
    const [x, y, z] = direction(triangle.getMidpoint(centre));
    if (normal.x * x + normal.y * y + normal.z * z < 0) [points[i + 1], points[i + 2]] = [points[i + 2], points[i + 1]];
  }
  const geometry = new BufferGeometry().setFromPoints(points);
  geometry.computeVertexNormals();
  return geometry;
}
