/** The car on the stage's turntable: built for the look that was asked for last, and freed when the next one has come. */
import { Box3, Group, Light, Mesh, Vector3 } from 'three';
import { runSliced } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadLookModules } from '@/cars/build/lookModules';
import type { CarLook } from '@/cars/look/carLook';
import { meshesOf } from '@/render/stage/modelFiles';
import type { Studio3D } from '@/render/stage/Studio3D';
import { compileStudio } from '@/render/stage/stageFrames';
import { StageCarMaterials } from '@/scenery/stages/StageCarMaterials';

/** The turntable's top. */
const FLOOR_Y = 0.15;

export class StageCar {
  readonly holder = new Group();
  /** Milliseconds from the last request to its car. */
  carMs = 0;
  private car: BuiltCar | null = null;
  private carKey = '';
  /** Counts the requests: only the last one is shown. */
  private carSeq = 0;
  private readonly materials: StageCarMaterials;

  constructor(private readonly studio: Studio3D) {
    this.materials = new StageCarMaterials(studio);
    this.materials.environment = studio.scene.environment;
    this.holder.position.y = FLOOR_Y;
    studio.scene.add(this.holder);
  }

  get isShown(): boolean {
    return this.car !== null;
  }

  /** `key` names the look: the same one again changes nothing. */
  async show(look: CarLook, key: string): Promise<void> {
    const { studio } = this;
    if (key === this.carKey || studio.closed) return;
    this.carKey = key;
    const request = ++this.carSeq;
    const isCurrent = () => request === this.carSeq && !studio.closed;
    const askedAt = performance.now();
    const car = await this.build(look, isCurrent).catch(() => null);
    if (!car) {
      // It may be asked for again.
      if (isCurrent()) this.carKey = '';
      return;
    }
    if (isCurrent()) {
      const wrapper = this.place(car);
      await compileStudio(studio).catch(() => {});
      wrapper.visible = true;
    }
    if (!isCurrent()) {
      this.release(car);
      return;
    }
    this.release(this.car);
    this.car = car;
    this.carMs = performance.now() - askedAt;
    studio.markDirty();
  }

  /** Also drops a build that is still under way. */
  dispose(): void {
    this.carSeq++;
    this.release(this.car);
    this.car = null;
  }

  private async build(look: CarLook, isCurrent: () => boolean): Promise<BuiltCar | null> {
    const tier = this.studio.opts.quality === 'high' ? 'mid' : 'low';
    await Promise.all([preloadBody(look.model, tier, tier, isCurrent), loadLookModules(look)]);
    if (!isCurrent()) return null;
    return new Promise((done, onError) =>
      runSliced(buildPlayerModelSteps(look, tier), done, { priority: true, onError }),
    );
  }

  /** Hidden, and alone: until it has been compiled the turntable is empty. */
  private place(car: BuiltCar): Group {
    const { group, reflection, laser } = car;
    reflection.removeFromParent();
    const lights: Light[] = [];
    group.traverse((node) => {
      if (node instanceof Light) lights.push(node);
      else if (node instanceof Mesh) node.material = this.materials.litHere(node.material);
    });
    for (const light of lights) light.removeFromParent();
    group.position.set(0, 0, 0);
    group.rotation.set(0, 0, 0);
    const wrapper = new Group().add(group);
    wrapper.rotation.y = -Math.PI / 2;

    // A beam of light is no part of the car's size.
    const laserParent = laser?.parent;
    laser?.removeFromParent();
    const bounds = new Box3().setFromObject(wrapper);
    const middle = bounds.getCenter(new Vector3());
    wrapper.position.set(-middle.x, -bounds.min.y, -middle.z);
    if (laser) laserParent?.add(laser);

    wrapper.visible = false;
    this.holder.clear();
    this.holder.add(wrapper);
    return wrapper;
  }

  private release(car: BuiltCar | null): void {
    if (!car) return;
    const shapes = meshesOf(car.group).map(({ geometry }) => geometry);
    car.group.parent?.removeFromParent();
    disposeCarModel(car);
    // What other cars share stays theirs, but not on this stage's own GPU context.
    this.studio.refs.forget(shapes);
  }
}
