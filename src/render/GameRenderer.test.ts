// @vitest-environment happy-dom
import {
  BoxGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  PointLight,
  Scene,
} from 'three';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { warmGateStart, warmHold } from '@/base/loading/warmGate';
import { setA11y } from '@/shell/a11y/a11yState';
import { trafficBatcher } from './batch/gameBatchers';
import { addBatch, batchesPending, batchPlaced, batchStats, prepareBatches } from './batch/hostedBatches';
import { uMoonA } from './bend/worldBend';
import { GameRenderer, perfInfo, renderFrame } from './GameRenderer';
import { gapSuper, type RenderTier, ratioFloor } from './pixelRatio';
import { gfxPreset } from './quality/gfxPresets';
import { renderOptionsOf, resizeRenderer, setOptions, setSaturation } from './renderQuality';
import {
  flushSliced,
  flushSlicedStep,
  prepareNow,
  prepareObject,
  untouchedPrograms,
  warmDraw,
} from './warmup/shaderWarmup';

/** An engine without a GPU, which has one program per material name. */
vi.mock('three', async (original) => ({
  ...(await original<typeof import('three')>()),
  WebGLRenderer: class {
    domElement = document.createElement('canvas');
    debug = {};
    info = { programs: [] as { name: string }[], render: {}, memory: {}, reset() {} };
    extensions = { has: () => false };
    render = vi.fn();
    compile = vi.fn((root: Object3D) =>
      root.traverse((node) => {
        const name = (node as Mesh<BoxGeometry, MeshBasicMaterial>).material?.name;
        if (name === undefined || this.info.programs.some((program) => program.name === name)) return;
        this.info.programs.push(Object.assign({ name }, { isReady: () => true, getUniforms() {} }));
      }),
    );
    compileAsync = vi.fn(async (root: Object3D) => this.compile(root));
    getContext = () => ({});
    getPixelRatio = () => 1;
    getScissorTest = () => false;
    setRenderTarget = vi.fn();
    setOpaqueSort() {}
    setDrawingBufferSize() {}
    setScissor() {}
    setScissorTest() {}
  },
}));

const PLAIN = renderOptionsOf(gfxPreset('low'), 1);

function rendererOn(tier: RenderTier, width = 1000, height = 500, dpr = 1, touch = false): GameRenderer {
  vi.stubGlobal('devicePixelRatio', dpr);
  vi.stubGlobal('screen', { width, height });
  vi.stubGlobal('matchMedia', () => ({ matches: touch }));
  const renderer = new GameRenderer(document.createElement('canvas'), tier, new Scene(), new PerspectiveCamera());
  resizeRenderer(renderer, width, height);
  return renderer;
}

const meshesOf = (...programs: string[]) =>
  new Group().add(...programs.map((name) => new Mesh(new BoxGeometry(), new MeshBasicMaterial({ name }))));
const compiled = (renderer: GameRenderer) => renderer.renderer.info.programs?.map((program) => program.name).join('');

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('resolution and effects', () => {
  test.each([
    // tier, width, height, dpr, touch, scale, ratio
    ['medium', 412, 915, 2.625, true, 1, 1.55],
    ['medium', 412, 915, 2.625, true, 0.85, 1.32],
    ['high', 1920, 1080, 1, false, 1.5, 1.5],
    ['high', 2560, 1440, 1, false, 2, 1.5],
    ['low', 2560, 1440, 1, false, 1, 0.75],
    ['low', 2560, 1440, 1, false, 0.5, 0.5],
  ] as const)(
    '%s at %i × %i, dpr %d, touch %s, scale %d draws at %d',
    (tier, width, height, dpr, touch, scale, ratio) => {
      const renderer = rendererOn(tier, width, height, dpr, touch);
      setOptions(renderer, { ...PLAIN, scale });
      expect(perfInfo(renderer)).toMatchObject({
        maxRatio: ratio,
        internal: [Math.floor(width * ratio), Math.floor(height * ratio)],
      });
    },
  );

  test('a slow frame rate costs a capable device fewer pixels, and the lens draws larger only within its budget', () => {
    expect([ratioFloor(0.75, 'low', false), ratioFloor(0.75, 'low', true), ratioFloor(2, 'high', true)]).toEqual([
      0.7, 0.75, 1.5,
    ]);
    expect([
      gapSuper('medium', true, 900_000),
      gapSuper('medium', true, 2_100_000),
      gapSuper('high', false, 3e6),
    ]).toEqual([1.3, 1, 1.65]);
  });

  test('only a large change of area applies the pixel budget again', () => {
    const renderer = rendererOn('medium', 1000, 500, 3, true);
    resizeRenderer(renderer, 1050, 520);
    expect(renderer.ratio).toBe(1.35);
    resizeRenderer(renderer, 1200, 500);
    expect(renderer.ratio).toBe(1.25);
  });

  test('the post chain lives as long as its key, and hands saturation and colour vision to the canvas when it goes', () => {
    const renderer = rendererOn('medium', 400, 800, 2, true);
    const { post } = renderer;
    const { style } = renderer.renderer.domElement;
    expect(post?.key).toBe('false|2|true|false|leve');
    setSaturation(renderer, 1.2);
    setA11y('cvd', 'deutan');
    setOptions(renderer, { ...PLAIN, scale: 0.5, aa: 2, bloom: true, bloomLite: true });
    expect(renderer.post).toBe(post);
    expect([post?.uniforms.uSat.value, style.filter]).toEqual([1.2, '']);

    setOptions(renderer, PLAIN);
    expect([renderer.post, style.filter]).toEqual([undefined, 'saturate(1.2) url(#a11y-cvd)']);
  });
});

test('a draw that fails leaves the scene as it was', async () => {
  const renderer = rendererOn('low');
  const traffic = new Group().add(meshesOf('a'));
  const [car] = traffic.children;
  renderer.scene.add(traffic);
  addBatch(renderer, trafficBatcher(traffic));
  prepareBatches(renderer);
  await vi.waitFor(() => expect(batchesPending(renderer)).toBe(false));
  vi.mocked(renderer.renderer.render).mockImplementation(() => {
    throw new Error(`car visible: ${car.visible}`);
  });
  expect(() => renderFrame(renderer)).toThrow('car visible: false');
  warmDraw(renderer, renderer.scene, renderer.batches[0].group);
  expect([traffic.visible, car.visible, renderer.scene.matrixWorldAutoUpdate, uMoonA.value]).toEqual([
    true,
    true,
    true,
    0,
  ]);
  expect([batchPlaced(renderer, car.children[0]), batchStats(renderer).trafficBatch.batches]).toEqual([true, 1]);
});

test('after a draw that fails in the post chain, the canvas is the target again', () => {
  const renderer = rendererOn('medium');
  const engine = renderer.renderer;
  vi.mocked(engine.render).mockImplementation(() => {
    throw new Error('context lost');
  });
  expect(() => renderFrame(renderer)).toThrow('context lost');
  expect(engine.setRenderTarget).toHaveBeenLastCalledWith(null);
});

describe('preparing shaders on a driver that cannot compile in the background', () => {
  test('only an object that brings a light into the scene recompiles the scene', async () => {
    const renderer = rendererOn('low');
    const [plain, lamp] = [meshesOf('a'), meshesOf('b').add(new PointLight())];
    renderer.scene.add(plain, lamp, meshesOf('c'));
    await prepareObject(renderer, plain);
    expect(compiled(renderer)).toBe('a');
    await prepareObject(renderer, lamp);
    expect(compiled(renderer)).toBe('abc');
  });

  test('an engine that throws or hangs keeps nobody waiting', async () => {
    vi.useFakeTimers();
    const renderer = rendererOn('low');
    vi.mocked(renderer.renderer.compileAsync).mockReturnValueOnce(new Promise(() => {}));
    const hanging = prepareObject(renderer, meshesOf('a'));
    vi.advanceTimersByTime(3000);
    await hanging;
    vi.mocked(renderer.renderer.compile).mockImplementation(() => {
      throw new Error('context lost');
    });
    prepareNow(renderer, meshesOf('a'));
    await prepareObject(renderer, meshesOf('a'));
  });

  test('framewise, a frame compiles one program or links one', async () => {
    vi.useFakeTimers();
    const renderer = rendererOn('low');
    void prepareObject(renderer, meshesOf('a', 'a', 'b'), 3000, { framewise: true });
    const frames: string[] = [];
    for (let frame = 0; frame < 3; frame++) {
      await vi.advanceTimersByTimeAsync(17);
      frames.push(`${compiled(renderer)}${untouchedPrograms(renderer) ? ' unlinked' : ''}`);
    }
    expect(frames).toEqual(['a unlinked', 'a', 'ab unlinked']);
  });

  test('in the menu the work waits for the gate; a race start flushes all but the extras', async () => {
    vi.useFakeTimers();
    warmGateStart();
    warmHold(true);
    const renderer = rendererOn('low');
    renderer.idleWarm = true;
    const car = prepareObject(renderer, meshesOf('a', 'a', 'b', 'c', 'd'));
    const extra = prepareObject(renderer, meshesOf('x', 'y'), 3000, { level: 2 });
    expect([flushSlicedStep(renderer), flushSlicedStep(renderer), compiled(renderer)]).toEqual([false, false, 'ab']);
    flushSliced(renderer);
    await car;
    expect([flushSlicedStep(renderer), compiled(renderer)]).toEqual([true, 'abcd']);

    warmHold(false);
    await vi.advanceTimersByTimeAsync(10_000);
    await extra;
    expect([compiled(renderer), untouchedPrograms(renderer)]).toEqual(['abcdxy', false]);
  });
});
