/*
 * Pins the lane rules down at their borders, using 4 m long cars as plain objects. The cases go
 * from finding a lane, through looking ahead and changing over, to undoing overlaps. Smaller z is
 * ahead throughout.
 */
import { expect, test } from 'vitest';
import { carAheadInLane, laneChangeClear, laneGapAhead, laneOf, resolveOverlaps, rivalFollowSpeed } from './laneRules';

const car = (x: number, z: number, speed = 20) => ({ x, z, speed, build: { width: 2, length: 4 } });
const mover = (x = 0, z = 0) => ({ x, z, speed: 30, build: { width: 2, length: 4 } });

test('a lane line belongs to the lane on its right, and the verge to the outer lane', () => {
  expect([-20, -7.2, -3.6, 0, 3.6, 7.2].map(laneOf)).toEqual([0, 0, 1, 2, 3, 3]);
});

test('a level car is not ahead, but blocks its lane', () => {
  const level = [car(3.6, 0)];
  expect(carAheadInLane(level, mover(), 3.6)).toBeNull();
  expect(laneChangeClear(level, mover(), 3.6)).toBe(false);
  expect(laneChangeClear(level, mover(), 3.6, level[0])).toBe(true);
  expect([laneGapAhead(level, mover(), 3.6), laneGapAhead([car(0, 30)], mover(), 0)]).toEqual([-4, 120]);
});

test.each([
  { gap: 20, speed: 40, clear: true },
  { gap: 8, speed: 20, clear: false },
  { gap: 4, speed: 17.5, clear: false },
])('closing at 10 m/s on a car $gap m ahead', ({ gap, speed, clear }) => {
  // Both half lengths add up to 4 m, hence -4 - gap. Following needs 5 + 100 / 48 + 2, about 9.1
  // m, and changing lane 4 + 5 = 9 m, so 8 m fails both; under 5 m the racer also drops back by
  // 2.5 m/s.
  const list = [car(0, -80), car(0, -4 - gap)];
  expect(rivalFollowSpeed(list, mover(), 40)).toBe(speed);
  expect(laneChangeClear(list, mover(3.6), 0)).toBe(clear);
});

test.each([
  { from: 'the side', z: 1, previousX: 2.5, after: { x: 2.5, z: 1, speed: 30 } },
  { from: 'behind', z: 3, previousX: 1, after: { x: 1, z: 4.2, speed: 20 } },
  { from: 'ahead', z: -3, previousX: 1, after: { x: 1, z: -4.2, speed: 30 } },
])('an overlap from $from is undone', ({ z, previousX, after }) => {
  // Contact begins within 2.05 m across and 4.2 m along. A previous x of 2.5 was clear, so x is
  // restored; from 1 it was not, so z moves.
  const moved = mover(1, z);
  expect(resolveOverlaps([car(0, 0)], moved, previousX)).toBe(true);
  expect(moved).toMatchObject(after);
});
