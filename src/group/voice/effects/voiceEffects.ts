/**
 * How the player's voice sounds to the others. One effect at a time holds for the whole page; without any, the plain
 * microphone is sent and nothing of this exists.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { Listeners } from '@/base/collections/Listeners';
import { chain, gainNode } from '@/sound/graph/nodes';
import { VOICE_EFFECTS, type VoiceEffect } from './voiceEffectNodes';

type VoiceFx = 'none' | keyof typeof VOICE_EFFECTS;

const CROSSFADE_TAU = 0.02;

const current = { fx: 'none' as VoiceFx, timer: undefined as ReturnType<typeof setTimeout> | undefined };
const listeners = new Listeners();
const chains = new Map<AudioContext, FxChain>();

export const currentVoiceFx = (): VoiceFx => current.fx;

/** With `ms` the voice is its own again after that time. */
export function setVoiceFx(fx: VoiceFx, ms = 0): void {
  clearTimeout(current.timer);
  if (ms > 0) current.timer = setTimeout(setVoiceFx, ms, 'none');
  const hasChanged = fx !== current.fx;
  current.fx = fx;
  for (const [ctx, chain] of chains) {
    if (ctx.state === 'closed') chains.delete(ctx);
    else void chain.build(fx);
  }
  if (hasChanged) listeners.tell();
}

/** Answers the function that ends the watch. */
export function watchVoiceFx(listener: () => void): () => void {
  return listeners.add(listener);
}

/** The microphone as the others hear it. From the first effect on the track stays the same, whatever follows. */
export function voiceFxTrack(ctx: AudioContext, track: MediaStreamTrack): MediaStreamTrack {
  if (current.fx === 'none' && !chains.has(ctx)) return track;
  const chain = getOrMake(chains, ctx, () => new FxChain(ctx));
  chain.listenTo(track);
  void chain.build(current.fx);
  return chain.track ?? track;
}

/** The way of the voice through one context: past the effect, or through it. */
class FxChain {
  private readonly dry: GainNode;
  private readonly wet: GainNode;
  private readonly output: MediaStreamAudioDestinationNode;
  private heard: MediaStreamTrack | null = null;
  private source: AudioNode | null = null;
  private built: VoiceFx = 'none';
  private effect: VoiceEffect | null = null;

  constructor(private readonly ctx: AudioContext) {
    this.dry = gainNode(ctx, 1);
    this.wet = gainNode(ctx, 0);
    this.output = ctx.createMediaStreamDestination();
    const mix = gainNode(ctx, 1);
    chain(this.dry, mix, this.output);
    this.wet.connect(mix);
  }

  get track(): MediaStreamTrack | undefined {
    return this.output.stream.getAudioTracks()[0];
  }

  listenTo(track: MediaStreamTrack): void {
    if (track === this.heard) return;
    this.heard = track;
    this.source?.disconnect();
    this.source = this.ctx.createMediaStreamSource(new MediaStream([track]));
    this.source.connect(this.dry);
    if (this.effect) this.source.connect(this.effect.input);
  }

  /** The newest wish wins, however long an earlier one takes. */
  async build(fx: VoiceFx): Promise<void> {
    if (fx === this.built) return;
    this.built = fx;
    const now = this.ctx.currentTime;
    this.dry.gain.setTargetAtTime(fx === 'none' ? 1 : 0, now, CROSSFADE_TAU);
    this.wet.gain.setTargetAtTime(fx === 'none' ? 0 : 1, now, CROSSFADE_TAU);
    const effect = fx === 'none' ? null : await VOICE_EFFECTS[fx](this.ctx);
    if (fx !== this.built) {
      effect?.dispose();
      return;
    }
    this.drop();
    this.effect = effect;
    if (!effect) return;
    this.source?.connect(effect.input);
    effect.output.connect(this.wet);
  }

  private drop(): void {
    if (!this.effect) return;
    this.source?.disconnect(this.effect.input);
    this.effect.dispose();
    this.effect = null;
  }
}
