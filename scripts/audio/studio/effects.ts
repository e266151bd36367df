// The studio's effects and its meter. All of them treat a recording as a ring: what rings on past the end is heard at
// the start, and so a loop has no seam.
import { filter, fromDb, RATE, type Stereo, silence, toSamples } from './signal';

/** Longer than any echo or room takes to die away. */
const RUN_UP_SECONDS = 8;

/** Runs an effect over the ring. It first hears the ring's end, so that it reaches the start already sounding. */
export function around(input: Float32Array, effect: (sample: number) => number): Float32Array {
  for (const sample of input.subarray(-toSamples(RUN_UP_SECONDS))) effect(sample);
  return input.map(effect);
}

function bothSides([left, right]: Stereo, effect: (side: Float32Array, index: number) => Float32Array): Stereo {
  return [effect(left, 0), effect(right, 1)];
}

export function lowCut(input: Stereo, hz: number): Stereo {
  return bothSides(input, (side) => {
    const cut = filter('high');
    return around(side, (sample) => cut(sample, hz));
  });
}

/** Draws the sides toward the middle: all the way at a `width` of 0. */
export function narrowed([left, right]: Stereo, width: number): Stereo {
  const [near, far] = [(1 + width) / 2, (1 - width) / 2];
  return [
    left.map((sample, n) => near * sample + far * right[n]),
    right.map((sample, n) => near * sample + far * left[n]),
  ];
}

class DelayLine {
  private readonly samples: Float32Array;
  private at = 0;

  constructor(seconds: number) {
    this.samples = new Float32Array(toSamples(seconds));
  }

  get out(): number {
    return this.samples[this.at];
  }

  feed(sample: number): void {
    this.samples[this.at] = sample;
    this.at = (this.at + 1) % this.samples.length;
  }
}

const ECHO = { feedback: 0.42, dullHz: 3200, lowCutHz: 300 } as const;

/** Repeats that grow duller, each side in its own time. */
export function echo(input: Stereo, seconds: readonly [left: number, right: number]): Stereo {
  return bothSides(lowCut(input, ECHO.lowCutHz), (side, index) => {
    const [line, dull] = [new DelayLine(seconds[index]), filter('low')];
    return around(side, (sample) => {
      const repeat = dull(line.out, ECHO.dullHz);
      line.feed(sample + ECHO.feedback * repeat);
      return repeat;
    });
  });
}

/** No two lengths, in seconds, share a rhythm. The right side's room is a little larger. */
const ROOM = {
  walls: [0.0313, 0.0379, 0.0437, 0.0509, 0.0593, 0.0677, 0.0761, 0.0883],
  scatter: [0.0047, 0.0036, 0.0127, 0.0093],
  scattering: 0.62,
  rightSize: 1.071,
  dullHz: 5200,
  lowCutHz: 240,
} as const;

/** Delay lines that all feed each other, behind all-passes that smear each hit. It falls by 60 dB in `seconds`. */
export function reverb(input: Stereo, seconds: number): Stereo {
  return bothSides(lowCut(input, ROOM.lowCutHz), (side, index) => {
    const size = index === 0 ? 1 : ROOM.rightSize;
    const scatter = ROOM.scatter.map((length) => new DelayLine(size * length));
    const walls = ROOM.walls.map((length, wall) => ({
      line: new DelayLine(size * length),
      kept: fromDb((-60 * size * length) / seconds),
      sign: wall % 2 === 0 ? 1 : -1,
      dull: filter('low', 0.5),
    }));
    return around(side, (sample) => {
      let smeared = sample;
      for (const line of scatter) {
        const fed = smeared + ROOM.scattering * line.out;
        smeared = line.out - ROOM.scattering * fed;
        line.feed(fed);
      }
      let [shared, heard] = [0, 0];
      for (const { line, sign } of walls) {
        shared += (2 * line.out) / walls.length;
        heard += (sign * line.out) / Math.sqrt(walls.length);
      }
      for (const { line, kept, dull } of walls) line.feed(dull(smeared + kept * (line.out - shared), ROOM.dullHz));
      return heard;
    });
  });
}

const LIMITER = { attackSeconds: 0.004, releaseSeconds: 0.09 } as const;

/** Turns down just before each peak, and recovers after it. */
export function limited([left, right]: Stereo, ceiling: number): Stereo {
  const easing = (seconds: number) => {
    const recovery = 1 / toSamples(seconds);
    let gain = 1;
    return (allowed: number) => {
      gain = Math.min(allowed, gain + (1 - gain) * recovery);
      return gain;
    };
  };
  const allowed = left.map((sample, n) => Math.min(1, ceiling / Math.max(Math.abs(sample), Math.abs(right[n]))));
  const released = around(allowed, easing(LIMITER.releaseSeconds));
  const gains = around(released.reverse(), easing(LIMITER.attackSeconds)).reverse();
  return bothSides([left, right], (side) => side.map((sample, n) => sample * gains[n]));
}

export function mixInto(bus: Stereo, input: Stereo, gain: number): void {
  for (const [index, side] of input.entries()) for (let n = 0; n < side.length; n++) bus[index][n] += gain * side[n];
}

export function amplified(input: Stereo, db: number): Stereo {
  const output = silence(input[0].length);
  mixInto(output, input, fromDb(db));
  return output;
}

/** The ear hears little of the deepest bass, and the treble 4 dB louder than it is. */
const METER = {
  lowCutHz: 38,
  trebleHz: 1500,
  trebleLift: 0.585,
  blockSeconds: 0.4,
  gateDb: -10,
  offsetDb: -0.69,
} as const;

/** Loudness as a broadcast meter reads it, nearly: only the stretches in which something plays count. */
export function loudnessDb(input: Stereo): number {
  const block = METER.blockSeconds * RATE;
  const powers = new Array<number>(Math.ceil(input[0].length / block)).fill(0);
  for (const side of input) {
    const cut = filter('high', 0.5);
    const follow = 1 - Math.exp((-2 * Math.PI * METER.trebleHz) / RATE);
    let lows = 0;
    for (let n = 0; n < side.length; n++) {
      const heard = cut(side[n], METER.lowCutHz);
      lows += (heard - lows) * follow;
      powers[Math.floor(n / block)] += (heard + METER.trebleLift * (heard - lows)) ** 2 / block;
    }
  }
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  const gate = mean(powers.filter((power) => power > 1e-7)) * 10 ** (METER.gateDb / 10);
  return METER.offsetDb + 10 * Math.log10(mean(powers.filter((power) => power > gate)));
}
