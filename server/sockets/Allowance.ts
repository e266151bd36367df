// A steady rate with room for a burst: what a stalled link held back may come all at once, a flood may not.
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

  /** Uses so much up and answers true, unless less is left. */
  take(now: number, amount = 1): boolean {
    this.earn(now);
    if (this.left < amount) return false;
    this.left -= amount;
    return true;
  }

  /** Uses so much up in any case, and answers for how many ms it is then overdrawn. */
  overdraw(now: number, amount: number): number {
    this.earn(now);
    this.left -= amount;
    return (Math.max(0, -this.left) / this.rate.perSecond) * SECOND_MS;
  }

  private earn(now: number): void {
    const { perSecond, burst } = this.rate;
    this.left = Math.min(burst, this.left + (Math.max(0, now - this.countedAt) / SECOND_MS) * perSecond);
    this.countedAt = now;
  }
}
