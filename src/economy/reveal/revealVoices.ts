/** The four voices that every sound of a reveal is made of. `at` and `length` are seconds on the context's clock. */
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  oscillatorNode,
  rampBetween,
  SILENCE,
  strike,
  whiteNoise,
} from '@/sound/graph/nodes';
import type { Sweep, Tone } from '@/sound/oneShots';
import type { SoundEngine } from '@/sound/SoundEngine';

const NOISE = { seconds: 1.2, playFromS: 0.1, seed: 7, times: 1103515245, plus: 12345, attackS: 0.006 } as const;
const THUMP = { fromHz: 130, toHz: 48, fallS: 0.18, fadeS: 0.24, endS: 0.26 } as const;
/** Of a thump, and its share of the thump's level. */
const KNOCK = { filter: 'lowpass', hz: 900, q: 0.7, dur: 0.09 } as const;
const KNOCK_SHARE = 0.7;
const CREAK = { lowHz: 430, highHz: 760, pitchPoints: 14, gainPoints: 26, bandHz: 1150, q: 7 } as const;
const BLIP_ATTACK_S = 0.012;
/** A source runs on for this long after its envelope has closed. */
const TAIL_S = 0.05;

/** Where a reveal plays its sounds. */
export interface RevealAudio {
  ctx: BaseAudioContext;
  out: AudioNode;
}

/** Null until the player's first gesture has woken the sound. */
export function revealAudioOf({ graph }: SoundEngine): RevealAudio | null {
  return graph && { ctx: graph.ctx, out: graph.buses.fx };
}

let noise: AudioBuffer | undefined;

function noiseBuffer(ctx: BaseAudioContext): AudioBuffer {
  let state: number = NOISE.seed;
  const next = (): number => {
    state = (Math.imul(state, NOISE.times) + NOISE.plus) >>> 0;
    return state / 2 ** 32;
  };
  if (noise?.sampleRate !== ctx.sampleRate) noise = whiteNoise(ctx, NOISE.seconds, next);
  return noise;
}

/** Plays an oscillator through `nodes` until `end`, and then takes them all out of the graph. */
export function playThrough(source: OscillatorNode, nodes: AudioNode[], out: AudioNode, at: number, end: number): void {
  chain(source, ...nodes, out);
  disconnectAtEnd(source, ...nodes);
  source.start(at);
  source.stop(end);
}

export function noiseBurst({ ctx, out }: RevealAudio, at: number, { filter: type, hz, q, dur, peak }: Sweep): void {
  const source = bufferSource(ctx, noiseBuffer(ctx));
  const [filter, gain] = [filterNode(ctx, type, hz, q), gainNode(ctx, SILENCE)];
  strike(gain.gain, at, peak, NOISE.attackS, dur);
  chain(source, filter, gain, out);
  disconnectAtEnd(source, filter, gain);
  source.start(at, NOISE.playFromS);
  source.stop(at + dur + TAIL_S);
}

export function thumpSound(audio: RevealAudio, at: number, peak: number): void {
  const { ctx, out } = audio;
  const [source, gain] = [oscillatorNode(ctx, 'sine', THUMP.fromHz), gainNode(ctx, SILENCE)];
  rampBetween(source.frequency, THUMP.fromHz, THUMP.toHz, at, THUMP.fallS);
  rampBetween(gain.gain, peak, SILENCE, at, THUMP.fadeS);
  playThrough(source, [gain], out, at, at + THUMP.endS);
  noiseBurst(audio, at, { ...KNOCK, peak: KNOCK_SHARE * peak });
}

/** A dry hinge: the pitch stutters on its way, and every third moment it sticks. */
export function creakSweep({ ctx, out }: RevealAudio, at: number, length: number, pitch: 'rises' | 'falls'): void {
  const [fromHz, toHz] = pitch === 'rises' ? [CREAK.lowHz, CREAK.highHz] : [CREAK.highHz, CREAK.lowHz];
  const pitches = Float32Array.from({ length: CREAK.pitchPoints }, (_, point) => {
    const hz = fromHz + ((toHz - fromHz) * point) / (CREAK.pitchPoints - 1);
    return hz * (0.92 + ((37 * point) % 11) / 70);
  });
  const levels = Float32Array.from({ length: CREAK.gainPoints }, (_, point) =>
    point % 3 === 2 ? SILENCE : 0.012 + ((53 * point) % 7) * 0.006,
  );
  const [source, gain] = [oscillatorNode(ctx, 'sawtooth', fromHz), gainNode(ctx, SILENCE)];
  source.frequency.setValueCurveAtTime(pitches, at, length);
  gain.gain.setValueCurveAtTime(levels, at, length);
  playThrough(source, [filterNode(ctx, 'bandpass', CREAK.bandHz, CREAK.q), gain], out, at, at + length + TAIL_S);
}

export function toneBlip({ ctx, out }: RevealAudio, at: number, { wave, hz, toHz = hz, dur, peak }: Tone): void {
  const [source, gain] = [oscillatorNode(ctx, wave, hz), gainNode(ctx, SILENCE)];
  if (toHz !== hz) rampBetween(source.frequency, hz, toHz, at, dur);
  strike(gain.gain, at, peak, BLIP_ATTACK_S, dur);
  playThrough(source, [gain], out, at, at + dur + TAIL_S);
}
