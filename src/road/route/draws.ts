/** The random draws of which roads are made. All follow `withRandom`, so that a seed gives the same road again. */
import { randRange } from '@/base/maths';
import type { Range, Side } from '@/track/routeModel';

export function chance(probability: number): boolean {
  return randRange(0, 1) < probability;
}

export function drawCount([min, max]: Range): number {
  return Math.round(randRange(min, max));
}

export function randomSign(): Side {
  return chance(0.5) ? -1 : 1;
}
