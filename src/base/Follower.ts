/** A value that swings after its target like a weight on a spring. */
export class Follower {
  x = 0;
  v = 0;
  /** Its target. Handed over with each step, it would be an object on the heap each time. */
  to = 0;

  /** @param pace in radians per second; at a damping of 1 it no longer overshoots */
  constructor(
    private readonly pace: number,
    private readonly damping: number,
  ) {}

  step(dt: number): void {
    this.v += (this.pace * this.pace * (this.to - this.x) - 2 * this.damping * this.pace * this.v) * dt;
    this.x += this.v * dt;
  }

  jump(x: number): void {
    this.x = x;
    this.v = 0;
  }
}
