import { Box3, Group, Mesh, MeshBasicMaterial, PlaneGeometry, Scene } from 'three';
import { expect, test } from 'vitest';
import { mergeEnvScene } from './envMaps';

test('panels merge by material and keep their places; a scene with anything else stays as it is', () => {
  const [warm, cold] = [new MeshBasicMaterial(), new MeshBasicMaterial()];
  const panels = () => [warm, cold, warm].map((light, i) => new Mesh(new PlaneGeometry(), light).translateX(10 * i));
  const merged = mergeEnvScene(new Scene().add(...panels()));
  expect(merged.children.map((mesh) => new Box3().setFromObject(mesh).max.x)).toEqual([20.5, 10.5]);

  const mixed = new Scene().add(...panels(), new Group());
  expect(mergeEnvScene(mixed)).toBe(mixed);
});
