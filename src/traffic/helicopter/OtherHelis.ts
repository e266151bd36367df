/**
 * The helicopters over other players' cars. Each flies around its own car as if that were the player's, and is shown
 * where that car is.
 */
import type { Object3D } from 'three';
import { HeliAirspace } from './HeliAirspace';
import { spawnFlight } from './HeliFlight';
import { type HeliScene, HeliUnit, hideUnit, isUnitGone, sendUnitAway, showUnit, updateUnit } from './HeliUnit';

/** A car that somebody else drives; the same record for as long as it is in the match. */
export interface HuntedCar {
  readonly x: number;
  /** Along the road from the player's, negative ahead. */
  readonly z: number;
  readonly speed: number;
}

/** One more than there are hunted cars, since another may still be flying away. */
const MOST = 3;
/** Wider than that over the player's own car, since it is seen from further away. */
const BEAM_HALF_ANGLE = 0.06;

class OtherHeli {
  /** None while it is spare. */
  car: HuntedCar | null = null;
  /** The road as it is around that car, which the pilot takes for the player's. */
  readonly road;
  readonly scene;
  readonly unit: HeliUnit;

  constructor({ route, rig }: OtherHelis['world'], lite: boolean) {
    this.road = { route, worldDistance: 0 };
    this.scene = { player: { x: 0, speed: 0 }, traffic: null, rig };
    this.unit = new HeliUnit(new HeliAirspace(this.road), lite, BEAM_HALF_ANGLE);
    this.unit.flight.simple = true;
  }
}

export class OtherHelis {
  readonly helis: OtherHeli[] = [];
  /** The one nearest to the camera. */
  nearest: HeliUnit | null = null;

  constructor(
    readonly stage: Object3D,
    readonly world: HeliAirspace['road'] & HeliScene,
  ) {}
}

/** `cars` are hunted now. Without a match there are none at all, and no helicopter lingers. */
export function updateOthers(
  others: OtherHelis,
  dt: number,
  time: number,
  cars: readonly HuntedCar[] | null,
  tunnel: number,
  lite: boolean,
): void {
  const { helis } = others;
  others.nearest = null;
  for (let i = 0; cars && i < cars.length; i++) {
    if (!helis.some(({ car }) => car === cars[i])) launch(others, cars[i], lite);
  }
  for (let i = 0; i < helis.length; i++) {
    const heli = helis[i];
    if (!heli.car) continue;
    if (cars && !cars.includes(heli.car)) sendUnitAway(heli.unit);
    fly(others, heli, heli.car, dt, time, tunnel);
    if (!cars || isUnitGone(heli.unit)) land(heli);
    else if (heli.unit.dist < (others.nearest?.dist ?? Infinity)) others.nearest = heli.unit;
  }
}

function launch({ helis, stage, world }: OtherHelis, car: HuntedCar, lite: boolean): void {
  let heli = helis.find((other) => !other.car);
  if (!heli) {
    if (helis.length === MOST) return;
    heli = new OtherHeli(world, lite);
    helis.push(heli);
    stage.add(heli.unit.model.root, heli.unit.light.group);
  }
  heli.car = car;
  spawnFlight(heli.unit.flight, car, false);
  showUnit(heli.unit);
}

function land(heli: OtherHeli): void {
  heli.car = null;
  hideUnit(heli.unit);
}

function fly({ world }: OtherHelis, heli: OtherHeli, car: HuntedCar, dt: number, time: number, tunnel: number): void {
  const { road, scene, unit } = heli;
  road.route = world.route;
  road.worldDistance = world.worldDistance - car.z;
  scene.player.x = car.x;
  scene.player.speed = car.speed;
  unit.carZ = car.z;
  updateUnit(unit, dt, time, scene, tunnel);
}
