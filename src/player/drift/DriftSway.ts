/**
 * The visible yaw of a slide: the body turns against its lateral motion, springs back with a little overshoot, snakes
 * at low speed and sways once when nitro lights. It only looks; it moves no car along the road.
 */
import type { Object3D } from 'three';
import { clamp, smoothstep } from '@/base/maths';
import { SLIDE_TUNING, slideAngle, slideBase } from './driftTuning';

const SPRING_STEP = 1 / 60;
const DEFAULT_FRONT_AXLE_Z = -1.3;
const SLIDE = { yawWeight: 0.6, vxWeight: 0.4, directionFrom: 0.3, flickFromAngle: 0.06, flickAtRest: 0.4 } as const;
const SNAKE = { fromSlide: 0.25, underNitro: 0.8 } as const;

function speedShare(speed: number): number {
  return smoothstep(SLIDE_TUNING.lowSpeed, SLIDE_TUNING.highSpeed, speed);
}

/** The way the body turns against a lateral motion; 0 while that is within the dead zone. */
function against(motion: number, deadZone: number): number {
  return Math.abs(motion) > deadZone ? -Math.sign(motion) : 0;
}

export class DriftSway {
  /** The body's yaw offset. */
  ang = 0;
  /** The spring's angle and rate. */
  private base = 0;
  private vel = 0;
  private snake = 0;
  private time = 0;
  private lastDir = 0;
  /** Seconds into the one-off sway, −1 when none runs. */
  private swayT = -1;
  private extraK = 1;

  /** The offset that makes a body turn about its front axle instead of its centre. */
  static pivot<T extends { x: number; z: number }>(angle: number, axleZ: number, out: T): T {
    out.x = -axleZ * Math.sin(angle);
    out.z = axleZ * (1 - Math.cos(angle));
    return out;
  }

  static frontAxle(wheels: readonly Object3D[]): number {
    let axleZ = 0;
    for (let i = 0; i < wheels.length; i++) axleZ = Math.min(axleZ, wheels[i].position.z);
    return axleZ || DEFAULT_FRONT_AXLE_Z;
  }

  /** Counter-steers the front wheels for a body angle. */
  static steerFront(wheels: readonly Object3D[], bodyAngle: number): void {
    DriftSway.turnFront(wheels, -bodyAngle * SLIDE_TUNING.counter);
  }

  static turnFront(wheels: readonly Object3D[], wheelAngle: number): void {
    for (let i = 0; i < wheels.length; i++) {
      const { position, rotation } = wheels[i];
      if (position.z >= 0) continue;
      // Yaw goes first, or a steered wheel would wobble as it rolls.
      if (rotation.order[0] !== 'Y') rotation.order = 'YXZ';
      rotation.y = wheelAngle;
    }
  }

  get swaying(): boolean {
    return this.swayT >= 0;
  }

  sway(): void {
    this.swayT = 0;
  }

  reset(): void {
    this.ang = this.base = this.vel = this.snake = this.time = this.lastDir = 0;
    this.swayT = -1;
    this.extraK = 1;
  }

  /** The whole slide. An `amount` of 1 drives it, 0 lets the body recover. */
  update(dt: number, speed: number, vx: number, yawInput: number, boosting: boolean, amount = 1): number {
    if (dt <= 0) return this.ang;
    const share = speedShare(speed);
    const direction = against(yawInput || vx, SLIDE.directionFrom);
    this.flick(direction, share);
    this.spring(dt, direction * slideAngle(speed, vx, yawInput) * amount, amount > 0);
    this.limit(slideBase(speed) + SLIDE_TUNING.overshoot);

    const sliding = (SLIDE.yawWeight * Math.abs(yawInput) + SLIDE.vxWeight * Math.abs(vx)) / SLIDE_TUNING.fullSlide;
    const wheelspin = boosting && speed < SLIDE_TUNING.lowSpeed ? SNAKE.underNitro : 0;
    const unsettled = Math.max(sliding > SNAKE.fromSlide ? Math.min(1, sliding) : 0, wheelspin);
    this.ang = this.base + this.wobble(dt, amount * (1 - share) * unsettled);
    this.keepWithSlide(against(vx, SLIDE_TUNING.consistVx));
    return this.ang;
  }

  /** Snake and sway alone, for a car that has a yaw of its own; they fade while the driver steers. */
  extra(dt: number, speed: number, slide: number, steering: boolean): number {
    if (dt <= 0) return 0;
    this.extraK = clamp(this.extraK + (steering ? -dt : dt) / SLIDE_TUNING.extraBlend, 0, 1);
    const unsettled = slide > SNAKE.fromSlide ? slide : 0;
    this.ang = this.wobble(dt, (1 - speedShare(speed)) * unsettled) * this.extraK;
    return this.ang;
  }

  /** A slide that changes sides throws the body across. */
  private flick(direction: number, share: number): void {
    if (direction === 0) return;
    if (direction === -this.lastDir && Math.abs(this.base) > SLIDE.flickFromAngle) {
      const strength = SLIDE.flickAtRest + (1 - SLIDE.flickAtRest) * share;
      this.vel += direction * SLIDE_TUNING.flick * Math.abs(this.base) * strength;
    }
    this.lastDir = direction;
  }

  private spring(dt: number, target: number, driven: boolean): void {
    const { omega } = SLIDE_TUNING;
    const zeta = driven ? SLIDE_TUNING.zeta : SLIDE_TUNING.zetaRecover;
    for (let left = dt; left > 0; left -= SPRING_STEP) {
      const h = Math.min(left, SPRING_STEP);
      this.vel += (omega * omega * (target - this.base) - 2 * zeta * omega * this.vel) * h;
      this.base += this.vel * h;
    }
  }

  private limit(maxAngle: number): void {
    if (Math.abs(this.base) <= maxAngle) return;
    this.base = Math.sign(this.base) * maxAngle;
    if (this.vel * this.base > 0) this.vel = 0;
  }

  private wobble(dt: number, snakeWanted: number): number {
    const { snakeAmp, snakeFade, snakeHz, swayAmp, swayPeriod } = SLIDE_TUNING;
    this.time += dt;
    this.snake = Math.max(snakeWanted, this.snake - snakeFade * dt);
    const snaking = this.snake * snakeAmp * Math.sin(2 * Math.PI * snakeHz * this.time);
    if (this.swaying) this.swayT = this.swayT + dt < swayPeriod ? this.swayT + dt : -1;
    if (!this.swaying) return snaking;
    const phase = (Math.PI * this.swayT) / swayPeriod;
    return snaking + swayAmp * Math.sin(2 * phase) * Math.sin(phase);
  }

  /** A body that leans against a clear slide looks wrong, so it may only do so by a hair. */
  private keepWithSlide(direction: number): void {
    if (this.ang * direction >= -SLIDE_TUNING.consistEps) return;
    const allowed = -SLIDE_TUNING.consistEps * direction;
    this.base += allowed - this.ang;
    this.ang = allowed;
    if (this.vel * direction < 0) this.vel = 0;
  }
}
