/*
 * Runs one low-quality `KitSmoke` through its start, one step and its disposal, reading the
 * sprites' heights from its group.
 */
import { Group } from 'three';
import { expect, test } from 'vitest';
import { KitSmoke, kitSmokeMaterials } from './KitSmoke';

test('the puffs rise from the bonnet and start again; low quality has two and no mist', () => {
  const car = new Group();
  const smoke = new KitSmoke(4.4, true);
  car.add(smoke.group);
  const heights = () => smoke.group.children.map(({ position }) => position.y);
  expect(heights()).toEqual([1.05, expect.closeTo(1.7)]);
  smoke.update(1.2, true);
  // The ages go from 0 and 0.8 s to 1.2 and 0.4 s, as 2.0 wraps at the 1.6 s life.
  expect(heights()).toEqual([expect.closeTo(2.025), expect.closeTo(1.375)]);
  expect(smoke.group.children.every(({ position }) => position.z < 0)).toBe(true);
  expect(kitSmokeMaterials().mist.opacity).toBe(0.2);
  expect(new KitSmoke(4.4, false).group.children).toHaveLength(5);
  smoke.dispose();
  expect(car.children).toEqual([]);
});
