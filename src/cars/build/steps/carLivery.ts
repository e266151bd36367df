/** The door to what is laid on a finished car: stripes, stickers and the tow strap. Only `liveryLoader` opens it. */
import { Group } from 'three';
import { once } from '@/base/loading/once';
import type { BuildContext } from '@/cars/build/buildContext';
import type { BuiltCar } from '@/cars/build/builtCar';
import { decalSurfaceOf, stripeSurfaceOf } from '@/cars/decals/paintSurfaces';
import { createDecals } from '@/cars/decals/projectedDecals';
import { hasDecalKit } from '@/cars/look/decals';
import { hasStripes } from '@/cars/look/stripes';
import { createFaixas, faixasWarmGroup } from '@/cars/stripes/faixas';
import { towWarmMesh } from '@/cars/towStrap/towMaterial';

export { updateDecals } from '@/cars/decals/projectedDecals';
export { updateFaixas } from '@/cars/stripes/faixas';
export {
  animateTowStrap,
  ensureTowStrap,
  hasTowStrap,
  shareTowFit,
  showTowStrap,
  towBuildCount,
} from '@/cars/towStrap/towStrap';

/** A car whose stripes fail goes without them. The stickers come last: their build goes on after the car's. */
export function* addLivery(build: BuildContext, car: BuiltCar): Generator<void, void> {
  const { body, look } = build;
  try {
    if (hasStripes(look)) {
      const surface = stripeSurfaceOf(build);
      yield* surface.warm();
      car.faixas = createFaixas(body, look, surface);
    }
  } catch (error) {
    console.warn('[faixas]', error);
  }
  if (hasDecalKit(look)) car.decals = createDecals(body, look, decalSurfaceOf(build));
}

/** Never disposed: they keep the programs alive from one car to the next. */
export const liverySamples = once(() => new Group().add(faixasWarmGroup(), towWarmMesh()));
