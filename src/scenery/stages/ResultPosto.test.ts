// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { Color, FogExp2, Group, HemisphereLight, Mesh, PointLight, Scene, SpotLight } from 'three';
import { expect, test, vi } from 'vitest';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { BEND_UNIFORMS } from '@/render/bend/worldBend';
import { meshesOf } from '@/render/stage/modelFiles';
import { type ResultHost, ResultPosto } from './ResultPosto';

/**
 * The path is relative to the working directory, so the tests have to run from the project root.
 */
const model = (name: string) => new Uint8Array(readFileSync(`src/scenery/stages/${name}.glb`));
const [STATION, CONTAINERS] = [model('posto'), model('containers')];
const DT = 1 / 60;

/**
 * Decides whether a request for the containers' file succeeds, and by its calls counts how often
 * that file was asked for.
 */
const containersFetched = vi.fn(() => true);
// A URL without "containers" in it gets the station, which always arrives. The short circuit in
// `ok` keeps station requests out of the count.
vi.stubGlobal('fetch', async (url: string) => {
  const isStation = !url.includes('containers');
  const { buffer } = isStation ? STATION : CONTAINERS;
  return { ok: isStation || containersFetched(), arrayBuffer: async () => buffer };
});

/**
 * Builds a small game whose values differ from three's defaults (a car off the origin, a turned
 * body, fog, a background), so that a stage which merely reset them would fail the snapshot
 * comparison.
 */
function setUp(changes: Partial<ResultHost> = {}) {
  document.body.innerHTML = '<canvas></canvas><section class="screen"><div id="panel"></div></section>';
  const spot = new SpotLight(0xfff1d6, 30, 90, 0.55, 0.8);
  const car = { root: new Group().translateX(3), visual: new Group().translateY(0.1) };
  car.visual.rotation.y = 2;
  car.root.add(car.visual, spot, spot.target, new PointLight(0xc8d8ff, 9, 9));
  const [road, dome, unused, night] = [new Group(), new Mesh(), new Group(), new HemisphereLight()];
  // Hidden from the start: giving the scene back must not simply make everything visible.
  unused.visible = false;
  // The dome shares its parent with the night light, so hiding that whole group would put out the
  // light as well.
  const scene = new Scene().add(new Group().add(dome, night), road, unused, car.root);
  scene.fog = new FogExp2(0x223344, 0.01);
  scene.background = new Color(0x223344);
  const game = { camera: null as CameraOverride | null, lit: false };
  const stage = new ResultPosto({
    scene,
    prepare: async () => {},
    keep: () => [car.root],
    car: () => car,
    setCam: (camera) => Object.assign(game, { camera }),
    getCam: () => game.camera,
    darkCar: () => false,
    light: (lit) => Object.assign(game, { lit }),
    canvas: () => document.querySelector('canvas'),
    panel: () => document.getElementById('panel'),
    calm: () => false,
    high: () => false,
    ...changes,
  });
  // Matrices are brought up to date first, because toJSON writes them as they stand. Fading the
  // canvas leaves an empty style attribute behind, which does not count as a difference.
  const snapshot = () => {
    scene.updateMatrixWorld();
    return JSON.stringify([scene.toJSON().object, game, document.body.innerHTML.replace(' style=""', '')]);
  };
  // Loading is asynchronous: the first frame starts it, and only a frame after it has finished can
  // enter the stage. Hence the polling.
  const show = () =>
    vi.waitUntil(() => {
      stage.frame(DT, 'on');
      return stage.on;
    });
  return { stage, scene, game, car, spot, road, dome, night, snapshot, show };
}

test('it holds the scene against the game for the summary, and leaves it exactly as it was', async () => {
  const { stage, game, car, spot, road, dome, night, snapshot, show } = setUp();
  const before = snapshot();
  await show();
  // The game writes to its own objects while they are on loan. The next frame has to override
  // that, and the snapshot below shows that these values are not what is handed back.
  road.visible = true;
  spot.intensity = 0;
  BEND_UNIFORMS.uGrade.value = 0.08;
  stage.frame(DT, 'on');
  expect([road.visible, dome.visible, night.parent?.visible, car.root.visible]).toEqual([false, false, true, true]);
  expect([spot.intensity, car.root.position.x, BEND_UNIFORMS.uGrade.value, game.lit]).toEqual([16, 0, 0, true]);
  expect(game.camera?.pos.z).toBeGreaterThan(4);
  // At 1017 only 17 ms have passed since the draw at 1000, less than the interval of 31, so it is
  // skipped; at 1033 it is 33 ms.
  expect([1000, 1017, 1033].map((now) => stage.skipDraw(now))).toEqual([false, true, false]);

  stage.frame(DT, 'off');
  expect(snapshot()).toBe(before);
  // Just 1 ms after the last draw, but a stage that is off holds back no frame of the game.
  expect(stage.skipDraw(1034)).toBe(false);
});

test('further summaries build nothing, and disposing frees all that was built', async () => {
  const prepare = vi.fn(async () => {});
  const { stage, scene, snapshot, show } = setUp({ prepare });
  const before = snapshot();
  for (let summary = 0; summary < 10; summary++) {
    stage.frame(DT, 'off');
    await show();
  }
  expect([prepare.mock.calls.length, stage.stats().meshes]).toEqual([1, 3]);
  const freed = vi.fn();
  // The station is in the scene only while the stage is on, so the listeners are attached before
  // it is disposed.
  for (const { geometry, material } of meshesOf(scene.getObjectByName('resultado-posto') ?? scene)) {
    for (const resource of [geometry, material].flat()) resource.addEventListener('dispose', freed);
  }
  stage.frame(DT, 'never');
  // Three meshes, with one geometry and one material each.
  expect(freed).toHaveBeenCalledTimes(6);
  expect(snapshot()).toBe(before);
  // Disposing is not final: the station can be loaded and shown anew.
  await show();
});

// It comes first, since a file that has arrived is kept for the whole page.
test('a container whose file could not be had comes when the summary is shown again', async () => {
  const { stage, show } = setUp();
  /** The game asks in every step. */
  const stepUntil = (done: () => boolean) =>
    vi.waitUntil(() => {
      stage.showContainer('mochila');
      stage.frame(DT, 'on');
      return done();
    });
  await show();
  // Only the next request fails; the ones after it succeed again.
  containersFetched.mockReturnValueOnce(false);
  await stepUntil(() => containersFetched.mock.calls.length > 0);
  // Each await lets pending promises settle, so a retry made in any of these steps would raise the
  // count above 1.
  for (let step = 0; step < 20; step++) await stepUntil(() => true);
  expect([stage.stats().container, containersFetched.mock.calls.length]).toEqual([null, 1]);

  // Entering the stage again is what permits another try.
  stage.frame(DT, 'off');
  await stepUntil(() => stage.stats().container === 'mochila');
});

test('a container that was won drops beside the car, stays through a replay, and goes with its run', async () => {
  const { stage, scene, snapshot, show } = setUp();
  const before = snapshot();
  stage.showContainer('caixote');
  await show();
  const crate = () => scene.getObjectByName('premio-caixote');
  await vi.waitUntil(() => {
    // No time passes while the file loads, so the fall is measured from its beginning.
    stage.frame(0, 'on');
    return crate()?.parent?.visible;
  });
  stage.frame(0.1, 'on');
  const falling = crate()?.position.y;
  for (let step = 0; step < 120; step++) stage.frame(DT, 'on');
  // With 0 digits, closeTo accepts anything less than 0.5 away from 3.9. The 120 steps add two
  // seconds, by which time the crate stands on the ground.
  expect([falling, crate()?.position.y]).toEqual([expect.closeTo(3.9, 0), 0]);

  stage.frame(DT, 'off');
  expect(snapshot()).toBe(before);
  await show();
  // Three meshes of the station and four of the crate, which is there without having been asked
  // for again.
  expect([stage.stats().container, stage.stats().meshes]).toEqual(['caixote', 7]);
  stage.clearContainer();
  expect([stage.stats().container, stage.stats().meshes]).toEqual([null, 3]);
});

test('the fine detail is for the high tier alone', async () => {
  const [plain, detailed] = [setUp(), setUp({ high: () => true })];
  await Promise.all([plain.show(), detailed.show()]);
  expect(detailed.stage.stats().tris).toBeGreaterThan(plain.stage.stats().tris);
});

test.each([
  ['fails', () => Promise.reject(new Error('lost'))],
  ['is called off', async (stage: ResultPosto) => stage.dispose()],
])('a load that %s leaves nothing behind', async (_, interrupt) => {
  // `stage` is declared a line further down, which works because this runs only once the load has
  // got as far as preparing.
  const prepare = vi.fn((): Promise<void> => interrupt(stage));
  const { stage, snapshot } = setUp({ prepare });
  const before = snapshot();
  stage.frame(DT, 'on');
  // Both "fulfilled" and "rejected" end in "ed"; a call that is still pending does not.
  await vi.waitUntil(() => prepare.mock.settledResults[0]?.type.endsWith('ed'));
  expect([stage.own.geo.size, stage.stats().meshes, snapshot()]).toEqual([0, 0, before]);
});
