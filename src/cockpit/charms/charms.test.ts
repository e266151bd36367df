/*
 * Checks the modelled charms by their bounding boxes, then fits pendulums to flat panes at a fixed
 * z and brakes hard to see how far they swing.
 */
import { Box3, Group } from 'three';
import { expect, test } from 'vitest';
import { CharmPendulum, fitCharmSwing } from './CharmPendulum';
import { CHARMS } from './charmCatalogue';
import { charmGeometry } from './charmShapes';

const hung = CHARMS.filter(({ id }) => id !== 'none');

test('every charm hangs below its pivot and is small enough for a mirror', () => {
  for (const { id } of hung) {
    const { min, max } = charmGeometry(id)?.boundingBox ?? new Box3();
    expect([max.y < 0.01, min.y > -0.2, max.x - min.x < 0.08], id).toEqual([true, true, true]);
  }
});

function brakeHard(charm: CharmPendulum): number {
  let farthest = -1;
  // Losing 0.4 in 1/60 s is a deceleration of 24, beyond `fullAccel`, so the load along the car
  // stays at its limit of −1 after the first frame, which has no earlier speed to compare.
  for (let speed = 60; speed > 0; speed -= 0.4) {
    charm.update(1 / 60, { steer: 0.5, speed, braking: true });
    farthest = Math.max(farthest, charm.meshObject.rotation.x);
  }
  return farthest;
}

test('a charm swings as far as the windscreen allows, and not at all with reduced motion', () => {
  const cabin = new Group();
  const free = new CharmPendulum('dice');
  const tight = new CharmPendulum('dice');
  cabin.add(free.group, tight.group);
  fitCharmSwing(free, cabin, () => -1);
  fitCharmSwing(tight, cabin, () => -0.1);
  // Exact, because the first limit tried already clears a pane 1 m away.
  expect(free.maxFwd).toBe(0.6);
  expect(tight.maxFwd).toBeLessThan(0.6);
  expect(tight.maxFwd).toBeGreaterThan(0);
  expect(brakeHard(free)).toBeGreaterThan(tight.maxFwd);
  expect(brakeHard(tight)).toBeCloseTo(tight.maxFwd);

  const calm = new CharmPendulum('dice');
  calm.calm = true;
  expect(brakeHard(calm)).toBeCloseTo(-0.3);
});
