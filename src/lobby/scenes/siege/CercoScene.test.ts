// The siege as the camera sees it, at the lobby's three sizes.
import { Box3, PerspectiveCamera, Vector3 } from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { a11yState } from '@/shell/a11y/a11yState';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { CercoScene } from './CercoScene';
import { measureCercoCar, USUAL_CAR } from './carBox';
import { CYCLE_S } from './film/siegeCamera';
import { siegeSteps } from './siegeStation';

// Runs at load, because the describe body below builds car models while the tests are still being
// collected, before beforeAll.
installCanvas();

/** As the lobby leaves them free. */
const SCREENS = [
  { width: 844, height: 390, free: { cx: 0.49, cy: 0.51, w: 0.41, h: 0.72 } },
  { width: 390, height: 844, free: { cx: 0.5, cy: 0.39, w: 0.97, h: 0.63 } },
  { width: 1280, height: 720, free: { cx: 0.49, cy: 0.51, w: 0.44, h: 0.78 } },
] as const;

const byLength = Object.values(CAR_SPECS).sort((a, b) => a.length - b.length);
const CARS = { smallest: byLength[0].id, longest: byLength[byLength.length - 1].id } as const;

/**
 * With dt 0 an update poses the scene at the time it was given, without moving the clock on.
 */
const FRAME = { dt: 0, aspect: 16 / 9, free: SCREENS[2].free, calm: false, photo: false } as const;

/**
 * Shared by the tests below, so the clock and the car stay as the test before left them.
 */
let scene: CercoScene;
beforeAll(() => {
  scene = new CercoScene('low', runSync(siegeSteps('low')));
});

/**
 * Answers the shared scene itself, not a snapshot: read what you need before the next call moves
 * it.
 */
function at(time: number, frame = {}): CercoScene {
  scene.time = time;
  scene.update({ ...FRAME, ...frame });
  return scene;
}

describe.each(Object.entries(CARS))('the %s car', (_, model) => {
  const box = measureCercoCar(buildPlayerModel({ ...LOOK_DEFAULTS, model }, 'micro').group);

  test.each(SCREENS)('stands in the middle of the free area at $width × $height, in every shot', (screen) => {
    const { width, height, free } = screen;
    const camera = new PerspectiveCamera(50, width / height);
    scene.placeCar(box);
    // Two cycles, because every second one is filmed from the other side.
    for (let time = 0; time < 2 * CYCLE_S; time += 0.25) {
      const { cam, filmSet } = at(time, { aspect: camera.aspect, free });
      // A camera exactly on a face of a box does not count as inside. The time stands on both
      // sides of the comparison so that a failure shows the moment.
      const inside = [...filmSet.obstacles, ...filmSet.carObstacles].filter(({ min, max }) =>
        (['x', 'y', 'z'] as const).every((axis) => cam.pos[axis] > min[axis] && cam.pos[axis] < max[axis]),
      );
      expect([time, inside, cam.pos.y >= 0.3]).toEqual([time, [], true]);

      camera.fov = cam.fov;
      // Full size and view size are equal, so this slides the picture without cropping it. It also
      // rebuilds the projection matrix, which is why the fov is set first.
      camera.setViewOffset(width, height, width * cam.shiftX, height * cam.shiftY, width, height);
      camera.position.copy(cam.pos);
      camera.lookAt(cam.look);
      // Projecting uses the inverse of the camera's world matrix, which is refreshed here after
      // the move and the turn.
      camera.updateMatrixWorld();
      // project() overwrites its vector, hence the clones: the corners belong to the film set.
      const seen = new Box3().setFromPoints(filmSet.car.corners.map((corner) => corner.clone().project(camera)));
      const middle = seen.getCenter(new Vector3());
      // Projected coordinates run from -1 to 1, with y upwards, while the free area counts shares
      // from the top left. A middle at x = -0.02 gives 0.49, and one at y = 0.22 gives 0.39.
      expect(Math.abs((1 + middle.x) / 2 - free.cx), `${scene.shot} at ${time} s`).toBeLessThan(0.02);
      expect(Math.abs((1 - middle.y) / 2 - free.cy), `${scene.shot} at ${time} s`).toBeLessThan(0.02);
      expect((seen.max.x - seen.min.x) / 2, `${scene.shot} at ${time} s`).toBeLessThan(free.w);
    }
  });
});

test('eight shots repeat, every other time from the other side', () => {
  scene.placeCar(USUAL_CAR.clone());
  // The last time, 80.5, lies in the second round and meets the same shot as 33.
  expect([0, 7, 11, 17, 23, 27, 33, 40, 80.5].map((time) => at(time).shot)).toEqual([
    'frente',
    'roda',
    'lateral',
    'cima',
    'farol',
    'bombas',
    'traseira',
    'aberto',
    'traseira',
  ]);
  expect(Math.sign(at(2).cam.pos.x)).toBe(-Math.sign(at(2 + CYCLE_S).cam.pos.x));
  scene.time = 5;
  // Half a second is asked for, but the clock moves on by 0.1 at most, so a long pause between
  // frames cannot skip part of the film.
  scene.update({ ...FRAME, dt: 0.5 });
  expect(scene.time).toBeCloseTo(5.1);
});

test('the searchlight turns into the camera once a cycle, but never for players whom that would hurt', () => {
  // The flare peaks at 40.4 s and is gone 0.9 s to either side. The fourth time finds it again one
  // cycle later.
  const flares = (frame: object) => [39.5, 40.4, 41.3, 40.4 + CYCLE_S].map((time) => at(time, frame).flareK.toFixed(2));
  expect(flares({})).toEqual(['0.00', '1.00', '0.00', '1.00']);
  for (const spared of [{ calm: true }, { photo: true }]) expect(new Set(flares(spared))).toEqual(new Set(['0.00']));
  expect(at(40.4).sweep).toBe(0);
});

test('the sirens flash red and blue; calm they alternate at half strength, and in the photosensitive mode they swell', () => {
  const levels = (frame: object) => {
    const most = { red: 0, blue: 0, jump: 0 };
    scene.time = 0;
    // The step clause notes the red level before the next update, so each jump compares two
    // neighbouring frames, 600 of them in ten seconds.
    for (let step = 0, red = scene.red; step < 600; step++, red = scene.red) {
      scene.update({ ...FRAME, ...frame, dt: 1 / 60 });
      // The first second is left out of the peaks, as the levels may still be settling from the
      // run before.
      if (step < 60) continue;
      most.red = Math.max(most.red, scene.red);
      most.blue = Math.max(most.blue, scene.blue);
      most.jump = Math.max(most.jump, Math.abs(scene.red - red));
    }
    return most;
  };
  const flashing = levels({});
  expect(Math.min(flashing.red, flashing.blue)).toBeGreaterThan(0.3);
  expect(flashing.jump).toBeGreaterThan(0.1);
  const calm = levels({ calm: true });
  expect([calm.red, calm.blue]).toEqual([expect.closeTo(0.5, 1), expect.closeTo(0.5, 1)]);

  // The flag is global, so it is set for this run and put back before the expectation, which could
  // otherwise fail and leave it on for later tests.
  Object.assign(a11yState, { photo: true });
  const photo = levels({ photo: true });
  Object.assign(a11yState, { photo: false });
  expect([photo.red < 0.26, photo.jump < 0.01]).toEqual([true, true]);
});

test('the weakest devices are spared the helicopter', () => {
  const micro = new CercoScene('micro', runSync(siegeSteps('micro')));
  micro.update({ ...FRAME, dt: 0.1 });
  expect([micro.heliPos, micro.sweep, micro.root.getObjectByName('heli')]).toEqual([null, 0, undefined]);
  // The richer scene does have an object of this name, which shows that the undefined above means
  // absence and not a wrong name.
  expect(scene.root.getObjectByName('heli')).toBeDefined();
});
