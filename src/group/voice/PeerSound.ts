/** How one other player's voice is played: louder when near, and from the side on which they drive. */
import { chain, gainNode, type Panner, pannerNode } from '@/sound/graph/nodes';
import { LevelMeter } from './LevelMeter';

const METER_SAMPLES = 256;
const TAU = { gain: 0.08, pan: 0.15 } as const;

/** What exists only while the voice is played. */
interface Player {
  source: AudioNode;
  gain: GainNode;
  pan: Panner;
  /** Some browsers feed a received voice into the graph only while an element plays it too. */
  element: HTMLAudioElement;
  meter: LevelMeter | null;
}

export class PeerSound {
  /** The voice as it is received, whether it is played or not. */
  track: MediaStreamTrack | null = null;
  private player: Player | null = null;
  private lastGain = 0;
  private lastPan = 0;

  get isPlaying(): boolean {
    return this.player !== null;
  }

  /** `echo` is where voices go to echo in a tunnel. A voice that the platform cannot play is let go. */
  play(ctx: AudioContext, echo: AudioNode | null): void {
    this.park();
    if (!this.track) return;
    try {
      this.connect(this.track, ctx, echo);
    } catch (error) {
      console.warn('[voz] sem a voz de um jogador', error);
      this.forget();
    }
  }

  /** The voice is still received, and can be played again at any time. */
  park(): void {
    if (!this.player) return;
    const { source, gain, pan, element, meter } = this.player;
    meter?.release();
    for (const node of [source, gain, pan]) node.disconnect();
    element.srcObject = null;
    this.player = null;
  }

  forget(): void {
    this.park();
    this.track = null;
  }

  /** In every frame. */
  place(gain: number, pan: number): void {
    if (!this.player) return;
    const now = this.player.gain.context.currentTime;
    if (gain !== this.lastGain) this.player.gain.gain.setTargetAtTime(gain, now, TAU.gain);
    if (pan !== this.lastPan) this.player.pan.pan?.setTargetAtTime(pan, now, TAU.pan);
    this.lastGain = gain;
    this.lastPan = pan;
  }

  level(): number {
    if (!this.player) return 0;
    this.player.meter ??= new LevelMeter(this.player.source, METER_SAMPLES);
    return this.player.meter.read();
  }

  private connect(track: MediaStreamTrack, ctx: AudioContext, echo: AudioNode | null): void {
    const stream = new MediaStream([track]);
    const element = new Audio();
    element.muted = true;
    element.srcObject = stream;
    element.play().catch(() => undefined);
    const source = ctx.createMediaStreamSource(stream);
    const gain = gainNode(ctx, 0);
    const pan = pannerNode(ctx);
    chain(source, gain, pan, ctx.destination);
    if (echo?.context === ctx) pan.connect(echo);
    this.player = { source, gain, pan, element, meter: null };
    this.lastGain = this.lastPan = 0;
  }
}
