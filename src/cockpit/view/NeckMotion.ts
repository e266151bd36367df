/**
 * The driver's head is not bolted to the car: it leans against a bend, dips under the brake, turns a little into the
 * steering, jolts when the car scrapes and trembles with the road. This turns the car's motion into an offset of the eye.
 */
import { Follower } from '@/base/Follower';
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

/** Longer steps would make the stiff springs explode. */
const SPRING_STEP_S = 1 / 120;
const PULL = { rate: 10, longMost: 40, latMost: 60 } as const;
const JOLT = 0.55;
const BUZZ = { still: 0.0006, moving: 0.0012, fullAt: 70, onShoulder: 3 } as const;

function follow(follower: Follower, target: number, dt: number): void {
  follower.to = target;
  for (let left = dt; left > 0; left -= SPRING_STEP_S) follower.step(Math.min(left, SPRING_STEP_S));
}

export class NeckMotion {
  /** 0 to 1, the player's choice. */
  intensity = 0.7;
  /** The offset of the eye: metres in the car's frame, and radians. */
  readonly out = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0 };

  private readonly lean = new Follower(7, 0.75);
  private readonly nod = new Follower(6, 0.8);
  private readonly sink = new Follower(8, 0.8);
  private readonly turn = new Follower(4, 0.9);
  /** Of a scrape. */
  private readonly jolt = new Follower(16, 0.45);
  private readonly springs = [this.lean, this.nod, this.sink, this.turn, this.jolt];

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
    for (let i = 0; i < springs.length; i++) springs[i].jump(0);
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
    follow(this.lean, -0.0024 * sideLoad, dt);
    follow(this.nod, 0.0016 * this.aLong + (boosting ? 0.012 : 0), dt);
    follow(this.sink, -0.0004 * Math.abs(this.aLong), dt);
    follow(this.turn, -0.05 * steer * Math.min(1, speed / 25) - 0.004 * vx, dt);
    if (scraping && !this.wasScraping) this.jolt.v += Math.random() < 0.5 ? JOLT : -JOLT;
    this.wasScraping = scraping;
    follow(this.jolt, 0, dt);
  }

  private writeOut(strength: number, { speed, onShoulder }: NeckDrive): void {
    const { out, lean, nod, sink, turn, jolt, t } = this;
    const buzz = (BUZZ.still + BUZZ.moving * Math.min(1, speed / BUZZ.fullAt)) * (onShoulder ? BUZZ.onShoulder : 1);
    const sideways = buzz * (0.6 * Math.sin(61.3 * t) + 0.4 * Math.sin(97.1 * t + 1.7));
    const upDown = buzz * (0.6 * Math.sin(73.7 * t + 0.4) + 0.4 * Math.sin(131.9 * t));
    out.x = strength * (lean.x + 0.04 * jolt.x + 0.5 * sideways);
    out.y = strength * (sink.x + upDown);
    out.z = strength * nod.x;
    out.roll = strength * (1.6 * lean.x + 0.06 * jolt.x);
    out.pitch = strength * (1.2 * nod.x + 0.4 * upDown);
    out.yaw = strength * turn.x;
  }
}
