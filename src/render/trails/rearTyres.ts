/** Where a car's rear tyres meet the road: what trails and skid marks both start from. */
import type { Group, Vector3 } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';

type Wheeled = Pick<BuiltCar, 'wheels' | 'wheelR'>;

/** The mark starts this share of the wheel's radius behind its hub. */
const CONTACT_BEHIND = 0.3;

const rearOf = new WeakMap<Wheeled, readonly Group[]>();

function rearWheels(car: Wheeled): readonly Group[] {
  let rear = rearOf.get(car);
  if (!rear) {
    rear = [...car.wheels].sort((a, b) => b.position.z - a.position.z).slice(0, 2);
    rearOf.set(car, rear);
  }
  return rear;
}

/** Writes the world point of rear tyre 0 or 1. Each keeps its number while the car spins. */
export function rearTyrePoint(car: Wheeled, tyre: number, target: Vector3): Vector3 {
  rearWheels(car)[tyre].getWorldPosition(target).z += CONTACT_BEHIND * car.wheelR;
  return target;
}
