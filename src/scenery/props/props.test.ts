/*
 * Checks the prop geometries for what their users rely on: sharing, mergeable attributes, triangle
 * budgets and an unbroken silhouette. Shared shapes are asked for twice and compared by identity,
 * while ridges are compared by their vertices. The culling test shoots rays at lobes before and
 * after trimming and expects the same first hit.
 */
import { Box3, type BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { seededRandom } from '@/base/seededGenerators';
import { bushGeometry, bushLobe, cullHiddenLobeFaces } from './bushes';
import { ridgeGeometry } from './ridge';
import { coconutCluster, farCrown, frondCrown } from './treeCrowns';
import { palmTrunkGeometry, pineGeometry } from './trees';

/**
 * Without an index, every three positions make a triangle.
 */
const triangles = (shape: BufferGeometry) => (shape.index ?? shape.attributes.position).count / 3;

test.each([
  ['bush', () => bushGeometry(1)],
  ['far crown', () => farCrown(2)],
  ['frond crown', () => frondCrown()],
  ['coconuts', coconutCluster],
  ['pine', () => pineGeometry()],
  ['palm trunk', () => palmTrunkGeometry()],
])('the %s is shared, never sliced, and can be merged with boxes', (_, make) => {
  const shape = make();
  expect(make()).toBe(shape);
  expect(shape.userData.noSlice).toBe(true);
  expect(shape.index).not.toBeNull();
  // `mergeGeometries` needs the same attributes on every part, and either all or none indexed.
  expect(Object.keys(shape.attributes).sort()).toEqual(['normal', 'position', 'uv']);
  for (const { array } of Object.values(shape.attributes)) expect(array.every(Number.isFinite)).toBe(true);
});

test('there are three bushes, each with a much lighter twin', () => {
  // Variants wrap around: 4 % 3 is 1.
  expect(bushGeometry(4)).toBe(bushGeometry(1));
  expect(triangles(bushGeometry(1, 0))).toBeLessThanOrEqual(60);
  // Five lobes of 80 triangles make 400, so staying below that proves that some were culled. The
  // far twin has three lobes of 20, at most 60.
  expect(triangles(bushGeometry(1))).toBeLessThan(5 * 80);
});

test('culling removes triangles, but none that can be seen from outside', () => {
  const centres = [new Vector3(), new Vector3(0.5, 0.1, 0), new Vector3(-0.2, 0.4, 0.2)];
  const lobes = centres.map(({ x, y, z }, i) => bushLobe(x, y, z, 0.8 - 0.1 * i, 1, i));
  const culled = cullHiddenLobeFaces(lobes, centres);
  // Uncut, the three lobes have 240 triangles, so more than 20 must go.
  expect(culled.reduce((sum, lobe) => sum + triangles(lobe), 0)).toBeLessThan(220);

  const material = new MeshBasicMaterial({ side: DoubleSide });
  const [whole, skin] = [lobes, culled].map((shapes) => shapes.map((shape) => new Mesh(shape, material)));
  const random = seededRandom(1);
  for (let i = 0; i < 300; i++) {
    // Each ray starts 5 m out and aims at the origin, which lies inside the first lobe, so it
    // cannot miss.
    const from = new Vector3(random() - 0.5, random() - 0.5, random() - 0.5).setLength(5);
    const ray = new Raycaster(from, from.clone().negate().normalize());
    // A hole in the skin would let the ray through to a surface further back, and the distance
    // would grow.
    expect(ray.intersectObjects(skin)[0].distance).toBeCloseTo(ray.intersectObjects(whole)[0].distance);
  }
});

test('a ridge depends on its seed alone, and is as high as asked', () => {
  const vertices = (seed: number) => ridgeGeometry(90, 120, seed).attributes.position.array;
  expect(vertices(0.37)).toEqual(vertices(0.37));
  expect(vertices(0.37)).not.toEqual(vertices(0.38));
  // With 20 segments around, the 13-wave ripple is left out and the other swell is zero at the
  // foot, so the foot stays at -120 / 2.
  const { min, max } = new Box3().setFromArray(vertices(0));
  expect(min.y).toBeCloseTo(-60);
  expect(max.y).toBeCloseTo(60);
});
