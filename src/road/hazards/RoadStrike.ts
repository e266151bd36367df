/** What bumps and kerbs have in common when the player's car strikes one: the thump, the buzz, and the sparks after. */
import { clamp } from '@/base/maths';
import { particleScales } from '@/render/effects/particles';
import { StrikeSparks } from '@/render/effects/sparks/StrikeSparks';
import { a11yState } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { settlingSpeed } from './bumpRide';

/** The player's car in one step. */
export interface RidingCar {
  /** Its distance along the route. */
  wd: number;
  x: number;
  v: number;
  /** The z of its front axle, which is negative, and of its rear axle. */
  zf: number;
  zr: number;
  /** The run is on and the car is whole. */
  live: boolean;
}

export interface StrikeHost {
  playBump(strength: number, axleDelayS: number, scrape: number): void;
  shake(amount: number): void;
  /** A weak device, which gets fewer sparks. */
  low: boolean;
}

/** Sparks leave the underside this far to either side of the car's centre, at this height. */
interface SparkSource {
  readonly insideM: number;
  readonly y: number;
  readonly speed: number;
}

/** Grows from nothing at `fromKmh` to 1 at `rangeKmh` more. */
interface SpeedEffect {
  readonly fromKmh: number;
  readonly rangeKmh: number;
  readonly most: number;
}

/** The camera's shake by a strike's strength, and the device's buzz: one, or for a hard strike one for each axle. */
interface StrikeFeel {
  readonly shake: { readonly least: number; readonly gain: number; readonly power: number };
  readonly buzz: {
    readonly fromKmh: number;
    readonly doubleFrom: number;
    readonly singleMs: number;
    readonly frontMs: number;
    readonly rearMs: number;
  };
}

export const IDLE = -1;
/** A longer move of the front axle in one step is a jump, as after a reset, and strikes nothing. */
const LONGEST_STEP_M = 40;
const AXLE_DELAY_S = { least: 0.025, most: 0.4 } as const;
const SPARKS = {
  lowShare: 0.4,
  photoBrightness: 0.45,
  speedGain: 2.4,
  outsideM: 1,
  rearFromM: -0.7,
  rearSpanM: 1.3,
} as const;

export const UNDERSIDE: SparkSource = { insideM: 0.25, y: 0.04, speed: 2.4 };

export function grown(kmh: number, { fromKmh, rangeKmh, most }: SpeedEffect): number {
  return clamp((kmh - fromKmh) / rangeKmh, 0, most);
}

export class RoadStrike {
  readonly sparks = new StrikeSparks();
  /** Seconds since the last strike, or `IDLE`. */
  since = IDLE;
  /** The strength of its sparks, and the seconds by which its rear axle follows the front. */
  sparkK = 0;
  rearDelay = 0;
  /** The front axle's distance in the step before. */
  private prevFront = Number.NaN;
  /** Sparks that are due but not yet whole. */
  private sparkAcc = 0;

  /** Notes where the front axle is. Answers where it rolled from, or where it is when it did not roll there. */
  rollTo(front: number, live: boolean): number {
    const from = this.prevFront;
    this.prevFront = front;
    if (!live) this.sparkK = 0;
    return live && front > from && front - from < LONGEST_STEP_M ? from : front;
  }

  begin({ zf, zr, v }: RidingCar, sparkK: number): void {
    this.since = 0;
    this.sparkAcc = 0;
    this.sparkK = sparkK;
    this.rearDelay = clamp((zr - zf) / settlingSpeed(v), AXLE_DELAY_S.least, AXLE_DELAY_S.most);
  }

  makeFelt(kmh: number, strength: number, { shake, buzz }: StrikeFeel, host: StrikeHost): void {
    host.shake(shake.least + shake.gain * strength ** shake.power);
    if (kmh <= buzz.fromKmh) return;
    const bothAxles = [buzz.frontMs, Math.round(1000 * this.rearDelay), buzz.rearMs];
    vibrate(strength > buzz.doubleFrom ? bothAxles : buzz.singleMs);
  }

  /** Throws this step's share of `perSecond` sparks from a line across the car at `z`, or from around its rear axle. */
  spray(car: RidingCar, source: SparkSource, z: number | 'rear', perSecond: number, dt: number, low: boolean): void {
    this.sparkAcc += perSecond * this.sparkK * (low ? SPARKS.lowShare : 1) * particleScales().count * dt;
    for (; this.sparkAcc >= 1; this.sparkAcc--) {
      const side = Math.random() < 0.5 ? -1 : 1;
      const x = car.x + side * (source.insideM + Math.random() * (SPARKS.outsideM - source.insideM));
      const along = z === 'rear' ? car.zr + SPARKS.rearFromM + Math.random() * SPARKS.rearSpanM : z;
      this.sparks.emit(x, source.y, along, 1, source.speed + SPARKS.speedGain * this.sparkK);
    }
  }

  moveSparks(dt: number, speed: number): void {
    this.sparks.update(dt, speed, (a11yState.photo ? SPARKS.photoBrightness : 1) * particleScales().bright);
  }

  reset(): void {
    this.prevFront = Number.NaN;
    this.since = IDLE;
    this.sparkK = 0;
    this.sparks.clear();
  }
}
