/**
 * Answers a line along the car from samples. A line is worked out from outlines with hundreds of points, and the people
 * in a cabin ask for its walls and its roof thousands of times a frame.
 */
import { clamp, lerp } from '@/base/maths';
import type { AlongCar } from './cabinFrame';

const PER_M = 100;
/** No car reaches further from its middle. */
const END_M = 4;
const LAST = 2 * END_M * PER_M;

export function sampledAlong(exact: AlongCar): AlongCar {
  let samples: Float64Array | null = null;
  return (z) => {
    samples ??= new Float64Array(LAST + 1).fill(Number.NaN);
    const at = clamp((z + END_M) * PER_M, 0, LAST - 1);
    const before = Math.floor(at);
    if (Number.isNaN(samples[before])) samples[before] = exact(before / PER_M - END_M);
    if (Number.isNaN(samples[before + 1])) samples[before + 1] = exact((before + 1) / PER_M - END_M);
    return lerp(samples[before], samples[before + 1], at - before);
  };
}
