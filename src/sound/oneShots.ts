/**
 * The few primitives from which every short sound is built: a tone, a noise sweep, a vowel and a clip. They play on the
 * current bus. Several start every second of a race, so their gains and panners come from pools.
 */
import { liveGraph } from './contextLife';
import type { ClipKey } from './graph/clips';
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  oscillatorNode,
  type Panner,
  pannerNode,
  rampBetween,
  SILENCE,
  strike,
  type Wave,
} from './graph/nodes';
import type { SoundEngine } from './SoundEngine';

/** A sound that slides from `hz` to `toHz` while it dies away. Times are in seconds. */
export interface Slide {
  readonly hz: number;
  readonly toHz?: number;
  readonly dur: number;
  readonly peak: number;
  readonly delay?: number;
}

export interface Tone extends Slide {
  readonly wave: Wave;
}

export interface Sweep extends Slide {
  readonly filter: BiquadFilterType;
  readonly q?: number;
  readonly pan?: number;
  /** Where in the shared noise it starts. A fixed place makes it sound the same every time. */
  readonly offset?: number;
}

export interface Syllable extends Slide {
  readonly formantHz: number;
}

/** A sample that is sounding, for whoever may cut it short. */
export interface SampleVoice {
  readonly source: AudioBufferSourceNode;
  readonly gain: GainNode;
}

export interface SamplePlay {
  readonly level: number;
  readonly pan?: number;
  readonly rate?: number;
  /** On the context's clock; at once when absent. */
  readonly at?: number;
}

const POOL_SIZE = 48;
export const ATTACK = { tone: 0.01, toneAt: 0.005, sweep: 0.02, sweepAt: 0.004, e5Noise: 0.006, voice: 0.02 } as const;
/** A source runs on for this long after its envelope has closed. */
export const TAIL = { usual: 0.05, toneAt: 0.02 } as const;
const LOWEST_HZ = 20;
const VOWEL = { vibratoHz: 7, vibratoShare: 0.025, q: 2.2 } as const;

export class OneShotPools {
  readonly fxGains: GainNode[] = [];
  readonly fxPans: Panner[] = [];
}

export function tone(audio: SoundEngine, sound: Tone): void {
  playTone(audio, sound, ATTACK.tone, TAIL.usual);
}

/** A tone with a harder attack, for knocks and pings. */
export function toneAt(audio: SoundEngine, sound: Tone): void {
  playTone(audio, sound, ATTACK.toneAt, TAIL.toneAt);
}

export function sweep(audio: SoundEngine, sound: Sweep): void {
  playSweep(audio, sound, ATTACK.sweep);
}

/** A sweep with a harder attack, for cracks and debris. */
export function sweepAt(audio: SoundEngine, sound: Sweep): void {
  playSweep(audio, sound, ATTACK.sweepAt);
}

/** The sweep of the world event's rocks and rumbles. */
export function e5Noise(audio: SoundEngine, sound: Sweep): void {
  playSweep(audio, sound, ATTACK.e5Noise);
}

/** Schedules a slide's pitch and envelope. */
export function shapeSlide(pitch: AudioParam, gain: AudioParam, sound: Slide, start: number, attack: number): void {
  rampBetween(pitch, sound.hz, Math.max(LOWEST_HZ, sound.toHz ?? sound.hz), start, sound.dur);
  strike(gain, start, sound.peak, attack, sound.dur);
}

function playTone(audio: SoundEngine, sound: Tone, attack: number, tail: number): void {
  const graph = liveGraph(audio);
  if (!graph) return;
  const { ctx, buses } = graph;
  const start = ctx.currentTime + (sound.delay ?? 0);
  const source = oscillatorNode(ctx, sound.wave, sound.hz);
  const gain = fxGain(audio, ctx);
  shapeSlide(source.frequency, gain.gain, sound, start, attack);
  chain(source, gain, buses[audio.cur]);
  fxRelease(audio, source, gain, null);
  source.start(start);
  source.stop(start + sound.dur + tail);
}

function playSweep(audio: SoundEngine, sound: Sweep, attack: number): void {
  const graph = liveGraph(audio);
  if (!graph) return;
  const { ctx, buses, noise } = graph;
  const start = ctx.currentTime + (sound.delay ?? 0);
  const source = bufferSource(ctx, noise);
  // Thunder outlasts the noise buffer.
  source.loop = true;
  const filter = filterNode(ctx, sound.filter, sound.hz, sound.q);
  const gain = fxGain(audio, ctx);
  const panner = fxPan(audio, ctx, sound.pan ?? 0);
  shapeSlide(filter.frequency, gain.gain, sound, start, attack);
  chain(source, filter, gain, panner, buses[audio.cur]);
  disconnectAtEnd(source, filter);
  fxRelease(audio, source, gain, panner);
  source.start(start, sound.offset ?? audio.random());
  source.stop(start + sound.dur + TAIL.usual);
}

/** A sawtooth with vibrato through one formant: enough for a laugh or a moan. */
export function voice(audio: SoundEngine, sound: Syllable): void {
  const graph = liveGraph(audio);
  if (!graph) return;
  const { ctx, buses } = graph;
  const start = ctx.currentTime + (sound.delay ?? 0);
  const source = oscillatorNode(ctx, 'sawtooth', sound.hz);
  const vibrato = oscillatorNode(ctx, 'sine', VOWEL.vibratoHz);
  const depth = gainNode(ctx, VOWEL.vibratoShare * sound.hz);
  const formant = filterNode(ctx, 'bandpass', sound.formantHz, VOWEL.q);
  const gain = gainNode(ctx, SILENCE);
  shapeSlide(source.frequency, gain.gain, sound, start, ATTACK.voice);
  vibrato.connect(depth).connect(source.frequency);
  chain(source, formant, gain, buses[audio.cur]);
  disconnectAtEnd(source, vibrato, depth, formant, gain);
  for (const oscillator of [source, vibrato]) {
    oscillator.start(start);
    oscillator.stop(start + sound.dur + TAIL.usual);
  }
}

export function fileBuffer(audio: SoundEngine, key: ClipKey): AudioBuffer | null {
  return audio.buffers.get(key) ?? null;
}

/** Plays a recorded clip. Null means that nothing plays it, and the caller synthesises the sound. */
export function playFile(audio: SoundEngine, key: ClipKey, level: number, pan = 0, rate = 1): SampleVoice | null {
  const clip = fileBuffer(audio, key);
  const graph = liveGraph(audio);
  if (!clip || !graph) return null;
  return playSample(clip, graph.buses[audio.cur], { level, pan, rate: rate * audio.timeWarp });
}

export function playSample(buffer: AudioBuffer, out: AudioNode, { level, pan, rate, at }: SamplePlay): SampleVoice {
  const source = bufferSource(out.context, buffer, rate);
  const gain = gainNode(out.context, level);
  const panner = pannerNode(out.context, pan);
  chain(source, gain, panner, out);
  disconnectAtEnd(source, gain, panner);
  source.start(at);
  return { source, gain };
}

/** Lists a voice under its owner until it ends or another takes its place. */
export function keepVoice(voices: Map<string, SampleVoice>, owner: string, sounding: SampleVoice): void {
  voices.set(owner, sounding);
  sounding.source.addEventListener('ended', () => {
    if (voices.get(owner) === sounding) voices.delete(owner);
  });
}

function fxGain(audio: SoundEngine, ctx: BaseAudioContext): GainNode {
  const gain = audio.pools.fxGains.pop() ?? ctx.createGain();
  gain.gain.cancelScheduledValues(0);
  gain.gain.value = SILENCE;
  return gain;
}

function fxPan(audio: SoundEngine, ctx: BaseAudioContext, pan: number): Panner {
  const panner = audio.pools.fxPans.pop() ?? pannerNode(ctx);
  if (panner.pan) {
    panner.pan.cancelScheduledValues(0);
    panner.pan.value = pan;
  }
  return panner;
}

function fxRelease(audio: SoundEngine, source: AudioScheduledSourceNode, gain: GainNode, panner: Panner | null): void {
  const { fxGains, fxPans } = audio.pools;
  source.addEventListener('ended', () => {
    source.disconnect();
    gain.disconnect();
    panner?.disconnect();
    if (fxGains.length < POOL_SIZE) fxGains.push(gain);
    if (panner && fxPans.length < POOL_SIZE) fxPans.push(panner);
  });
}
