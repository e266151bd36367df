/** What both kinds of backfire share: the bang, what the engine did in this step, and the burst after a lift. */

export interface Bang {
  /** 0 to 1. */
  power: number;
  flame: boolean;
  sound: boolean;
  source: 'launch' | 'lift' | 'shift';
  /** The code of the ECU kit that fired it. */
  ecu?: string;
  /** Handed to the ECU's sound, which plays a whole burst for this one bang. */
  burst?: number;
}

export interface BackfireFrame {
  throttle: boolean;
  /** 0 is first gear. */
  gear: number;
  rpm: number;
  /** Held on the launch limiter. */
  launch: boolean;
  boosting: boolean;
}

const LIFT_FROM_RPM = 0.3;
/** The shift into second is too gentle to pop. */
const FIRST_POPPING_GEAR = 2;

/** What has changed since the step before. */
export class EngineChanges {
  lifted = false;
  nitroReleased = false;
  /** On the throttle, with no nitro now or just before. */
  pulling = false;
  /** Shifts under load. */
  shiftedUp = false;
  shiftedDown = false;
  private prevThrottle = false;
  private prevBoosting = false;
  private prevGear = 0;

  read({ boosting, gear, rpm, throttle }: BackfireFrame): void {
    this.lifted = this.prevThrottle && !throttle && rpm > LIFT_FROM_RPM;
    this.nitroReleased = this.prevBoosting && !boosting;
    this.pulling = throttle && !boosting && !this.prevBoosting;
    this.shiftedUp = throttle && gear > this.prevGear && gear >= FIRST_POPPING_GEAR;
    this.shiftedDown = throttle && gear < this.prevGear && gear > 0;
    this.prevThrottle = throttle;
    this.prevBoosting = boosting;
    this.prevGear = gear;
  }
}

/** The run of pops after a lift. */
export class Overrun {
  /** Seconds left, and until the next pop. */
  left = 0;
  nextPop = 0;
  private total = 1;

  /** 1 at its start, 0 at its end. */
  get strength(): number {
    return this.left / this.total;
  }

  start(seconds: number, firstPop: number): void {
    this.left = this.total = seconds;
    this.nextPop = firstPop;
  }

  /** Back on the throttle a long overrun stops; a short one may crackle out. */
  cutIfLongerThan(seconds: number): void {
    if (this.total > seconds) this.left = 0;
  }

  /** Answers whether a pop is due; whoever plays it sets `nextPop`. */
  advance(dt: number): boolean {
    if (this.left <= 0) return false;
    this.left = Math.max(0, this.left - dt);
    this.nextPop -= dt;
    return this.nextPop <= 0;
  }
}
