/** Lets the player's voice through while they speak, so that the others do not hear the room behind it. */
import { LevelMeter } from '../LevelMeter';

const SAMPLES = 512;
const LEVEL = { speech: 0.006, anySignal: 0.00001 } as const;
const MS = { betweenMeasurements: 40, hold: 1000, untilTakenForDeaf: 3000 } as const;

export class MicGate {
  isOpen = false;
  private readonly meter: LevelMeter;
  private measuredAt = -Infinity;
  private loudAt = -Infinity;
  private hasSignal = false;

  constructor(
    source: AudioNode,
    private readonly openedAt: number,
    private readonly onMeasured: (level: number, samples: Float32Array) => void,
  ) {
    this.meter = new LevelMeter(source, SAMPLES);
  }

  /** Answers whether it has opened or closed. */
  update(nowMs: number): boolean {
    if (nowMs - this.measuredAt < MS.betweenMeasurements) return false;
    this.measuredAt = nowMs;
    const level = this.meter.read();
    if (level > LEVEL.speech) this.loudAt = nowMs;
    if (level > LEVEL.anySignal) {
      this.hasSignal = true;
      this.onMeasured(level, this.meter.samples);
    }
    return this.set(nowMs - this.loudAt < MS.hold || this.isBlind(nowMs));
  }

  release(): void {
    this.meter.release();
  }

  /** Some platforms give the graph only silence from a microphone that works, and a stopped graph measures nothing. */
  private isBlind(nowMs: number): boolean {
    return this.meter.isStopped || (!this.hasSignal && nowMs - this.openedAt > MS.untilTakenForDeaf);
  }

  private set(isOpen: boolean): boolean {
    const hasChanged = isOpen !== this.isOpen;
    this.isOpen = isOpen;
    return hasChanged;
  }
}
