/** The player's own steering feel: a filter between thumb or key and the car. At its defaults it changes nothing. */
import { approach, clamp, damp } from '@/base/maths';

/** Both in percent. */
export const STEER_FEEL_DEFAULTS = { sens: 100, smooth: 0 } as const;

/** Seconds, at no sensitivity and at full smoothing. */
const SECONDS = { toFullLock: 0.6, toLetGo: 0.3, analogLag: 0.25, longestStep: 0.1 } as const;

export class SteerFeel {
  /** The filtered steering, −1 to 1. */
  value = 0;
  sens: number = STEER_FEEL_DEFAULTS.sens;
  smooth: number = STEER_FEEL_DEFAULTS.smooth;

  /** The travel of rail, tilt and touch wheel is divided by this. */
  get scale(): number {
    return this.sens / 100;
  }

  /** `digital` is a key or a button, which asks for all or nothing. */
  step(target: number, dt: number, digital: boolean): number {
    const seconds = clamp(dt, 0, SECONDS.longestStep);
    this.value = digital ? this.ramp(target, seconds) : this.follow(target, seconds);
    return this.value;
  }

  private ramp(target: number, dt: number): number {
    const { value } = this;
    const further = target !== 0 && value * target >= 0 && Math.abs(target) >= Math.abs(value);
    const seconds = further ? (1 - this.scale) * SECONDS.toFullLock : (this.smooth / 100) * SECONDS.toLetGo;
    return seconds > 0 ? approach(value, target, dt / seconds) : target;
  }

  private follow(target: number, dt: number): number {
    const lag = (this.smooth / 100) * SECONDS.analogLag;
    return lag > 0 ? damp(this.value, target, 1 / lag, dt) : target;
  }
}
