/** The player's own voice on its way out: the open microphone, and what is done to its sound before it is sent. */
import type { Settings } from '@/shell/settings/settings';
import { voiceFxTrack } from '../effects/voiceEffects';
import { LevelMeter } from '../LevelMeter';
import { Denoiser } from './Denoiser';
import { MicCheck, type MicIssue } from './MicCheck';
import { MicGate } from './MicGate';
import { isLive, stopMicStream } from './micAccess';

const METER = { samples: 256, speech: 0.012 } as const;

interface OwnVoiceEvents {
  /** Another track, or none, has to be sent from now on. */
  onChange(): void;
  onIssue(issue: MicIssue): void;
}

export class OwnVoice {
  /** The microphone, while it is open. */
  stream: MediaStream | null = null;
  muted = false;
  private track: MediaStreamTrack | null = null;
  private ctx: AudioContext | null = null;
  private source: AudioNode | null = null;
  private gate: MicGate | null = null;
  private meter: LevelMeter | null = null;
  private readonly check = new MicCheck();
  /** Undefined until it is needed; null when this device cannot have it. */
  private denoiser: Denoiser | null | undefined;
  private isLoadingDenoiser = false;

  constructor(
    private readonly settings: Readonly<Pick<Settings, 'voiceDenoise'>>,
    private readonly events: OwnVoiceEvents,
  ) {}

  /** With a gate, only speech is sent. */
  open(stream: MediaStream, ctx: AudioContext, isGated: boolean): void {
    this.stream = stream;
    this.track = stream.getAudioTracks()[0];
    this.track.enabled = !this.muted;
    this.ctx = ctx;
    this.source = sourceOf(stream, ctx);
    if (!isGated || !this.source) return;
    this.gate = new MicGate(this.source, performance.now(), (level, samples) => {
      const issue = this.muted ? null : this.check.feed(level, samples, performance.now());
      if (issue) this.events.onIssue(issue);
    });
  }

  close(): void {
    stopMicStream(this.stream);
    this.gate?.release();
    this.meter?.release();
    this.stream = this.track = this.source = this.gate = this.meter = null;
    this.dropDenoiser();
  }

  /** The device has taken the microphone away. */
  get isLost(): boolean {
    return this.track?.readyState === 'ended' && this.stream !== null && !isLive(this.stream);
  }

  /** In every frame. */
  listen(nowMs: number): void {
    if (this.gate?.update(nowMs)) this.events.onChange();
  }

  mute(on: boolean): void {
    this.muted = on;
    if (this.track) this.track.enabled = !on;
  }

  /** What the others get now; null while there is nothing to hear. Asked again and again, as settings change. */
  outgoing(): MediaStreamTrack | null {
    const { track, ctx } = this;
    if (!track || !ctx || this.muted || this.gate?.isOpen === false) return null;
    if (ctx.state !== 'running' || !this.source) return track;
    if (this.settings.voiceDenoise === 'forte') void this.needDenoiser(track, ctx);
    else this.dropDenoiser();
    return voiceFxTrack(ctx, this.denoiser?.track ?? track);
  }

  /** Whether the microphone carries speech right now. */
  get isSpeaking(): boolean {
    if (!this.source || this.muted) return false;
    if (this.gate) return this.gate.isOpen;
    this.meter ??= new LevelMeter(this.source, METER.samples);
    return this.meter.read() > METER.speech;
  }

  private async needDenoiser(track: MediaStreamTrack, ctx: AudioContext): Promise<void> {
    if (this.denoiser !== undefined || this.isLoadingDenoiser) return;
    this.isLoadingDenoiser = true;
    const denoiser = await Denoiser.create(ctx, track);
    this.isLoadingDenoiser = false;
    if (track !== this.track || this.settings.voiceDenoise !== 'forte') {
      denoiser?.stop();
      return;
    }
    this.denoiser = denoiser;
    this.events.onChange();
  }

  private dropDenoiser(): void {
    this.denoiser?.stop();
    this.denoiser = undefined;
  }
}

/** Null where the platform lets nothing be measured of this microphone: it is then sent as it is. */
function sourceOf(stream: MediaStream, ctx: AudioContext): AudioNode | null {
  try {
    return ctx.createMediaStreamSource(stream);
  } catch {
    return null;
  }
}
