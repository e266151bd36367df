// A steady rate with room for a burst: what a stalled link held back may come all at once, a flood may not.
import { clamp } from '@/base/maths';
import { SECOND_MS } from '../time/calendar';

export interface Rate {
  perSecond: number;
  burst: number;
}

export class Allowance {
  private left: number;
  private countedAt = 0;

  constructor(private readonly rate: Rate) {
    this.left = rate.burst;
  }

  /** Uses one up and answers true, unless none is left. */
  take(now: number): boolean {
    const earned = (Math.max(0, now - this.countedAt) / SECOND_MS) * this.rate.perSecond;
    this.left = clamp(this.left + earned, 0, this.rate.burst);
    this.countedAt = now;
    if (this.left < 1) return false;
    this.left -= 1;
    return true;
  }
}
