/** A list of timings with a fixed capacity, so that measuring frames never makes garbage of its own. */

export class SampleList {
  readonly values: Float32Array;
  count = 0;

  constructor(capacity: number) {
    this.values = new Float32Array(capacity);
  }

  /** A full list takes no more. */
  add(ms: number): void {
    if (this.count < this.values.length) this.values[this.count++] = ms;
  }

  addAll(other: SampleList): void {
    for (let index = 0; index < other.count; index++) this.add(other.values[index]);
  }

  clear(): void {
    this.count = 0;
  }

  /** Empties `source` into this list, in place of what it held. */
  takeFrom(source: SampleList): this {
    this.clear();
    this.addAll(source);
    source.clear();
    return this;
  }

  /** The value that `share` of the samples do not exceed. It sorts the list. */
  percentile(share: number): number {
    const sorted = this.values.subarray(0, this.count).sort();
    return sorted[Math.min(this.count - 1, Math.floor(share * this.count))];
  }
}
