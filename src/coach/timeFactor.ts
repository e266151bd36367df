/** Slow motion that is eased into and out of, as the film and the training have it. */

/** Covers `share` of the way to the target, and lands on it from within `snap`. */
export function easeTimeFactor(factor: number, target: number, share: number, snap: number): number {
  const next = factor + (target - factor) * Math.min(1, share);
  return Math.abs(target - next) < snap ? target : next;
}
