/** Shows a distant car at one of three levels of detail. All are built already: a switch only toggles visibility. */
import { MathUtils, type Object3D, type PerspectiveCamera, Vector3 } from 'three';
import { wheelSetOf } from '@/cars/wheels/WheelSet';
import type { BuiltCar, DetailLevel, FarModel } from './builtCar';

/** Widths on screen: a level takes over below `OUT`, and hands back from `IN`. */
export const MID_PX_OUT = 60;
export const MID_PX_IN = 70;
const FAR_PX_OUT = 36;
const FAR_PX_IN = 44;
const CENTRE_HEIGHT_M = 0.6;

const centre = new Vector3();

/** The share of the picture's height that one metre takes up at a car that stands at `position`. */
export function screenScaleAt(camera: PerspectiveCamera, position: Vector3, nearestM: number): number {
  centre.copy(position).y += CENTRE_HEIGHT_M;
  const distanceM = Math.max(nearestM, camera.position.distanceTo(centre));
  return camera.zoom / (2 * distanceM * Math.tan((camera.fov * MathUtils.DEG2RAD) / 2));
}

function hide({ hidden }: FarModel, node: Object3D | null | undefined): void {
  if (!node?.visible) return;
  node.visible = false;
  hidden.push(node);
}

/** Lamps are the same at every level, so that their owner need not know which one shows. */
function isLight({ headLights, tailLights, glow }: BuiltCar, node: Object3D): boolean {
  return node === glow || node === headLights[0] || node === tailLights[0];
}

/** 0 is the full car, 1 the mid model where there is one, 2 the far hull. False for a car built without them. */
export function setModelTier(car: BuiltCar, wanted: DetailLevel): boolean {
  const { far } = car;
  if (!far) return false;
  const tier = wanted === 1 && !far.mid ? 0 : wanted;
  if (tier === far.tier) return true;

  for (const node of far.hidden) node.visible = true;
  far.hidden.length = 0;
  far.tier = tier;
  far.on = far.hull.visible = far.wheels.visible = tier === 2;
  if (far.mid) far.mid.visible = tier === 1;
  if (tier === 0) return true;

  const stickers = car.decals?.holder;
  for (const node of far.body.children)
    if (node !== far.hull && node !== far.mid && node !== stickers && !isLight(car, node)) hide(far, node);
  if (tier === 1) return true;
  hide(far, stickers);
  for (const wheel of car.wheels) hide(far, wheel);
  hide(far, wheelSetOf(car.wheels));
  hide(far, far.calipers);
  hide(far, car.laser);
  return true;
}

export function setModelFar(car: BuiltCar, on: boolean): boolean {
  return setModelTier(car, on ? 2 : 0);
}

/** Picks the level for the car's width on screen. A car that hovers at a threshold does not flicker. */
export function setModelLod(car: BuiltCar, pixels: number): boolean {
  const shown = car.far?.tier ?? 0;
  if (pixels < (shown === 2 ? FAR_PX_IN : FAR_PX_OUT)) return setModelTier(car, 2);
  return setModelTier(car, pixels < (shown > 0 ? MID_PX_IN : MID_PX_OUT) ? 1 : 0);
}

/** Runs `work` at each level that the car has, for compiling their shaders. Stops when it answers false. */
export async function atEveryLevel(car: BuiltCar, work: () => Promise<unknown>): Promise<boolean> {
  const levels: DetailLevel[] = car.far ? (car.far.mid ? [0, 2, 1] : [0, 2]) : [0];
  try {
    for (const level of levels) {
      setModelTier(car, level);
      if ((await work()) === false) return false;
    }
    return true;
  } finally {
    setModelTier(car, 0);
  }
}
