/** The four sounds of the live modifiers. They are synthesised, and play among the race's effects. */
import { clamp, randRange } from '@/base/maths';
import { liveGraph } from '@/sound/contextLife';
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  monoBuffer,
  oscillatorNode,
  type Wave,
} from '@/sound/graph/nodes';
import type { SoundEngine } from '@/sound/SoundEngine';

/** Times are in seconds. */
interface Note {
  readonly hz: readonly number[];
  readonly dur: number;
}

interface Melody {
  readonly notes: readonly Note[];
  /** Between two notes. */
  readonly rest: number;
  /** A note closes so long before its end. */
  readonly fall: number;
}

const LOUDEST = { cue: 0.2, fanfare: 0.25 } as const;
const STARTS_AFTER = 0.03;
const RISE = 0.015;
const RINGS_ON = 0.02;
const RELEASE_MS = 300;

const FANFARE_NOTES: readonly (readonly [hz: number, dur: number])[] = [
  [392, 0.12],
  [392, 0.12],
  [523, 0.12],
  [659, 0.12],
  [784, 0.22],
  [659, 0.12],
  [784, 0.42],
];
const FANFARE: Melody = { notes: FANFARE_NOTES.map(([hz, dur]) => ({ hz: [hz], dur })), rest: 0.03, fall: 0.03 };
/** Two pipes that are not quite in tune. */
const FANFARE_PIPES: readonly Pipe[] = [
  { wave: 'square', detune: 1, peak: 0.5 },
  { wave: 'sawtooth', detune: 1.005, peak: 0.25 },
];
const JINGLE: Melody = {
  notes: [
    { hz: [523], dur: 0.11 },
    { hz: [659], dur: 0.11 },
    { hz: [784], dur: 0.11 },
    { hz: [1047], dur: 0.16 },
    { hz: [784, 988, 1175], dur: 0.5 },
  ],
  rest: 0.02,
  fall: 0.04,
};
const JINGLE_PIPES: readonly Pipe[] = [{ wave: 'square', detune: 1, peak: 0.4 }];
const WHISTLE = { hz: 520, toHz: 1500, glide: 0.5, vibratoHz: 11, vibrato: 26, stopsAt: 0.6, releaseMs: 900 } as const;
const BOOM = { seconds: 0.9, decay: 2.2, releaseMs: 1400 } as const;

interface Pipe {
  readonly wave: Wave;
  readonly detune: number;
  readonly peak: number;
}

let boomNoise: AudioBuffer | null = null;

/** Null while nothing can be heard. The gain leaves the graph after so many ms. */
function cueGain(audio: SoundEngine, volume: number, loudest: number = LOUDEST.cue): GainNode | null {
  const graph = liveGraph(audio);
  if (!graph) return null;
  const out = gainNode(graph.ctx, clamp(volume, 0, loudest));
  out.connect(graph.buses.fx);
  return out;
}

function releaseAfter(out: GainNode, ms: number): void {
  setTimeout(() => out.disconnect(), ms);
}

/** Answers how long it lasts. */
function playMelody(out: GainNode, { notes, rest, fall }: Melody, pipes: readonly Pipe[]): number {
  const { context } = out;
  let at = STARTS_AFTER;
  for (const { hz, dur } of notes) {
    for (const pitch of hz) {
      for (const { wave, detune, peak } of pipes) {
        const start = context.currentTime + at;
        const pipe = oscillatorNode(context, wave, pitch * detune);
        const level = peak / hz.length;
        const envelope = gainNode(context, 0);
        envelope.gain.setValueAtTime(0, start);
        envelope.gain.linearRampToValueAtTime(level, start + RISE);
        envelope.gain.setValueAtTime(level, start + dur - fall);
        envelope.gain.linearRampToValueAtTime(0, start + dur);
        chain(pipe, envelope, out);
        disconnectAtEnd(pipe, envelope);
        pipe.start(start);
        pipe.stop(start + dur + RINGS_ON);
      }
    }
    at += dur + rest;
  }
  return at - rest;
}

/** Staff blow the horn for the whole room. */
export function hornFanfare(audio: SoundEngine, volume = 0.1): void {
  const out = cueGain(audio, volume, LOUDEST.fanfare);
  if (out) releaseAfter(out, playMelody(out, FANFARE, FANFARE_PIPES) * 1000 + RELEASE_MS);
}

/** A show, or a host's event, begins while the player drives. */
export function liveJingle(audio: SoundEngine, volume = 0.07): void {
  const out = cueGain(audio, volume);
  if (out) releaseAfter(out, playMelody(out, JINGLE, JINGLE_PIPES) * 1000 + RELEASE_MS);
}

/** The slide whistle of a toy's nitro. */
export function toyWhistle(audio: SoundEngine, volume = 0.05): void {
  const out = cueGain(audio, volume);
  if (!out) return;
  const { context } = out;
  const start = context.currentTime + 0.01;
  const whistle = oscillatorNode(context, 'sine', WHISTLE.hz);
  whistle.frequency.setValueAtTime(WHISTLE.hz, start);
  whistle.frequency.exponentialRampToValueAtTime(WHISTLE.toHz, start + WHISTLE.glide);
  const vibrato = oscillatorNode(context, 'sine', WHISTLE.vibratoHz);
  const depth = gainNode(context, WHISTLE.vibrato);
  vibrato.connect(depth).connect(whistle.frequency);
  const envelope = gainNode(context, 0);
  envelope.gain.setValueAtTime(0, start);
  envelope.gain.linearRampToValueAtTime(1, start + 0.04);
  envelope.gain.setValueAtTime(1, start + 0.42);
  envelope.gain.linearRampToValueAtTime(0, start + 0.55);
  chain(whistle, envelope, out);
  disconnectAtEnd(whistle, vibrato, depth, envelope);
  for (const oscillator of [whistle, vibrato]) {
    oscillator.start(start);
    oscillator.stop(start + WHISTLE.stopsAt);
  }
  releaseAfter(out, WHISTLE.releaseMs);
}

/** A firework far away. */
export function fireworkBoom(audio: SoundEngine, volume = 0.05): void {
  const out = cueGain(audio, volume);
  if (!out) return;
  const { context } = out;
  if (boomNoise?.sampleRate !== context.sampleRate) boomNoise = makeBoom(context);
  const source = bufferSource(context, boomNoise, randRange(0.7, 0.95));
  const filter = filterNode(context, 'lowpass', randRange(260, 420));
  chain(source, filter, out);
  disconnectAtEnd(source, filter);
  source.start();
  releaseAfter(out, BOOM.releaseMs);
}

function makeBoom(context: BaseAudioContext): AudioBuffer {
  const samples = new Float32Array(Math.round(BOOM.seconds * context.sampleRate));
  for (let i = 0; i < samples.length; i++) samples[i] = randRange(-1, 1) * (1 - i / samples.length) ** BOOM.decay;
  return monoBuffer(context, samples);
}
