/*
 * Checks where a demonstration steers: a player and a few cars are set on lane centres, and each
 * chooser is asked for its lane or line. Several cases sit at or near the distance limits, so
 * moving a limit can fail them.
 */
import { expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import { type CoachCar, dodgeLane, freeLane, grazeTarget, laneAheadTarget } from './coachAssist';

/**
 * Takes the distance ahead as a positive number and negates it, so −7 puts a car 7 m behind.
 */
function car(lane: number, aheadM: number, more: Partial<CoachCar> = {}): CoachCar {
  return { lane, x: laneX(lane), z: -aheadM, hit: false, controlled: false, build: { width: 1.8 }, ...more };
}
const inLane = (lane: number, ...cars: CoachCar[]) => ({ px: laneX(lane), cars });

test('a free lane exists, is not taken, and a wreck does not take it', () => {
  expect(freeLane(inLane(0), -1)).toBe(1);
  expect(freeLane(inLane(0, car(1, 20)), -1)).toBeNull();
  expect(freeLane(inLane(2, car(1, 20, { hit: true })), -1)).toBe(1);
  expect(freeLane(inLane(2, car(1, -7, { controlled: true })), -1)).toBe(1);
});

test('a graze passes on the near side, or on the other where the edge or a car is in the way', () => {
  // The 2.4 is half the two widths together plus the gap of 0.55; 18 m is the nearest distance
  // still accepted.
  expect(grazeTarget(inLane(3, car(1, 18)))).toBeCloseTo(laneX(1) + 2.4);
  expect(grazeTarget(inLane(3, car(1, 17)))).toBeNull();
  expect(grazeTarget(inLane(0, car(0, 40)))).toBeCloseTo(laneX(0) + 2.4);
  expect(grazeTarget(inLane(3, car(1, 40), car(2, 45)))).toBeCloseTo(laneX(1) - 2.4);
});

test('a flash is meant for the nearest car that would see it', () => {
  const ignored = [car(0, 5), car(0, 60), car(1, 10, { controlled: true })];
  expect(laneAheadTarget(inLane(2, ...ignored))).toBeNull();
  expect(laneAheadTarget(inLane(2, ...ignored, car(1, 40), car(3, 30)))).toBe(laneX(3));
});

test('a dodge goes toward the middle, and is finished before the next begins', () => {
  expect(dodgeLane(inLane(2, car(2, 30)), null)).toBe(1);
  expect(dodgeLane(inLane(2, car(2, 30), car(1, 0), car(3, 0)), null)).toBe(2);
  // Lane 3 is blocked too, yet the goal stands until the car gets there.
  expect(dodgeLane(inLane(2, car(2, 30), car(3, 30)), 3)).toBe(3);
});
