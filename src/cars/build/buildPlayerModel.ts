/**
 * Turns a look into a car. Every drivable car is built here, in steps short enough to be spread over frames; this
 * module owns only their order.
 */
import { runSync } from '@/base/loading/slicedJobs';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { FITTINGS } from '@/cars/fittings/bodyFittings';
import type { CarLook } from '@/cars/look/carLook';
import { type BuildContext, type BuildStep, openBuild } from './buildContext';
import type { BuildOptions, BuiltCar, CarTier } from './builtCar';
import { carDetail } from './carDetail';
import { buildCarriola } from './carriola/carriolaModel';
import { prefetchDistantParts } from './far/distantParts';
import { buildFarModel, takeDistantCopies } from './far/farModel';
import { livery } from './liveryLoader';
import { planBody } from './plan/bodyPlan';
import { addPanels, bodyPanelSteps } from './steps/bodyPanels';
import { addAura, addLaser } from './steps/carGlamour';
import { addRoadReflection, addTailGlow, neonOf } from './steps/carLights';
import { addWheels } from './steps/carWheels';
import { compactCar, foldTrim, lendPanelsToCache, mergeBody, mergeLamps } from './steps/mergeCar';
import { resolveUniqueLook } from './uniquePartsLoader';

/** What a car is made of. A step may measure against whatever the earlier ones added. */
// biome-ignore format: one step a line
const ASSEMBLY: readonly BuildStep[] = [
  addPanels,
  addWheels,
  ...FITTINGS,
];

/** What makes it cheap to draw. */
// biome-ignore format: one step a line
const OPTIMISATION: readonly BuildStep[] = [
  mergeLamps,
  foldTrim,
  mergeBody,
  compactCar,
  lendPanelsToCache,
];

/** Adds what must stay out of the merged meshes, and hands the car over. */
function finishCar(build: BuildContext): BuiltCar {
  const { spec, root, paintMeshes, headLights, tailLights, wheels, pipes, spacer, borrowed } = build;
  addAura(build);
  return {
    group: root,
    paintMeshes,
    headLights,
    tailLights,
    glow: addTailGlow(build),
    reflection: addRoadReflection(build),
    wheels,
    wheelR: spec.wheelR,
    pipes,
    length: spec.length,
    width: spec.width,
    spacer,
    mirrors: build.mirrors,
    laser: addLaser(build),
    borrowed,
    ...neonOf(build.look.neon),
  };
}

function* runSteps(build: BuildContext, steps: readonly BuildStep[]): Generator<void, void> {
  for (const step of steps) {
    yield;
    yield* step(build) ?? [];
  }
  yield;
}

/** What all looks of a model have in common. It stays in the cache, so that a build after this one is short. */
export function* buildBodySteps(model: string, tier: CarTier): Generator<void, void> {
  if (!isCarriola(model)) yield* bodyPanelSteps(planBody(CAR_SPECS[model], tier));
}

/** For `runSliced`. A step that throws ends the job through its `onError`, and the caller keeps the car it has. */
export function* buildPlayerModelSteps(
  look: CarLook,
  tier: CarTier = carDetail(),
  options: BuildOptions = {},
): Generator<void, BuiltCar> {
  if (isCarriola(look.model)) return buildCarriola(look, tier, options);
  const plan = planBody(CAR_SPECS[look.model], tier, options.density);
  if (options.far) prefetchDistantParts(plan);
  const resolved = resolveUniqueLook(look);
  const build = openBuild(plan, yield* bodyPanelSteps(plan), resolved.look, options, resolved.state);
  let car: BuiltCar | null = null;
  try {
    car = yield* assemble(build);
    return car;
  } finally {
    if (!car) for (const giveBack of build.borrowed) giveBack();
  }
}

function* assemble(build: BuildContext): Generator<void, BuiltCar> {
  const { options } = build;
  yield* runSteps(build, ASSEMBLY);
  const distantCopies = options.far ? takeDistantCopies(build) : null;
  yield* runSteps(build, OPTIMISATION);
  const car = finishCar(build);
  if (distantCopies) car.far = yield* buildFarModel(build, car, distantCopies);
  if (livery.module) yield* livery.module.addLivery(build, car);
  return car;
}

/** Builds the car at once: quick when `hasBody` says so, else a visible stall. */
export function buildPlayerModel(look: CarLook, tier?: CarTier, options?: BuildOptions): BuiltCar {
  return runSync(buildPlayerModelSteps(look, tier, options));
}
