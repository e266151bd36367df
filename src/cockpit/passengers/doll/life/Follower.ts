/** A value that swings after its target like a weight on a spring. */
export class Follower {
  x = 0;
  v = 0;

  /** @param pace in radians per second; at a damping of 1 it no longer overshoots */
  follow(target: number, pace: number, damping: number, dt: number): void {
    this.v += (pace * pace * (target - this.x) - 2 * damping * pace * this.v) * dt;
    this.x += this.v * dt;
  }

  jump(x: number): void {
    this.x = x;
    this.v = 0;
  }
}
