/** The instruments of the procedural music, and the rack of layers, filters and echo that they play into. */
import type { Random } from '@/base/seededGenerators';
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  oscillatorNode,
  rampBetween,
  SILENCE,
  shaperCurve,
  strike,
  type Wave,
  whiteNoise,
} from '../graph/nodes';

/** A sixteenth note at 124 beats a minute. */
export const STEP_SECONDS = 60 / 124 / 4;

export const LAYERS = ['pad', 'keys', 'drums', 'bass', 'stab', 'lead'] as const;
export type Layer = (typeof LAYERS)[number];

export const CUTOFF_HZ = {
  calm: { bass: 260, stab: 2200 },
  racing: { bass: 520, stab: 2200 },
  boost: { bass: 1500, stab: 4200 },
} as const;

/** Times are in seconds, and detunings in cents. */
interface Envelope {
  readonly peak: number;
  readonly attack: number;
  /**
   * Counted from the end of the attack: env() closes at `attack` + `decay`.
   */
  readonly decay: number;
}
interface NoiseHit {
  readonly filter: BiquadFilterType;
  readonly hz: number;
  readonly peak: number;
  readonly decay: number;
}

/**
 * Three steps are 0.363 s. `feedback` must stay below 1 for the echo to die away: at 0.3 the
 * repeats shrink to 0.3, 0.09 and 0.027 of the first.
 */
const ECHO = { steps: 3, hz: 2600, feedback: 0.3, wet: 0.3 } as const;
/**
 * `tail` must outlast `fadesUntil`, or the oscillators stop before the fade has closed and the
 * note clicks.
 */
const PAD = {
  cents: [-11, 9],
  hz: 700,
  peak: 0.045,
  attack: 0.8,
  fadesBefore: 0.4,
  fadesUntil: 0.5,
  tail: 0.6,
} as const;
/**
 * `lasts` has to exceed `attack` + `decay`, here 0.387 s against 0.367 s, or the note is cut off
 * while it still sounds. The same holds for the stab, lead, kick and snare.
 */
const KEYS = { peak: 0.07, attack: 0.004, decay: 3 * STEP_SECONDS, lasts: 3.2 * STEP_SECONDS } as const;
const BASS = { cents: [-14, 14], attack: 0.006, subFactor: 1.4, tail: 0.05, drive: 2.6, points: 1024, q: 3 } as const;
const STAB = { cents: 6, peak: 0.05, attack: 0.003, decay: 1.2 * STEP_SECONDS, lasts: 1.5 * STEP_SECONDS } as const;
const LEAD = { peak: 0.045, attack: 0.003, decay: 0.9 * STEP_SECONDS, lasts: 1.1 * STEP_SECONDS } as const;
const KICK = { hz: 160, toHz: 40, fall: 0.12, peak: 0.7, attack: 0.003, decay: 0.32, lasts: 0.38 } as const;
const SNARE = { hz: 200, peak: 0.14, attack: 0.002, decay: 0.08, lasts: 0.1, wiresAfter: 0.008 } as const;
const NOISE = { seconds: 1, startsWithin: 0.5, attack: 0.002, tail: 0.05 } as const;
const HITS = {
  kickClick: { filter: 'highpass', hz: 3000, peak: 0.08, decay: 0.012 },
  snareHead: { filter: 'bandpass', hz: 1800, peak: 0.26, decay: 0.16 },
  snareWires: { filter: 'highpass', hz: 4500, peak: 0.12, decay: 0.1 },
  closedHat: { filter: 'highpass', hz: 8000, peak: 0.05, decay: 0.035 },
  openHat: { filter: 'highpass', hz: 8000, peak: 0.08, decay: 0.22 },
  crash: { filter: 'highpass', hz: 5000, peak: 0.09, decay: 1.3 },
} as const satisfies Record<string, NoiseHit>;

export class SynthRack {
  readonly ctx: BaseAudioContext;
  readonly noise: AudioBuffer;
  /** Silent until the mixer opens them. */
  readonly layers: Readonly<Record<Layer, GainNode>>;
  /** Overdrives the bass on its way to the filter. */
  readonly bassIn: WaveShaperNode;
  readonly bassFilter: BiquadFilterNode;
  readonly stabFilter: BiquadFilterNode;
  /**
   * Where the echo begins. keys(), lead() and the stab filter feed it beside their layers, so a
   * layer's gain does not govern its echo.
   */
  readonly echo: DelayNode;

  constructor(
    out: AudioNode,
    readonly random: Random,
  ) {
    const ctx = out.context;
    this.ctx = ctx;
    this.noise = whiteNoise(ctx, NOISE.seconds, random);
    this.layers = Object.fromEntries(LAYERS.map((layer) => [layer, gainNode(ctx, 0)])) as Record<Layer, GainNode>;
    for (const layer of LAYERS) this.layers[layer].connect(out);
    this.echo = buildEcho(out);

    this.bassIn = ctx.createWaveShaper();
    // Quiet input grows about two and a half times, 0.1 to 0.25, while loud input flattens, 1 to
    // 0.99. The filter comes after, so that it also dulls the overtones made here.
    this.bassIn.curve = shaperCurve(BASS.points, (x) => Math.tanh(BASS.drive * x));
    this.bassFilter = filterNode(ctx, 'lowpass', CUTOFF_HZ.racing.bass, BASS.q);
    chain(this.bassIn, this.bassFilter, this.layers.bass);

    this.stabFilter = filterNode(ctx, 'lowpass', CUTOFF_HZ.racing.stab);
    this.stabFilter.connect(this.layers.stab);
    this.stabFilter.connect(this.echo);
  }
}

/**
 * The delay feeds itself through the filter, so each repeat is duller than the last as well as
 * quieter. The output is tapped after the filter, so even the first repeat is dulled.
 */
function buildEcho(out: AudioNode): DelayNode {
  const ctx = out.context;
  // The longest delay allowed, in seconds: a slower step, or more of them, must still fit.
  const delay = ctx.createDelay(1);
  delay.delayTime.value = ECHO.steps * STEP_SECONDS;
  const dull = filterNode(ctx, 'lowpass', ECHO.hz);
  chain(delay, dull, gainNode(ctx, ECHO.feedback), delay);
  chain(dull, gainNode(ctx, ECHO.wet), out);
  return delay;
}

/**
 * Needs at least one output, whose context it takes. All the outputs get the same envelope, which
 * is how a note reaches its layer and the echo alike.
 */
function env({ peak, attack, decay }: Envelope, time: number, ...outputs: AudioNode[]): GainNode {
  const node = gainNode(outputs[0].context, 0);
  strike(node.gain, time, peak, attack, attack + decay);
  for (const output of outputs) node.connect(output);
  return node;
}

/** The oscillators of a note end together, so each takes the node that it plays `into` out of the graph with it. */
function osc(wave: Wave, hz: number, time: number, seconds: number, into: AudioNode, cents = 0): OscillatorNode {
  const source = oscillatorNode(into.context, wave, hz);
  source.detune.value = cents;
  source.connect(into);
  source.start(time);
  source.stop(time + seconds);
  disconnectAtEnd(source, into);
  return source;
}

function noiseHit({ ctx, noise, layers, random }: SynthRack, hit: NoiseHit, time: number, level = 1): void {
  const source = bufferSource(ctx, noise);
  // The crash rings for longer than the buffer lasts.
  source.loop = true;
  const filter = filterNode(ctx, hit.filter, hit.hz);
  const gain = env({ peak: hit.peak * level, attack: NOISE.attack, decay: hit.decay }, time, layers.drums);
  chain(source, filter, gain);
  // A random place in the first half of the noise keeps repeated hits from sounding identical.
  source.start(time, random() * NOISE.startsWithin);
  source.stop(time + hit.decay + NOISE.tail);
  disconnectAtEnd(source, filter, gain);
}

/**
 * A pad of 2 s rises until 0.8, holds until 1.6, is silent at 2.5 and stops at 2.6. Under 1.2 s
 * the fade would start before the rise is over.
 */
export function pad({ ctx, layers }: SynthRack, hz: number, time: number, seconds: number): void {
  const filter = filterNode(ctx, 'lowpass', PAD.hz);
  const swell = gainNode(ctx, 0);
  rampBetween(swell.gain, SILENCE, PAD.peak, time, PAD.attack);
  rampBetween(swell.gain, PAD.peak, SILENCE, time + seconds - PAD.fadesBefore, PAD.fadesBefore + PAD.fadesUntil);
  chain(filter, swell, layers.pad);
  // osc() takes out only the filter, so the swell behind it is let go here.
  for (const cents of PAD.cents) disconnectAtEnd(osc('sawtooth', hz, time, seconds + PAD.tail, filter, cents), swell);
}

export function keys({ layers, echo }: SynthRack, hz: number, time: number): void {
  osc('triangle', hz, time, KEYS.lasts, env(KEYS, time, layers.keys, echo));
}

/**
 * The saws pass through the overdrive and the filter; the sine, an octave lower, goes straight to
 * the layer and so keeps its weight at any cutoff. `level` also sets how hard the saws are driven.
 */
export function bass({ layers, bassIn }: SynthRack, hz: number, time: number, seconds: number, level: number): void {
  const lasts = seconds + BASS.tail;
  const saws = env({ peak: level, attack: BASS.attack, decay: seconds }, time, bassIn);
  for (const cents of BASS.cents) osc('sawtooth', hz, time, lasts, saws, cents);
  const sub = env({ peak: BASS.subFactor * level, attack: BASS.attack, decay: seconds }, time, layers.bass);
  osc('sine', hz / 2, time, lasts, sub);
}

/**
 * The whole chord shares one envelope: three notes make six oscillators, each pair 12 cents apart.
 */
export function stab({ stabFilter }: SynthRack, frequencies: readonly number[], time: number): void {
  const gain = env(STAB, time, stabFilter);
  for (const hz of frequencies) {
    osc('sawtooth', hz, time, STAB.lasts, gain, -STAB.cents);
    osc('square', hz, time, STAB.lasts, gain, STAB.cents);
  }
}

export function lead({ layers, echo }: SynthRack, hz: number, time: number): void {
  osc('sawtooth', hz, time, LEAD.lasts, env(LEAD, time, layers.lead, echo));
}

export function kick(rack: SynthRack, time: number): void {
  const body = osc('sine', KICK.hz, time, KICK.lasts, env(KICK, time, rack.layers.drums));
  // Replaces the steady pitch from osc() with a fall of two octaves, 160 to 40 Hz, which makes the
  // thump.
  rampBetween(body.frequency, KICK.hz, KICK.toHz, time, KICK.fall);
  noiseHit(rack, HITS.kickClick, time);
}

/**
 * `level` scales all three parts alike, so a soft snare keeps its balance.
 */
export function snare(rack: SynthRack, time: number, level: number): void {
  noiseHit(rack, HITS.snareHead, time, level);
  noiseHit(rack, HITS.snareWires, time + SNARE.wiresAfter, level);
  osc('triangle', SNARE.hz, time, SNARE.lasts, env({ ...SNARE, peak: SNARE.peak * level }, time, rack.layers.drums));
}

/**
 * Nothing cuts an open hat short: a closed one after it sounds over its ring.
 */
export function hat(rack: SynthRack, time: number, level: number, open: boolean): void {
  noiseHit(rack, open ? HITS.openHat : HITS.closedHat, time, level);
}

export function crash(rack: SynthRack, time: number): void {
  noiseHit(rack, HITS.crash, time);
}
