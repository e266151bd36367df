/**
 * The fixed part of the audio graph: eight buses into a master gain, and behind it a compressor, a limiter and a soft
 * clipper, so that no mix however loud leaves full scale.
 */
import { VOL_CHANNELS, type VolChannel } from '@/shell/settings/settings';
import type { SoundEngine } from '../SoundEngine';
import { PopTakeCache } from '../synth/PopTakeCache';
import { chain, gainNode, shaperCurve, whiteNoise } from './nodes';

/** One bus for each slider of the settings. */
export const SOUND_BUSES = VOL_CHANNELS;
export type SoundBus = VolChannel;

export const CAR_BUSES: readonly SoundBus[] = ['engine', 'turbo', 'exhaust', 'nitro', 'tires'];

/** A slider's position, of 0 to 100, at which its bus has unit gain. */
export const UNITY_MIX = 50;

const COMPRESSOR = { thresholdDb: -14, ratio: 4 } as const;
const LIMITER = { thresholdDb: -1, kneeDb: 0, ratio: 20, attack: 0.002, release: 0.1 } as const;
const CLIPPER = {
  points: 8193,
  /** The curve spans this many times full scale, and the trim before it divides by as much. */
  span: 2,
  straightUpTo: 0.9,
  /** Takes back the gain that the limiter adds by itself. */
  trimDb: -0.57,
} as const;
const NOISE_SECONDS = 2;

export interface SoundGraph {
  readonly ctx: BaseAudioContext;
  readonly master: GainNode;
  readonly buses: Readonly<Record<SoundBus, GainNode>>;
  /** The compressor, which also folds the sound to mono. */
  readonly finalOut: DynamicsCompressorNode;
  /** Every noise loop and burst plays from this one buffer. */
  readonly noise: AudioBuffer;
  readonly popCache: PopTakeCache;
}

/** Kept apart from the graph, because they are set before it exists. */
export class MixLevels {
  volume = 0.8;
  mono = false;
  readonly mix = forEachBus(() => UNITY_MIX);
  /** Factor on the buses of the player's car. */
  carDuck = 1;

  constructor(public enabled: boolean) {}
}

function forEachBus<Value>(make: (bus: SoundBus) => Value): Record<SoundBus, Value> {
  return Object.fromEntries(SOUND_BUSES.map((bus) => [bus, make(bus)])) as Record<SoundBus, Value>;
}

export function masterLevel(levels: MixLevels): number {
  return levels.enabled ? levels.volume : 0;
}

export function busLevel(levels: MixLevels, bus: SoundBus): number {
  return (levels.mix[bus] / UNITY_MIX) * (CAR_BUSES.includes(bus) ? levels.carDuck : 1);
}

export function buildGraph(ctx: BaseAudioContext, levels: MixLevels, random: () => number): SoundGraph {
  const finalOut = buildOutputChain(ctx);
  applyMono(finalOut, levels.mono);
  const master = gainNode(ctx, masterLevel(levels));
  master.connect(finalOut);
  const buses = forEachBus((bus) => gainNode(ctx, busLevel(levels, bus)));
  for (const bus of SOUND_BUSES) buses[bus].connect(master);
  const noise = whiteNoise(ctx, NOISE_SECONDS, random);
  return { ctx, master, buses, finalOut, noise, popCache: new PopTakeCache(ctx, noise) };
}

function buildOutputChain(ctx: BaseAudioContext): DynamicsCompressorNode {
  const compressor = ctx.createDynamicsCompressor();
  compressor.threshold.value = COMPRESSOR.thresholdDb;
  compressor.ratio.value = COMPRESSOR.ratio;

  const limiter = ctx.createDynamicsCompressor();
  limiter.threshold.value = LIMITER.thresholdDb;
  limiter.knee.value = LIMITER.kneeDb;
  limiter.ratio.value = LIMITER.ratio;
  limiter.attack.value = LIMITER.attack;
  limiter.release.value = LIMITER.release;

  const trim = gainNode(ctx, 10 ** (CLIPPER.trimDb / 20) / CLIPPER.span);
  const clipper = ctx.createWaveShaper();
  clipper.curve = softClipCurve();
  chain(compressor, limiter, trim, clipper, ctx.destination);
  return compressor;
}

/** Straight up to nine tenths of full scale, then bending toward it. */
function softClipCurve(): Float32Array<ArrayBuffer> {
  const headroom = 1 - CLIPPER.straightUpTo;
  return shaperCurve(CLIPPER.points, (input) => {
    const x = input * CLIPPER.span;
    const over = Math.abs(x) - CLIPPER.straightUpTo;
    return over <= 0 ? x : Math.sign(x) * (CLIPPER.straightUpTo + headroom * Math.tanh(over / headroom));
  });
}

export function applyMono(finalOut: AudioNode, mono: boolean): void {
  finalOut.channelCount = mono ? 1 : 2;
  finalOut.channelCountMode = mono ? 'explicit' : 'clamped-max';
}

/** That bus, or the master when none is named. */
export function busOut(audio: SoundEngine, bus?: SoundBus): GainNode | null {
  if (!audio.graph) return null;
  return bus ? audio.graph.buses[bus] : audio.graph.master;
}

/** Runs `action` with `bus` as the current one. */
export function within<Result>(audio: SoundEngine, bus: SoundBus, action: () => Result): Result {
  const previous = audio.cur;
  audio.cur = bus;
  try {
    return action();
  } finally {
    audio.cur = previous;
  }
}
