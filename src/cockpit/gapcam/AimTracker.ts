/** Chooses what the pole's camera turns to, reluctant to change its mind, and turns it there as a hand would. */
import { clamp, damp } from '@/base/maths';
import { type AimLimits, aimVelocity, aimYaw, GAPCAM_AIM, holdToward, wrapAngle } from './gapcamAim';

const FILMED = { nearestM: 1.5, newWithinM: 60, keptWithinM: 72 } as const;
/** Another car takes over when it is clearly nearer, by share and by metres, for a while; one of a better class soon. */
const SWITCH = { share: 0.75, marginM: 6, seconds: 2.5, betterClassS: 0.6, lostS: 1.2 } as const;
const START_S = 1;
const STEP = { longest: 0.25, sub: 1 / 60 } as const;

export class AimCandidate {
  /** Tells this car from all others. */
  key: object | null = null;
  /** From where the camera looks by itself, positive to the right and upwards. */
  bearing = 0;
  pitch = 0;
  /** Metres from the own car. */
  dist = 0;
  /** 0 for those who race, 1 for the police. */
  cls: 0 | 1 = 0;
}

/** One of the two ways in which the camera turns. */
class AimAxis {
  /** How far it has turned, and how fast it turns. */
  angle = 0;
  private velocity = 0;
  /** Where the tracker wants it, and that again, smoothed. */
  hold = 0;
  private goal = 0;

  constructor(private readonly limits: { speed: number; acceleration: number }) {}

  get isSound(): boolean {
    return Number.isFinite(this.angle + this.velocity);
  }

  reset(): void {
    this.angle = this.velocity = this.hold = this.goal = 0;
  }

  snap(): void {
    this.angle = this.goal = this.hold;
    this.velocity = 0;
  }

  /** Comes to rest where it is heading. */
  freeze(): void {
    this.hold = this.goal = this.angle + this.velocity / GAPCAM_AIM.rate;
  }

  move(dt: number): void {
    this.goal = damp(this.goal, this.hold, 1 / GAPCAM_AIM.goalS, dt);
    for (let left = dt; left > 0; left -= STEP.sub) {
      const slice = Math.min(left, STEP.sub);
      this.velocity = aimVelocity(this.velocity, this.goal - this.angle, slice, this.limits);
      this.angle += this.velocity * slice;
    }
    const turns = this.angle - wrapAngle(this.angle);
    if (turns === 0) return;
    this.angle -= turns;
    this.hold -= turns;
    this.goal -= turns;
  }
}

export class AimTracker {
  private readonly yawAxis = new AimAxis(GAPCAM_AIM.yaw);
  private readonly pitchAxis = new AimAxis(GAPCAM_AIM.pitch);
  private current: object | null = null;
  private pending: object | null = null;
  private pendingT = 0;
  private lostT = 0;
  private acquireT = 0;
  /** For so long it looks ahead before it picks anybody. */
  private startT: number = START_S;

  get yaw(): number {
    return this.yawAxis.angle;
  }

  get pitch(): number {
    return this.pitchAxis.angle;
  }

  reset(): void {
    this.yawAxis.reset();
    this.pitchAxis.reset();
    this.forget();
    this.startT = START_S;
  }

  /** Reads the first `count` candidates. Without `enabled` it returns to looking ahead. */
  step(dt: number, candidates: readonly AimCandidate[], count: number, limits: AimLimits, enabled: boolean): void {
    if (!(dt > 0)) return;
    const seconds = Math.min(dt, STEP.longest);
    if (!enabled) this.forget();
    if (this.startT > 0) {
      this.startT -= seconds;
      // The first one is taken at once.
      if (this.startT <= 0) this.acquireT = GAPCAM_AIM.acquireS;
    } else if (enabled) {
      this.choose(seconds, candidates, count, limits);
    }
    if (this.current === null) this.yawAxis.hold = this.pitchAxis.hold = 0;
    this.move(seconds);
  }

  /** Follows the one that it is given. With `snap` it looks there at once. */
  stepGiven(dt: number, candidate: AimCandidate | null, limits: AimLimits, enabled: boolean, snap = false): void {
    if (!(dt > 0) && !snap) return;
    const target = enabled && candidate && isSound(candidate) ? candidate : null;
    this.forget();
    this.current = target?.key ?? null;
    if (target) this.aim(target, limits, snap);
    else this.yawAxis.hold = this.pitchAxis.hold = 0;
    if (!snap) {
      this.move(Math.min(dt, STEP.longest));
      return;
    }
    this.yawAxis.snap();
    this.pitchAxis.snap();
  }

  private choose(dt: number, candidates: readonly AimCandidate[], count: number, limits: AimLimits): void {
    let seen: AimCandidate | null = null;
    let best: AimCandidate | null = null;
    for (let i = 0; i < count; i++) {
      const candidate = candidates[i];
      const { key, dist } = candidate;
      if (dist < FILMED.nearestM || !isSound(candidate)) continue;
      const off = Math.abs(candidate.bearing);
      const isKept = dist <= FILMED.keptWithinM && off <= limits.reach + GAPCAM_AIM.keepBeyond;
      if (key === this.current && isKept) seen = candidate;
      if (dist <= FILMED.newWithinM && off <= limits.reach && (!best || isBetter(candidate, best))) best = candidate;
    }
    let target = seen;
    if (seen) target = this.keepOrSwitch(seen, best, dt);
    else if (this.current) this.lose(dt);
    else target = this.acquire(best, dt);
    if (target) this.aim(target, limits, false);
  }

  private keepOrSwitch(seen: AimCandidate, best: AimCandidate | null, dt: number): AimCandidate {
    this.lostT = 0;
    const rival = best && best !== seen && outranks(best, seen) ? best : null;
    const key = rival?.key ?? null;
    this.pendingT = key === this.pending ? this.pendingT + dt : dt;
    this.pending = key;
    if (!rival || this.pendingT < (rival.cls < seen.cls ? SWITCH.betterClassS : SWITCH.seconds)) return seen;
    this.current = rival.key;
    this.pending = null;
    return rival;
  }

  /** The camera holds still for a while, in case the target comes back into view. */
  private lose(dt: number): void {
    if (this.lostT === 0) {
      this.yawAxis.freeze();
      this.pitchAxis.freeze();
    }
    this.lostT += dt;
    if (this.lostT < SWITCH.lostS) return;
    this.forget();
    this.acquireT = GAPCAM_AIM.acquireS;
  }

  private acquire(best: AimCandidate | null, dt: number): AimCandidate | null {
    this.acquireT = best ? this.acquireT + dt : 0;
    if (!best || this.acquireT < GAPCAM_AIM.acquireS) return null;
    this.current = best.key;
    return best;
  }

  private forget(): void {
    this.current = this.pending = null;
    this.pendingT = this.lostT = this.acquireT = 0;
  }

  private aim({ bearing, pitch }: AimCandidate, limits: AimLimits, exactly: boolean): void {
    const { nod, yaw: yawBand, pitch: pitchBand } = GAPCAM_AIM;
    const { yawAxis, pitchAxis } = this;
    const yaw = aimYaw(bearing, limits, yawAxis.hold);
    const tilt = clamp(nod.share * pitch, nod.down, nod.up);
    yawAxis.hold = exactly ? yaw : holdToward(yawAxis.hold, yaw, yawBand.deadBand);
    pitchAxis.hold = exactly ? tilt : holdToward(pitchAxis.hold, tilt, pitchBand.deadBand);
  }

  private move(dt: number): void {
    this.yawAxis.move(dt);
    this.pitchAxis.move(dt);
    if (!this.yawAxis.isSound || !this.pitchAxis.isSound) this.reset();
  }
}

function isSound({ bearing, pitch, dist }: AimCandidate): boolean {
  return Number.isFinite(bearing + pitch + dist);
}

function isBetter(one: AimCandidate, other: AimCandidate): boolean {
  return one.cls === other.cls ? one.dist < other.dist : one.cls < other.cls;
}

function outranks(best: AimCandidate, seen: AimCandidate): boolean {
  if (best.cls !== seen.cls) return best.cls < seen.cls;
  return best.dist < SWITCH.share * seen.dist && seen.dist - best.dist > SWITCH.marginM;
}
