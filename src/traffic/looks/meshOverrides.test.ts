/*
 * Checks which material a mesh shows while two looks are put on and taken off, and that its own
 * returns at the end.
 */
import { Mesh, MeshBasicMaterial } from 'three';
import { expect, test } from 'vitest';
import { dressMesh, undressMesh } from './meshOverrides';

const [own, toy, ghost, lamp] = Array.from({ length: 4 }, () => new MeshBasicMaterial());

test.each([
  ['the repaint first', ['ghost', 'paint'], [toy, own]],
  ['the ghost look first', ['paint', 'ghost'], [ghost, own]],
] as const)('the ghost look wins, and each side takes off only its own: %s on', (_name, off, left) => {
  const mesh = new Mesh(undefined, own);
  const order = [['paint', toy] as const, ['ghost', ghost] as const];
  // The look that comes off first goes on last, so the order is turned round unless the ghost
  // leads `off`.
  for (const [look, material] of off[0] === 'ghost' ? order : order.reverse()) dressMesh(mesh, look, material);
  expect(mesh.material).toBe(ghost);
  for (const [step, look] of off.entries()) {
    undressMesh(mesh, look);
    expect(mesh.material).toBe(left[step]);
  }
});

test('what the game sets meanwhile becomes the own material, unless it is a worn one', () => {
  const mesh = new Mesh(undefined, own);
  dressMesh(mesh, 'ghost', ghost);
  mesh.material = lamp;
  dressMesh(mesh, 'ghost', ghost);
  expect(mesh.material).toBe(ghost);
  // A replay shows the car as it was recorded.
  mesh.material = toy;
  // `toy` is on the mesh already, but `dressMesh` registers it before `show` compares, so `lamp`
  // remains the own material.
  dressMesh(mesh, 'paint', toy);
  mesh.material = toy;
  undressMesh(mesh, 'paint');
  undressMesh(mesh, 'ghost');
  expect(mesh.material).toBe(lamp);
});
