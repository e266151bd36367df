/**
 * The helicopter's moves. Each names the place near the car that it makes for, and says which move follows. Places
 * are metres aside of the car, above the road, and along it (negative ahead).
 */
import { clamp } from '@/base/maths';
import { drawSign, drawWithin } from '@/base/seededGenerators';
import type { HeliFlight, Quarry } from './HeliFlight';

export type FlightMode = keyof typeof MOVES;

const INBOUND = { asideM: 24, heightM: 30, z: -58, nearM: 45, menuZ: -70, menuNearM: 40 } as const;
const ORBIT = {
  race: { rate: 0.36, centreZ: -56, alongM: 24, bobM: 3.5 },
  menu: { rate: 0.2, centreZ: -72, alongM: 36, bobM: 2.5 },
  acrossM: 30,
  heightM: 19,
} as const;
const FLANK = { asideM: 13, heightM: 17, z: -16 } as const;
const AHEAD = { asideM: 10, heightM: 22, z: -76, turnsAtZ: -62 } as const;
/** The helicopter sinks and closes in as it turns. It dives once its nose is on the car, or it has tried enough. */
const TURN = { asideM: 8, inM: 3, heightM: 11, sinkM: 2, closeM: 16, closing: 5, facing: 0.6, patience: 1.5 } as const;
const DIVE = { asideM: 2.5, heightM: 6, z: 60, againstRoad: 20, overAtZ: 8 } as const;
const AWAY = { asideM: 38, heightM: 36, z: 115 } as const;
const HOVER = { asideM: 15, heightM: 15, z: -9 } as const;
const PEEL = { asideM: 170, heightM: 85, goneM: 330 } as const;

/** How an orbit is joined after each move: at this angle on the helicopter's side, and for so many seconds. */
const REJOIN = {
  inbound: { angle: 0, lasts: [8, 12] },
  flank: { angle: 0.6, lasts: [6, 10] },
  away: { angle: 0.3, lasts: [8, 12] },
} as const;
const LASTS = { turn: [2.4, 3.2], dive: 9, awayAfterDive: [2.5, 4], simpleOrbit: [8, 14] } as const;

/** What follows an orbit: the first row that a draw stays below. */
// biome-ignore format: a table
const NEXT_MOVES = [
  { below: 0.34, mode: 'ahead', lasts: [9, 9],   newSide: true },
  { below: 0.56, mode: 'away',  lasts: [3, 5.5], newSide: true },
  { below: 0.8,  mode: 'flank', lasts: [4, 6.5], newSide: false },
  { below: 1,    mode: 'orbit', lasts: [7, 11],  newSide: false },
] as const;

/** Without a time, the mode holds until it is told otherwise. */
export function setMode(flight: HeliFlight, mode: FlightMode, seconds = Number.POSITIVE_INFINITY): void {
  flight.mode = mode;
  flight.timer = seconds;
}

function makeFor({ target, side }: HeliFlight, car: Quarry, asideM: number, heightM: number, z: number): void {
  target.set(car.x + side * asideM, heightM, z);
}

function joinOrbit(flight: HeliFlight, after: keyof typeof REJOIN): void {
  const { angle, lasts } = REJOIN[after];
  flight.theta = flight.side > 0 ? angle : Math.PI - angle;
  setMode(flight, 'orbit', flight.menu ? undefined : drawWithin(flight.rng, lasts));
}

/** The wreck that it hovers over drives on. */
export function endHover(flight: HeliFlight): void {
  if (flight.mode === 'hover') joinOrbit(flight, 'flank');
}

function nextMove(flight: HeliFlight): void {
  const { rng } = flight;
  if (flight.simple) {
    flight.dir = -flight.dir;
    setMode(flight, 'orbit', drawWithin(rng, LASTS.simpleOrbit));
    return;
  }
  const draw = rng();
  for (const { below, mode, lasts, newSide } of NEXT_MOVES) {
    if (draw >= below) continue;
    if (newSide) flight.side = drawSign(rng);
    if (mode === 'orbit') flight.dir = -flight.dir;
    setMode(flight, mode, drawWithin(rng, lasts));
    return;
  }
}

function inbound(flight: HeliFlight, car: Quarry): void {
  if (flight.menu) makeFor(flight, car, flight.mLat, flight.mAlt, INBOUND.menuZ);
  else makeFor(flight, car, INBOUND.asideM, INBOUND.heightM, INBOUND.z);
  const there = flight.p.distanceTo(flight.target) < (flight.menu ? INBOUND.menuNearM : INBOUND.nearM);
  if (there || flight.timer <= 0) joinOrbit(flight, 'inbound');
}

function orbit(flight: HeliFlight, car: Quarry, _time: number, dt: number): void {
  const { rate, centreZ, alongM, bobM } = flight.menu ? ORBIT.menu : ORBIT.race;
  const acrossM = flight.menu ? flight.mLat : ORBIT.acrossM;
  const turning = rate * flight.dir;
  flight.theta += turning * dt;
  const { theta } = flight;
  const heightM = (flight.menu ? flight.mAlt : ORBIT.heightM) + bobM * Math.sin(0.7 * theta + 1);
  flight.target.set(car.x + acrossM * Math.cos(theta), heightM, centreZ + alongM * Math.sin(theta));
  flight.wanted.set(-acrossM * turning * Math.sin(theta), 0, alongM * turning * Math.cos(theta));
  if (flight.timer <= 0) nextMove(flight);
}

function flank(flight: HeliFlight, car: Quarry, time: number): void {
  makeFor(flight, car, FLANK.asideM + 2 * Math.sin(0.9 * time), FLANK.heightM + Math.sin(1.3 * time), FLANK.z);
  if (flight.timer <= 0) joinOrbit(flight, 'flank');
}

function ahead(flight: HeliFlight, car: Quarry): void {
  makeFor(flight, car, AHEAD.asideM, AHEAD.heightM, AHEAD.z);
  if (flight.p.z < AHEAD.turnsAtZ || flight.timer <= 0) setMode(flight, 'turn', drawWithin(flight.rng, LASTS.turn));
}

function turn(flight: HeliFlight, car: Quarry): void {
  const { timer } = flight;
  const k = clamp(1 - timer / LASTS.turn[1], 0, 1);
  makeFor(flight, car, TURN.asideM - TURN.inM * k, TURN.heightM - TURN.sinkM * k, AHEAD.z + TURN.closeM * k);
  flight.wanted.z = TURN.closing;
  if ((timer <= 0 && flight.offCar < TURN.facing) || timer < -TURN.patience) setMode(flight, 'dive', LASTS.dive);
}

function dive(flight: HeliFlight, car: Quarry): void {
  makeFor(flight, car, DIVE.asideM, DIVE.heightM, DIVE.z);
  flight.wanted.z = car.speed + DIVE.againstRoad;
  if (flight.p.z <= DIVE.overAtZ && flight.timer > 0) return;
  flight.side = -flight.side;
  setMode(flight, 'away', drawWithin(flight.rng, LASTS.awayAfterDive));
}

function away(flight: HeliFlight, car: Quarry): void {
  makeFor(flight, car, AWAY.asideM, AWAY.heightM, AWAY.z);
  if (flight.timer <= 0) joinOrbit(flight, 'away');
}

function hover(flight: HeliFlight, car: Quarry, time: number): void {
  makeFor(flight, car, HOVER.asideM, HOVER.heightM + Math.sin(0.8 * time), HOVER.z);
}

function peel(flight: HeliFlight, car: Quarry): void {
  const { p } = flight;
  makeFor(flight, car, PEEL.asideM, PEEL.heightM, flight.peelZ);
  flight.done ||= Math.hypot(p.x - car.x, p.y, p.z) > PEEL.goneM;
}

/** The menu's pass along the road. */
function cruise(flight: HeliFlight, car: Quarry, time: number): void {
  makeFor(flight, car, flight.mLat, flight.mAlt + 1.2 * Math.sin(0.6 * time), flight.p.z);
  flight.target.x += 2 * Math.sin(0.35 * time);
  flight.wanted.z = flight.mDirZ * flight.mRel;
}

const MOVES = { inbound, orbit, flank, ahead, turn, dive, away, hover, peel, cruise } as const;

/** Sets the flight's `target` and `wanted` for this tick, and may change its mode. */
export function aimMode(flight: HeliFlight, dt: number, car: Quarry, time: number): void {
  flight.wanted.set(0, 0, 0);
  MOVES[flight.mode](flight, car, time, dt);
}
