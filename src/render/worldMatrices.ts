/**
 * The scene's world-matrix update. Unlike the library's it skips hidden subtrees, and on a streamed highway most of
 * the scene is hidden: pooled cars and chunks that wait for their turn. It also skips what shares its parent's matrix.
 */
import { Object3D } from 'three';

/** For an object without children that stands where its parent does, and never moves against it. */
export function shareWorldMatrix(object: Object3D, { matrixWorld }: Object3D): void {
  object.matrixWorld = matrixWorld;
  object.matrixWorldAutoUpdate = false;
}

export function updateWorldMatrices(object: Object3D, force = false): void {
  if (object.matrixAutoUpdate) object.updateMatrix();
  const changed = force || object.matrixWorldNeedsUpdate;
  if (changed) {
    if (object.parent) object.matrixWorld.multiplyMatrices(object.parent.matrixWorld, object.matrix);
    else object.matrixWorld.copy(object.matrix);
    object.matrixWorldNeedsUpdate = false;
  }

  const { children } = object;
  for (let i = 0; i < children.length; i++) {
    const child = children[i];
    if (!child.matrixWorldAutoUpdate) continue;
    if (!child.visible) {
      // It catches up on the first frame that it is seen again.
      if (changed) child.matrixWorldNeedsUpdate = true;
    } else if (child.updateMatrixWorld === Object3D.prototype.updateMatrixWorld) {
      updateWorldMatrices(child, changed);
    } else {
      // Cameras and skinned meshes keep more than one matrix, and know best how.
      child.updateMatrixWorld(changed);
    }
  }
}
