/**
 * Drives one pursuing unit for a tick: role, target, lane, speed, and out of whatever it overlaps. It sets only the
 * car's speed and x; the traffic moves it along the road.
 */
import { approach, clamp } from '@/base/maths';
import { laneX, POLICE_TUNING } from '@/track/tuning';
import { carAheadInLane, type LaneObstacle, laneChangeClear, laneOf, resolveOverlaps } from '@/traffic/lanes/laneRules';
import { keepOnRoad, type RoadLimits } from '@/traffic/roadLimits';
import type { PoliceManager } from './PoliceManager';
import { LEADING_Z, type PursuedPlayer, type PursuitUnit, updateRole } from './PursuitUnit';
import { canSlipPast, policeBrakeCap } from './policeFormation';
import { Aim, closingDistance, planLane, takeAim } from './pursuitAim';

/** Speeds are relative to the player's; a `gain` turns metres off the target into m/s. */
const STATION = { gain: 0.9, maxSlower: 12, maxFaster: 16, recoverGain: 0.6, leavePathFaster: 3 } as const;
const BLOCK = { gap: 9, gain: 0.6, maxFaster: 4 } as const;
const TAILGATE = { line: 2.3, gap: 3.7, slower: 1, closeGap: 2.5, closeSlower: 2 } as const;
const STEERING = { deadZone: 0.3, centred: 0.1, yawShare: 0.8, yawMinSpeed: 8, minStep: 0.001 } as const;
/** A new burst needs this much in reserve. */
const MIN_BURST = 0.15;
const FAR_BEHIND_Z = 10;
const BRAKE_RATE = 30;

const ARREST = { across: 2.7, leadZ: 1.5, backupZ: 6, speedRate: 20, acrossRate: 4, alongRate: 6 } as const;

const aim = new Aim();
const solids: LaneObstacle[] = [];

function updateBurst(unit: PursuitUnit, player: PursuedPlayer, dt: number): void {
  unit.bursting = player.boosting && unit.car.z > LEADING_Z && unit.burst > (unit.bursting ? 0 : MIN_BURST);
  unit.burst = clamp(unit.burst + (unit.bursting ? -POLICE_TUNING.burstDrain : POLICE_TUNING.burstRegen) * dt, 0, 1);
}

/** The speed that brings the unit to its place along the road, as far as its engine allows. */
function stationSpeed(unit: PursuitUnit, playerSpeed: number, cruise: number, liveBoost: number): number {
  const { recoverFrom, recoverMax, burstSpeed, maxOverCruise, catchUp, topOverCruise } = POLICE_TUNING;
  const extra = clamp((aim.z - recoverFrom) * STATION.recoverGain, 0, recoverMax) + (unit.bursting ? burstSpeed : 0);
  const closing = clamp((aim.z - aim.targetZ) * STATION.gain, -STATION.maxSlower, STATION.maxFaster + extra);
  const usualTop = Math.max(cruise + maxOverCruise, playerSpeed + catchUp + extra + liveBoost);
  return Math.min(playerSpeed + closing, usualTop, cruise + topOverCruise + liveBoost);
}

/** Overrides the wanted speed while the unit is right in front of the player or right behind. */
function mindPlayer(wanted: number, unit: PursuitUnit, player: PursuedPlayer): number {
  const gap = Math.abs(aim.z) - aim.touchZ;
  if (aim.inTheWay) {
    if (unit.phase !== 'block') return Math.max(wanted, player.speed + STATION.leavePathFaster);
    return player.speed + clamp((BLOCK.gap - gap) * BLOCK.gain, -POLICE_TUNING.blockSlow, BLOCK.maxFaster);
  }
  const onTail = aim.z > 0 && Math.abs(aim.dx) < TAILGATE.line && gap < TAILGATE.gap + closingDistance(aim, player);
  if (!onTail) return wanted;
  return Math.min(wanted, player.speed - (gap < TAILGATE.closeGap ? TAILGATE.closeSlower : TAILGATE.slower));
}

function acceleration(unit: PursuitUnit, player: PursuedPlayer): number {
  if (unit.bursting) return POLICE_TUNING.burstAccel;
  return POLICE_TUNING.accel * (aim.z > FAR_BEHIND_Z && !player.boosting ? POLICE_TUNING.accelBehind : 1);
}

/** Moves `aim` toward the planned x and the wanted speed, as far as the traffic in both lines allows. */
function threadTraffic(
  unit: PursuitUnit,
  plannedX: number,
  wantedSpeed: number,
  player: PursuedPlayer,
  obstacles: readonly LaneObstacle[],
  dt: number,
): void {
  const { car } = unit;
  let x = plannedX;
  let speed = wantedSpeed;
  let changingLine = false;
  if (Math.abs(x - aim.x) > STEERING.deadZone) {
    const recentring = Math.abs(x - laneX(laneOf(aim.x))) < STEERING.centred;
    changingLine = !recentring && laneChangeClear(obstacles, aim, x, car);
    if (recentring || changingLine) speed = policeBrakeCap(obstacles, aim, speed, car, x);
    else x = aim.x;
  }
  const ahead = changingLine ? carAheadInLane(obstacles, aim, aim.x, car) : null;
  if (!ahead || !canSlipPast(ahead, aim, x)) speed = policeBrakeCap(obstacles, aim, speed, car);

  const rate = speed < aim.speed ? BRAKE_RATE : acceleration(unit, player);
  aim.speed = approach(aim.speed, Math.max(0, speed), rate * dt);
  aim.x = approach(aim.x, x, POLICE_TUNING.lateralSpeed * dt);
}

function isUnitCar(units: readonly PursuitUnit[], obstacle: LaneObstacle): boolean {
  for (let i = 0; i < units.length; i++) if (units[i].car === obstacle) return true;
  return false;
}

/** What the unit must keep out of. Of two units the one behind gives way, or they would push each other along. */
function solidsFor({ car }: PursuitUnit, units: readonly PursuitUnit[], obstacles: readonly LaneObstacle[]) {
  if (units.length === 1) return obstacles;
  let count = 0;
  for (let i = 0; i < obstacles.length; i++) {
    const obstacle = obstacles[i];
    if (!(isUnitCar(units, obstacle) && obstacle.z > car.z)) solids[count++] = obstacle;
  }
  solids.length = count;
  return solids;
}

/** Gives the car what was planned, and turns its nose the way that it moves. */
function commitMove({ car }: PursuitUnit, dt: number): void {
  const lateralSpeed = (aim.x - car.x) / Math.max(dt, STEERING.minStep);
  car.x = aim.x;
  car.z = aim.z;
  car.speed = aim.speed;
  car.lane = laneOf(car.x);
  car.build.group.rotation.y = -Math.atan2(lateralSpeed, Math.max(car.speed, STEERING.yawMinSpeed)) * STEERING.yawShare;
}

/** `cruise` is the speed that the player's car settles at. */
export function driveUnit(
  unit: PursuitUnit,
  police: PoliceManager,
  player: PursuedPlayer,
  obstacles: readonly LaneObstacle[],
  cruise: number,
  dt: number,
): void {
  const { units } = police;
  updateRole(unit, player, dt);
  takeAim(aim, unit, units[0], player);
  const plannedX = planLane(unit, aim, player, obstacles, police);
  updateBurst(unit, player, dt);
  const wantedSpeed = mindPlayer(stationSpeed(unit, player.speed, cruise, police.liveBoost), unit, player);
  threadTraffic(unit, plannedX, wantedSpeed, player, obstacles, dt);
  resolveOverlaps(solidsFor(unit, units, obstacles), aim, unit.car.x, unit.car);
  aim.x = keepOnRoad(police, aim.x, aim.z, unit.car.x);
  commitMove(unit, dt);
}

/** During an arrest a unit pulls up beside the player: the lead at the door, the others behind it. */
export function closeIn(
  { car }: PursuitUnit,
  isLead: boolean,
  player: PursuedPlayer,
  road: RoadLimits,
  dt: number,
): void {
  let side = Math.sign(car.x - player.x) || (isLead ? 1 : -1);
  if (road.fork?.across(player.x + side * ARREST.across, player.x, car.z)) side = -side;
  car.speed = approach(car.speed, player.speed, ARREST.speedRate * dt);
  const x = approach(car.x, player.x + side * ARREST.across, ARREST.acrossRate * dt);
  car.x = keepOnRoad(road, x, car.z, car.x);
  car.z = approach(car.z, isLead ? ARREST.leadZ : ARREST.backupZ, ARREST.alongRate * dt);
}
