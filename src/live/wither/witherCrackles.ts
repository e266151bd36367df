/** The sound of dry wood giving way: a few clicks rung through one resonance, made once and played at random. */
import type { Random } from '@/base/seededGenerators';
import { liveGraph } from '@/sound/contextLife';
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  monoBuffer,
  pannerNode,
} from '@/sound/graph/nodes';
import type { SoundEngine } from '@/sound/SoundEngine';

const SMALL_CRACKLES = 5;
const LONG = {
  fromLevel: 0.45,
  chance: 0.22,
  quickensUntilS: 0.38,
  firstGapS: 0.07,
  quickening: 0.86,
  hz: 520,
} as const;
/**
 * `pole` must stay below 1, or the resonance would grow instead of dying away. At 0.992 it falls
 * to about a third in 125 samples, some 2.6 ms at 48 kHz.
 */
const WOOD = { pole: 0.992, drive: 0.06, dry: 0.55, clickDecay: 6, fewestSamples: 8, fadeS: 0.012, peak: 0.9 } as const;

/** Times in seconds. */
interface Click {
  time: number;
  amplitude: number;
  length: number;
}

interface Crackle {
  clicks: Click[];
  seconds: number;
  hz: number;
}

/**
 * Two to five clicks, 6 to 28 ms apart, in wood that rings somewhere between 700 and 1600 Hz.
 */
function smallCrackle(random: Random): Crackle {
  const clicks: Click[] = [];
  let time = 0.002;
  for (let left = 2 + Math.floor(4 * random()); left > 0; left--) {
    clicks.push({ time, amplitude: 0.4 + 0.6 * random(), length: 0.0015 + 0.003 * random() });
    time += 0.006 + 0.022 * random();
  }
  // The extra 0.07 s leave room for the last click to ring out.
  return { clicks, seconds: time + 0.07, hz: 700 + 900 * random() };
}

/** A branch that creaks faster and faster, and then snaps. */
function longCrackle(random: Random): Crackle {
  const clicks: Click[] = [];
  // Were each gap drawn at its shortest, 0.6 of its length, they would add up to less than 0.3 s
  // and miss the 0.38. The limit on the gap ends the loop after 29 clicks at most.
  let time = 0.004;
  // The gaps shrink so fast that an unlucky row of draws might never get there.
  for (let gap: number = LONG.firstGapS; time < LONG.quickensUntilS && gap > 0.001; gap *= LONG.quickening) {
    clicks.push({ time, amplitude: 0.25 + 0.35 * random(), length: 0.0012 + 0.002 * random() });
    time += gap * (0.6 + 0.8 * random());
  }
  clicks.push(
    { time: time + 0.01, amplitude: 1, length: 0.006 },
    { time: time + 0.022, amplitude: 0.6, length: 0.004 },
  );
  return { clicks, seconds: time + 0.16, hz: LONG.hz };
}

/**
 * Lays bursts of noise where the clicks are, sends them through a resonance at `hz`, fades out the
 * end and brings the whole to one peak.
 */
function synthesise({ clicks, seconds, hz }: Crackle, rate: number, random: Random): Float32Array {
  const samples = new Float32Array(Math.floor(seconds * rate));
  for (const { time, amplitude, length } of clicks) {
    const first = Math.floor(time * rate);
    // At a low sample rate a click of about a millisecond would otherwise be too few samples to
    // hear.
    const count = Math.max(WOOD.fewestSamples, Math.floor(length * rate));
    for (let k = 0; k < count && first + k < samples.length; k++) {
      // Added, not set, because clicks may overlap. Each one falls to about e^-6, a
      // four-hundredth, by its end.
      samples[first + k] += (2 * random() - 1) * amplitude * Math.exp((-WOOD.clickDecay * k) / count);
    }
  }

  // A resonator with two poles: each output is made from the two before it, and the cosine sets
  // the pitch at which they ring.
  const feedback = 2 * WOOD.pole * Math.cos((2 * Math.PI * hz) / rate);
  const fadeSamples = Math.min(samples.length, WOOD.fadeS * rate);
  let [ring, ringBefore, peak] = [0, 0, 0];
  for (let i = 0; i < samples.length; i++) {
    const next = WOOD.drive * samples[i] + feedback * ring - WOOD.pole ** 2 * ringBefore;
    ringBefore = ring;
    ring = next;
    // The last factor reaches 0 at the last sample, so the recording does not end in a click of
    // its own.
    samples[i] = (WOOD.dry * samples[i] + ring) * Math.min(1, (samples.length - 1 - i) / fadeSamples);
    peak = Math.max(peak, Math.abs(samples[i]));
  }
  // Silence has no peak to divide by and is returned as it is.
  return peak > 0 ? samples.map((sample) => (sample * WOOD.peak) / peak) : samples;
}

export class Crackles {
  private buffers: { small: AudioBuffer[]; long: AudioBuffer } | null = null;

  constructor(
    private readonly audio: SoundEngine,
    private readonly random: Random,
  ) {}

  /** Louder and brighter as `level` goes from 0 to 1. */
  play(level: number): void {
    const { random } = this;
    const graph = liveGraph(this.audio);
    // Without a running sound graph this crackle is skipped, and nothing is recorded yet.
    if (!graph) return;
    const { ctx, master } = graph;
    const record = (crackle: Crackle) => monoBuffer(ctx, synthesise(crackle, ctx.sampleRate, random));
    // Recorded at the first crackle, since only then is the context's sample rate known, and kept
    // for all later ones.
    this.buffers ??= {
      small: Array.from({ length: SMALL_CRACKLES }, () => record(smallCrackle(random))),
      long: record(longCrackle(random)),
    };

    const big = level > LONG.fromLevel && random() < LONG.chance;
    const buffer = big ? this.buffers.long : this.buffers.small[Math.floor(SMALL_CRACKLES * random())];
    // A speed between 0.85 and 1.15 also shifts the pitch, so that six recordings do not sound
    // like six.
    const source = bufferSource(ctx, buffer, 0.85 + 0.3 * random());
    const nodes = [
      filterNode(ctx, 'lowpass', 1800 + 1600 * level),
      gainNode(ctx, (0.08 + 0.14 * level) * (big ? 1.1 : 0.8 + 0.4 * random())),
      pannerNode(ctx, (2 * random() - 1) * 0.6),
    ];
    chain(source, ...nodes, master);
    // Every crackle builds its own nodes, which would pile up on the master if they stayed
    // connected.
    disconnectAtEnd(source, ...nodes);
    source.start();
  }
}
