/**
 * One helicopter in the air. Its mode names a point near the car; a pull toward that point moves it, and its nose and
 * bank follow from the pull, which is what makes it look flown and not carried.
 */
import { MathUtils, Vector3 } from 'three';
import { approach, clamp, damp } from '@/base/maths';
import { drawSign, drawWithin, type Random, seededRandom } from '@/base/seededGenerators';
import { AirClearance, guardAirspace, mindAirspace } from './flightClearance';
import { aimMode, type FlightMode, setMode } from './flightModes';
import type { HeliAirspace } from './HeliAirspace';

/** The pull per metre off the target, the damping per m/s, and the most horizontal acceleration. */
// biome-ignore format: a table
const FLIGHT_GAINS = {
  inbound: { kp: 0.55, kd: 1.3, amax: 15 },
  orbit:   { kp: 0.9,  kd: 1.7, amax: 15 },
  flank:   { kp: 1.1,  kd: 1.9, amax: 16 },
  ahead:   { kp: 0.7,  kd: 1.4, amax: 17 },
  turn:    { kp: 0.8,  kd: 1.7, amax: 15 },
  dive:    { kp: 0.85, kd: 0.8, amax: 28 },
  away:    { kp: 0.6,  kd: 1.3, amax: 15 },
  hover:   { kp: 0.9,  kd: 1.8, amax: 12 },
  peel:    { kp: 0.35, kd: 1,   amax: 11 },
  cruise:  { kp: 0.6,  kd: 1.2, amax: 10 },
} as const;

/** How far the nose turns from the direction of travel toward the car. */
// biome-ignore format: a table
const YAW_TRACK: Readonly<Record<FlightMode, number>> = {
  inbound: 0.2, orbit: 0.55, flank: 0.55, ahead: 0.25, turn: 0.95,
  dive: 0.9, away: 0.3, hover: 0.8, peel: 0.1, cruise: 0.4,
};

const VERTICAL = { lowestM: 6.5, liftBelowM: 8.5, liftPerM: 4, mostAccel: 12 } as const;
/** The helicopter may always outrun the car by `overCar`, and by more when it has fallen behind. */
const TOP_SPEED = { least: 78, overCar: 20, behindFromM: 40, perMetreBehind: 0.2, mostCatchUp: 30 } as const;
/** Behind the menu it is filmed from close by, and so flies more gently. */
const SMOOTHING = { race: 4, menu: 2.6, menuJerk: 40 } as const;
const NOSE = {
  travelFromSpeed: 3,
  bearingFromM: 1,
  /** Between these speeds the wind takes up to `windShare` off the turn toward the car. */
  windFrom: 40,
  windFull: 90,
  windShare: 0.45,
  hoverTrack: 0.85,
  hoverBelow: 20,
  /** With the car nearly behind it keeps turning the same way, or it would waver. */
  keepSideFrom: 2.7,
  gain: 2,
  mostRate: 1.1,
  ease: 5,
} as const;
const TILT = { gravity: 9.8, roll: 1.15, mostRoll: 0.55, pitch: 0.8, mostBack: 0.3, mostForward: 0.35 } as const;

const RACE_ENTRY = {
  behind: { asideM: [30, 55], heightM: [45, 60], z: [240, 300], faster: 28 },
  ahead: { asideM: [50, 90], heightM: [55, 75], z: [-460, -400], speedShare: 0.5 },
  lasts: 16,
  peelZ: 280,
} as const;
const MENU_ENTRY = {
  low: { heightM: [11, 13], passAsideM: [2, 4], passSpeed: [16, 20], orbitAsideM: [14, 14] },
  high: { heightM: [15, 20], passAsideM: [5, 10], passSpeed: [20, 27], orbitAsideM: [18, 26] },
  pass: { overtakes: 0.6, behindZ: [210, 240], aheadZ: [-300, -260], aboveM: 4, peelM: 420 },
  orbit: { asideM: [40, 60], aboveM: 12, z: [-320, -280], speedShare: 0.6, peelZ: [300, -420], lasts: 14 },
} as const;
const PEEL_LASTS = 30;

/** The car that it flies around, which stands at z = 0. */
export interface Quarry {
  readonly x: number;
  readonly speed: number;
}

/** No two devices need to agree on a flight. */
export function heliRandom(): Random {
  return seededRandom((Date.now() ^ 0x9e3779b9) >>> 0 || 1);
}

export class HeliFlight {
  /** Its place in the track frame, and its velocity over the ground. */
  readonly p = new Vector3();
  readonly g = new Vector3();
  yaw = 0;
  pitch = 0;
  roll = 0;
  yawRate = 0;
  /** The way that the nose last turned toward the car, and the radians that it still points past it. */
  bearSide = 1;
  offCar = 0;

  mode: FlightMode = 'inbound';
  /** Seconds left in the mode. */
  timer = 0;
  /** The side of the car that it favours, the way round that it orbits, and the angle there. */
  side = 1;
  dir = 1;
  theta = 0;
  /** Where along the road it peels off to, and whether it has got far enough away. */
  peelZ = 0;
  done = false;
  /** The helicopter only ever circles, as over another player's car. */
  simple = false;

  /** A flight behind the menu: its altitude and offset, and for a pass its direction and its speed past the car. */
  menu = false;
  mAlt = 30;
  mLat = 14;
  mDirZ = -1;
  mRel = 26;

  /** What the mode asks for in this tick: a place, and a velocity relative to the car. */
  readonly target = new Vector3();
  readonly wanted = new Vector3();
  /** The acceleration of the last tick, and its smoothed value, which tilts the body. */
  readonly aPrev = new Vector3();
  readonly aSm = new Vector3();
  readonly clearance = new AirClearance();

  constructor(
    readonly space: HeliAirspace,
    readonly rng = heliRandom(),
  ) {}

  /** The direction of a menu flight along the road; 0 while it circles. */
  get menuDirZ(): number {
    return this.menu && (this.mode === 'cruise' || this.mode === 'peel') ? this.mDirZ : 0;
  }
}

function takeOff(flight: HeliFlight, menu: boolean): void {
  flight.menu = menu;
  flight.side = drawSign(flight.rng);
  flight.dir = drawSign(flight.rng);
  flight.done = flight.clearance.limInit = false;
  flight.yawRate = flight.pitch = flight.roll = 0;
  flight.aPrev.set(0, 0, 0);
  flight.aSm.set(0, 0, 0);
}

function flyAlongRoad(flight: HeliFlight, groundSpeed: number): void {
  flight.g.set(0, 0, -groundSpeed);
  flight.yaw = groundSpeed < 0 ? Math.PI : 0;
}

export function spawnFlight(flight: HeliFlight, car: Quarry, fromBehind: boolean): void {
  const { rng } = flight;
  const { behind, ahead } = RACE_ENTRY;
  const { asideM, heightM, z } = fromBehind ? behind : ahead;
  takeOff(flight, false);
  flight.p.set(car.x + flight.side * drawWithin(rng, asideM), drawWithin(rng, heightM), drawWithin(rng, z));
  flyAlongRoad(flight, fromBehind ? car.speed + behind.faster : car.speed * ahead.speedShare);
  flight.peelZ = RACE_ENTRY.peelZ;
  setMode(flight, 'inbound', RACE_ENTRY.lasts);
}

export function spawnMenuFlight(flight: HeliFlight, car: Quarry, kind: 'pass' | 'orbit', low: boolean): void {
  const { rng, p } = flight;
  const { pass, orbit } = MENU_ENTRY;
  const level = low ? MENU_ENTRY.low : MENU_ENTRY.high;
  takeOff(flight, true);
  flight.mAlt = drawWithin(rng, level.heightM);
  if (kind === 'pass') {
    flight.mDirZ = rng() < pass.overtakes ? -1 : 1;
    flight.mLat = drawWithin(rng, level.passAsideM);
    flight.mRel = drawWithin(rng, level.passSpeed);
    flight.peelZ = flight.mDirZ * pass.peelM;
    const z = drawWithin(rng, flight.mDirZ < 0 ? pass.behindZ : pass.aheadZ);
    p.set(car.x + flight.side * flight.mLat, flight.mAlt + pass.aboveM, z);
    flyAlongRoad(flight, car.speed - flight.mDirZ * flight.mRel);
    setMode(flight, 'cruise');
    return;
  }
  flight.mLat = drawWithin(rng, level.orbitAsideM);
  flight.peelZ = orbit.peelZ[rng() < 0.5 ? 0 : 1];
  p.set(car.x + flight.side * drawWithin(rng, orbit.asideM), flight.mAlt + orbit.aboveM, drawWithin(rng, orbit.z));
  flyAlongRoad(flight, car.speed * orbit.speedShare);
  setMode(flight, 'inbound', orbit.lasts);
}

export function leaveFlight(flight: HeliFlight): void {
  if (flight.mode !== 'peel') setMode(flight, 'peel', PEEL_LASTS);
}

export function updateFlight(flight: HeliFlight, dt: number, car: Quarry, time: number): void {
  if (dt <= 0) return;
  flight.timer -= dt;
  aimMode(flight, dt, car, time);
  mindAirspace(flight, dt);
  pull(flight, dt, car);
  move(flight, dt, car);
  guardAirspace(flight);
  turnNose(flight, dt, car);
  tilt(flight, dt);
}

const accel = new Vector3();

function pull(flight: HeliFlight, dt: number, car: Quarry): void {
  const { p, g, aPrev } = flight;
  const { kp, kd, amax } = FLIGHT_GAINS[flight.mode];
  accel.subVectors(flight.target, p).multiplyScalar(kp).add(flight.clearance.push);
  accel.addScaledVector(flight.wanted, kd).addScaledVector(g, -kd);
  accel.z -= car.speed * kd;
  accel.y += Math.max(0, VERTICAL.liftBelowM - p.y) * VERTICAL.liftPerM;

  // Clearing a wall comes first: a long way to go along the road would leave no power for it.
  if (flight.clearance.push.x !== 0) accel.z = clamp(accel.z, -amax, amax);
  const share = amax / Math.max(amax, Math.hypot(accel.x, accel.z));
  const mostChange = flight.menu ? SMOOTHING.menuJerk * dt : Number.POSITIVE_INFINITY;
  aPrev.x = approach(aPrev.x, accel.x * share, mostChange);
  aPrev.y = approach(aPrev.y, clamp(accel.y, -VERTICAL.mostAccel, VERTICAL.mostAccel), mostChange);
  aPrev.z = approach(aPrev.z, accel.z * share, mostChange);
}

function move({ p, g, aPrev }: HeliFlight, dt: number, car: Quarry): void {
  const catchUp = clamp((p.z - TOP_SPEED.behindFromM) * TOP_SPEED.perMetreBehind, 0, TOP_SPEED.mostCatchUp);
  g.addScaledVector(aPrev, dt).clampLength(0, Math.max(TOP_SPEED.least, car.speed + TOP_SPEED.overCar + catchUp));
  p.addScaledVector(g, dt);
  p.z += car.speed * dt;
  if (p.y >= VERTICAL.lowestM) return;
  p.y = VERTICAL.lowestM;
  g.y = Math.max(0, g.y);
}

function wrapAngle(angle: number): number {
  return MathUtils.euclideanModulo(angle + Math.PI, 2 * Math.PI) - Math.PI;
}

function bearingOf({ p, yaw }: HeliFlight, car: Quarry): number {
  return Math.hypot(p.x - car.x, p.z) > NOSE.bearingFromM ? Math.atan2(p.x - car.x, p.z) : yaw;
}

function trackShare({ mode }: HeliFlight, speed: number): number {
  const stares = mode === 'turn' || mode === 'hover' || mode === 'dive';
  const wind = stares ? 0 : clamp(MathUtils.inverseLerp(NOSE.windFrom, NOSE.windFull, speed), 0, 1);
  return Math.max(YAW_TRACK[mode] * (1 - NOSE.windShare * wind), NOSE.hoverTrack * (1 - speed / NOSE.hoverBelow));
}

function turnNose(flight: HeliFlight, dt: number, car: Quarry): void {
  const { g } = flight;
  const speed = Math.hypot(g.x, g.z);
  const heading = speed > NOSE.travelFromSpeed ? Math.atan2(-g.x, -g.z) : flight.yaw;
  const bearing = bearingOf(flight, car);
  const turn = wrapAngle(bearing - heading);
  if (Math.abs(turn) <= NOSE.keepSideFrom) flight.bearSide = turn < 0 ? -1 : 1;
  const wanted = heading + flight.bearSide * Math.abs(turn) * trackShare(flight, speed);
  const rate = clamp(wrapAngle(wanted - flight.yaw) * NOSE.gain, -NOSE.mostRate, NOSE.mostRate);
  flight.yawRate = damp(flight.yawRate, rate, NOSE.ease, dt);
  flight.yaw = wrapAngle(flight.yaw + flight.yawRate * dt);
  flight.offCar = Math.abs(wrapAngle(bearing - flight.yaw));
}

function tilt(flight: HeliFlight, dt: number): void {
  const { aSm, yaw } = flight;
  const rate = flight.menu ? SMOOTHING.menu : SMOOTHING.race;
  aSm.lerp(flight.aPrev, 1 - Math.exp(-rate * dt));
  const forward = (-aSm.x * Math.sin(yaw) - aSm.z * Math.cos(yaw)) / TILT.gravity;
  const right = (aSm.x * Math.cos(yaw) - aSm.z * Math.sin(yaw)) / TILT.gravity;
  flight.roll = damp(flight.roll, clamp(-Math.atan(right) * TILT.roll, -TILT.mostRoll, TILT.mostRoll), rate, dt);
  flight.pitch = damp(flight.pitch, -clamp(forward * TILT.pitch, -TILT.mostBack, TILT.mostForward), rate, dt);
}
