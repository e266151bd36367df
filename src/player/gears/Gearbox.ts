/** The manual gearbox: the gear that the player chose, the revs it gives at the car's speed, and how well it pulls. */
import { clamp, lerp } from '@/base/maths';
import { forwardSpeed, gearTable, SHIFT_POINT } from './gearTables';

/** Shares of a gear's range. */
const REV_BANDS = {
  /** Below this the engine lugs; its pull sinks to `lowMin` at `lowAt`. */
  lowFrom: 0.55,
  lowMin: 0.45,
  lowAt: 0.15,
  /** The pull fades out from here to the limiter. */
  highFrom: 0.97,
  /** The upshift hint never starts later than this. */
  hint: 0.9,
} as const;

/** Above these revs the engine cuts, except in top gear. */
export const CUT_RPM = REV_BANDS.highFrom;
const OVER_REV = 1.2;

/** The manual gearbox as sound and game read it; only true while `on`. */
export const cambioState = { on: false, gear: 0, rpm: 0, limiter: false, upHint: false, downHint: false };

/** The share of its acceleration that the car has at these revs. */
export function accelFactor(rpm: number, gear: number, topGear = false): number {
  const { lowFrom, lowMin, lowAt, highFrom } = REV_BANDS;
  if (topGear && rpm >= lowFrom) return 1;
  if (rpm > highFrom) return clamp((1 - rpm) / (1 - highFrom), 0, 1);
  if (gear === 0 || rpm >= lowFrom) return 1;
  return clamp(lerp(lowMin, 1, (rpm - lowAt) / (lowFrom - lowAt)), lowMin, 1);
}

export class Gearbox {
  /** 0 is first gear. */
  gear = 0;
  /** 1 at the gear's top speed. */
  rpm = 0;
  accelK = 1;
  limiter = false;
  /** Direction of a shift that has not been reported. */
  private shifted: -1 | 0 | 1 = 0;
  private table: readonly number[];
  private lastSpeed = 0;

  constructor(gearCount: number) {
    this.table = gearTable(gearCount);
  }

  get gears(): number {
    return this.table.length;
  }

  private get inTopGear(): boolean {
    return this.gear === this.gears - 1;
  }

  get shiftUpHint(): boolean {
    return this.rpm >= this.upOk();
  }

  get shiftDownHint(): boolean {
    return this.gear > 0 && this.rpm < REV_BANDS.lowFrom && this.lastSpeed / this.table[this.gear - 1] <= SHIFT_POINT;
  }

  /** An upshift now would be a perfect one. */
  get perfectNow(): boolean {
    return this.shiftUpHint && this.rpm <= REV_BANDS.highFrom;
  }

  get zone(): 'cut' | 'go' | 'low' | '' {
    if (!this.inTopGear && this.rpm > REV_BANDS.highFrom) return 'cut';
    if (this.shiftUpHint) return 'go';
    return this.shiftDownHint ? 'low' : '';
  }

  setGears(gearCount: number): void {
    this.table = gearTable(gearCount);
    this.gear = Math.min(this.gear, this.gears - 1);
  }

  reset(): void {
    this.gear = this.rpm = 0;
    this.shifted = 0;
    this.accelK = 1;
    this.limiter = false;
  }

  step(speed: number): void {
    this.lastSpeed = forwardSpeed(speed);
    this.rpm = Math.min(this.lastSpeed / this.table[this.gear], OVER_REV);
    this.limiter = this.rpm >= 1 && !this.inTopGear;
    this.accelK = accelFactor(this.rpm, this.gear, this.inTopGear);
  }

  up(): boolean {
    return this.goto(this.gear + 1);
  }

  down(): boolean {
    return this.goto(this.gear - 1);
  }

  /** Answers whether the gear changed. A downshift that would over-rev the engine is refused. */
  goto(target: number, speed = this.lastSpeed): boolean {
    const gear = clamp(Math.round(target), 0, this.gears - 1);
    if (gear === this.gear || (gear < this.gear && speed > this.table[gear])) return false;
    this.shifted = gear > this.gear ? 1 : -1;
    this.gear = gear;
    return true;
  }

  /** The revs from which an upshift lands the next gear clear of lugging. */
  upOk(gear = this.gear): number {
    if (gear >= this.gears - 1) return Infinity;
    return Math.min(REV_BANDS.hint, (REV_BANDS.lowFrom * this.table[gear + 1]) / this.table[gear]);
  }

  /** The direction of the last shift, reported once. */
  takeShift(): -1 | 0 | 1 {
    const { shifted } = this;
    this.shifted = 0;
    return shifted;
  }
}
