/** The roles that pursuing units take around the player, and how a unit judges the traffic in its way. */
import { keysOf } from '@/base/fields';
import { POLICE_TUNING } from '@/track/tuning';
import { carAheadInLane, gapTo, type LaneMover, type LaneObstacle } from '@/traffic/lanes/laneRules';

export type PoliceRole = 'side' | 'diag' | 'lead' | 'pass' | 'block' | 'tail' | 'back';

interface RoleRule {
  /** Where the unit wants to be: metres behind the player, negative ahead. */
  z: number;
  /** In the lane beside the player, and not in the player's own line. */
  adjacent: boolean;
  /** Its chance in a random pick. */
  weight: number;
  /** The range of seconds that it is held. */
  time: readonly [min: number, max: number];
  /** The role that must follow it. */
  then?: PoliceRole;
  /** Never given to backup. */
  leadOnly?: boolean;
}

export const POLICE_FORMATION: Readonly<Record<PoliceRole, RoleRule>> = {
  side: { z: 0.6, adjacent: true, weight: 0.28, time: [4, 7] },
  diag: { z: 4, adjacent: true, weight: 0.18, time: [3, 5] },
  lead: { z: -9, adjacent: true, weight: 0.14, time: [3, 5] },
  // biome-ignore lint/suspicious/noThenProperty: it names a role, and only a function would make this awaitable
  pass: { z: -24, adjacent: true, weight: 0.14, time: [3, 4], then: 'block', leadOnly: true },
  block: { z: -11, adjacent: false, weight: 0, time: [3, 5], leadOnly: true },
  tail: { z: 7.5, adjacent: false, weight: 0.16, time: [2, 4] },
  back: { z: 13, adjacent: false, weight: 0.1, time: [2, 3] },
};

/** A lane that scores below this would force the unit to brake at once. */
export const LOW_LANE_SCORE = 6;

const BRAKING = { reactionTime: 0.12, tooClose: 3, dropBack: 2.5 } as const;
const SLIP = { sideMargin: 0.15, endMargin: 1.5, timeSafety: 1.3 } as const;
const SCORE = { empty: 200, open: 150, perOpenMetre: 0.1, maxOpenMetres: 300, perSpeedAhead: 0.3 } as const;

const ROLES = keysOf(POLICE_FORMATION);

/** The role that a uniform draw in [0, 1) stands for. */
export function pickRole(draw: number, backup: boolean): PoliceRole {
  const open = ROLES.filter(
    (role) => POLICE_FORMATION[role].weight > 0 && !(backup && POLICE_FORMATION[role].leadOnly),
  );
  let left = draw * open.reduce((sum, role) => sum + POLICE_FORMATION[role].weight, 0);
  for (const role of open) {
    left -= POLICE_FORMATION[role].weight;
    if (left <= 0) return role;
  }
  return 'tail';
}

function stoppingNeed(closing: number): number {
  return POLICE_TUNING.brakeMargin + closing ** 2 / (2 * POLICE_TUNING.brakeDecel) + BRAKING.reactionTime * closing;
}

/** `cap`, lowered to what keeps the unit from running into the car ahead at `x`. */
export function policeBrakeCap(
  cars: readonly LaneObstacle[],
  unit: LaneMover,
  cap: number,
  own: LaneObstacle | null,
  x = unit.x,
): number {
  const ahead = carAheadInLane(cars, unit, x, own);
  if (!ahead) return cap;
  const gap = gapTo(ahead, unit);
  if (gap >= stoppingNeed(Math.max(0, unit.speed - ahead.speed))) return cap;
  return Math.min(cap, gap < BRAKING.tooClose ? ahead.speed - BRAKING.dropBack : ahead.speed);
}

/** Whether a sideways move to `x` clears the car ahead before the unit reaches it, so that it need not brake. */
export function canSlipPast(ahead: LaneObstacle, unit: LaneMover, x: number): boolean {
  const across = Math.abs(unit.x - ahead.x);
  if (Math.abs(x - ahead.x) <= across) return false;
  const closing = unit.speed - ahead.speed;
  if (closing <= 0) return true;
  const overlap = Math.max(0, (ahead.build.width + unit.build.width) / 2 + SLIP.sideMargin - across);
  return (overlap / POLICE_TUNING.lateralSpeed) * SLIP.timeSafety < (gapTo(ahead, unit) - SLIP.endMargin) / closing;
}

/** How good the lane at `x` is for the unit: 200 when empty, 150 to 180 when open far enough, else the spare room. */
export function laneScore(cars: readonly LaneObstacle[], unit: LaneMover, x: number, own: LaneObstacle | null): number {
  const ahead = carAheadInLane(cars, unit, x, own);
  if (!ahead) return SCORE.empty;
  const gap = gapTo(ahead, unit);
  const closing = Math.max(0, unit.speed - ahead.speed);
  const lookAhead =
    POLICE_TUNING.lookBase + POLICE_TUNING.lookPerSpeed * unit.speed + POLICE_TUNING.lookPerMs * closing;
  if (gap > lookAhead) return SCORE.open + SCORE.perOpenMetre * Math.min(gap, SCORE.maxOpenMetres);
  return gap - stoppingNeed(closing) + SCORE.perSpeedAhead * ahead.speed;
}
