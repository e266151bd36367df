/*
 * Checks the circuits as data and the venues as built geometry. A lap is first integrated metre by
 * metre from its segments, with no venue involved. The sets are then made inside the tests, moved
 * with `frame`, and read back through the vertex positions of their named meshes and through the
 * slots of their yard.
 */
import type { Mesh } from 'three';
import { expect, test } from 'vitest';
import { CIRCUITS, circuitCurves } from '@/track/circuits';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import type { VenueSet } from '../VenueSet';
import { CircuitSet } from './CircuitSet';
import { DragSet } from './DragSet';

installCanvas();

const circuits = Object.values(CIRCUITS);

/**
 * Gives the vertices as x, y, z in the mesh's own space, in buffer order, so index 2 takes array
 * items 6 to 8. Moving the venue does not change them.
 */
function corners(venue: VenueSet, name: string): number[][] {
  const mesh = venue.objects[0].getObjectByName(name) as Mesh;
  const { array } = mesh.geometry.attributes.position;
  return Array.from({ length: array.length / 3 }, (_, at) => [...array.slice(3 * at, 3 * at + 3)]);
}

test.each(circuits)('a lap of $name turns once around and closes on itself', (circuit) => {
  const { lap, segs } = circuit;
  const at = { x: 0, z: 0, heading: 0 };
  // Half of a metre's turn goes before the step and half after it, so the step follows the middle
  // of its arc. With k at 0.02 and a heading of 0, it goes along 0.01 and ends at 0.02. The loop
  // takes whole metres, so a `len` of 2.5 would count as 3.
  for (const { k, len } of segs) {
    for (let step = 0; step < len; step++) {
      at.heading += k / 2;
      at.x += Math.cos(at.heading);
      at.z += Math.sin(at.heading);
      at.heading += k / 2;
    }
  }
  expect(at.heading).toBeCloseTo(2 * Math.PI);
  expect(Math.hypot(at.x, at.z) / lap).toBeLessThan(0.001);
  expect(circuitCurves(circuit).every(({ turn }) => turn !== 0)).toBe(true);
});

test.each(circuits)('$name jumps by a whole lap half way round, and each lap looks like the next', (circuit) => {
  const venue = new CircuitSet(circuit, 'high');
  const { lap } = circuit;
  const [root] = venue.objects;
  // The two frames are 2 cm apart, which disappears in the tolerance of 0.05, so the difference is
  // the jump itself.
  venue.frame(1.5 * lap - 0.01);
  const before = root.position.z;
  venue.frame(1.5 * lap + 0.01);
  expect(before - root.position.z).toBeCloseTo(lap, 1);

  for (const name of ['solid', 'lit', 'deck', 'banner', 'pool']) {
    const all = corners(venue, name);
    const each = all.length / 3;
    // The buffer has to hold three laps one after the other, with their vertices in the same
    // order. Vertex `each + at` is compared with vertex `at`, and lies one lap lower in z: on a
    // lap of 1000 m, -10 is paired with -1010.
    const apart = all.slice(each).filter(([x, y, z], at) => {
      const [otherX, otherY, otherZ] = all[at];
      return Math.hypot(x - otherX, y - otherY, z + lap - otherZ) > 0.01;
    });
    // The mesh's name is in the comparison so that a failure tells which one differs.
    expect([name, apart]).toEqual([name, []]);
  }
  venue.frame(lap - 37);
  expect(venue.yard.position.z + venue.yardCenter.z).toBeCloseTo(0);
});

test.each([
  ['kart', () => new CircuitSet(CIRCUITS.kart, 'high')],
  ['arena', () => new CircuitSet(CIRCUITS.quadradao, 'micro')],
  ['drag', () => new DragSet(402, 8.6, 'mid')],
])('%s is five meshes, leaves the road free, and has room for thirty cars inside its yard', (_, make) => {
  const venue = make();
  expect(venue.objects[0].children.filter((child) => 'isMesh' in child)).toHaveLength(5);
  const inTheWay = corners(venue, 'solid').filter(([x, y]) => Math.abs(x) < ROAD_HALF_WIDTH && y < 6);
  expect(inTheWay).toEqual([]);

  const { slots, yardCenter } = venue;
  expect(slots).toHaveLength(30);
  for (const [index, { x, z }] of slots.entries()) {
    expect(Math.abs(x - yardCenter.x)).toBeLessThan(6.5 - 2.3);
    expect(Math.abs(z - yardCenter.z)).toBeLessThan(25 - 1);
    // Only later slots are looked at, so each pair is tested once. Two slots clash only when they
    // are close in both directions: side by side 5 m apart is fine at the same z.
    const tooNear = slots.some((other, at) => at > index && Math.abs(other.x - x) < 5 && Math.abs(other.z - z) < 2.2);
    expect(tooNear).toBe(false);
  }
});
