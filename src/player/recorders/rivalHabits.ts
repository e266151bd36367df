/** What a run with other players says of them: flashes, places, leading, and the tricks that the player plays on them. */
import { laneX } from '@/track/tuning';
import { type DrivingSample, LONG_AGO_S, type SeenRival, tenths } from './drivingSample';

/** Metres to a rival ahead whose wake this is, and to one behind who has to brake; `beside` is across the road. */
const NEAR = { ahead: 25, braking: 20, blocking: 30, beside: 1.5 } as const;
/** A car that makes way may be pushed into a rival within so many metres before it, and this wide of its new lane. */
const ATTACK = { reachM: 150, beside: 2.6, worksForS: 5 } as const;

export class RivalHabits {
  private flashing = false;
  private ahead = -1;
  private readonly count = { fl: 0, fy: 0, fa: 0, ov: 0 };
  private readonly time = { lo: 0, pz: 0, ld: 0 };

  private braking = false;
  private lane = -1;
  private attackedAt = LONG_AGO_S;
  private readonly wrecks = new Set<SeenRival>();
  private readonly tricks = { fo: 0, fb: 0, bc: 0, bl: 0 };

  /** In a race, where places count. */
  race(dt: number, { flashing, dark }: DrivingSample, rivals: readonly SeenRival[]): void {
    const { count, time } = this;
    let ahead = 0;
    let nearest = Infinity;
    for (const { dd } of rivals) {
      if (dd <= 0) continue;
      ahead++;
      nearest = Math.min(nearest, dd);
    }
    if (flashing && !this.flashing) {
      count.fl++;
      if (ahead === 0) count.fa++;
    }
    this.flashing = flashing;
    if (dark) time.lo += dt;
    if (nearest <= NEAR.ahead) time.pz += dt;
    if (ahead === 0) time.ld += dt;
    count.ov += Math.max(0, this.ahead - ahead);
    this.ahead = ahead;
  }

  /** `lane` is the one in which the player has settled. */
  fine(t: number, { braking, x }: DrivingSample, lane: number, rivals: readonly SeenRival[]): void {
    for (const rival of rivals) {
      if (!rival.crashed) this.wrecks.delete(rival);
      else if (!this.wrecks.has(rival)) {
        this.wrecks.add(rival);
        if (t - this.attackedAt <= ATTACK.worksForS) this.tricks.fb++;
      }
    }
    if (braking && !this.braking && hasBehind(rivals, x, NEAR.braking)) this.tricks.bc++;
    this.braking = braking;
    if (lane !== this.lane && this.lane >= 0 && hasBehind(rivals, laneX(lane), NEAR.blocking)) this.tricks.bl++;
    this.lane = lane;
  }

  /** A scheduled car has made way for the player's headlights: `dz` metres ahead, into the lane at `x`. */
  yielded(t: number, dz: number, x: number, rivals: readonly SeenRival[]): void {
    this.count.fy++;
    const isInWay = ({ crashed, dd, x: rivalX }: SeenRival): boolean =>
      !crashed && dd < dz && dd > dz - ATTACK.reachM && Math.abs(rivalX - x) <= ATTACK.beside;
    if (!rivals.some(isInWay)) return;
    this.tricks.fo++;
    this.attackedAt = t;
  }

  fields() {
    const { lo, pz, ld } = this.time;
    return { ...this.count, lo: tenths(lo), pz: tenths(pz), ld: tenths(ld) };
  }

  fineFields() {
    return this.tricks;
  }
}

function hasBehind(rivals: readonly SeenRival[], x: number, withinM: number): boolean {
  return rivals.some(({ dd, x: rivalX }) => dd < 0 && dd > -withinM && Math.abs(rivalX - x) < NEAR.beside);
}
