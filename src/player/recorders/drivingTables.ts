/**
 * The two count tables of a skill profile: how the player gets past a slower car, and from how far they react to one.
 * Both are kept by context: how much room there was, and whether the car was a truck.
 */
import { PLAYER_CAR_TUNING, ROAD_HALF_WIDTH } from '@/track/tuning';
import { type DrivingSample, type SeenCar, tenths } from './drivingSample';

/**
 * Three room classes, each with and without a truck.
 */
const SKILL_CONTEXTS = 6;
const ROOM_CLASS = { noneBelowM: 0.6, tightBelowM: 2.5 } as const;
/** Cars this near lengthwise narrow each other's way past. */
const NEIGHBOUR_WITHIN_M = 12;
/**
 * Serves twice: a car within this sideways distance is in the way, and a player who has moved
 * further than this from the start of an overtake has moved aside.
 */
export const IN_LINE_M = 1.6;
const CONTACT_SHARE = 0.9;

const PASSING = { reachM: 70, closing: 6, alongsideM: 6, pastM: 3, givenUpS: 3, speedKept: 0.85 } as const;
const COUNTS_FROM = { brakingS: 0.3, boostingS: 0.5, tightBelowM: 0.5, roomCapM: 3 } as const;
/**
 * Columns of one row. Each closed overtake adds to `count` and to one outcome (`clean`, `slowed`
 * or `crashed`), to at most one of `swerved`, `shoulder` and `braked`, and to `nitro`
 * independently of those.
 */
const PASS = { count: 0, swerved: 1, shoulder: 2, braked: 3, nitro: 4, clean: 5, slowed: 6, crashed: 7 } as const;
const PASS_ROOM = { tight: 8, sum: 9 } as const;
const PASS_COLUMNS = 10;

/**
 * `leavesM` lies above `settlesM`, so wavering between the two offsets does not count as steering
 * again.
 */
const REACTING = { reachM: 90, closing: 2, closingCap: 80, leavesM: 0.5, settlesM: 0.3 } as const;
/** Each count is followed by the sum of its distances. */
const REACTION = { steered: 0, braked: 2, closingSum: 4 } as const;
const REACTION_COLUMNS = 5;

type Cars = readonly SeenCar[];
type Limits = Pick<DrivingSample, 'limL' | 'limR'>;

/** The distance between centres at which the player's car touches one of this width. */
function contactHalfWidth(width: number): number {
  return ((width + PLAYER_CAR_TUNING.width) / 2) * CONTACT_SHARE;
}

/**
 * Room for the player's centre between `ahead` and `limit`, or a neighbour standing in between.
 * With contact widths of 1.8 m, a limit 5 m aside and a neighbour 3 m aside, it is 3 - 1.8 - 1.8 =
 * -0.6: no way through.
 */
function roomToward(limit: number, ahead: SeenCar, cars: Cars): number {
  let room = Math.abs(limit - ahead.x);
  for (const other of cars) {
    // Positive only for a car strictly between the two, whichever side `limit` is on; `ahead`
    // itself gives 0 and drops out.
    const between = (other.x - ahead.x) * (limit - other.x) > 0;
    if (!between || Math.abs(other.dz - ahead.dz) > NEIGHBOUR_WITHIN_M) continue;
    room = Math.min(room, Math.abs(other.x - ahead.x) - contactHalfWidth(other.w));
  }
  return room - contactHalfWidth(ahead.w);
}

/** Metres to spare on the better side of a car; negative when there is no way past. */
export function passingRoom(ahead: SeenCar, cars: Cars, { limL, limR }: Limits): number {
  return Math.max(roomToward(-limL, ahead, cars), roomToward(limR, ahead, cars));
}

function contextOf(ahead: SeenCar, cars: Cars, limits: Limits): number {
  const room = passingRoom(ahead, cars, limits);
  // Gives 0, 1 or 2. A truck with 1 m of room is class 1, hence context 1 * 2 + 1 = 3.
  const roomClass = Number(room >= ROOM_CLASS.noneBelowM) + Number(room >= ROOM_CLASS.tightBelowM);
  return roomClass * 2 + Number(ahead.truck);
}

/** The nearest car in line with `x` that is within reach and being closed on. */
function reactionTarget(cars: Cars, x: number, speed: number, rule: { reachM: number; closing: number }) {
  let nearest: SeenCar | null = null;
  for (const car of cars) {
    const inTheWay = car.dz > 0 && car.dz < rule.reachM && Math.abs(car.x - x) < IN_LINE_M;
    if (inTheWay && speed - car.v > rule.closing && (!nearest || car.dz < nearest.dz)) nearest = car;
  }
  return nearest;
}

/**
 * Follows one overtake at a time, from closing in on a car until it is passed, given up or
 * crashed. Counts are written only on closing, so an overtake still open when the run ends leaves
 * no trace.
 */
export class OvertakeStats {
  readonly counts: number[] = new Array(SKILL_CONTEXTS * PASS_COLUMNS).fill(0);
  /** The car being passed; 0 between overtakes. */
  private targetId = 0;
  private row = 0;
  private t = 0;
  private startX = 0;
  private startSpeed = 0;
  private brakingTime = 0;
  private boostingTime = 0;
  private brakingBeforeMove = 0;
  private movedAside = false;
  private usedShoulder = false;
  private leastRoom = Infinity;

  frame(dt: number, now: DrivingSample, cars: Cars): void {
    if (this.targetId !== 0) {
      // The driver comes first, because `followTarget` may close the overtake and must find this
      // frame's times included.
      this.followDriver(dt, now);
      this.followTarget(now, cars);
      return;
    }
    const target = reactionTarget(cars, now.x, now.speed, PASSING);
    if (target) this.open(target, now, cars);
  }

  crash(): void {
    if (this.targetId !== 0) this.close(PASS.crashed);
  }

  private open(target: SeenCar, now: DrivingSample, cars: Cars): void {
    this.targetId = target.id;
    // The context is fixed here, so the outcome is filed under the room there was at the start,
    // however the traffic moves later.
    this.row = contextOf(target, cars, now) * PASS_COLUMNS;
    this.startX = now.x;
    this.startSpeed = now.speed;
    this.t = this.brakingTime = this.boostingTime = this.brakingBeforeMove = 0;
    this.movedAside = this.usedShoulder = false;
    this.leastRoom = Infinity;
  }

  private followDriver(dt: number, { x, braking, boosting }: DrivingSample): void {
    this.t += dt;
    if (braking) this.brakingTime += dt;
    if (boosting) this.boostingTime += dt;
    // Stops growing once the player has moved aside, so later braking does not make this a braked
    // overtake.
    if (!this.movedAside) this.brakingBeforeMove = this.brakingTime;
    this.usedShoulder ||= Math.abs(x) > ROAD_HALF_WIDTH;
    this.movedAside ||= Math.abs(x - this.startX) > IN_LINE_M;
  }

  private followTarget({ x, speed }: DrivingSample, cars: Cars): void {
    // Stays so when the target is no longer among `cars`, which then counts as passed.
    let targetDz = -Infinity;
    let room = Infinity;
    for (const car of cars) {
      if (car.id === this.targetId) targetDz = car.dz;
      // Any car alongside narrows the room, not just the target.
      if (Math.abs(car.dz) <= PASSING.alongsideM) room = Math.min(room, Math.abs(x - car.x) - contactHalfWidth(car.w));
    }
    if (Math.abs(targetDz) <= PASSING.alongsideM) this.leastRoom = Math.min(this.leastRoom, room);
    // Started at 40 m/s, a pass that ends below 34 counts as slowed.
    if (targetDz < -PASSING.pastM) this.close(speed < PASSING.speedKept * this.startSpeed ? PASS.slowed : PASS.clean);
    else if (this.t > PASSING.givenUpS) this.close(PASS.slowed);
  }

  private close(outcome: number): void {
    const { counts, row, leastRoom } = this;
    this.targetId = 0;
    counts[row + PASS.count]++;
    counts[row + outcome]++;
    // The first that applies wins: braking before the move, then the shoulder, then a plain
    // swerve.
    if (this.brakingBeforeMove > COUNTS_FROM.brakingS) counts[row + PASS.braked]++;
    else if (this.usedShoulder) counts[row + PASS.shoulder]++;
    else if (this.movedAside) counts[row + PASS.swerved]++;
    if (this.boostingTime > COUNTS_FROM.boostingS) counts[row + PASS.nitro]++;
    // `leastRoom` is still infinite if no frame caught the target alongside, and would distort the
    // sum.
    if (outcome !== PASS.clean || leastRoom === Infinity) return;
    if (leastRoom < COUNTS_FROM.tightBelowM) counts[row + PASS_ROOM.tight]++;
    // Contact counts as 0 and wide gaps as 3 m, so one pass adds 30 at most.
    counts[row + PASS_ROOM.sum] += tenths(Math.min(Math.max(0, leastRoom), COUNTS_FROM.roomCapM));
  }
}

/**
 * Counts the moments when the player starts to brake or leaves the lane's middle while closing on
 * a car ahead.
 */
export class ReactionStats {
  readonly counts: number[] = new Array(SKILL_CONTEXTS * REACTION_COLUMNS).fill(0);
  private settled = true;
  private wasBraking = false;

  frame(now: DrivingSample, cars: Cars, laneCentre: number): void {
    const offset = Math.abs(now.x - laneCentre);
    if (now.braking && !this.wasBraking) this.count(REACTION.braked, now, cars, laneCentre);
    this.wasBraking = now.braking;
    if (this.settled && offset > REACTING.leavesM) {
      this.settled = false;
      this.count(REACTION.steered, now, cars, laneCentre);
    } else if (offset < REACTING.settlesM) {
      this.settled = true;
    }
  }

  private count(column: number, now: DrivingSample, cars: Cars, laneCentre: number): void {
    // Looks along the lane's middle, not from the player's own `x`, which has already shifted when
    // steering is counted.
    const target = reactionTarget(cars, laneCentre, now.speed, REACTING);
    if (!target) return;
    const row = contextOf(target, cars, now) * REACTION_COLUMNS;
    this.counts[row + column]++;
    this.counts[row + column + 1] += Math.round(target.dz);
    // Shared by both reactions, so its mean is over their two counts together. Steering 42 m
    // behind a car while closing at 12.3 m/s adds 1, 42 and, here, 123.
    this.counts[row + REACTION.closingSum] += tenths(Math.min(now.speed - target.v, REACTING.closingCap));
  }
}
