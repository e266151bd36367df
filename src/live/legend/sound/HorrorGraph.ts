/** The audio nodes that the lendas' sounds share: their own level, the noise that most are cut from, and an echo. */
import { seededXorshift } from '@/base/seededGenerators';
import { gainNode, whiteNoise } from '@/sound/graph/nodes';

const STOP_TAU = 0.05;
const NOISE = { seconds: 2, seed: 0x2545f491 } as const;
const ECHO = {
  seconds: 2.4,
  channels: 2,
  seed: 0x9e3779b9,
  falloff: 2.6,
  level: 0.9,
  tau: 0.5,
  silent: 0.0001,
} as const;

/** The echo's impulse, which takes too long to be computed in one frame. */
class EchoImpulse {
  readonly buffer: AudioBuffer;
  private readonly random = seededXorshift(ECHO.seed);
  private channel = 0;
  private filled = 0;

  constructor(ctx: BaseAudioContext) {
    this.buffer = ctx.createBuffer(ECHO.channels, Math.floor(ECHO.seconds * ctx.sampleRate), ctx.sampleRate);
  }

  /** Computes up to `budget` samples more, and answers whether all are there. */
  fill(budget: number): boolean {
    const { length } = this.buffer;
    for (let left = budget; left > 0 && this.channel < ECHO.channels; ) {
      const samples = this.buffer.getChannelData(this.channel);
      const until = Math.min(length, this.filled + left);
      left -= until - this.filled;
      for (let i = this.filled; i < until; i++) {
        samples[i] = (2 * this.random() - 1) * (1 - i / length) ** ECHO.falloff;
      }
      this.filled = until;
      if (until < length) continue;
      this.channel++;
      this.filled = 0;
    }
    return this.channel === ECHO.channels;
  }
}

export class HorrorGraph {
  readonly bus: GainNode;
  readonly noise: AudioBuffer;
  private impulse: EchoImpulse | null = null;
  private conv: ConvolverNode | null = null;
  private readonly wet: GainNode;
  private convOn = false;

  constructor(
    readonly ctx: BaseAudioContext,
    readonly out: AudioNode,
  ) {
    this.bus = gainNode(ctx, 0);
    this.bus.connect(out);
    this.wet = gainNode(ctx, 0);
    this.noise = whiteNoise(ctx, NOISE.seconds, seededXorshift(NOISE.seed));
  }

  /** One slice of the echo's preparation. */
  warmEcho(samples: number): void {
    if (this.conv) return;
    this.impulse ??= new EchoImpulse(this.ctx);
    if (!this.impulse.fill(samples)) return;
    this.conv = this.ctx.createConvolver();
    this.conv.buffer = this.impulse.buffer;
    this.conv.connect(this.wet).connect(this.out);
    this.impulse = null;
  }

  /** An echo that is no longer heard leaves the graph, where it would go on being computed. */
  setEcho(level: number): void {
    if (level <= 0 && !this.convOn) return;
    this.warmEcho(Number.POSITIVE_INFINITY);
    if (!this.conv) return;
    this.wet.gain.setTargetAtTime(ECHO.level * level, this.ctx.currentTime, ECHO.tau);
    if (level > 0 && !this.convOn) {
      this.bus.connect(this.conv);
      this.convOn = true;
    } else if (level <= 0 && this.wet.gain.value < ECHO.silent) {
      this.bus.disconnect(this.conv);
      this.convOn = false;
    }
  }

  /** At once, echo included. */
  silence(): void {
    const now = this.ctx.currentTime;
    this.bus.gain.setTargetAtTime(0, now, STOP_TAU);
    this.wet.gain.setTargetAtTime(0, now, STOP_TAU);
    if (this.convOn && this.conv) this.bus.disconnect(this.conv);
    this.convOn = false;
  }
}
