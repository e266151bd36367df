/** Short lists of the latest measurements, and what is read from them. */

/** Appends a sample, and forgets the oldest once there are more than `kept`. */
export function keepLast<Sample>(samples: Sample[], sample: Sample, kept: number): void {
  samples.push(sample);
  if (samples.length > kept) samples.shift();
}

export function sum(samples: readonly number[]): number {
  return samples.reduce((total, sample) => total + sample, 0);
}

/** 0 without samples. */
export function mean(samples: readonly number[]): number {
  return sum(samples) / Math.max(1, samples.length);
}

/** The sample that `share` (0 to 1) of the others lie below. The list may be in any order, but not empty. */
export function percentile(samples: readonly number[], share: number): number {
  const sorted = [...samples].sort((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))];
}
