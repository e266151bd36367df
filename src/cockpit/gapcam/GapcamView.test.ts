// @vitest-environment happy-dom
import { Group, MathUtils, Object3D, PerspectiveCamera, Vector3 } from 'three';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { resetA11y, setA11y } from '@/shell/a11y/a11yState';
import { type AddTarget, GapcamView } from './GapcamView';
import type { GapcamInst } from './gapcamModel';
import { gapcamFov } from './gapcamPose';

const STEP_S = 1 / 60;

interface Seen {
  key: object;
  x: number;
  z: number;
  cls?: 0 | 1;
}

/** A pole in the middle of a car at the origin, filming through the bent lens. */
function filming(aspect = 16 / 9) {
  const root = new Group();
  const eye = new Object3D();
  eye.position.set(0, 2.3, 2.2);
  // The view takes the car's frame from the parent of the pole's root, so the root hangs in a
  // second group that stands for the car.
  new Group().add(root.add(eye));
  const pole = { root, eye, mount: { hub: new Vector3(0, 1.4, 0.7) } } as GapcamInst;
  const around = { cars: [] as Seen[], chaser: null as Seen | null };
  const targets = (add: AddTarget) => {
    for (const { key, x, z, cls } of around.cars) add(key, x, z, cls);
  };
  const view = new GapcamView({ instance: () => pole, fisheye: () => true, targets, chaser: () => around.chaser });
  const camera = new PerspectiveCamera(90, aspect, view.near, 500);
  let fresh = true;
  return Object.assign(around, {
    run(seconds: number, back = false) {
      // A run of exactly STEP_S poses once, since `at` is no longer below it on the second pass.
      // `fresh` holds for the film's first pose only, so later runs go on from the aim reached so
      // far.
      for (let at = 0; at < seconds; at += STEP_S) {
        camera.fov = view.pose(camera.position, camera.quaternion, aspect, back, STEP_S, fresh);
        fresh = false;
      }
      camera.updateProjectionMatrix();
      camera.updateMatrixWorld();
    },
    /** Degrees to the right of straight ahead. */
    yaw() {
      const { x, z } = camera.getWorldDirection(new Vector3());
      // Rounding a slight turn to the left gives -0, which `toBe(0)` would refuse; adding 0 makes
      // it 0.
      return Math.round(Math.atan2(x, -z) * MathUtils.RAD2DEG) + 0;
    },
    shows(x: number, y: number, z: number) {
      const point = new Vector3(x, y, z).project(camera);
      // The depth has to be within range too: a point behind the camera can still project onto the
      // middle of the picture.
      return Math.max(Math.abs(point.x), Math.abs(point.y), Math.abs(point.z)) < 1;
    },
  });
}

const rival = (x: number, z: number): Seen => ({ key: {}, x, z });
const police = (x: number, z: number): Seen => ({ key: {}, x, z, cls: 1 });

beforeEach(() => setA11y('motion', 'off'));
afterEach(() => resetA11y());

test.each([
  ['ahead to the right', 9, -9],
  ['beside the car', 5, 2],
  ['just behind to the left', -7, 3],
])('it turns to a rival %s, and keeps both cars in the picture', (_, x, z) => {
  const film = filming();
  film.cars = [rival(x, z)];
  film.run(0.9);
  expect(film.yaw()).toBe(0);
  film.run(8);
  expect(Math.sign(film.yaw())).toBe(Math.sign(x));
  expect([film.shows(x, 0.7, z), film.shows(0, 1, -1.5)]).toEqual([true, true]);
  film.cars = [];
  film.run(8);
  expect(film.yaw()).toBe(0);
});

describe('whom it films', () => {
  // Gives the side on which the camera ends: -1 left, 0 ahead, 1 right. A car that is in both
  // lists must be the same object, because its key is what identifies it from step to step.
  const sideAfter = (first: Seen[], then: Seen[], seconds: number) => {
    const film = filming();
    film.cars = first;
    film.run(7);
    film.cars = then;
    film.run(seconds);
    return Math.sign(film.yaw());
  };
  const [left, right] = [rival(-12, -8), police(12, -8)];
  const nearer = rival(7, -4);

  test('a rival before the police, however near they are', () => {
    // The police car is about 4 m away and the rival about 14 m, yet the camera stays with the
    // rival. The next case starts on the police alone and gives the rival 5 s to take over.
    expect(sideAfter([left, right], [left, police(3, -3)], 6)).toBe(-1);
    expect(sideAfter([right], [left, right], 5)).toBe(-1);
  });

  test('a clearly nearer rival only after a while', () => {
    expect(sideAfter([left], [left, nearer], 2)).toBe(-1);
    expect(sideAfter([left], [left, nearer], 8)).toBe(1);
  });

  test('one that is out of sight for a moment', () => {
    const film = filming();
    film.cars = [left];
    film.run(7);
    const before = film.yaw();
    film.cars = [];
    film.run(1);
    expect(film.yaw()).toBe(before);
  });

  test('nobody, for players who ask for less motion', () => {
    setA11y('motion', 'on');
    expect(sideAfter([left], [left], 3)).toBe(0);
  });
});

test('looking back it shows the chaser at once, and then follows', () => {
  const film = filming();
  film.chaser = rival(8, 12);
  // One step has to be enough here, because the first pose is a cut. The second chaser comes
  // without a cut, so the camera gets 5 s to swing across.
  film.run(STEP_S, true);
  expect([film.shows(8, 0.7, 12), film.shows(0, 1, -6)]).toEqual([true, false]);
  film.chaser = rival(-8, 12);
  film.run(5, true);
  expect(film.shows(-8, 0.7, 12)).toBe(true);
});

test.each([
  [16 / 9, true, 106],
  [0.46, true, 130],
  [0.46, false, 104],
  [2, false, 64],
])('at aspect %d (bent lens: %s) it is %d degrees high', (aspect, fisheye, fov) => {
  expect(Math.round(gapcamFov(aspect, fisheye))).toBe(fov);
});
