/**
 * The car of a party's member in its place. A quick model stands in while the real one is built in small steps, and
 * neither is shown before the graphics card knows it.
 */
import { Group, type Object3D } from 'three';
import { runSliced, type SlicedJob } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { otherCarDensity, otherCarLod } from '@/cars/build/carDetail';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadLookModules } from '@/cars/build/lookModules';
import { buildStandInModel } from '@/cars/build/standInModel';
import type { CarLook } from '@/cars/look/carLook';
import { headOffMat, tailOffMat } from '@/cars/paint/lampMaterials';
import type { CarPose } from './ArrivalPuffs';

/** Most cars are built in less, and then the quick model is never seen. */
const STAND_IN_AFTER_MS = 1500;
const SLICE_MS = 12;

export interface ParkedCarHost {
  /** Compiles what is not in the picture yet. */
  prepare(car: Object3D): Promise<void>;
  /** Another model has come. */
  onModel(): void;
}

export class ParkedCar {
  /** Stands in the row; the models come and go in it. */
  readonly place = new Group();
  /** The real model, and not the quick one. */
  isReal = false;
  private model: BuiltCar;
  private isGone = false;
  private job: SlicedJob | null = null;
  private readonly standInTimer: ReturnType<typeof setTimeout>;

  constructor(
    /** Whose car it is, and how it looks. */
    readonly key: string,
    look: CarLook,
    private readonly host: ParkedCarHost,
  ) {
    this.place.name = 'squad-car';
    this.model = park(buildStandInModel(look));
    this.model.group.visible = false;
    this.place.add(this.model.group);
    this.standInTimer = setTimeout(() => void this.showStandIn(this.model), STAND_IN_AFTER_MS);
    void this.build(look);
  }

  get width(): number {
    return this.model.width;
  }

  get length(): number {
    return this.model.length;
  }

  stand({ x, z, yaw, visible }: Readonly<CarPose>): void {
    this.place.position.set(x, 0, z);
    this.place.rotation.y = Math.PI + yaw;
    this.place.visible = visible;
  }

  dispose(): void {
    this.isGone = true;
    clearTimeout(this.standInTimer);
    this.job?.cancel();
    this.place.removeFromParent();
    disposeCarModel(this.model);
  }

  private async showStandIn(standIn: BuiltCar): Promise<void> {
    await this.host.prepare(standIn.group);
    if (this.model === standIn) standIn.group.visible = true;
  }

  private async build(look: CarLook): Promise<void> {
    const density = otherCarDensity(look.model);
    // A body that cannot be had from the cache is made.
    const body = preloadBody(look.model, otherCarLod(), density, () => !this.isGone);
    await Promise.allSettled([body, loadLookModules(look)]);
    if (this.isGone) return;
    const steps = buildPlayerModelSteps(look, otherCarLod(), { density });
    this.job = runSliced(steps, (model) => void this.wear(model), { priority: true, slice: SLICE_MS });
  }

  private async wear(model: BuiltCar): Promise<void> {
    await this.host.prepare(park(model).group);
    if (this.isGone) {
      disposeCarModel(model);
      return;
    }
    clearTimeout(this.standInTimer);
    const standIn = this.model;
    this.model = model;
    this.isReal = true;
    this.place.add(model.group);
    standIn.group.removeFromParent();
    disposeCarModel(standIn);
    this.host.onModel();
  }
}

/** A parked car has its lamps off. */
function park(model: BuiltCar): BuiltCar {
  for (const lamp of model.headLights) lamp.material = headOffMat;
  for (const lamp of model.tailLights) lamp.material = tailOffMat;
  model.glow.visible = model.reflection.visible = false;
  return model;
}
