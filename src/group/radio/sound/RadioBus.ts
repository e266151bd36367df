/** The loudspeaker of the radio: what goes through it sounds like one, with a bed of noise while somebody talks. */
import { chain, filterNode, gainNode, runningLoop, shaperCurve, whiteNoise } from '@/sound/graph/nodes';

/** A small loudspeaker has neither bass nor treble, and a peak where speech is understood. */
const BAND = [
  { type: 'highpass', hz: 300, q: 0.8 },
  { type: 'highpass', hz: 240, q: 0.6 },
  { type: 'lowpass', hz: 3200, q: 0.9 },
] as const;
const PRESENCE = { hz: 1700, q: 1.1, db: 4.5 } as const;
const DRIVE = { amount: 2.1, points: 1024 } as const;
const SQUEEZE = { threshold: -28, knee: 6, ratio: 10, attack: 0.003, release: 0.18 } as const;
const CHIME = { hz: 2000, q: 0.5 } as const;
const BED = { hz: 2400, q: 0.6, level: 0.022, tau: 0.05, endsAfterS: 0.4 } as const;
/** From the third voice on the whole radio steps back. */
const LEVEL = { boost: 1.15, crowd: 3, crowded: 0.72, tau: 0.08 } as const;

export class RadioBus {
  readonly input: GainNode;
  /** The soft beeps go past the loudspeaker. */
  readonly chime: GainNode;
  readonly noise: AudioBuffer;
  private readonly out: GainNode;
  private readonly bedGain: GainNode;
  private bed: AudioBufferSourceNode | null = null;
  /** As last set. */
  private readonly now = { level: 0, isOnAir: false };

  /** `echo` is where voices echo in a tunnel. */
  constructor(
    readonly ctx: BaseAudioContext,
    echo: AudioNode | null,
  ) {
    this.input = gainNode(ctx, 1);
    this.out = gainNode(ctx, 0);
    this.chime = gainNode(ctx, 1);
    this.bedGain = gainNode(ctx, 0);
    this.noise = whiteNoise(ctx, 1, Math.random);
    chain(this.input, ...loudspeaker(ctx), this.out, ctx.destination);
    chain(this.chime, filterNode(ctx, 'lowpass', CHIME.hz, CHIME.q), this.out);
    chain(this.bedGain, filterNode(ctx, 'bandpass', BED.hz, BED.q), this.out);
    if (echo?.context === ctx) this.out.connect(echo);
  }

  /** `talkers` counts the others who are on the air. */
  setLevel(volume: number, talkers: number, isOnAir: boolean): void {
    const { currentTime } = this.ctx;
    const level = volume * LEVEL.boost * (talkers >= LEVEL.crowd ? LEVEL.crowded : 1);
    if (level === this.now.level && isOnAir === this.now.isOnAir) return;
    this.now.level = level;
    this.now.isOnAir = isOnAir;
    this.out.gain.setTargetAtTime(level, currentTime, LEVEL.tau);
    this.bedGain.gain.setTargetAtTime(isOnAir ? BED.level : 0, currentTime, BED.tau);
    if (isOnAir) {
      if (this.bed) return;
      this.bed = runningLoop(this.ctx, this.noise);
      this.bed.connect(this.bedGain);
    } else {
      this.bed?.stop(currentTime + BED.endsAfterS);
      this.bed = null;
    }
  }
}

function loudspeaker(ctx: BaseAudioContext): AudioNode[] {
  const presence = filterNode(ctx, 'peaking', PRESENCE.hz, PRESENCE.q);
  presence.gain.value = PRESENCE.db;
  const drive = ctx.createWaveShaper();
  drive.curve = shaperCurve(DRIVE.points, (x) => Math.tanh(DRIVE.amount * x) / Math.tanh(DRIVE.amount));
  const squeeze = ctx.createDynamicsCompressor();
  for (const name of ['threshold', 'knee', 'ratio', 'attack', 'release'] as const) squeeze[name].value = SQUEEZE[name];
  return [...BAND.map(({ type, hz, q }) => filterNode(ctx, type, hz, q)), presence, drive, squeeze];
}
