// @vitest-environment happy-dom
import { BoxGeometry, Group, InstancedMesh, Mesh, type Object3D, Texture, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLobbyFps } from '../quality/gfxOptions';
import { createStudio, disposeStudio, parkStudio, type Studio3D, type StudioOptions, studiosAlive } from './Studio3D';
import {
  compileNext,
  compileStudio,
  drawStudio,
  fitCanvas,
  kickStudio,
  observeSizes,
  requestLayout,
} from './stageFrames';
import { castShadows, lightNight } from './stageLights';
import { addStatic, flatten, glowMaterial, solidMaterial } from './stageModels';

const gpu = vi.hoisted(() => ({ available: true, freed: 0 }));

vi.mock('@/render/surfaces/envMaps', () => ({ studioEnvScene: () => new Texture() }));
vi.mock('three', async (original) => {
  /** Like the real one, it listens for the disposal of what it draws. */
  function WebGLRenderer({ canvas }: { canvas: HTMLCanvasElement }) {
    if (!gpu.available) throw new Error('no context');
    let ratio = 1;
    const onDispose = () => gpu.freed++;
    const quiet = 'setClearColor setSize getRenderTarget setRenderTarget compileAsync dispose forceContextLoss'.split(
      ' ',
    );
    return {
      ...Object.fromEntries(quiet.map((name) => [name, () => {}])),
      domElement: canvas,
      info: { reset() {}, render: {}, memory: { geometries: 0, textures: 0 } },
      shadowMap: {},
      renderLists: { dispose() {} },
      compile() {},
      getPixelRatio: () => ratio,
      setPixelRatio: (value: number) => (ratio = value),
      render: (scene: Object3D) =>
        scene.traverse((node) => (node as Mesh).geometry?.addEventListener('dispose', onDispose)),
    };
  }
  return { ...(await original<typeof import('three')>()), WebGLRenderer };
});

const stages: Studio3D[] = [];

function open(quality: StudioOptions['quality'] = 'high', [clientWidth, clientHeight] = [300, 200]): Studio3D {
  const host = document.createElement('div');
  Object.defineProperties(host, { clientWidth: { value: clientWidth }, clientHeight: { value: clientHeight } });
  const stage = createStudio(host, { quality, transparent: true });
  if (!stage) throw new Error('no stage');
  stages.push(stage);
  return stage;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('devicePixelRatio', 3);
});

afterEach(() => {
  for (const stage of stages.splice(0)) disposeStudio(stage);
  setLobbyFps('0');
  vi.useRealTimers();
});

// The faked display refreshes every 16 ms.
test.each([
  { quality: 'high', busy: true, idleFps: 30, cap: '0', draws: 100 },
  { quality: 'high', busy: true, idleFps: 30, cap: '30', draws: 48 },
  { quality: 'high', busy: false, idleFps: 30, cap: '0', draws: 50 },
  { quality: 'high', busy: false, idleFps: 60, cap: '0', draws: 100 },
  { quality: 'medium', busy: false, idleFps: 60, cap: '0', draws: 50 },
  { quality: 'low', busy: true, idleFps: 0, cap: '0', draws: 50 },
] as const)('paces its frames: %o', ({ quality, busy, idleFps, cap, draws }) => {
  setLobbyFps(cap);
  const stage = Object.assign(open(quality), { idleFps, onFrame: () => true, afterRender: vi.fn() });
  if (busy) kickStudio(stage, 5000);
  vi.advanceTimersByTime(1600);
  expect(Math.abs(stage.afterRender.mock.calls.length - draws)).toBeLessThanOrEqual(2);
});

test('draws only what is owed, lays out once, and rests while parked', () => {
  const stage = Object.assign(open(), { onFrame: vi.fn(() => false), afterRender: vi.fn(), onLayout: vi.fn() });
  observeSizes(stage, [document.body]);
  requestLayout(stage);
  requestLayout(stage);
  vi.advanceTimersByTime(500);
  expect([stage.afterRender.mock.calls.length, stage.onLayout.mock.calls.length]).toEqual([1, 1]);

  parkStudio(stage, true);
  parkStudio(stage, true);
  stage.onFrame.mockClear();
  vi.advanceTimersByTime(5000);
  expect(studiosAlive()).toMatchObject({ rooms: 0, parked: 1 });
  parkStudio(stage, false);
  vi.advanceTimersByTime(16);
  expect(stage.onFrame.mock.calls).toEqual([[0.1, expect.any(Number)]]);
});

test('disposing frees its own and lets go of what it shares with another stage', () => {
  const [stage, other] = [open(), open()];
  const [owned, shared] = [stage.geo(new BoxGeometry()), new BoxGeometry()];
  const gameListener = vi.fn();
  shared.addEventListener('dispose', gameListener);
  stage.scene.add(new Mesh(owned), new Mesh(shared));
  other.scene.add(new Mesh(shared));
  for (const each of [stage, other]) drawStudio(each);
  parkStudio(stage, true);

  gpu.freed = 0;
  disposeStudio(stage);
  disposeStudio(stage);
  expect([gpu.freed, stage.closed, stage.host.children.length]).toEqual([1, true, 0]);
  expect(studiosAlive()).toMatchObject({ contexts: 1, parked: 0 });
  shared.dispose();
  expect([gpu.freed, gameListener.mock.calls.length]).toEqual([2, 1]);
});

test('without a GPU context there is no stage', () => {
  gpu.available = false;
  expect(createStudio(document.body, { quality: 'high' })).toBeNull();
  gpu.available = true;
  expect(studiosAlive().contexts).toBe(0);
});

test.each([
  [1920, 1080, 1.0758],
  [390, 300, 2],
  [3840, 2160, 1],
])('a host of %i × %i is drawn at a ratio of %f', (width, height, ratio) => {
  const stage = open('high', [width, height]);
  expect(fitCanvas(stage)).toEqual({ W: width, H: height });
  expect(stage.renderer.getPixelRatio()).toBeCloseTo(ratio, 3);
});

test('the shadow map is drawn again once for each change', () => {
  const stage = open();
  const crates = new InstancedMesh(new BoxGeometry(), stage.base, 3);
  const lamp = new Mesh(new BoxGeometry(), glowMaterial(stage));
  const { key } = lightNight(stage);
  stage.scene.add(crates, lamp);
  castShadows(stage, new Vector3(), 2);
  const redrawsAfter = (change: () => unknown): boolean => {
    stage.renderer.shadowMap.needsUpdate = false;
    change();
    drawStudio(stage);
    return stage.renderer.shadowMap.needsUpdate;
  };
  drawStudio(stage);
  for (const change of [
    () => crates.position.x++,
    () => crates.count--,
    () => key.position.y++,
    () => crates.removeFromParent(),
  ]) {
    expect([redrawsAfter(change), redrawsAfter(() => lamp.position.x++)]).toEqual([true, false]);
  }
});

test.each([
  ['low', 36],
  ['high', 72],
] as const)('on %s a template merges into %i corners', async (quality, corners) => {
  const stage = open(quality);
  const detail = Object.assign(new Group(), { name: 'hi_bolts' }).add(
    new Mesh(new BoxGeometry().toNonIndexed(), stage.base),
  );
  const template = new Group().add(new Mesh(new BoxGeometry(), stage.base), detail).translateX(5);
  const { base, glow } = flatten(stage, template);
  expect([base?.index?.count, base?.attributes.position.getX(0), glow]).toEqual([72, 0.5, undefined]);

  const [{ geometry }] = addStatic(stage, template);
  expect([geometry.index?.count, geometry.attributes.position.getX(0)]).toEqual([corners, 5.5]);
  expect(Object.keys(geometry.attributes)).toEqual(['position', 'color', 'pmat']);

  stage.scene.add(new Mesh(geometry, [solidMaterial(stage), glowMaterial(stage)]));
  expect([compileNext(stage), compileNext(stage), compileNext(stage)]).toEqual([false, false, true]);
  await compileStudio(stage);
});
