/** Hides the chunks behind the car that the camera cannot see. Those ahead are bent by the shader and always drawn. */
import { Box3, type Camera, Frustum, Matrix4, Vector3 } from 'three';
import { CHUNK_LENGTH } from '@/track/routeModel';
import type { Chunk } from './chunkAssembly';
import type { WorldStreamer } from './WorldStreamer';

/** A chunk is tested once all of it is this far behind the car. */
const BEHIND_M = 24;

const frustum = new Frustum();
const toClip = new Matrix4();
const fromClip = new Matrix4();
const corner = new Vector3();
const box = new Box3();
/** Beyond this the camera sees nothing, however wide a chunk is. */
const rearmost = { z: Number.POSITIVE_INFINITY };

/** For the renderer to call before each frame; the next update shows every chunk again. */
export function cullBehind(world: WorldStreamer, camera: Camera): void {
  camera.updateMatrixWorld();
  world.group.updateWorldMatrix(true, false);
  toClip.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).multiply(world.group.matrixWorld);
  frustum.setFromProjectionMatrix(toClip);
  rearmost.z = rearmostVisibleZ();
  world.chunks.forEach(hideUnseen);
}

function hideUnseen({ group, bounds }: Chunk): void {
  if (!group.visible || group.position.z - CHUNK_LENGTH < BEHIND_M) return;
  box.copy(bounds).translate(group.position);
  // The frustum test alone passes wide boxes that only straddle its planes.
  if (box.min.z > rearmost.z || !frustum.intersectsBox(box)) group.visible = false;
}

function rearmostVisibleZ(): number {
  fromClip.copy(toClip).invert();
  let z = Number.NEGATIVE_INFINITY;
  for (let bits = 0; bits < 8; bits++) {
    corner.set(bits & 1 ? 1 : -1, bits & 2 ? 1 : -1, bits & 4 ? 1 : -1).applyMatrix4(fromClip);
    z = Math.max(z, corner.z);
  }
  return Number.isFinite(z) ? z : Number.POSITIVE_INFINITY;
}
