/** Two ways to keep frame times in constant memory: all of them coarsely, or the latest exactly. */

const BINS_PER_MS = 4;
/**
 * Longer times are counted in the last bin, so no quantile of the histogram exceeds 200.
 */
const LONGEST_MS = 200;
const RING_SAMPLES = 900;

/** Both answer NaN while they are empty. */
export interface Statistic {
  count: number;
  mean(): number;
  quantile(share: number): number;
}

export class FrameHistogram implements Statistic {
  count = 0;
  private sum = 0;
  /**
   * 801 bins: 0 to 200 ms in quarters, both ends included.
   */
  private readonly bins = new Uint32Array(LONGEST_MS * BINS_PER_MS + 1);

  add(ms: number): void {
    // 16.7 ms goes to bin 67 and reads back as 16.75. The clamp keeps negative and very long times
    // inside the array.
    this.bins[Math.min(this.bins.length - 1, Math.max(0, Math.round(ms * BINS_PER_MS)))]++;
    this.count++;
    // Summed unrounded and uncapped, so the mean stays exact where the bins are not.
    this.sum += ms;
  }

  mean(): number {
    return this.sum / this.count;
  }

  quantile(share: number): number {
    if (this.count === 0) return Number.NaN;
    let total = 0;
    for (const [bin, count] of this.bins.entries()) {
      total += count;
      if (total >= this.count * share) return bin / BINS_PER_MS;
    }
    return LONGEST_MS;
  }

  filledBins(): [ms: number, count: number][] {
    return [...this.bins].flatMap((count, bin) => (count > 0 ? [[bin / BINS_PER_MS, count]] : []));
  }
}

export class SampleRing implements Statistic {
  count = 0;
  private next = 0;
  private readonly samples = new Float32Array(RING_SAMPLES);

  add(ms: number): void {
    this.samples[this.next] = ms;
    this.next = (this.next + 1) % RING_SAMPLES;
    this.count = Math.min(RING_SAMPLES, this.count + 1);
  }

  mean(): number {
    // Until the ring is full only its first `count` places are filled; the zeros behind them must
    // not count.
    return this.samples.subarray(0, this.count).reduce((sum, ms) => sum + ms, 0) / this.count;
  }

  quantile(share: number): number {
    // slice copies, so sorting leaves the ring's order alone; typed arrays sort by number. A share
    // of 1 is clamped to the last index, the maximum.
    const sorted = this.samples.slice(0, this.count).sort();
    return sorted.at(Math.min(this.count - 1, Math.floor(share * this.count))) ?? Number.NaN;
  }
}
