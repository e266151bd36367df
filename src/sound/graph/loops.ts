/** The sounds that never end, such as wind, rain and tyres: a looping source through a filter, silent until raised. */
import { park } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { chain, filterNode, gainNode, runningLoop, runningOscillator, type Wave } from './nodes';
import type { SoundGraph } from './soundGraph';

export interface Loop {
  readonly filter: BiquadFilterNode;
  readonly gain: GainNode;
  /** The source, when the loop plays a recorded clip. */
  readonly file: AudioBufferSourceNode | null;
}

export interface NoiseBand {
  readonly type: BiquadFilterType;
  readonly hz: number;
  readonly q: number;
}

/** Loops start at different places of the shared noise, or they would comb with each other. */
const LATEST_NOISE_START = 1.5;
const OPEN_BAND: NoiseBand = { type: 'lowpass', hz: 20000, q: 0.5 };

export function runningNoise(
  audio: SoundEngine,
  { ctx, noise }: Pick<SoundGraph, 'ctx' | 'noise'>,
): AudioBufferSourceNode {
  return runningLoop(ctx, noise, audio.random() * LATEST_NOISE_START);
}

export function noiseLoop(audio: SoundEngine, graph: SoundGraph, band: NoiseBand, out: AudioNode): Loop {
  return { ...parkedLoop(audio, runningNoise(audio, graph), band, out), file: null };
}

export function fileLoop(audio: SoundEngine, graph: SoundGraph, clip: AudioBuffer, out: AudioNode): Loop {
  const file = runningLoop(graph.ctx, clip);
  return { ...parkedLoop(audio, file, OPEN_BAND, out), file };
}

function parkedLoop(audio: SoundEngine, source: AudioNode, band: NoiseBand, out: AudioNode): Omit<Loop, 'file'> {
  const filter = filterNode(source.context, band.type, band.hz, band.q);
  const gain = parkedGain(audio, out);
  chain(source, filter, gain);
  return { filter, gain };
}

/** A tone that never ends, silent until it is raised. */
export interface ToneLoop {
  readonly osc: OscillatorNode;
  readonly gain: GainNode;
}

export function toneLoop(audio: SoundEngine, wave: Wave, hz: number, out: AudioNode): ToneLoop {
  const loop = { osc: runningOscillator(out.context, wave, hz), gain: parkedGain(audio, out) };
  loop.osc.connect(loop.gain);
  return loop;
}

/** A silent gain into `out`, which leaves the graph whenever it has been silent for a while. */
export function parkedGain(audio: SoundEngine, out: AudioNode): GainNode {
  const gain = gainNode(out.context, 0);
  gain.connect(out);
  park(audio, gain.gain, gain, out);
  return gain;
}
