/** Where a car goes when it leaves the road: its record and its model wait for the next car of their kind. */
import { getOrMake } from '@/base/collections/getOrMake';
import { endLaneChange } from './looks/trafficLooks';
import type { TrafficKind, TrafficVehicle } from './looks/trafficTypes';
import type { TrafficManager } from './TrafficManager';

/** The free records of a kind and van variant. */
export function poolOf(traffic: TrafficManager, kind: TrafficKind, variant: number): TrafficVehicle[] {
  const key = variant > 0 ? `${kind}:${variant}` : kind;
  return getOrMake(traffic.pool, key, () => []);
}

export function putInPool(traffic: TrafficManager, car: TrafficVehicle): void {
  traffic.group.remove(car.build.group);
  poolOf(traffic, car.kind, car.build.variant).push(car);
}

/** Does nothing for a car that has left already, so that no record enters the pool twice. */
export function removeCar(traffic: TrafficManager, car: TrafficVehicle): void {
  const index = traffic.cars.indexOf(car);
  if (index < 0) return;
  traffic.cars.splice(index, 1);
  traffic.frontToBack.splice(traffic.frontToBack.indexOf(car), 1);
  if (car.sched) traffic.sync.cars.delete(car.sched.id);
  car.sched = null;
  car.controlled = false;
  endLaneChange(car);
  putInPool(traffic, car);
}
