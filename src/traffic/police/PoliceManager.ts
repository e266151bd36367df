/**
 * The police: a cruiser now and then in the traffic ahead, the pursuit that passing it starts, backup, the bust meter
 * and the escape. It owns no cars: it borrows them from the traffic and hands every one of them back.
 */
import { clamp, randRange } from '@/base/maths';
import type { Side } from '@/track/routeModel';
import { LANE_COUNT, laneX, POLICE_TUNING } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';
import { endLaneChange, setSiren } from '@/traffic/looks/trafficLooks';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { fitsRoad, type RoadLimits } from '@/traffic/roadLimits';
import { isClear, obstaclesOf } from '@/traffic/roadObstacles';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { spawnAt, spawnPolice } from '@/traffic/trafficSpawning';
import { type PursuedPlayer, PursuitUnit } from './PursuitUnit';
import { closeIn, driveUnit } from './pursuitDriving';

/** What happened in one tick. The next tick clears it. */
export interface PoliceEvents {
  /** Passing the cruiser started a pursuit; `radar` when it was the speed and not the closeness. */
  triggered: boolean;
  radar: boolean;
  backup: boolean;
  /** The pursuit ended in the player's favour; `survived` when its time ran out. */
  escaped: boolean;
  survived: boolean;
  busted: boolean;
}

const CRUISER = { firstMin: 16, firstMax: 26, retryEvery: 0.5, alongsideReach: 2 } as const;
const BACKUP = {
  /** Backup is called after `nearTime` seconds with a unit within `nearZ`. */
  nearZ: 30,
  nearTime: 15,
  /** Backup arrives this far behind and this much faster, in a lane that is clear within these distances. */
  z: 60,
  faster: 10,
  clearAcross: 2.4,
  clearAlong: 14,
} as const;
/** Under a helicopter: the share of the wait for a cruiser, and the two times that backup waits for. */
const SPOTTED = { intervalShare: 0.6, backupAfter: 15, nearTime: 9 } as const;
/** Bounds of the speed below which the player can be arrested, and how fast the meter empties. */
const BUST = { slowMin: 18, slowMax: 25, drain: 0.3 } as const;
/** A unit within `nearZ` behind is in sight, so it drives on at `cruise` and does not vanish. */
const STAND_DOWN = { nearZ: 30, cruise: 26 } as const;
const CONTACT = { sideGap: 0.15, endGap: 0.4, unitSlower: 4, rearEndKeep: 0.85, speedKeep: 0.93 } as const;
/** From here back a unit is out of the picture, and the HUD warns of it. */
const BEHIND_Z = 7;

const NO_EVENTS: Readonly<PoliceEvents> = {
  triggered: false,
  radar: false,
  backup: false,
  escaped: false,
  survived: false,
  busted: false,
};

export class PoliceManager implements RoadLimits {
  status: 'none' | 'cruising' | 'pursuit' | 'arrest' = 'none';
  /** The cars in pursuit; the first leads. */
  readonly units: PursuitUnit[] = [];
  /** The police car in the traffic ahead that has not been provoked. */
  cruiser: TrafficVehicle | null = null;
  /** 0 to 1; at 1 the player is arrested. */
  bust = 0;
  readonly events: PoliceEvents = { ...NO_EVENTS };
  /** The player drives with the lights off. */
  stealth = false;
  /** The helicopter is after the player, and calls the cars in sooner. */
  spotter = false;
  fork: RoadLimits['fork'] = null;
  narrow: RoadLimits['narrow'] = null;

  pursuitTime = 0;
  /** When `pursuitTime` reaches this, the police give up. */
  pursuitLength = 80;
  /** Seconds of the pursuit with a unit close by. */
  nearTime = 0;
  backupCalled = false;
  sirenClock = 0;

  /** Seconds since the last cruiser appeared or the last pursuit ended; the next is due at `nextSpawn`. */
  sinceSpawn = 0;
  nextSpawn = 20;
  /** On the wait for the next cruiser. */
  spawnMul = 1;
  /** On how long a pursuit lasts. */
  pursuitMul = 1;
  /** How many units backup may make of them, and how much faster than usual they may drive, in m/s. */
  unitsCap: number = POLICE_TUNING.maxUnits;
  liveBoost = 0;
  /** Seconds until a failed spawn is tried again. */
  retry = 0;

  /** The lead unit's car, else the cruiser. */
  get car(): TrafficVehicle | null {
    return this.units.length > 0 ? this.units[0].car : this.cruiser;
  }

  /** The unit's car nearest to the player, else the cruiser. */
  get nearest(): TrafficVehicle | null {
    const { units } = this;
    let nearest: TrafficVehicle | null = null;
    for (let nth = 0; nth < units.length; nth++) {
      const { car } = units[nth];
      if (!nearest || Math.abs(car.z) < Math.abs(nearest.z)) nearest = car;
    }
    return nearest ?? this.cruiser;
  }

  /** The nearest of the units that are too far behind to be seen. */
  get behind(): TrafficVehicle | null {
    let nearest: TrafficVehicle | null = null;
    for (let i = 0; i < this.units.length; i++) {
      const { car } = this.units[i];
      if (car.z > BEHIND_Z && (!nearest || car.z < nearest.z)) nearest = car;
    }
    return nearest;
  }

  get count(): number {
    return this.units.length;
  }

  /** Seconds that the player must still hold out. */
  get remaining(): number {
    return Math.max(0, this.pursuitMul * this.pursuitLength - this.pursuitTime);
  }
}

function isUnit(police: PoliceManager, car: TrafficVehicle): boolean {
  return police.units.some((unit) => unit.car === car);
}

function enlist(police: PoliceManager, car: TrafficVehicle): void {
  if (car === police.cruiser) police.cruiser = null;
  if (isUnit(police, car)) return;
  car.controlled = true;
  endLaneChange(car);
  police.units.push(new PursuitUnit(car, police.units.length > 0));
}

/** Makes the car ordinary traffic again: dark, straight, and free to fall behind and leave. */
export function standDown(car: TrafficVehicle): void {
  setSiren(car, false);
  car.controlled = false;
  car.cruise = Math.min(car.cruise, STAND_DOWN.cruise);
  car.lane = laneOf(car.x);
  car.build.group.rotation.y = 0;
}

/** Nobody sees it leave the road. */
export function isOutOfSight({ z }: TrafficVehicle): boolean {
  return z > STAND_DOWN.nearZ;
}

function drawInterval(): number {
  return randRange(POLICE_TUNING.minInterval, POLICE_TUNING.maxInterval);
}

function endPursuit(police: PoliceManager, nextSpawn = drawInterval()): void {
  for (const { car } of police.units) standDown(car);
  police.units.length = 0;
  police.status = 'none';
  police.bust = 0;
  police.sinceSpawn = 0;
  police.nextSpawn = nextSpawn;
}

/** Ends the pursuit, and takes its cars off the road. */
function retire(police: PoliceManager, traffic: TrafficManager, which: 'all' | 'outOfSight'): void {
  for (const { car } of police.units) if (which === 'all' || isOutOfSight(car)) removeCar(traffic, car);
  endPursuit(police);
}

/** All police leave the road, as if there had been none. */
export function fadePolice(police: PoliceManager, traffic: TrafficManager): void {
  if (police.status === 'none') return;
  if (police.cruiser) removeCar(traffic, police.cruiser);
  police.cruiser = null;
  retire(police, traffic, 'all');
}

/** Back to the start of a run. The pursuit's cars stay on the road as traffic, and drive off. */
export function resetPolice(police: PoliceManager): void {
  endPursuit(police, randRange(CRUISER.firstMin, CRUISER.firstMax));
  police.cruiser = null;
  police.retry = 0;
  Object.assign(police.events, NO_EVENTS);
}

/** Starts a pursuit, unless one runs, and adds this police car to it. Raises no event. */
export function startPursuit(police: PoliceManager, car: TrafficVehicle): void {
  if (police.status !== 'pursuit') {
    police.status = 'pursuit';
    police.pursuitTime = 0;
    police.pursuitLength = randRange(POLICE_TUNING.pursuitMin, POLICE_TUNING.pursuitMax);
    police.bust = 0;
    police.nearTime = 0;
    police.backupCalled = false;
  }
  enlist(police, car);
}

/** From now on the units pull up beside the player. */
export function arrestPlayer(police: PoliceManager): void {
  if (police.units.length === 0 && police.cruiser) enlist(police, police.cruiser);
  police.status = 'arrest';
}

/** The player touched a police car: parts the two, slows the player and fills the meter. Answers the player's side. */
export function bumpPolice(police: PoliceManager, player: PursuedPlayer, car: TrafficVehicle): Side {
  if (!isUnit(police, car)) startPursuit(police, car);
  const side = player.x < car.x ? -1 : 1;
  const halfWidths = (car.build.width + player.width) / 2;
  const halfLengths = (car.build.length + player.length) / 2;
  if (Math.abs(player.x - car.x) / halfWidths > Math.abs(car.z) / halfLengths) {
    player.x = car.x + side * (halfWidths + CONTACT.sideGap);
  } else if (car.z > 0) {
    car.z = halfLengths + CONTACT.endGap;
    car.speed = player.speed - CONTACT.unitSlower;
  } else {
    car.z = -(halfLengths + CONTACT.endGap);
    player.speed *= CONTACT.rearEndKeep;
  }
  player.speed *= CONTACT.speedKeep;
  police.bust = Math.min(1, police.bust + POLICE_TUNING.bumpBust);
  return side;
}

/** Anybody may take a car off the road. One that is back from the pool already is no longer `controlled`. */
function forgetDepartedCars(police: PoliceManager, traffic: TrafficManager): void {
  const { units } = police;
  for (let i = units.length - 1; i >= 0; i--) if (!units[i].car.controlled) units.splice(i, 1);
  if (police.cruiser && !traffic.cars.includes(police.cruiser)) police.cruiser = null;
  if (units.length === 0 && (police.status === 'pursuit' || police.status === 'arrest')) endPursuit(police);
  if (police.status === 'cruising' && !police.cruiser) police.status = 'none';
}

function sendCruiser(
  police: PoliceManager,
  dt: number,
  traffic: TrafficManager,
  progress: number,
  speed: number,
): void {
  police.retry -= dt;
  const share = police.spawnMul * (police.spotter ? SPOTTED.intervalShare : 1);
  const interval = Math.min(police.nextSpawn, POLICE_TUNING.maxInterval) * share;
  if (police.retry > 0 || police.sinceSpawn < interval) return;
  police.retry = CRUISER.retryEvery;
  const cruiser = spawnPolice(traffic, progress, speed);
  if (!cruiser) return;
  police.cruiser = cruiser;
  police.status = 'cruising';
  police.sinceSpawn = 0;
  police.nextSpawn = drawInterval();
}

/** The cruiser minds being passed too close, or too fast for its radar, which cannot see a car without lights. */
function watchPlayer(police: PoliceManager, cruiser: TrafficVehicle, player: PursuedPlayer): void {
  if (player.crashed || Math.abs(cruiser.z) >= (cruiser.build.length + player.length) / 2 + CRUISER.alongsideReach)
    return;
  if (police.fork?.across(cruiser.x, player.x, cruiser.z)) return;
  const across = Math.abs(cruiser.x - player.x);
  const close = across < (police.stealth ? POLICE_TUNING.stealthDistance : POLICE_TUNING.triggerDistance);
  const radar = !police.stealth && across < POLICE_TUNING.radarDistance && player.speed > POLICE_TUNING.radarSpeed;
  if (!close && !radar) return;
  startPursuit(police, cruiser);
  police.events.triggered = true;
  police.events.radar = !close;
}

function spawnBackup(police: PoliceManager, traffic: TrafficManager, player: PursuedPlayer): TrafficVehicle | null {
  for (let lane = 0; lane < LANE_COUNT; lane++) {
    if (!fitsRoad(police, laneX(lane), BACKUP.z) || !isClear(traffic, laneX(lane), BACKUP)) continue;
    const car = spawnAt(traffic, 'police', laneX(lane), BACKUP.z, player.speed + BACKUP.faster);
    enlist(police, car);
    return car;
  }
  return null;
}

function callBackup(police: PoliceManager, dt: number, player: PursuedPlayer, traffic: TrafficManager): void {
  const { nearest } = police;
  if (nearest && Math.abs(nearest.z) < BACKUP.nearZ) police.nearTime += dt;
  if (police.backupCalled || police.count >= police.unitsCap) return;
  if (police.pursuitTime <= (police.spotter ? SPOTTED : POLICE_TUNING).backupAfter) return;
  if (police.nearTime <= (police.spotter ? SPOTTED : BACKUP).nearTime) return;
  police.events.backup = bringBackup(police, traffic, player);
}

/** One more unit joins the pursuit, which lasts longer for it. Answers whether there was room for one. */
export function bringBackup(police: PoliceManager, traffic: TrafficManager, player: PursuedPlayer): boolean {
  if (!spawnBackup(police, traffic, player)) return false;
  police.backupCalled = true;
  police.pursuitLength += POLICE_TUNING.backupExtraTime;
  return true;
}

/** Below this speed the player counts as slow. */
export function slowSpeed(cruise: number): number {
  return clamp(cruise * POLICE_TUNING.slowFactor, BUST.slowMin, BUST.slowMax);
}

/** The meter fills while the player is slow with a unit right there. */
function updateBust(police: PoliceManager, dt: number, player: PursuedPlayer, cruise: number): void {
  const { bustAhead, bustBehind, bustLateral, bustTime } = POLICE_TUNING;
  let boxedIn = false;
  for (let nth = 0; nth < police.units.length; nth++) {
    const { car } = police.units[nth];
    if (police.fork?.across(car.x, player.x, car.z)) continue;
    boxedIn ||= car.z >= -bustAhead && car.z <= bustBehind && Math.abs(car.x - player.x) < bustLateral;
  }
  const slow = player.speed < slowSpeed(cruise);
  police.bust = clamp(police.bust + (boxedIn && slow ? dt / bustTime : -BUST.drain * dt), 0, 1);
  if (police.bust < 1) return;
  police.events.busted = true;
  police.status = 'arrest';
}

function checkEscape(police: PoliceManager, dt: number, traffic: TrafficManager): void {
  const { lostSightDistance, lostSightTime, escapeDistance, graceTime } = POLICE_TUNING;
  let lost = true;
  for (let nth = 0; nth < police.units.length; nth++) {
    const unit = police.units[nth];
    unit.farTimer = unit.car.z > lostSightDistance ? unit.farTimer + dt : 0;
    lost &&= unit.age > graceTime && (unit.car.z > escapeDistance || unit.farTimer > lostSightTime);
  }
  const survived = police.remaining === 0;
  if (!lost && !survived) return;
  police.events.escaped = true;
  police.events.survived = survived;
  retire(police, traffic, survived ? 'outOfSight' : 'all');
}

function updateUnits(
  police: PoliceManager,
  dt: number,
  player: PursuedPlayer,
  traffic: TrafficManager,
  cruise: number,
) {
  const { units } = police;
  police.sirenClock += dt;
  for (let nth = 0; nth < units.length; nth++) setSiren(units[nth].car, true, police.sirenClock);
  if (police.status === 'arrest') {
    for (const unit of units) closeIn(unit, unit === units[0], player, police, dt);
    return;
  }
  const obstacles = obstaclesOf(traffic);
  for (let nth = 0; nth < units.length; nth++) driveUnit(units[nth], police, player, obstacles, cruise, dt);
  // A wreck can neither be caught nor get away, and the player may yet drive on.
  if (player.crashed) return;
  police.pursuitTime += dt;
  callBackup(police, dt, player, traffic);
  updateBust(police, dt, player, cruise);
  if (!police.events.busted) checkEscape(police, dt, traffic);
}

/**
 * One tick, after the traffic's. `cruise` is the speed that the player's car settles at. A running pursuit goes on, but
 * only `patrolRoad` begins one. The answer is the manager's own record.
 */
export function updatePolice(
  police: PoliceManager,
  dt: number,
  player: PursuedPlayer,
  traffic: TrafficManager,
  cruise: number,
): PoliceEvents {
  Object.assign(police.events, NO_EVENTS);
  police.sinceSpawn += dt;
  forgetDepartedCars(police, traffic);
  if (police.units.length > 0) updateUnits(police, dt, player, traffic, cruise);
  return police.events;
}

/** After `updatePolice`, where the police may begin a pursuit: sends a cruiser now and then, which minds the player. */
export function patrolRoad(
  police: PoliceManager,
  dt: number,
  player: PursuedPlayer,
  traffic: TrafficManager,
  progress: number,
): void {
  if (police.status === 'none') sendCruiser(police, dt, traffic, progress, player.speed);
  if (police.status === 'cruising' && police.cruiser) watchPlayer(police, police.cruiser, player);
}
