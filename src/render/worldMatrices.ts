/**
 * The scene's world-matrix update. Unlike the library's it skips hidden subtrees, and on a streamed highway most of
 * the scene is hidden: pooled cars and chunks that wait for their turn.
 */
import { Object3D } from 'three';

export function updateWorldMatrices(object: Object3D, force = false): void {
  if (object.matrixAutoUpdate) object.updateMatrix();
  const changed = force || object.matrixWorldNeedsUpdate;
  if (changed) {
    if (object.matrixWorldAutoUpdate) {
      if (object.parent) object.matrixWorld.multiplyMatrices(object.parent.matrixWorld, object.matrix);
      else object.matrixWorld.copy(object.matrix);
    }
    object.matrixWorldNeedsUpdate = false;
  }

  const { children } = object;
  for (let i = 0; i < children.length; i++) {
    const child = children[i];
    if (!child.visible) {
      // It catches up on the first frame that it is seen again.
      if (changed) child.matrixWorldNeedsUpdate = true;
    } else if (changed || child.matrixWorldAutoUpdate) {
      // Cameras and skinned meshes keep more than one matrix, and know best how.
      if (child.updateMatrixWorld === Object3D.prototype.updateMatrixWorld) updateWorldMatrices(child, changed);
      else child.updateMatrixWorld(changed);
    }
  }
}
