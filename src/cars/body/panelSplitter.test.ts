/*
 * Cuts simple shapes with known dimensions and measures the resulting parts, so that expected
 * areas and extents follow from plain arithmetic. The flat square tests borders, precedence and
 * recesses; a box tests relief on opposite faces. Both measuring helpers accept a part that is
 * absent, because a region that receives no triangle has no entry in the map.
 */
import { Box3, BoxGeometry, type BufferGeometry, PlaneGeometry, Triangle, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { type RegionSpec, type SurfaceField, splitByFields } from './panelSplitter';

/** One square metre at z = 1, in eight triangles. */
function splitSquare(regions: RegionSpec[], depth = 5): Map<string, BufferGeometry> {
  return runSync(splitByFields(new PlaneGeometry(1, 1, 2, 2).translate(0, 0, 1), regions, 'body', depth));
}

function areaOf(part?: BufferGeometry): number {
  const position = part?.attributes.position;
  let area = 0;
  // The parts have no index, so three successive positions form one triangle; an absent part skips
  // the loop and measures 0.
  for (let i = 0; position && i < position.count; i += 3) {
    area += new Triangle().setFromAttributeAndIndices(position, i, i + 1, i + 2).getArea();
  }
  return area;
}

function boxOf(part?: BufferGeometry): Box3 {
  part?.computeBoundingBox();
  // An empty box runs from +Infinity to -Infinity, so an absent part cannot pass the extent
  // checks.
  return part?.boundingBox ?? new Box3();
}

/**
 * The nearest grid corners are about 0.354 from the centre, outside the radius of 0.2, so without
 * refinement no corner lies inside.
 */
const disc: SurfaceField = ({ x, y }) => 0.2 - Math.hypot(x - 0.25, y - 0.25);

test.each<[string, RegionSpec[], Record<string, number>]>([
  ['a disc between the corners is found by refining', [{ key: 'a', field: disc }], { a: Math.PI * 0.04 }],
  ['also when refined only to a tolerance', [{ key: 'a', field: disc, tol: 0.0005 }], { a: Math.PI * 0.04 }],
  ['but never without refinement', [{ key: 'a', field: disc, detail: 9 }], {}],
  [
    'the earlier region wins',
    [
      { key: 'a', field: ({ x }) => x - 0.3 },
      { key: 'b', field: ({ x }) => x, threshold: 0.1 },
    ],
    { a: 0.2, b: 0.2 },
  ],
  ['a pass region owns nothing', [{ key: 'a', field: disc, pass: true }], {}],
  ['a slab claims only its band', [{ key: 'a', field: () => 1, detail: 9, slab: ['y', 0.1, 0.12] }], { a: 0.02 }],
])('%s', (_name, regions, areas) => {
  const parts = splitSquare(regions);
  expect([...parts.keys()].sort()).toEqual([...Object.keys(areas), 'body']);
  for (const [key, area] of Object.entries(areas)) expect(areaOf(parts.get(key))).toBeCloseTo(area, 2);
  // The parts must add up to the whole square: a gap would lower the sum, and an overlap would
  // raise it.
  expect([...parts.values()].reduce((sum, part) => sum + areaOf(part), 0)).toBeCloseTo(1, 5);
});

test('a region with extra depth is followed where the split itself refines nothing', () => {
  expect(splitSquare([{ key: 'a', field: disc }], 0).has('a')).toBe(false);
  expect(areaOf(splitSquare([{ key: 'a', field: disc, extraDepth: 5 }], 0).get('a'))).toBeCloseTo(Math.PI * 0.04, 2);
});

test.each([
  { steps: 1, vn: false },
  { steps: 3, vn: false },
  { steps: 3, vn: true },
])('a recess joins the body at its rim, and its wall faces into the hollow: %o', (shape) => {
  const parts = splitSquare([{ key: 'a', field: ({ x }) => x - 0.1, relief: { depth: -0.05, width: 0.1, ...shape } }]);
  expect(boxOf(parts.get('body')).min.z).toBeCloseTo(1, 6);
  expect(boxOf(parts.get('a')).min.z).toBeCloseTo(0.95, 6);
  expect(boxOf(parts.get('a')).max.z).toBeCloseTo(1, 6);
  const sideways = Array.from(parts.get('a')?.attributes.normal.array ?? []).filter((_, i) => i % 3 === 0);
  // The wall drops 0.05 over a width of 0.1, so a straight one has a sideways normal of 0.5 /
  // √1.25 ≈ 0.447.
  expect(Math.max(...sideways)).toBeGreaterThan(0.4);
  expect(Math.min(...sideways)).toBeGreaterThan(-1e-3);
});

test('a sideways relief sinks both sides of the car', () => {
  const flanks: RegionSpec = { key: 'a', field: ({ nx }) => Math.abs(nx) - 0.5, relief: { depth: -0.1, axis: 'x' } };
  const parts = runSync(splitByFields(new BoxGeometry(2, 1, 1), [flanks], 'body', 0));
  // Each flank moves inwards by 0.1, leaving 2 - 0.2 = 1.8.
  expect(boxOf(parts.get('a')).getSize(new Vector3()).x).toBeCloseTo(1.8);
});
