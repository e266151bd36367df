/*
 * Checks the merging and the baking of environment scenes without a GPU. The merge is judged by
 * bounding boxes and object identity; the bake runs the library's real generator on a stub engine
 * whose render calls are counted.
 */
import {
  Box3,
  type Color,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Scene,
  WebGLCoordinateSystem,
  type WebGLRenderer,
} from 'three';
import { expect, test, vi } from 'vitest';
import { bakeEnv, LOW_ENV_TEXELS, mergeEnvScene } from './envMaps';
import { SOFTEST_TEXELS } from './skyLight';

test('panels merge by material and keep their places; a scene with anything else stays as it is', () => {
  const [warm, cold] = [new MeshBasicMaterial(), new MeshBasicMaterial()];
  const panels = () => [warm, cold, warm].map((light, i) => new Mesh(new PlaneGeometry(), light).translateX(10 * i));
  const merged = mergeEnvScene(new Scene().add(...panels()));
  // Panels are 1 wide and stand at x = 0, 10 and 20. The first material owns those at 0 and 20, so
  // its mesh ends at 20.5; the second ends at 10.5.
  expect(merged.children.map((mesh) => new Box3().setFromObject(mesh).max.x)).toEqual([20.5, 10.5]);

  const mixed = new Scene().add(...panels(), new Group());
  expect(mergeEnvScene(mixed)).toBe(mixed);
});

test('the low tier’s maps are as small as they are asked for, and a GPU that was lost gets them again', () => {
  const doNothing = () => {};
  const render = vi.fn();
  const engine = {
    domElement: new EventTarget(),
    ...{ coordinateSystem: WebGLCoordinateSystem, xr: {}, state: { buffers: { depth: { getReversed: doNothing } } } },
    ...{ getRenderTarget: doNothing, getActiveCubeFace: doNothing, getActiveMipmapLevel: doNothing },
    ...{ setRenderTarget: doNothing, render, getClearColor: (colour: Color) => colour },
    extensions: { has: () => true },
  } as unknown as WebGLRenderer;
  const map = bakeEnv(engine, new Scene(), LOW_ENV_TEXELS);
  // Each level halves the one before, from 64 down to the size that the sky light look-up takes as
  // the last.
  expect(map.mipmaps?.map(({ width }) => width)).toEqual([64, 32, 16, SOFTEST_TEXELS]);

  const draws = render.mock.calls.length;
  const loseGpu = () => engine.domElement.dispatchEvent(new Event('webglcontextrestored'));
  loseGpu();
  // A restored context repeats the whole bake, hence twice the draws. Disposing the map removes
  // the listener, so the second event adds none.
  expect(render.mock.calls.length).toBe(2 * draws);
  map.dispose();
  loseGpu();
  expect(render.mock.calls.length).toBe(2 * draws);
});
