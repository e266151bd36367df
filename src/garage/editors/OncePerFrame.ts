/** A finger or a colour picker reports more often than the car is drawn. Only the last report of a frame counts. */
export class OncePerFrame {
  private action: (() => void) | null = null;
  private frame = 0;

  ask(action: () => void): void {
    if (!this.action) this.frame = requestAnimationFrame(() => this.flush());
    this.action = action;
  }

  /** Does now what is waiting for its frame. */
  flush(): void {
    const { action } = this;
    cancelAnimationFrame(this.frame);
    this.action = null;
    action?.();
  }
}
