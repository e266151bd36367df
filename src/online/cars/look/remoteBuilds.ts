/**
 * Builds the full cars behind the quick ones, a little at a time and the nearest first, since a whole room may arrive
 * at once. A car changes only when its new model is whole and compiled.
 */
import { Group, type Object3D } from 'three';
import { runSliced, type Steps } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { otherCarDensity, otherCarLod } from '@/cars/build/carDetail';
import { atEveryLevel } from '@/cars/build/carLod';
import { carriolaOwner, setCarriolaOwner } from '@/cars/build/carriola/KartDriver';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { livery } from '@/cars/build/liveryLoader';
import { loadLookModules } from '@/cars/build/lookModules';
import { liteKeepSet, liteSimplify, liteSwapMerge } from '@/cars/lite/liteMaterials';
import type { CarLook } from '@/cars/look/carLook';
import { registerLiteShadeTree } from '@/cars/traffic/fogThinning';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import { neededGapcam } from '@/cockpit/gapcam/gapcamLoader';
import { compileFaded } from '@/online/cars/fades/warmFades';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import type { RemoteCars } from '@/online/cars/RemoteCars';
import type { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { wearLamps } from './remoteLights';
import { makeExhaust } from './remoteWake';

/** On the low tier a far car keeps its quick model, which is all that one would see of it. */
const BUILT_WITHIN_M = 60;
const TRIES = 2;

interface BuildJob {
  readonly car: RemoteCar;
  /** In the cheap form, for a full room. */
  readonly lite: boolean;
  steps: Steps<BuiltCar> | null;
  triesLeft: number;
}

export class BuildQueue {
  readonly jobs: BuildJob[] = [];
  /** A build is being worked on. */
  busy = false;
}

/** The job joins the queue once its body is there, or will not come. */
export async function queueBuild({ builds, cars }: RemoteCars, car: RemoteCar, lite: boolean): Promise<void> {
  const { look } = car;
  const isHere = () => cars.includes(car);
  const body = preloadBody(look.model, otherCarLod(), otherCarDensity(look.model), isHere);
  await Promise.all([body, loadLookModules(look)]);
  if (isHere()) builds.jobs.push({ car, lite, steps: null, triesLeft: TRIES });
}

export function dropBuild({ builds: { jobs } }: RemoteCars, car: RemoteCar): void {
  const index = jobs.findIndex((job) => job.car === car);
  if (index >= 0) jobs.splice(index, 1)[0].steps?.return?.();
}

/** Called every frame. */
export function workOnBuilds(remotes: RemoteCars): void {
  const { builds } = remotes;
  if (builds.busy || !nearestJob(remotes)) return;
  builds.busy = true;
  runSliced(buildNearestFirst(remotes), undefined, { soon: true });
}

function isWanted({ watchId }: RemoteCars, { id, group, listed }: RemoteCar): boolean {
  if (id === watchId) return true;
  return (group.visible || listed) && (!trafficTierLow() || Math.abs(group.position.z) < BUILT_WITHIN_M);
}

function nearestJob(remotes: RemoteCars): BuildJob | null {
  const { builds, lastMyD } = remotes;
  let nearest: BuildJob | null = null;
  let leastM = Infinity;
  for (let i = 0; i < builds.jobs.length; i++) {
    const job = builds.jobs[i];
    const distanceM = Math.abs(job.car.showD - lastMyD);
    if (distanceM >= leastM || !isWanted(remotes, job.car)) continue;
    nearest = job;
    leastM = distanceM;
  }
  return nearest;
}

/** A car that has been begun is finished first: two that drive side by side would take turns, and both come late. */
function* buildNearestFirst(remotes: RemoteCars): Generator<void, void> {
  const { builds } = remotes;
  try {
    for (let job = nearestJob(remotes); job; job = nearestJob(remotes)) {
      while (builds.jobs.includes(job) && isWanted(remotes, job.car)) {
        advance(remotes, job);
        yield;
      }
    }
  } finally {
    builds.busy = false;
  }
}

function advance(remotes: RemoteCars, job: BuildJob): void {
  const { car, lite } = job;
  try {
    job.steps ??= remoteBuildSteps(car.look, lite);
    const step = job.steps.next();
    if (!step.done) return;
    dropBuild(remotes, car);
    void wearWhenCompiled(remotes, car, step.value, lite);
  } catch (error) {
    console.warn('[outros pilotos] montagem do carro falhou', car.look.model, error);
    job.steps = null;
    if (--job.triesLeft > 0) return;
    dropBuild(remotes, car);
    car.pending = false;
  }
}

export function* remoteBuildSteps(look: CarLook, lite: boolean): Generator<void, BuiltCar> {
  const options = { far: true, density: otherCarDensity(look.model) };
  const car = yield* buildPlayerModelSteps(look, otherCarLod(), options);
  if (lite) {
    yield* liteSwapMerge(car);
    if (trafficTierLow()) yield* liteSimplify(car);
    const lamps: ReadonlySet<Object3D> = liteKeepSet(car);
    registerLiteShadeTree(car.group, (object) => lamps.has(object));
  }
  if (look.ts) livery.module?.ensureTowStrap(car, look.ts, trafficTierLow());
  const poles = look.gc ? neededGapcam() : null;
  if (poles && look.gc) {
    yield* poles.measureForGapcam(car);
    poles.fitGapcam(car, look.gc, look.gt ?? null);
  }
  return car;
}

async function wearWhenCompiled(remotes: RemoteCars, car: RemoteCar, model: BuiltCar, lite: boolean): Promise<void> {
  const exhaust = makeExhaust(car.look, model);
  const parts = new Group().add(model.group, exhaust.group);
  await atEveryLevel(model, () => remotes.prepare(parts, lite));
  // It may be in the player's way already.
  const mayFade = remotes.fades.active;
  if (mayFade) await compileFaded(remotes, [parts], lite);
  if (remotes.cars.includes(car)) {
    wearModel(car, model, exhaust);
    car.lite = lite;
    if (mayFade) car.fade.warmFor = model;
  } else {
    disposeCarModel(model);
    exhaust.dispose();
  }
}

/** The quick model stays, for when the car is far away. */
function wearModel(car: RemoteCar, model: BuiltCar, exhaust: ExhaustFx): void {
  car.exhaust.group.removeFromParent();
  car.exhaust.dispose();
  car.exhaust = exhaust;
  car.standIn = car.model;
  car.standIn.group.visible = false;
  car.model = model;
  car.pending = false;
  car.fade.wornAt = Number.NEGATIVE_INFINITY;
  wearLamps(car.lights, model);
  setCarriolaOwner(model, carriolaOwner(car.standIn));
  car.group.add(model.group, exhaust.group);
}
