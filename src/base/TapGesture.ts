/** Tells a tap, a double tap and a hold apart, so that one button, key or pad button can do three things. */

export interface TapHandler {
  tap(): void;
  double(): void;
  hold(on: boolean): void;
}

const TIMING = {
  holdMs: 280,
  /** A single tap is reported only once no second one has come. */
  singleMs: 300,
  doubleMs: 320,
} as const;

const STRAY_MS = 650;

/** Whether a button came on, or changed its meaning, so lately that a tap on it was meant for what was there before. */
export function freshTap(since: number): boolean {
  return performance.now() - since < STRAY_MS;
}

type Timer = ReturnType<typeof setTimeout>;

export class TapGesture {
  private isDown = false;
  private holding = false;
  private holdTimer?: Timer;
  private tapTimer?: Timer;
  /** The release of the tap that is still waiting for a second one. */
  private lastTap = -Infinity;

  constructor(private readonly handler: TapHandler) {}

  down(): void {
    if (this.isDown) return;
    this.isDown = true;
    this.holdTimer = setTimeout(() => {
      this.holding = true;
      this.handler.hold(true);
    }, TIMING.holdMs);
  }

  up(): void {
    const tapped = this.isDown && !this.holding;
    this.cancel();
    if (tapped) this.countTap();
  }

  /** Ends the press without a tap. A tap that was already made still fires. */
  cancel(): void {
    this.isDown = false;
    clearTimeout(this.holdTimer);
    if (!this.holding) return;
    this.holding = false;
    this.handler.hold(false);
  }

  private countTap(): void {
    const now = performance.now();
    if (now - this.lastTap < TIMING.doubleMs) {
      clearTimeout(this.tapTimer);
      this.lastTap = -Infinity;
      this.handler.double();
      return;
    }
    this.lastTap = now;
    this.tapTimer = setTimeout(() => {
      this.lastTap = -Infinity;
      this.handler.tap();
    }, TIMING.singleMs);
  }
}
