/** Joins a grid of points that were laid on the body into triangles that face away from it. */
import { Vector3 } from 'three';

const along = new Vector3();
const across = new Vector3();

/** `points` come row by row and are the vertices from `first` on. A cell with a corner that missed the body is left out. */
export function gridTriangles(
  corners: number[],
  first: number,
  points: readonly (Vector3 | null)[],
  columns: number,
  outwards: Vector3,
): void {
  let facesIn: boolean | undefined;
  for (let at = 0; at + columns < points.length; at++) {
    const [here, next, above] = [points[at], points[at + 1], points[at + columns]];
    if (at % columns === columns - 1 || !here || !next || !above || !points[at + columns + 1]) continue;
    facesIn ??= along.subVectors(next, here).cross(across.subVectors(above, here)).dot(outwards) < 0;
    const [a, b, c, d] = [first + at, first + at + 1, first + at + columns + 1, first + at + columns];
    if (facesIn) corners.push(a, c, b, a, d, c);
    else corners.push(a, b, c, a, c, d);
  }
}
