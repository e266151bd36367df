/** What both buffers of a remote car need to read a position between two samples. */

/** The cubic from `from` to `to` with the given slopes (change over the whole span), at `t` in 0..1. */
export function hermite(from: number, fromSlope: number, to: number, toSlope: number, t: number): number {
  const rise = to - from;
  return from + t * (fromSlope + t * (3 * rise - 2 * fromSlope - toSlope + t * (fromSlope + toSlope - 2 * rise)));
}

/** Of two or more samples, the index of the one that opens the span around `time`; 0 when it lies before them all. */
export function spanAround(samples: readonly { t: number }[], time: number): number {
  let index = samples.length - 2;
  while (index > 0 && samples[index].t > time) index--;
  return index;
}

/** Keeps a value within `limit` of zero. */
export function within(value: number, limit: number): number {
  return Math.max(-limit, Math.min(limit, value));
}

/** A buffer's delay one step nearer to the wanted one. A quick change would show as a change of the car's speed. */
export function easeDelay(delay: number, wanted: number, dt: number, pace: { time: number; rate: number }): number {
  return delay + within((wanted - delay) * (1 - Math.exp(-dt / pace.time)), pace.rate * dt);
}
