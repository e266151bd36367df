/** A lighter copy of the player's car, worn while the car is too small on screen for its detail to be seen. */
import type { Group, Material, Object3D, PerspectiveCamera } from 'three';
import { runSliced, type SlicedJob } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar, CarTier } from '@/cars/build/builtCar';
import { carDetail, raceSpec } from '@/cars/build/carDetail';
import { screenScaleAt } from '@/cars/build/carLod';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { liteKeepSet, liteMat, liteMeshes, liteSimplify, liteSwapMerge } from '@/cars/lite/liteMaterials';
import type { CarLook } from '@/cars/look/carLook';
import { headOffMat, tailOffMat } from '@/cars/paint/lampMaterials';
import { registerLiteShade, registerLiteShadeTree } from '@/cars/traffic/fogThinning';
import type { PlayerCar } from '../PlayerCar';
import { wearModel } from './wornModel';

/** Widths on screen: the copy takes over below `on`, and the full car returns from `off`. */
const SWITCH_PX = { race: { on: 400, off: 440 }, micro: { on: 700, off: 760 } } as const;
const MICRO_MEASURES_EVERY = 8;
const NEAREST_M = 0.3;

export class RaceCopy {
  /** The game's mode for the weakest devices. */
  micro = false;
  /** Height of the picture in page pixels, set by the game at every resize. */
  viewportHeight = Infinity;
  /** Answers true while a copy's shaders are not compiled; it is not worn until they are. */
  raceHold: ((group: Group) => boolean) | null = null;

  race: BuiltCar | null = null;
  /** The full model, while the copy is on screen. */
  fullCar: BuiltCar | null = null;
  /** The copy's build. It stays set when it has ended, so that one that failed is not tried on every frame. */
  build: { job: SlicedJob | null } | null = null;
  /** What the copy is made for; `raceSpec` is null when this car needs none. */
  raceMicro = false;
  raceDetail: CarTier | null = null;
  raceSpec: { lod: CarTier; density: CarTier } | null = null;
  widthPx = Infinity;
  microTick = 0;
}

function isMicroCar(car: PlayerCar): boolean {
  return car.raceCopy.micro || carDetail() === 'low';
}

export function isMicroShown({ raceCopy }: PlayerCar): boolean {
  return raceCopy.raceMicro && raceCopy.fullCar !== null;
}

/** A copy that is built but not in the scene, for compiling its shaders. */
export function raceSpare({ raceCopy }: PlayerCar): Group | null {
  return raceCopy.fullCar ? null : (raceCopy.race?.group ?? null);
}

/** Names what `liteSample` would answer, without the work; null when the car needs no micro copy or is changing. */
export function liteSampleKey(car: PlayerCar): string | null {
  const { building, want, shown } = car.slot;
  return isMicroCar(car) && !building && !want ? (shown?.key ?? null) : null;
}

/** The materials that the car will wear with its micro copy, known before that is built. */
export function liteSample({ root, model }: PlayerCar): Set<Material> {
  const changing: ReadonlySet<Object3D> = new Set(model ? liteMeshes(model) : []);
  return new Set(
    meshesUnder(root).flatMap((mesh) => {
      if (Array.isArray(mesh.material)) return [];
      return changing.has(mesh) ? liteMat(mesh.material) : mesh.material;
    }),
  );
}

/** Once per frame: `active` on the road, `prebuild` in the menu, where there is time to build the copy ahead. */
export function syncDetail(car: PlayerCar, camera: PerspectiveCamera, active: boolean, prebuild = false): void {
  const { raceCopy: copy, slot } = car;
  if (!slot.shown) return;
  chooseSpec(car, slot.shown.look);
  if (!copy.raceSpec) return;

  const settled = !slot.building && !slot.want;
  const wanted = active && settled && isSmallOnScreen(car, camera);
  if (!copy.race) {
    if (!copy.build && (wanted || (prebuild && settled))) void buildRace(car, slot.shown.look, copy.raceSpec, !active);
  } else if (!wanted) {
    useFull(car);
  } else if (!copy.fullCar && !copy.raceHold?.(copy.race.group)) {
    copy.fullCar = car.model;
    changeInto(car, copy.race);
  }
}

function chooseSpec(car: PlayerCar, look: CarLook): void {
  const copy = car.raceCopy;
  const micro = isMicroCar(car);
  if (copy.raceMicro === micro && copy.raceDetail === carDetail()) return;
  dropRace(car);
  copy.raceMicro = micro;
  copy.raceDetail = carDetail();
  copy.raceSpec = micro ? { lod: carDetail(), density: 'micro' } : raceSpec(look.model);
}

function isSmallOnScreen(car: PlayerCar, camera: PerspectiveCamera): boolean {
  const copy = car.raceCopy;
  if (!copy.raceMicro || copy.microTick++ % MICRO_MEASURES_EVERY === 0) {
    const widthM = car.model?.width ?? car.width;
    copy.widthPx = widthM * copy.viewportHeight * screenScaleAt(camera, car.root.position, NEAREST_M);
  }
  const limits = copy.raceMicro ? SWITCH_PX.micro : SWITCH_PX.race;
  return copy.widthPx < (copy.fullCar ? limits.off : limits.on);
}

/** The micro copy is drawn like the traffic: in its cheap materials, and through its thinner fog. */
function* lightened(car: PlayerCar, steps: Generator<void, BuiltCar>): Generator<void, BuiltCar> {
  const model = yield* steps;
  yield* liteSwapMerge(model);
  yield* liteSimplify(model);
  const lamps: ReadonlySet<Object3D> = liteKeepSet(model);
  registerLiteShadeTree(model.group, (object) => lamps.has(object));
  for (const lamp of [headOffMat, tailOffMat, car.lights.headLampMat]) registerLiteShade(lamp, true);
  return model;
}

async function buildRace(
  car: PlayerCar,
  look: CarLook,
  spec: { lod: CarTier; density: CarTier },
  priority: boolean,
): Promise<void> {
  const copy = car.raceCopy;
  const build: RaceCopy['build'] = { job: null };
  copy.build = build;
  await preloadBody(look.model, spec.lod, spec.density, () => copy.build === build);
  if (copy.build !== build) return;
  const keep = (model: BuiltCar) => {
    copy.race = model;
    // Without a hold nobody else compiles it.
    if (!copy.raceHold) void car.slot.prepare?.(model.group);
  };
  const steps = buildPlayerModelSteps(look, spec.lod, { density: spec.density });
  build.job = runSliced(copy.raceMicro ? lightened(car, steps) : steps, keep, {
    priority,
    onError: (error) => console.error(`Não deu para montar a cópia leve de ${look.model}`, error),
  });
}

function changeInto(car: PlayerCar, model: BuiltCar): void {
  for (const [index, wheel] of (car.model?.wheels ?? []).entries()) model.wheels[index]?.rotation.copy(wheel.rotation);
  wearModel(car, model);
}

function useFull(car: PlayerCar): void {
  const { fullCar } = car.raceCopy;
  car.raceCopy.fullCar = null;
  if (fullCar) changeInto(car, fullCar);
}

/** Goes back to the full model and forgets the copy, built or building. */
export function dropRace(car: PlayerCar): void {
  const copy = car.raceCopy;
  copy.build?.job?.cancel();
  useFull(car);
  if (copy.race) disposeCarModel(copy.race);
  copy.race = copy.build = copy.raceDetail = null;
  copy.microTick = 0;
}
