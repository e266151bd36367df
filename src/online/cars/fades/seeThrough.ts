/** Dresses a remote car in see-through copies of its materials, and gives it its own ones back. */
import { Line, type Material, Mesh, type Object3D, Points } from 'three';
import type { RemoteCar } from '../RemoteCar';
import { fadeMaterial, isFaded, OPAQUE } from './fadedMaterials';

export type Drawable = Mesh | Points | Line;
export type Wear = Pick<Drawable, 'material' | 'renderOrder'>;

const CLOUD_FROM_STEP = 2;
/** See-through things are drawn after solid ones, and glass after both. */
const ORDER = { solid: 1, glass: 2 } as const;

/** What faded objects wore before. */
const ownWear = new WeakMap<Object3D, Wear>();

/** None for stickers that are still being drawn. */
const firstOf = ({ material }: Wear): Material | undefined => (Array.isArray(material) ? material.at(0) : material);

export function forEachDrawable(root: Object3D, visit: (object: Drawable) => void): void {
  root.traverse((object) => {
    const isDrawable = object instanceof Mesh || object instanceof Points || object instanceof Line;
    if (isDrawable && firstOf(object)) visit(object);
  });
}

/** An object that is given a new material while it is faded, such as a repainted one, owns that from then on. */
export function wearOf(object: Drawable): Wear {
  const worn = firstOf(object);
  return (worn && isFaded(worn) && ownWear.get(object)) || object;
}

export function fadedWear(own: Wear, step: number): Wear {
  const now = performance.now() / 1000;
  const material = Array.isArray(own.material)
    ? own.material.map((part) => fadeMaterial(part, step, now))
    : fadeMaterial(own.material, step, now);
  return { material, renderOrder: firstOf(own)?.transparent ? ORDER.glass : ORDER.solid };
}

function dress(object: Drawable, step: number): void {
  const { material, renderOrder } = wearOf(object);
  if (step < OPAQUE) ownWear.set(object, { material, renderOrder });
  else ownWear.delete(object);
  Object.assign(object, step < OPAQUE ? fadedWear({ material, renderOrder }, step) : { material, renderOrder });
}

/** Shows the car at `step` quarters of its opacity. Its lights fade by themselves, and its name tag not at all. */
export function wearStep(car: RemoteCar, step: number, clock: number): void {
  const { fade, group, lights, trail } = car;
  const dressPart = (object: Drawable): void => {
    if (object !== lights.glow && object !== lights.cloud) dress(object, step);
  };
  forEachDrawable(group, dressPart);
  if (trail) forEachDrawable(trail.group, dressPart);
  lights.solidity = lights.flare.material.opacity = step / OPAQUE;
  if (lights.cloud) lights.cloud.visible = step >= CLOUD_FROM_STEP;
  fade.step = step;
  fade.wornAt = clock;
}
