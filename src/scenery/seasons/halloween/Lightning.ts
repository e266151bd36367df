/** A storm beyond the horizon: now and then the sky swells with light, and the thunder follows. */
import { seededRandom } from '@/base/seededGenerators';
import { drawFrom } from '../visits';

/** In seconds. One slow swell, never a strobe. */
const STORM = {
  seed: 4759824,
  first: [14, 16],
  again: [20, 22],
  thunderAfter: [0.9, 0.8],
  rise: 0.35,
  lasts: 1.6,
} as const;
const NONE = -1;

export class Lightning {
  private readonly random = seededRandom(STORM.seed);
  private wait = drawFrom(STORM.first, this.random);
  /** Seconds into the flash. */
  private t: number = NONE;
  /** When the thunder that is on its way arrives, by the decoration's clock. */
  private thunderAt: number = NONE;

  /** Answers the flash, from 0 to 1. While it is not `allowed`, the storm stands still. */
  update(dt: number, clock: number, allowed: boolean): number {
    if (!allowed) this.t = NONE;
    else if (this.t === NONE) this.brew(dt, clock);
    else this.t = this.t + dt > STORM.lasts ? NONE : this.t + dt;

    const { t } = this;
    if (t === NONE) return 0;
    return t < STORM.rise ? t / STORM.rise : 1 - (t - STORM.rise) / (STORM.lasts - STORM.rise);
  }

  /** True once for each flash. */
  takeThunder(clock: number): boolean {
    if (this.thunderAt === NONE || clock < this.thunderAt) return false;
    this.thunderAt = NONE;
    return true;
  }

  private brew(dt: number, clock: number): void {
    this.wait -= dt;
    if (this.wait > 0) return;
    this.t = 0;
    this.wait = drawFrom(STORM.again, this.random);
    this.thunderAt = clock + drawFrom(STORM.thunderAfter, this.random);
  }
}
