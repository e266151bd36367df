/*
 * Hand-placed cars around one slanted line of sight show which ones interrupt it, and that the
 * longest of those gives the result.
 */
import { expect, test } from 'vitest';
import { blockerLength } from './roadObstacles';
import type { TrafficManager } from './TrafficManager';

test('the view of a wreck is blocked by a car in the next lane, and not by the one that it has hit', () => {
  const car = (x: number, z: number, length = 4.5) => ({ x, z, speed: 0, build: { width: 1.9, length } });
  const blocker = (...obstacles: ReturnType<typeof car>[]) =>
    blockerLength({ gathered: true, obstacles } as unknown as TrafficManager, { x: -6, z: -3.6 }, { x: 0, z: 0.2 });
  expect([blocker(), blocker(car(0, -5)), blocker(car(-3.6, 9)), blocker(car(-7.2, -3))]).toEqual([0, 0, 0, 0]);
  // At x -3.6 the line is at z -2.08, 6.08 m from the long car, within its 5.5 plus 1.5.
  expect([blocker(car(-3.6, -3)), blocker(car(-3.6, -3), car(-3.6, 4, 11))]).toEqual([4.5, 11]);
});
