// A car at its simplest: the copy with which the weakest phones race.
import { runSync } from '@/base/loading/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { liteSimplify, liteSwapMerge } from '@/cars/lite/liteMaterials';
import type { CarLook } from '@/cars/look/carLook';

export function liteCar(look: CarLook): BuiltCar {
  const car = buildPlayerModel(look, 'low', { density: 'micro' });
  runSync(liteSwapMerge(car));
  runSync(liteSimplify(car));
  return car;
}
