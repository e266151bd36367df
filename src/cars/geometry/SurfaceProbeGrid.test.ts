/*
 * Probes a box pierced by an axle and a pipe along each axis, and checks which surface a ray meets
 * first, including at its origin, on an edge and where it misses.
 */
import { expect, test } from 'vitest';
import { type Axis, SurfaceProbeGrid } from './SurfaceProbeGrid';
import { boxAt, cylinderX, cylinderZ, mergeStripped } from './shapes/strippedShapes';

const shapes = () =>
  mergeStripped([boxAt(2, 1, 4, 0, 0.5), cylinderX(0.25, 3, 0, 0.5), cylinderZ(0.25, 1, 0.5, 0.5, 2.5)]);

test.each<[string, Axis, [number, number, number, number], number | null]>([
  ['the top from above', 'y', [0.3, 1, 4, -1], 1],
  ['the floor from inside', 'y', [0.3, 1, 0.5, -1], 0],
  ['a surface at the origin itself', 'y', [0.3, 1, 1, -1], 1],
  ['the end of the axle, not the side behind it', 'x', [0, 0.5, -6, 1], -1.5],
  ['the end of the pipe', 'z', [0.5, 0.5, 8, -1], 3],
  ['the far edge of the grid', 'z', [0, 1, 8, -1], 2],
  ['nothing behind the origin', 'z', [0, 0.5, 8, 1], null],
  ['nothing beside the surface', 'y', [5, 0, 4, -1], null],
])('finds %s', (_name, axis, ray, depth) => {
  // The result is a coordinate on the axis, not a distance: from 4 downwards the top is found at
  // 1, not 3.
  expect(new SurfaceProbeGrid(shapes(), axis).hit(...ray)).toEqual(depth === null ? null : expect.closeTo(depth));
});
