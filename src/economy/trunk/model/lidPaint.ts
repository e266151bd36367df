/** What the trunk's lid and its cargo case share: the paint, and boxes given by their bounds. */
import { BoxGeometry, type BufferGeometry, type Material, type MeshStandardMaterial } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { hasOwnHook } from '@/render/batch/materialSignature';

export type PaintedCar = Pick<BuiltCar, 'paintMeshes'>;

export function bodyPaint({ paintMeshes }: PaintedCar): Material {
  return [paintMeshes.at(0)?.material ?? CAR_MATS.trimGloss].flat()[0];
}

/**
 * A copy that the opened body's clipping planes don't reach, or a shut lid would show a hole. It follows the paint,
 * whose colour may change all the time. The caller disposes it.
 */
export function lidPaint(car: PaintedCar): Material {
  const paint = bodyPaint(car) as MeshStandardMaterial;
  const copy = paint.clone();
  copy.color = paint.color;
  copy.emissive = paint.emissive;
  if (hasOwnHook(paint)) {
    copy.onBeforeCompile = paint.onBeforeCompile;
    copy.customProgramCacheKey = paint.customProgramCacheKey;
  }
  return Object.assign(copy, { clippingPlanes: null, clipIntersection: false, vertexColors: false });
}

export function boxBetween(x0: number, x1: number, y0: number, y1: number, z0: number, z1: number): BufferGeometry {
  return new BoxGeometry(x1 - x0, y1 - y0, z1 - z0).translate((x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2);
}
