/** Every drivable model by its id. Readers share the records and never write to them. */
import type { CarSpec } from './CarSpec';
import { EXCLUSIVE_CARS } from './exclusiveCars';
import { CARRIOLA_SPEC } from './models/carriola';
import { FALKE_CARS } from './models/falkeCars';
import { HYPERCARS, PASS_S2_CARS } from './models/hyperAndPassCars';
import { IMPORTED_CARS } from './models/importedCars';
import { NATIONAL_CARS } from './models/nationalCars';
import { PACK_CAR_SPECS } from './models/packCars';
import { RAINBOW_CAR_SPECS } from './models/rainbowCars';

const BASE_CARS: readonly CarSpec[] = [
  ...IMPORTED_CARS,
  ...FALKE_CARS,
  ...NATIONAL_CARS,
  ...Object.values(PACK_CAR_SPECS),
];

/** An edition is its base car under another name, in a paint of its own. */
const EDITIONS: readonly CarSpec[] = EXCLUSIVE_CARS.flatMap(({ id, base, suffix, paint }) => {
  const car = BASE_CARS.find((candidate) => candidate.id === base);
  return car ? [{ ...car, id, name: `${car.name} ${suffix}`, fixedPaint: paint, livery: undefined }] : [];
});

/** Has no prototype: ids come from strangers, and "constructor" is no car. */
export const CAR_SPECS: Readonly<Record<string, CarSpec>> = Object.setPrototypeOf(
  Object.fromEntries(
    [...BASE_CARS, ...EDITIONS, ...HYPERCARS, ...Object.values(RAINBOW_CAR_SPECS), ...PASS_S2_CARS, CARRIOLA_SPEC].map(
      (car) => [car.id, car],
    ),
  ),
  null,
);

/** A model that this version does not know goes by its id. */
export const carName = (model: string): string => CAR_SPECS[model]?.name ?? model;
