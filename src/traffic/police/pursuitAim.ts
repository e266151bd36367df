/** Where a pursuing unit wants to be, and the lane that it takes to get there without hitting traffic or the player. */
import { opposite } from '@/track/routeModel';
import { LANE_WIDTH, laneX } from '@/track/tuning';
import { isLane, type LaneMover, type LaneObstacle, laneChangeClear, laneOf } from '@/traffic/lanes/laneRules';
import { fitsRoad, type RoadLimits } from '@/traffic/roadLimits';
import { LEADING_Z, type PursuedPlayer, type PursuitUnit } from './PursuitUnit';
import { LOW_LANE_SCORE, laneScore, POLICE_FORMATION } from './policeFormation';

/** One unit's situation and goal in one tick. As a `LaneMover` it is the unit's car while that is being planned. */
export class Aim implements LaneMover {
  x = 0;
  z = 0;
  speed = 0;
  build: LaneObstacle['build'] = { width: 0, length: 0 };
  /** To the right of the player. */
  dx = 0;
  /** The distance along the road at which its bumper and the player's touch. */
  touchZ = 0;
  /** Ahead of the player and in the player's path. */
  inTheWay = false;
  targetX = 0;
  targetZ = 0;
  /** The police car may not leave its lane. */
  holdLane = false;
}

/** Distances along the road count from touching bumpers. */
const NEAR_PLAYER = {
  /** Across the road: in the player's path, in the player's line, and clearly on one side. */
  path: 2.6,
  line: 2.4,
  aside: 1,
  /** The lead unit has taken a side, which leaves the other to the backup. */
  leadAside: 1.5,
  alongside: 1.5,
  /** A unit crosses the player's line only this far behind or ahead. */
  crossBehind: 4,
  crossAhead: 6,
  /** A blocker pulls in once it is this far ahead. */
  blockAhead: 5,
} as const;
/** Where a unit heads for when it leaves the player's path, and when it must drop back to change sides. */
const FALL_BACK_Z = { fromPath: 4, toCross: 9 } as const;
const CUT_IN = { gap: 3, decel: 24, reactionTime: 0.15 } as const;
const PLAN = {
  blockedPenalty: 60,
  /** The cost of each lane away from the target; far behind, a free lane matters more than the right one. */
  perLaneNear: 14,
  perLaneFar: 5,
  farZ: 30,
  changePenalty: 3,
  /** Keeps the plan from flipping between two lanes of equal worth. */
  loyalty: 5,
  loyaltyReach: 0.5,
} as const;

/** The distance that a unit closing on the player from behind needs in order to match speed. */
export function closingDistance(aim: Aim, player: PursuedPlayer): number {
  const closing = Math.max(0, aim.speed - player.speed);
  return closing ** 2 / (2 * CUT_IN.decel) + CUT_IN.reactionTime * closing;
}

/** The centre of the lane beside the player on that side, or on the other side at the road's edge. */
function besidePlayer(playerX: number, side: number): number {
  const lane = laneOf(playerX);
  return laneX(isLane(lane + side) ? lane + side : lane - side);
}

function isAcrossPlayer(aim: Aim, x: number, playerX: number): boolean {
  return Math.abs(aim.dx) > NEAR_PLAYER.aside && Math.sign(x - playerX) !== Math.sign(aim.dx);
}

function measure(aim: Aim, { car }: PursuitUnit, player: PursuedPlayer): void {
  aim.x = car.x;
  aim.z = car.z;
  aim.speed = car.speed;
  aim.build = car.build;
  aim.dx = car.x - player.x;
  aim.touchZ = (aim.build.length + player.length) / 2;
  aim.inTheWay = car.z < LEADING_Z && Math.abs(aim.dx) < NEAR_PLAYER.path;
}

function aimAtRole(aim: Aim, unit: PursuitUnit, lead: PursuitUnit, playerX: number): void {
  const role = POLICE_FORMATION[unit.phase];
  aim.targetZ = role.z;
  aim.targetX = playerX;
  if (!role.adjacent) return;
  const leadDx = lead.car.x - playerX;
  if (unit.backup && lead !== unit && Math.abs(leadDx) > NEAR_PLAYER.leadAside) unit.side = leadDx > 0 ? -1 : 1;
  if (!isLane(laneOf(playerX) + unit.side)) unit.side = opposite(unit.side);
  aim.targetX = besidePlayer(playerX, unit.side);
}

/** Bends the role's target so that the way to it never leads through the player. */
function steerClearOfPlayer(aim: Aim, blocking: boolean, playerX: number): void {
  const { z, touchZ } = aim;
  const alongside = Math.abs(z) < touchZ + NEAR_PLAYER.alongside;
  aim.holdLane = false;
  if (blocking) {
    aim.holdLane = !aim.inTheWay && z >= -(touchZ + NEAR_PLAYER.blockAhead);
    aim.targetX = aim.holdLane || alongside ? aim.x : playerX;
  } else if (aim.inTheWay) {
    aim.targetX = besidePlayer(playerX, aim.dx >= 0 ? 1 : -1);
    aim.targetZ = FALL_BACK_Z.fromPath;
  } else if (alongside && Math.abs(aim.targetX - playerX) < NEAR_PLAYER.line) {
    aim.targetX = aim.x;
  } else if (z < touchZ + NEAR_PLAYER.crossBehind && isAcrossPlayer(aim, aim.targetX, playerX)) {
    aim.targetX = aim.x;
    aim.targetZ = Math.max(aim.targetZ, FALL_BACK_Z.toCross);
  }
}

/** Fills `aim` for this unit. */
export function takeAim(aim: Aim, unit: PursuitUnit, lead: PursuitUnit, player: PursuedPlayer): void {
  measure(aim, unit, player);
  aimAtRole(aim, unit, lead, player.x);
  steerClearOfPlayer(aim, unit.phase === 'block', player.x);
}

function leavesPlayerRoom(aim: Aim, x: number, player: PursuedPlayer): boolean {
  if (aim.z <= -(aim.touchZ + NEAR_PLAYER.crossAhead)) return true;
  const gap = aim.z - aim.touchZ;
  if (Math.abs(x - player.x) < NEAR_PLAYER.line && gap <= CUT_IN.gap + closingDistance(aim, player)) return false;
  return gap >= NEAR_PLAYER.crossBehind || !isAcrossPlayer(aim, x, player.x);
}

function laneWorth(unit: PursuitUnit, aim: Aim, x: number, obstacles: readonly LaneObstacle[]): number {
  let worth = laneScore(obstacles, aim, x, unit.car);
  if (worth < LOW_LANE_SCORE) worth -= PLAN.blockedPenalty;
  worth -= (Math.abs(x - aim.targetX) / LANE_WIDTH) * (aim.z > PLAN.farZ ? PLAN.perLaneFar : PLAN.perLaneNear);
  return Math.abs(x - unit.planX) < PLAN.loyaltyReach ? worth + PLAN.loyalty : worth;
}

/** Chooses among the unit's lane and its neighbours, and answers the x to steer for. */
export function planLane(
  unit: PursuitUnit,
  aim: Aim,
  player: PursuedPlayer,
  obstacles: readonly LaneObstacle[],
  road: RoadLimits,
): number {
  const present = laneOf(aim.x);
  let best = present;
  let bestWorth = Number.NEGATIVE_INFINITY;
  for (let lane = present - 1; lane <= present + 1; lane++) {
    const x = laneX(lane);
    const changing = lane !== present;
    if (!isLane(lane) || (changing && aim.holdLane)) continue;
    if (!fitsRoad(road, x, aim.z) || road.fork?.blocks(present, lane, aim.z)) continue;
    if (changing && !(leavesPlayerRoom(aim, x, player) && laneChangeClear(obstacles, aim, x, unit.car))) continue;
    const worth = laneWorth(unit, aim, x, obstacles) - (changing ? PLAN.changePenalty : 0);
    if (worth <= bestWorth) continue;
    best = lane;
    bestWorth = worth;
  }
  const noLaneOpen = bestWorth === Number.NEGATIVE_INFINITY;
  const targetInReach = best === present && Math.abs(aim.targetX - aim.x) < LANE_WIDTH / 2;
  unit.planX = noLaneOpen || targetInReach ? aim.targetX : laneX(best);
  return unit.planX;
}
