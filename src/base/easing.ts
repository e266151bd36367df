/** The curves of the menu's small animations. Each takes its progress from 0 to 1 and stays put outside that. */
import { clamp } from './maths';

const OVERSHOOT = 2.2;

export function easeOutCubic(progress: number): number {
  return 1 - (1 - clamp(progress, 0, 1)) ** 3;
}

export function easeInOutCubic(progress: number): number {
  const t = clamp(progress, 0, 1);
  return t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2;
}

/** Shoots some 15 % past its goal, and settles. */
export function easeOutBack(progress: number): number {
  const left = clamp(progress, 0, 1) - 1;
  return 1 + (OVERSHOOT + 1) * left ** 3 + OVERSHOOT * left ** 2;
}
