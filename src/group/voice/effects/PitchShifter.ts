/**
 * Raises or lowers a voice without changing its speed. It reads its memory faster or slower than it is written, and when
 * the two come too close it leaps by whole waves of the voice, so that the leap is not heard.
 */

/** In samples. A leap is as long as a wave of any voice, from 40 to 200 Hz at 48 kHz. */
const MEMORY = 4096;
const LEAP = { shortest: 240, longest: 1200, fade: 256 } as const;
const COMPARED = { samples: 256, step: 4 } as const;
const LEAST_DELAY = 2 * LEAP.fade;
const MOST_DELAY = LEAST_DELAY + LEAP.longest + COMPARED.samples;

export class PitchShifter {
  private readonly memory = new Float32Array(MEMORY);
  private written = 0;
  /** How far behind the newest sample it reads. */
  private delay = (LEAST_DELAY + MOST_DELAY) / 2;
  /** The place that is being left, and how much of the change is still to come. */
  private oldDelay = 0;
  private fadeLeft = 0;

  process(input: Float32Array, output: Float32Array, ratio: number): void {
    for (let n = 0; n < input.length; n++) {
      this.memory[this.written++ % MEMORY] = input[n];
      this.delay += 1 - ratio;
      this.oldDelay += 1 - ratio;
      if (this.fadeLeft === 0) this.leapIfDue();
      output[n] = this.read(this.delay);
      if (this.fadeLeft === 0) continue;
      const old = this.fadeLeft-- / LEAP.fade;
      output[n] += (this.read(this.oldDelay) - output[n]) * old;
    }
  }

  private leapIfDue(): void {
    const direction = this.delay < LEAST_DELAY ? 1 : this.delay > MOST_DELAY ? -1 : 0;
    if (direction === 0) return;
    this.oldDelay = this.delay;
    this.delay += direction * this.bestLeap(direction);
    this.fadeLeft = LEAP.fade;
  }

  /** To where the sound is most like the present one. */
  private bestLeap(direction: number): number {
    const here = this.written - Math.round(this.delay);
    let best: number = LEAP.shortest;
    let bestLikeness = -Infinity;
    for (let leap: number = LEAP.shortest; leap <= LEAP.longest; leap += COMPARED.step) {
      const likeness = this.likeness(here, here - direction * leap);
      if (likeness <= bestLikeness) continue;
      bestLikeness = likeness;
      best = leap;
    }
    return best;
  }

  private likeness(here: number, there: number): number {
    let product = 0;
    let energy = 1e-9;
    for (let n = -COMPARED.samples; n < 0; n += COMPARED.step) {
      const other = this.at(there + n);
      product += this.at(here + n) * other;
      energy += other * other;
    }
    return product / Math.sqrt(energy);
  }

  private read(delay: number): number {
    const place = this.written - delay;
    const whole = Math.floor(place);
    const before = this.at(whole);
    return before + (this.at(whole + 1) - before) * (place - whole);
  }

  private at(place: number): number {
    return place < 0 ? 0 : this.memory[place % MEMORY];
  }
}
