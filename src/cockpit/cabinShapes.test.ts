/*
 * Measures finished geometry instead of comparing stored vertices, so the builders may change
 * their layout as long as the shapes hold. Boxes and tubes are checked for facing, extent and
 * texture scale, point lists for spacing, and seams for their number of stitches. The last test
 * runs a merge to its end and then shoots a ray at the result. `UP` and `material` are shared by
 * the tests, which leave both unchanged.
 */
import { BoxGeometry, type BufferGeometry, Group, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { curvePoints, gridSurface, resampleLoop, roundedBox, stitchInstances, sweepSection } from './cabinShapes';
import { mergeByMaterial } from './interior/finish/mergeByMaterial';

const UP = new Vector3(0, 1, 0);
const material = new MeshBasicMaterial();

/** The share of triangles whose winding and normals both face away from the middle. */
function facingOut(shape: BufferGeometry): number {
  // Without an index, every three vertices in a row are one triangle, which the loop below counts
  // on.
  const soup = shape.index ? shape.toNonIndexed() : shape;
  const { position, normal } = soup.attributes;
  const [a, b, c, n] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  let out = 0;
  for (let i = 0; i < position.count; i += 3) {
    a.fromBufferAttribute(position, i);
    b.fromBufferAttribute(position, i + 1).sub(a);
    c.fromBufferAttribute(position, i + 2).sub(a);
    n.fromBufferAttribute(normal, i);
    // From a shape around the origin, the corner `a` itself points outward, so both products must
    // be positive. The small tolerance lets through triangles squeezed to a line, whose cross
    // product is zero.
    if (b.cross(c).dot(a) > -1e-12 && n.dot(a) > 0) out++;
  }
  return out / (position.count / 3);
}

test('closed shapes face outward, whatever makes them', () => {
  const rod = [new Vector3(0, 0, -1), new Vector3(), new Vector3(0, 0, 1)];
  const size = () => [0.2, 0.1] as const;
  // Asks for too much and too little at once: the radius of 0.9 exceeds half of each side but the
  // longest, and one segment is below the least of two.
  expect(facingOut(roundedBox(1, 0.5, 2, 0.9, 1))).toBe(1);
  expect(facingOut(roundedBox(1, 1, 1, 0.1, 4, 0.05))).toBe(1);
  expect(facingOut(sweepSection(rod, false, 8, size))).toBe(1);
  expect(facingOut(sweepSection(rod, false, 8, size, { squircle: 3, normalRef: () => UP }))).toBe(1);
});

test('a section lies as its reference says', () => {
  const across = [new Vector3(-1, 0, 0), new Vector3(1, 0, 0)];
  // The reference turns the second half-extent upward, so the belt reaches 0.01 in y and 0.3 in z.
  const belt = sweepSection(across, false, 8, () => [0.3, 0.01], { normalRef: () => UP });
  belt.computeBoundingBox();
  expect(belt.boundingBox?.max.y).toBeCloseTo(0.01);
  expect(belt.boundingBox?.max.z).toBeCloseTo(0.3);
});

test('a surface measures its texture in metres, and survives an edge that meets in one point', () => {
  const row = (z: number, width: number) => [0, 1, 2].map((x) => new Vector3(x * width, 0, z));
  // Rows of three make vertex 5 the end of the second row, two metres along, and vertex 3 its
  // start, three metres from the first row.
  const { uv, normal } = gridSurface([row(0, 0), row(3, 1)]).attributes;
  expect([uv.getX(5), uv.getY(3)]).toEqual([2, 3]);
  expect([...normal.array].every(Number.isFinite)).toBe(true);
});

test('points are spread evenly, along a curve and around a loop', () => {
  const corner = [new Vector3(), new Vector3(1, 0, 0), new Vector3(1, 1, 0), new Vector3(0, 1, 0)];
  // The remainder brings in the gap from the last point back to the first.
  const steps = curvePoints(corner, 12, true).map((point, i, all) => point.distanceTo(all[(i + 1) % 12]));
  expect(Math.max(...steps) / Math.min(...steps)).toBeLessThan(1.15);
  expect(curvePoints(corner, 5).at(-1)).toEqual(corner[3]);
  expect(resampleLoop(corner, 8)[3]).toEqual(new Vector3(1, 0.5, 0));
});

test('stitches follow a seam round its corners', () => {
  const seam = { pts: [new Vector3(), new Vector3(0.01, 0, 0), new Vector3(0.01, 0, 0.01)], nrm: UP };
  // The seam is 20 mm long with its corner at 10 mm; stitches lie at 2, 6, 10, 14 and 18 mm. With
  // a step of 50 mm the first would lie at 25 mm, past the end.
  expect(stitchInstances([seam], material, { step: 0.004 })?.count).toBe(5);
  expect(stitchInstances([seam], material, { step: 0.05 })).toBeNull();
});

test('pieces of one material become one, where they stood', () => {
  const group = new Group();
  const spared = new Group();
  group.position.x = 7;
  for (const [x, parent] of [
    [1, group],
    [3, group],
    [5, spared],
  ] as const) {
    const piece = new Mesh(new BoxGeometry(), material);
    piece.position.x = x;
    parent.add(piece);
  }
  group.add(spared, new Mesh(new BoxGeometry(), new MeshBasicMaterial()));
  expect(runSync(mergeByMaterial(group, (object) => object === spared))).toBe(2);
  expect(group.children).toHaveLength(3);
  group.updateMatrixWorld(true);
  // The group stands at 7, so the piece at 3 is met at 10. Had the merge counted the group's own
  // place twice, the ray would miss.
  const hits = new Raycaster(new Vector3(10, 5, 0), new Vector3(0, -1, 0)).intersectObject(group);
  expect(hits[0]?.object).toMatchObject({ material });
});
