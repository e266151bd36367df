/**
 * The driver's head is not bolted to the car: it leans against a bend, dips under the brake, turns a little into the
 * steering, jolts when the car scrapes and trembles with the road. This turns the car's motion into an offset of the eye.
 */
import { clamp } from '@/base/maths';

/** What the head feels of the car. */
export interface NeckDrive {
  readonly speed: number;
  readonly vx: number;
  readonly steer: number;
  readonly boosting: boolean;
  readonly scraping: boolean;
  readonly onShoulder: boolean;
}

/** Its angular frequency `w` and damping ratio `zeta` say how stiff it is. */
class Spring {
  p = 0;
  v = 0;

  constructor(
    readonly w: number,
    readonly zeta: number,
  ) {}
}

/** Longer steps would make the stiff springs explode. */
const SPRING_STEP_S = 1 / 120;
const PULL = { rate: 10, longMost: 40, latMost: 60 } as const;
const JOLT = 0.55;
const BUZZ = { still: 0.0006, moving: 0.0012, fullAt: 70, onShoulder: 3 } as const;

function springStep(spring: Spring, target: number, dt: number): void {
  for (let left = dt; left > 0; left -= SPRING_STEP_S) {
    const h = Math.min(left, SPRING_STEP_S);
    spring.v += (spring.w * spring.w * (target - spring.p) - 2 * spring.zeta * spring.w * spring.v) * h;
    spring.p += spring.v * h;
  }
}

export class NeckMotion {
  /** 0 to 1, the player's choice. */
  intensity = 0.7;
  /** The offset of the eye: metres in the car's frame, and radians. */
  readonly out = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0 };

  /** Sideways lean, nod forward and back, sinking, turn, and the jolt of a scrape. */
  private readonly ax = new Spring(7, 0.75);
  private readonly az = new Spring(6, 0.8);
  private readonly ay = new Spring(8, 0.8);
  private readonly yaw = new Spring(4, 0.9);
  private readonly hit = new Spring(16, 0.45);
  private readonly springs = [this.ax, this.az, this.ay, this.yaw, this.hit];

  /** −1 before the first update. */
  private lastSpeed = -1;
  private lastVx = 0;
  private aLong = 0;
  private aLat = 0;
  private wasScraping = false;
  private t = 0;

  update(dt: number, drive: NeckDrive, reduceMotion: boolean): void {
    if (dt <= 0) return;
    const strength = reduceMotion ? 0 : this.intensity;
    if (strength <= 0) {
      this.reset();
      return;
    }
    this.t += dt;
    this.feelPull(dt, drive);
    this.moveSprings(dt, drive);
    this.writeOut(strength, drive);
  }

  reset(): void {
    const { springs, out } = this;
    for (let i = 0; i < springs.length; i++) springs[i].p = springs[i].v = 0;
    this.aLong = this.aLat = 0;
    this.lastSpeed = -1;
    out.x = out.y = out.z = out.yaw = out.pitch = out.roll = 0;
  }

  private feelPull(dt: number, { speed, vx }: NeckDrive): void {
    if (this.lastSpeed < 0) this.lastSpeed = speed;
    const share = 1 - Math.exp(-PULL.rate * dt);
    this.aLong += (clamp((speed - this.lastSpeed) / dt, -PULL.longMost, PULL.longMost) - this.aLong) * share;
    this.aLat += (clamp((vx - this.lastVx) / dt, -PULL.latMost, PULL.latMost) - this.aLat) * share;
    this.lastSpeed = speed;
    this.lastVx = vx;
  }

  private moveSprings(dt: number, { speed, vx, steer, boosting, scraping }: NeckDrive): void {
    const sideLoad = 0.6 * this.aLat + vx * Math.min(1, speed / 30) * 0.9;
    springStep(this.ax, -0.0024 * sideLoad, dt);
    springStep(this.az, 0.0016 * this.aLong + (boosting ? 0.012 : 0), dt);
    springStep(this.ay, -0.0004 * Math.abs(this.aLong), dt);
    springStep(this.yaw, -0.05 * steer * Math.min(1, speed / 25) - 0.004 * vx, dt);
    if (scraping && !this.wasScraping) this.hit.v += Math.random() < 0.5 ? JOLT : -JOLT;
    this.wasScraping = scraping;
    springStep(this.hit, 0, dt);
  }

  private writeOut(strength: number, { speed, onShoulder }: NeckDrive): void {
    const { out, ax, ay, az, yaw, hit, t } = this;
    const buzz = (BUZZ.still + BUZZ.moving * Math.min(1, speed / BUZZ.fullAt)) * (onShoulder ? BUZZ.onShoulder : 1);
    const sideways = buzz * (0.6 * Math.sin(61.3 * t) + 0.4 * Math.sin(97.1 * t + 1.7));
    const upDown = buzz * (0.6 * Math.sin(73.7 * t + 0.4) + 0.4 * Math.sin(131.9 * t));
    out.x = strength * (ax.p + 0.04 * hit.p + 0.5 * sideways);
    out.y = strength * (ay.p + upDown);
    out.z = strength * az.p;
    out.roll = strength * (1.6 * ax.p + 0.06 * hit.p);
    out.pitch = strength * (1.2 * az.p + 0.4 * upDown);
    out.yaw = strength * yaw.p;
  }
}
