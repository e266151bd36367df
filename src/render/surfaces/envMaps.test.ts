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
import { expect, test } from 'vitest';
import { bakeEnv, LOW_ENV_TEXELS, mergeEnvScene } from './envMaps';
import { SOFTEST_TEXELS } from './skyLight';

test('panels merge by material and keep their places; a scene with anything else stays as it is', () => {
  const [warm, cold] = [new MeshBasicMaterial(), new MeshBasicMaterial()];
  const panels = () => [warm, cold, warm].map((light, i) => new Mesh(new PlaneGeometry(), light).translateX(10 * i));
  const merged = mergeEnvScene(new Scene().add(...panels()));
  expect(merged.children.map((mesh) => new Box3().setFromObject(mesh).max.x)).toEqual([20.5, 10.5]);

  const mixed = new Scene().add(...panels(), new Group());
  expect(mergeEnvScene(mixed)).toBe(mixed);
});

test('the low tier’s maps are as small as they are asked for', () => {
  const doNothing = () => {};
  const engine = {
    ...{ coordinateSystem: WebGLCoordinateSystem, xr: {}, state: { buffers: { depth: { getReversed: doNothing } } } },
    ...{ getRenderTarget: doNothing, getActiveCubeFace: doNothing, getActiveMipmapLevel: doNothing },
    ...{ setRenderTarget: doNothing, render: doNothing, getClearColor: (colour: Color) => colour },
  } as unknown as WebGLRenderer;
  const widths = (size: number) => bakeEnv(engine, new Scene(), size).mipmaps?.map(({ width }) => width);
  expect(widths(LOW_ENV_TEXELS)).toEqual([64, 32, 16, SOFTEST_TEXELS]);
});
