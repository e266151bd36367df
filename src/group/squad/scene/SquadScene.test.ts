// The squad's scene without a picture: who arrives, whose car stands where, and how the row is framed.
import { PerspectiveCamera } from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { siegeSteps } from '@/lobby/scenes/siege/siegeStation';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { SquadScene, type SquadSeat } from './SquadScene';

installCanvas();

const hiss = vi.fn();
const FREE = { cx: 0.49, cy: 0.45, w: 0.44, h: 0.66 } as const;
const FRAME = { dt: 0.05, aspect: 16 / 9, free: FREE, calm: false, photo: false } as const;
const seat = (id: number): SquadSeat => ({ id, look: LOOK_DEFAULTS });

/**
 * One scene serves all tests in order: the second builds on the seats and the single hiss that the
 * first leaves behind.
 */
let scene: SquadScene;
beforeAll(() => {
  scene = new SquadScene('low', runSync(siegeSteps('low', 0)), { prepare: async () => undefined, hiss });
});

const pass = (seconds: number, frame = {}) => {
  for (let time = 0; time < seconds; time += FRAME.dt) scene.update({ ...FRAME, ...frame });
};
/**
 * Only members' cars are in this group, in the order they were added. Seat 0 gets no ParkedCar, so
 * index 0 here is seat 1.
 */
const cars = () => scene.root.getObjectByName('squad-cars')?.children ?? [];

test('whoever was here first just stands there, and whoever joins rolls out of the smoke', () => {
  scene.setSeats([seat(1), seat(2), null, null]);
  expect([cars()[0].visible, cars()[0].position.z, hiss.mock.calls.length]).toEqual([true, 0, 0]);

  // The ids of the first call are known by now, so 3 is the one newcomer. Its car is posed within
  // this call, before any update.
  scene.setSeats([seat(1), seat(2), seat(3), null]);
  const joined = cars()[1];
  expect([joined.visible, joined.position.z, hiss.mock.calls.length]).toEqual([false, -3, 1]);
  pass(1);
  expect([joined.visible, joined.position.z > -3, joined.position.z < 0]).toEqual([true, true, true]);
  pass(2);
  expect([joined.position.x, joined.position.z]).toEqual([-2.4, 0]);

  // The second leaves, and the third moves up without a second arrival.
  scene.setSeats([seat(1), seat(3), null, null]);
  // Id and look make up a car's key, so the same ParkedCar is kept and only goes from seat 2 at
  // -2.4 to seat 1 at 2.4.
  expect([cars().length, cars()[0] === joined, joined.position.x, hiss.mock.calls.length]).toEqual([1, true, 2.4, 1]);
});

test('for players who want no motion a car is simply there', () => {
  // The scene learns of calm from its frames alone, so one has to pass before the seats change, or
  // the newcomer would still hiss.
  pass(0.1, { calm: true });
  scene.setSeats([seat(1), seat(3), seat(4), null]);
  expect([cars()[1].visible, cars()[1].position.z, hiss.mock.calls.length]).toEqual([true, 0, 1]);
});

test.each([
  { width: 844, height: 390, free: { cx: 0.46, cy: 0.43, w: 0.5, h: 0.6 } },
  { width: 390, height: 844, free: { cx: 0.5, cy: 0.42, w: 0.92, h: 0.5 } },
  { width: 1280, height: 720, free: { cx: 0.45, cy: 0.45, w: 0.55, h: 0.66 } },
])('the whole row stands in the free area at $width × $height', ({ width, height, free }) => {
  vi.stubGlobal('innerWidth', width);
  vi.stubGlobal('innerHeight', height);
  const camera = new PerspectiveCamera(50, width / height);
  pass(0.1, { aspect: camera.aspect, free, calm: true });
  // Moving nearer is eased at 4 per second, so four seconds leave about e^-16 of the way; calm
  // keeps the bobbing out of the height.
  pass(4, { aspect: camera.aspect, free, calm: true });
  const { cam } = scene;
  camera.fov = cam.fov;
  camera.setViewOffset(width, height, width * cam.shiftX, height * cam.shiftY, width, height);
  camera.position.copy(cam.pos);
  camera.lookAt(cam.look);
  camera.updateMatrixWorld();
  const { l, r, t, b } = scene.carsRect(camera);
  const edge = { l: width * (free.cx - free.w / 2), r: width * (free.cx + free.w / 2) };
  expect([l >= edge.l - 2, r <= edge.r + 2, t > 0, b <= height * (free.cy + free.h / 2) + 2]).toEqual([
    true,
    true,
    true,
    true,
  ]);
  // Without a least width a row seen from much too far away would pass too. On the 844 pixel page
  // the free area is 422 wide, so the row must exceed 295.4.
  expect(r - l).toBeGreaterThan(0.7 * (edge.r - edge.l));
});
