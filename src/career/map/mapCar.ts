/** The player's car on the map. It stands at the current fase, and drives there when that has changed. */
import { Vector3 } from 'three';
import { runSliced } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { setModelFar } from '@/cars/build/carLod';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadLookModules } from '@/cars/build/lookModules';
import type { CarLook } from '@/cars/look/carLook';
import type { CarreiraMap3d } from './CarreiraMap3d';
import { at } from './roadCurve';

const TIER = 'low';
/** Larger than life, and on top of its marker. */
const CAR = { scale: 1.15, y: 0.55, aheadIndex: 0.05 } as const;

/** The last car that a map showed. The next map most likely shows the same one. */
const cache: { key: string; car: BuiltCar | null } = { key: '', car: null };

const ahead = new Vector3();

/** Quadratic, in and out. */
function ease(t: number): number {
  return t < 0.5 ? 2 * t * t : 1 - (2 - 2 * t) ** 2 / 2;
}

async function buildCar(look: CarLook): Promise<BuiltCar> {
  await Promise.all([preloadBody(look.model, TIER), loadLookModules(look)]);
  return new Promise((done, onError) => {
    runSliced(buildPlayerModelSteps(look, TIER, { far: true }), done, { priority: true, onError });
  });
}

async function carOf(look: CarLook): Promise<BuiltCar> {
  const key = JSON.stringify(look);
  if (cache.car && cache.key === key) return cache.car;
  const car = await buildCar(look);
  if (cache.car) {
    cache.car.group.removeFromParent();
    disposeCarModel(cache.car);
  }
  cache.key = key;
  cache.car = car;
  return car;
}

/** Puts the player's car on the map as soon as it is built. A map without one is still a map. */
export async function loadCar(map: CarreiraMap3d): Promise<void> {
  const car = await carOf(map.o.look).catch(() => null);
  if (!car || !map.ready) return;
  setModelFar(car, true);
  car.group.scale.setScalar(CAR.scale);
  await map.o.prepare(car.group).catch(() => {});
  if (!map.ready || cache.car !== car) return;
  map.car = car;
  map.carGroup.add(car.group);
  placeCar(map);
  map.dirty = true;
}

/** The fase index at which the car is now. */
export function carIndex({ drive, carAt }: CarreiraMap3d): number {
  return drive ? drive.from + (drive.to - drive.from) * ease(drive.t) : carAt;
}

export function placeCar(map: CarreiraMap3d): void {
  const { carGroup, maxFocus } = map;
  const index = carIndex(map);
  at(map, index, carGroup.position);
  at(map, Math.min(maxFocus, index + CAR.aheadIndex), ahead).sub(carGroup.position);
  // Its front is toward negative z.
  carGroup.rotation.y = Math.atan2(ahead.x, ahead.z) + Math.PI;
  carGroup.position.y = CAR.y;
}
