/**
 * One wheel of the odometer: a strip of digits behind a window. It spins by an endless animation whose rate follows
 * the speed, so the compositor turns it and no frame has to write a digit.
 */

export const SNAP_EASING = 'cubic-bezier(0.78, 0, 0.82, 1)';

const DIGITS = 10;
/** At rate 1. */
const TURN_MS = 1000;
const MS_PER_DIGIT = TURN_MS / DIGITS;
/** A smaller change of speed is not worth a word to the compositor. */
const RATE_TOLERANCE = 0.06;

/** The strip holds the digits twice, so that it can roll forward from 9 to 0. */
function stripAt(position: number): string {
  return `translateY(${((-100 * position) / (2 * DIGITS)).toFixed(3)}%)`;
}

export class DigitRoller {
  readonly box = document.createElement('span');
  private readonly strip = this.box.appendChild(document.createElement('span'));
  /** The digit at rest. */
  private cur = 0;
  private step: Animation | null = null;
  private turning: Animation | null = null;
  /** In turns a second. */
  private rate = 0;

  /**
   * @param ease how a spin passes from digit to digit; null for an even one
   * @param slip how many digits a spin may be off before it is put right
   */
  constructor(
    className: string,
    private readonly ease: string | null = SNAP_EASING,
    private readonly slip = 0.5,
  ) {
    this.box.className = `dc-roll ${className}`;
    for (let cell = 0; cell < 2 * DIGITS; cell++) {
      this.strip.appendChild(document.createElement('i')).textContent = String(cell % DIGITS);
    }
  }

  get spinning(): boolean {
    return this.turning !== null;
  }

  set(digit: number): void {
    this.settle();
    this.cur = digit;
    this.strip.style.transform = stripAt(digit);
  }

  /** Rolls forward to the digit. */
  go(digit: number, duration: number, easing: string): void {
    const from = this.cur;
    this.set(digit);
    if (digit === from || !this.strip.animate) return;
    const to = digit < from ? digit + DIGITS : digit;
    this.step = this.strip.animate({ transform: [stripAt(from), stripAt(to)] }, { duration, easing });
  }

  settle(): void {
    this.step?.cancel();
    this.turning?.cancel();
    this.step = this.turning = null;
  }

  /** Keeps it turning at `rate` turns a second, and near `position`, which runs from 0 to 10. */
  spin(position: number, rate: number): void {
    const { turning } = this;
    if (!turning) {
      this.startSpin(position, rate);
      return;
    }
    if (Math.abs(rate - this.rate) > RATE_TOLERANCE * this.rate) {
      turning.updatePlaybackRate(rate);
      this.rate = rate;
    }
    const behind = position - Number(turning.currentTime) / MS_PER_DIGIT;
    const drift = behind - DIGITS * Math.round(behind / DIGITS);
    if (Math.abs(drift) > this.slip) turning.currentTime = position * MS_PER_DIGIT;
  }

  private startSpin(position: number, rate: number): void {
    this.set(Math.floor(position) % DIGITS);
    if (!this.strip.animate) return;
    const stops = this.ease ? Array.from({ length: DIGITS + 1 }, (_, digit) => digit) : [0, DIGITS];
    const frames = stops.map((stop) => ({ transform: stripAt(stop), easing: this.ease ?? 'linear' }));
    this.turning = this.strip.animate(frames, { duration: TURN_MS, iterations: Infinity });
    this.turning.currentTime = position * MS_PER_DIGIT;
    this.turning.playbackRate = this.rate = rate;
  }
}
