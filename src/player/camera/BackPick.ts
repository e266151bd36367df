/**
 * Chooses the car that looking back aims at: a chaser before plain traffic, the nearer before the farther. It is slow
 * to change its mind, and when it does the aim glides over, so that the view never flicks between cars.
 */
import { clamp, damp } from '@/base/maths';

export const BACK_KIND = { pursuer: 0, racer: 1, traffic: 2 } as const;
type BackKind = (typeof BACK_KIND)[keyof typeof BACK_KIND];

/** By kind: metres behind the player within which a car is picked and is kept, and how much its distance counts. */
const RULES = [
  { pickFrom: -1, pickTo: 220, keepFrom: -2.5, keepTo: 245, weight: 0.75 },
  { pickFrom: -1, pickTo: 220, keepFrom: -2.5, keepTo: 245, weight: 1 },
  { pickFrom: 4, pickTo: 90, keepFrom: 1.5, keepTo: 110, weight: 1 },
] as const;

/** Another car of the same sort takes over when it is clearly nearer, by share and by metres, for a while. */
const SWITCH = { share: 0.7, marginM: 6, seconds: 1.2, upgradeSeconds: 0.25, lostSeconds: 0.7 } as const;
const AIM = { emptyRoadZ: 70, filterSeconds: 0.08, springRate: 3.5, subStep: 1 / 60, longestStep: 0.25 } as const;

export class BackCandidate {
  /** Tells this car from all others. */
  key: object | null = null;
  /** Metres across the road, and behind the player. */
  x = 0;
  z = 0;
  kind: BackKind = BACK_KIND.traffic;
  label = '';
  cop = false;
}

/** A value on a critically damped spring. */
class Glide {
  value = 0;
  private speed = 0;

  jump(value: number): void {
    this.value = value;
    this.speed = 0;
  }

  pull(target: number, dt: number): void {
    const rate = AIM.springRate;
    this.speed += (rate * rate * (target - this.value) - 2 * rate * this.speed) * dt;
    this.value += this.speed * dt;
  }
}

const isTraffic = (car: BackCandidate): boolean => car.kind === BACK_KIND.traffic;
const scoreOf = (car: BackCandidate, playerX: number): number => distanceOf(car, playerX) * RULES[car.kind].weight;
const distanceOf = ({ x, z }: BackCandidate, playerX: number): number => Math.sqrt((x - playerX) ** 2 + z * z);

function isInRange({ x, z, kind }: BackCandidate, keeping: boolean): boolean {
  const { pickFrom, pickTo, keepFrom, keepTo } = RULES[kind];
  return Number.isFinite(x) && (keeping ? z >= keepFrom && z <= keepTo : z >= pickFrom && z <= pickTo);
}

function isBetter(car: BackCandidate, best: BackCandidate, playerX: number): boolean {
  if (isTraffic(car) !== isTraffic(best)) return isTraffic(best);
  return scoreOf(car, playerX) < scoreOf(best, playerX);
}

/** Its own candidate fields are those of the tracked car. */
export class BackPick extends BackCandidate {
  /** Metres to the tracked car. */
  dist = 0;
  /** The point to aim at, and how much it matters, 0 to 1. */
  ax = 0;
  az: number = AIM.emptyRoadZ;
  w = 0;

  private lostT = 0;
  private pendingKey: object | null = null;
  private pendingT = 0;
  /** The aim is the filtered place of the car, plus what is left of the jump from the car before. */
  private aimedKey: object | null = null;
  private fx = 0;
  private fz: number = AIM.emptyRoadZ;
  private readonly offsetX = new Glide();
  private readonly offsetZ = new Glide();
  private readonly weight = new Glide();

  get has(): boolean {
    return this.key !== null;
  }

  /** Reads the first `count` candidates. With `reset` it starts afresh and the aim snaps. */
  step(dt: number, candidates: readonly BackCandidate[], count: number, playerX: number, reset = false): void {
    const seconds = dt > 0 ? Math.min(dt, AIM.longestStep) : 0;
    if (reset) this.take(null, playerX);
    let tracked: BackCandidate | null = null;
    let best: BackCandidate | null = null;
    for (let i = 0; i < count; i++) {
      const car = candidates[i];
      if (car.key === this.key) tracked = car;
      if (isInRange(car, false) && (!best || isBetter(car, best, playerX))) best = car;
    }

    if (tracked && isInRange(tracked, true)) {
      this.keepOrSwitch(tracked, best, playerX, seconds);
    } else {
      const overtook = tracked !== null && tracked.z < RULES[tracked.kind].keepFrom;
      this.pendingKey = null;
      this.lostT += seconds;
      if (!this.has || overtook || this.lostT >= SWITCH.lostSeconds) this.take(best, playerX);
    }
    this.aim(seconds, playerX, reset);
  }

  private keepOrSwitch(tracked: BackCandidate, best: BackCandidate | null, playerX: number, dt: number): void {
    const challenger = best && best !== tracked && outranks(best, tracked, playerX) ? best : null;
    const pendingKey = challenger?.key ?? null;
    this.pendingT = pendingKey === this.pendingKey ? this.pendingT + dt : dt;
    this.pendingKey = pendingKey;
    const upgrade = challenger !== null && isTraffic(tracked) && !isTraffic(challenger);
    const due = this.pendingT >= (upgrade ? SWITCH.upgradeSeconds : SWITCH.seconds);
    this.take(challenger && due ? challenger : tracked, playerX);
  }

  private take(car: BackCandidate | null, playerX: number): void {
    if (car?.key !== this.key) this.pendingKey = null;
    this.lostT = 0;
    this.key = car?.key ?? null;
    this.kind = car?.kind ?? BACK_KIND.traffic;
    this.label = car?.label ?? '';
    this.cop = car?.cop ?? false;
    if (!car) return;
    this.x = car.x;
    this.z = car.z;
    this.dist = distanceOf(car, playerX);
  }

  private aim(dt: number, playerX: number, snap: boolean): void {
    const { offsetX, offsetZ, weight, has } = this;
    const x = has ? this.x : playerX;
    const z = has ? this.z : AIM.emptyRoadZ;
    if (this.key === this.aimedKey) {
      this.fx = damp(this.fx, x, 1 / AIM.filterSeconds, dt);
      this.fz = damp(this.fz, z, 1 / AIM.filterSeconds, dt);
    } else {
      offsetX.value += this.fx - x;
      offsetZ.value += this.fz - z;
      this.fx = x;
      this.fz = z;
      this.aimedKey = this.key;
    }
    for (let left = dt; left > 0; left -= AIM.subStep) {
      const slice = Math.min(left, AIM.subStep);
      offsetX.pull(0, slice);
      offsetZ.pull(0, slice);
      weight.pull(Number(has), slice);
    }
    if (snap || !Number.isFinite(this.fx + this.fz + offsetX.value + offsetZ.value)) this.snapTo(x, z);
    this.ax = this.fx + offsetX.value;
    this.az = this.fz + offsetZ.value;
    this.w = clamp(weight.value, 0, 1);
  }

  private snapTo(x: number, z: number): void {
    this.fx = x;
    this.fz = z;
    this.offsetX.jump(0);
    this.offsetZ.jump(0);
    this.weight.jump(Number(this.has));
  }
}

function outranks(best: BackCandidate, tracked: BackCandidate, playerX: number): boolean {
  if (isTraffic(best) !== isTraffic(tracked)) return isTraffic(tracked);
  const score = scoreOf(best, playerX);
  const trackedScore = scoreOf(tracked, playerX);
  return score < SWITCH.share * trackedScore && trackedScore - score > SWITCH.marginM;
}
