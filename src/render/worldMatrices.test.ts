/*
 * Checks on small graphs that world matrices come out right although hidden children and children
 * that share a matrix are skipped. Element 14 of a matrix is its z translation.
 */
import { Group, Mesh, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { shareWorldMatrix, updateWorldMatrices } from './worldMatrices';

test('a hidden subtree is skipped, and is right on its first visible frame although nothing moves then', () => {
  const camera = new PerspectiveCamera();
  const chunk = new Group().add(camera);
  const root = new Group().add(chunk);
  // Otherwise each pass would rebuild their matrices and mark them as changed, and the second pass
  // would succeed without the flag left on the hidden chunk.
  for (const frozen of [root, chunk]) frozen.matrixAutoUpdate = false;
  chunk.visible = false;
  root.position.z = 48;
  root.updateMatrix();
  updateWorldMatrices(root);
  expect(camera.matrixWorld.elements[14]).toBe(0);

  chunk.visible = true;
  updateWorldMatrices(root);
  expect([camera.matrixWorld.elements[14], camera.matrixWorldInverse.elements[14]]).toEqual([48, -48]);
});

test('what shares the matrix of its parent is where that is, whoever updates it', () => {
  const mesh = new Mesh();
  const chunk = new Group().add(mesh);
  shareWorldMatrix(mesh, chunk);
  // The library's own update must leave the shared matrix right too; z is 48 after the first round
  // and 96 after the second.
  for (const update of [updateWorldMatrices, (root: Group) => root.updateMatrixWorld()]) {
    chunk.position.z += 48;
    update(chunk);
    expect(mesh.matrixWorld.elements[14]).toBe(chunk.position.z);
  }
});
