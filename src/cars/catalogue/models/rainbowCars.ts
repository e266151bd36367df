/** The twenty cars of the RAINBOW season, in the order in which they go on sale. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { type CompactCarDef, expandRainbowCar } from '@/cars/catalogue/compactCars';
import { RAINBOW_IDS } from '@/cars/catalogue/modelIds';
import { GERMAN_CARS } from './rainbow/germanCars';
import { HEAVY_CARS } from './rainbow/heavyCars';
import { JAPANESE_CARS } from './rainbow/japaneseCars';

const RAINBOW_CAR_DEFS: readonly CompactCarDef[] = [...GERMAN_CARS, ...JAPANESE_CARS, ...HEAVY_CARS].sort(
  (a, b) => RAINBOW_IDS.indexOf(a.id) - RAINBOW_IDS.indexOf(b.id),
);

export const RAINBOW_CAR_SPECS: Readonly<Record<string, CarSpec>> = Object.fromEntries(
  RAINBOW_CAR_DEFS.map((def) => [def.id, expandRainbowCar(def)]),
);
