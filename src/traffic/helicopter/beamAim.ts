/**
 * The hand on the searchlight. In a race it holds the car, loses it now and then to another, and finds it again;
 * behind the menu it wanders, watches the car once, and moves on.
 */
import { Vector3 } from 'three';
import { drawSign, drawWithin, type Random } from '@/base/seededGenerators';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { HeliFlight, Quarry } from './HeliFlight';

/** How quickly the beam follows its target, per second. */
const RATE = { hold: 3.2, inbound: 1.4, search: 1.7, reacquire: 2.2, watch: 2.4, follow: 1.1, wander: 1.2 } as const;
const HOLD_Z = -0.6;
/** How wide the beam swings over empty road, and how fast in radians per second. */
const SWING = {
  inbound: { x: 9, xRate: 0.8, z: 12, zRate: 0.5 },
  passing: { x: 7, xRate: 0.45, z: 10, zRate: 0.3 },
  wander: { x: 8, xRate: 0.5, z: 22, zRate: 0.33 },
} as const;
/** Where the middle of a swing lies: ahead of the car, or ahead of a helicopter that passes. */
const SWING_Z = { inbound: -35, wander: -34, passing: 28 } as const;
const SEARCH = { first: [7, 12], every: [9, 16], lasts: [1.3, 2.1], asideM: [7, 10], z: -26, reacquire: 0.8 } as const;
/** The cars that a search may fall on. */
const OTHER_CARS = { fromZ: -90, toZ: 12, asideM: 2.5 } as const;
const WATCH = { afterCircling: 4.5, passWithinM: 60, lasts: [3.4, 4.6], nextCarChance: 0.5, followedToZ: 25 } as const;
const FLICKER = { first: [8, 16], every: [10, 22], lasts: [0.35, 0.6], step: [0.04, 0.09], dip: 0.12 } as const;

export class BeamAim {
  /** Where the beam meets the road, and where it is wanted. */
  readonly aim = new Vector3();
  readonly aimT = new Vector3();
  /** Seconds until the next search, left of this one, and left of the slow way back to the car. */
  searchIn = 0;
  searchLeft = 0;
  reacquire = 0;
  searchCar: TrafficVehicle | null = null;
  searchX = 0;
  /** Seconds until the next flicker, left of this one, and until its next change; and the factor on the light. */
  flickIn = 0;
  flickLeft = 0;
  flickStep = 0;
  flickK = 1;
  /** Behind the menu: seconds of the flight, whether it has had its look at the car, and the seconds left of that. */
  menuT = 0;
  watched = false;
  watchLeft = 0;
}

/** What the beam can fall on. Without traffic it never leaves its car. */
export interface BeamScene {
  readonly player: Quarry;
  readonly traffic: { readonly cars: readonly TrafficVehicle[] } | null;
}

export function resetAim(beam: BeamAim, { p, rng }: HeliFlight): void {
  beam.aim.copy(p).setY(0);
  beam.searchIn = drawWithin(rng, SEARCH.first);
  beam.flickIn = drawWithin(rng, FLICKER.first);
  beam.searchLeft = beam.reacquire = beam.flickLeft = beam.menuT = beam.watchLeft = 0;
  beam.searchCar = null;
  beam.watched = false;
}

function follow({ aim, aimT }: BeamAim, rate: number, dt: number): void {
  aim.lerp(aimT, 1 - Math.exp(-rate * dt));
}

function swing({ aimT }: BeamAim, by: (typeof SWING)[keyof typeof SWING], x: number, z: number, time: number): void {
  aimT.set(x + by.x * Math.sin(by.xRate * time), 0, z + by.z * Math.sin(by.zRate * time));
}

function isOtherCar({ x, z }: TrafficVehicle, player: Quarry): boolean {
  return z > OTHER_CARS.fromZ && z < OTHER_CARS.toZ && Math.abs(x - player.x) > OTHER_CARS.asideM;
}

function pickOtherCar({ player, traffic }: BeamScene, rng: Random): TrafficVehicle | null {
  if (!traffic) return null;
  let count = 0;
  for (const car of traffic.cars) if (isOtherCar(car, player)) count++;
  let skipped = Math.floor(rng() * count);
  for (const car of traffic.cars) if (isOtherCar(car, player) && skipped-- === 0) return car;
  return null;
}

export function aimInRace(beam: BeamAim, flight: HeliFlight, scene: BeamScene, dt: number, time: number): void {
  const { aimT } = beam;
  const { x } = scene.player;
  if (flight.mode === 'inbound') {
    swing(beam, SWING.inbound, x, SWING_Z.inbound, time);
    follow(beam, RATE.inbound, dt);
    return;
  }
  timeSearch(beam, flight, scene, dt);
  const { searchCar } = beam;
  if (beam.searchLeft <= 0) aimT.set(x, 0, HOLD_Z);
  else if (searchCar && scene.traffic?.cars.includes(searchCar)) aimT.set(searchCar.x, 0, searchCar.z);
  else aimT.set(beam.searchX, 0, SEARCH.z);
  aimT.x += 0.35 * Math.sin(1.3 * time) + 0.15 * Math.sin(3.1 * time);
  aimT.z += 0.4 * Math.sin(1.7 * time + 0.6);
  const backRate = beam.reacquire > 0 ? RATE.reacquire : RATE.hold;
  follow(beam, beam.searchLeft > 0 ? RATE.search : backRate, dt);
}

function timeSearch(beam: BeamAim, { mode, rng }: HeliFlight, scene: BeamScene, dt: number): void {
  beam.reacquire = beam.searchLeft > 0 ? SEARCH.reacquire : beam.reacquire - dt;
  beam.searchLeft -= dt;
  if (!scene.traffic || (mode !== 'orbit' && mode !== 'flank' && mode !== 'away')) return;
  beam.searchIn -= dt;
  if (beam.searchIn > 0 || beam.searchLeft > 0) return;
  beam.searchIn = drawWithin(rng, SEARCH.every);
  beam.searchLeft = drawWithin(rng, SEARCH.lasts);
  beam.searchCar = pickOtherCar(scene, rng);
  beam.searchX = scene.player.x + drawSign(rng) * drawWithin(rng, SEARCH.asideM);
}

export function aimInMenu(beam: BeamAim, flight: HeliFlight, scene: BeamScene, dt: number, time: number): void {
  const { aimT } = beam;
  const { x } = scene.player;
  timeWatch(beam, flight, scene.player, dt);
  if (beam.watchLeft > 0) {
    aimT.set(x + 0.3 * Math.sin(1.3 * time), 0, HOLD_Z + 0.35 * Math.sin(1.7 * time + 0.6));
    follow(beam, RATE.watch, dt);
    return;
  }
  if (beam.watched && !beam.searchCar && flight.rng() < WATCH.nextCarChance) {
    beam.searchCar = pickOtherCar(scene, flight.rng);
  }
  const { searchCar } = beam;
  if (searchCar && searchCar.z < WATCH.followedToZ && scene.traffic?.cars.includes(searchCar)) {
    aimT.set(searchCar.x, 0, searchCar.z);
    follow(beam, RATE.follow, dt);
    return;
  }
  const passing = flight.menuDirZ;
  if (passing) swing(beam, SWING.passing, x, flight.p.z + SWING_Z.passing * passing, time);
  else swing(beam, SWING.wander, x, SWING_Z.wander, time);
  follow(beam, RATE.wander, dt);
}

function timeWatch(beam: BeamAim, { mode, p, mDirZ, rng }: HeliFlight, player: Quarry, dt: number): void {
  beam.menuT += dt;
  beam.watchLeft -= dt;
  if (beam.watched || mode === 'inbound' || mode === 'peel') return;
  const comesBy = p.z * mDirZ < 0 && Math.hypot(p.x - player.x, p.z) < WATCH.passWithinM;
  beam.watched = mode === 'cruise' ? comesBy : beam.menuT > WATCH.afterCircling;
  if (beam.watched) beam.watchLeft = drawWithin(rng, WATCH.lasts);
}

/** The factor of a lamp with a loose contact: 1 nearly always. */
export function flicker(beam: BeamAim, rng: Random, dt: number): number {
  beam.flickIn -= dt;
  beam.flickLeft -= dt;
  if (beam.flickIn <= 0 && beam.flickLeft <= 0) {
    beam.flickLeft = drawWithin(rng, FLICKER.lasts);
    beam.flickIn = drawWithin(rng, FLICKER.every);
  }
  if (beam.flickLeft <= 0) return 1;
  beam.flickStep -= dt;
  if (beam.flickStep <= 0) {
    beam.flickStep = drawWithin(rng, FLICKER.step);
    beam.flickK = rng() < 0.5 ? FLICKER.dip : 1;
  }
  return beam.flickK;
}
