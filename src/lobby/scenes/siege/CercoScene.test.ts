// The siege as the camera sees it, at the lobby's three sizes.
import { Box3, PerspectiveCamera, Vector3 } from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { runSync } from '@/base/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { installCanvas } from '../../../../tests/support/canvas';
import { CercoScene } from './CercoScene';
import { measureCercoCar } from './carBox';
import { CYCLE_S } from './siegeCamera';
import { siegeSteps } from './siegeStation';

installCanvas();

/** As the lobby leaves them free. */
const SCREENS = [
  { width: 844, height: 390, free: { cx: 0.49, cy: 0.51, w: 0.41, h: 0.72 } },
  { width: 390, height: 844, free: { cx: 0.5, cy: 0.39, w: 0.97, h: 0.63 } },
  { width: 1280, height: 720, free: { cx: 0.49, cy: 0.51, w: 0.44, h: 0.78 } },
] as const;

const byLength = Object.values(CAR_SPECS).sort((a, b) => a.length - b.length);
const CARS = { smallest: byLength[0].id, longest: byLength[byLength.length - 1].id } as const;

const FRAME = { dt: 0, aspect: 16 / 9, free: SCREENS[2].free, calm: false, photo: false } as const;

let scene: CercoScene;
beforeAll(() => {
  scene = new CercoScene('low', runSync(siegeSteps('low')));
});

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
    for (let time = 0; time < 2 * CYCLE_S; time += 0.25) {
      const { cam, set } = at(time, { aspect: camera.aspect, free });
      const inside = [...set.obstacles, ...set.carObstacles].filter(({ min, max }) =>
        (['x', 'y', 'z'] as const).every((axis) => cam.pos[axis] > min[axis] && cam.pos[axis] < max[axis]),
      );
      expect([time, inside, cam.pos.y >= 0.3]).toEqual([time, [], true]);

      camera.fov = cam.fov;
      camera.setViewOffset(width, height, width * cam.shiftX, height * cam.shiftY, width, height);
      camera.position.copy(cam.pos);
      camera.lookAt(cam.look);
      camera.updateMatrixWorld();
      const seen = new Box3().setFromPoints(set.car.corners.map((corner) => corner.clone().project(camera)));
      const middle = seen.getCenter(new Vector3());
      expect(Math.abs((1 + middle.x) / 2 - free.cx), `${scene.shot} at ${time} s`).toBeLessThan(0.02);
      expect(Math.abs((1 - middle.y) / 2 - free.cy), `${scene.shot} at ${time} s`).toBeLessThan(0.02);
      expect((seen.max.x - seen.min.x) / 2, `${scene.shot} at ${time} s`).toBeLessThan(free.w);
    }
  });
});
