/**
 * The bangs that an exhaust still owes, in the order of their time. A fixed list, so that a burst allocates nothing.
 */

const MOST_BANGS = 16;

export class BangQueue {
  private readonly dueAtS = new Float64Array(MOST_BANGS);
  private readonly powers = new Float64Array(MOST_BANGS);
  private length = 0;
  private clockS = 0;

  clear(): void {
    this.length = 0;
  }

  add(inS: number, power: number): void {
    if (this.length === MOST_BANGS) return;
    const dueAtS = this.clockS + inS;
    let at = this.length++;
    for (; at > 0 && this.dueAtS[at - 1] > dueAtS; at--) {
      this.dueAtS[at] = this.dueAtS[at - 1];
      this.powers[at] = this.powers[at - 1];
    }
    this.dueAtS[at] = dueAtS;
    this.powers[at] = power;
  }

  advance(dt: number): void {
    this.clockS += dt;
  }

  get due(): boolean {
    return this.length > 0 && this.dueAtS[0] <= this.clockS;
  }

  /** Removes the first bang and answers its power. */
  shift(): number {
    const power = this.powers[0];
    this.dueAtS.copyWithin(0, 1);
    this.powers.copyWithin(0, 1);
    this.length--;
    return power;
  }
}
