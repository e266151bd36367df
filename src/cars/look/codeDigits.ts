/** The numbers inside a look's compact codes: whole, within a range, and written in base 36. */
import { clamp } from '@/base/maths';

const RADIX = 36;

/** Rounded and clamped; what is not a finite number counts as the lower bound. */
export function wholeWithin(value: number, lo: number, hi: number): number {
  // Adding 0 turns the -0 of a small negative number into 0.
  return Number.isFinite(value) ? clamp(Math.round(value) + 0, lo, hi) : lo;
}

export function writeDigits(value: number, width = 1): string {
  return value.toString(RADIX).padStart(width, '0');
}

export function readDigits(code: string, at: number, width = 1): number {
  return Number.parseInt(code.slice(at, at + width), RADIX);
}

/** Whether a value from outside is a text of the given form. */
export function isCode(value: unknown, pattern: RegExp): value is string {
  return typeof value === 'string' && pattern.test(value);
}
