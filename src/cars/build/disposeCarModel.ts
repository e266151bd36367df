/** Gives back what one car holds on the GPU, and nothing that another car may still draw. */
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { objectMarks } from '@/render/marks';
import type { BuiltCar } from './builtCar';

/** What is counted only loses a user. Of the materials, all but the glow's and the reflection's are shared. */
export function disposeCarModel({ borrowed, glow, group, reflection }: BuiltCar): void {
  for (const mesh of meshesUnder(group)) {
    if (objectMarks(mesh).sharedGeo) continue;
    mesh.geometry.dispose();
    if (mesh === glow || mesh === reflection) for (const material of [mesh.material].flat()) material.dispose();
  }
  for (const giveBack of borrowed?.splice(0) ?? []) giveBack();
}
