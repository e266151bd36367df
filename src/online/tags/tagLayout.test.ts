// @vitest-environment happy-dom
import { Group, PerspectiveCamera } from 'three';
import { beforeAll, expect, test } from 'vitest';
import { flattenWorld } from '@/render/bend/worldBend';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import type { RemoteCar } from '../cars/RemoteCar';
import { RemoteCars } from '../cars/RemoteCars';
import { layoutNames } from './layoutNames';
import { NameTag } from './NameTag';

const DT = 1 / 60;

beforeAll(() => {
  installCanvas();
  flattenWorld();
});

interface Place {
  x: number;
  /** From the camera, which stands 8 m behind the player's car. */
  at: number;
  bot?: boolean;
}

/**
 * Builds a scene without the game: a real `RemoteCars` and camera, but cars that carry just the
 * fields `layoutNames` and its helpers read. A car's id is its index in `places`, so `watchId = 3`
 * means the fourth place and "piloto 6" the seventh.
 */
function road(show: 'tags' | 'mark', places: readonly Place[]) {
  const remotes = new RemoteCars();
  const camera = new PerspectiveCamera(60, 16 / 9);
  camera.position.set(0, 4, 8);
  camera.lookAt(0, 1, -12);
  Object.assign(remotes, { camera, viewportHeight: 720 });
  remotes.tags.show = show;
  const cars = places.map(({ x, at, bot }, id) => {
    const group = new Group();
    // The camera stands at z = 8 and looks towards negative z, so `at: 20` becomes z = −12, and a
    // negative `at` puts the car behind the camera.
    group.position.set(x, 0, 8 - at);
    return { id, nameKey: `piloto ${id}`, entry: { bot }, group, plate: new NameTag(`Piloto ${id}`, {}, !bot) };
  });
  remotes.cars.push(...(cars as unknown as RemoteCar[]));
  /** Answers the tags' forms at the end. */
  const run = (seconds: number) => {
    // The tags keep their state between calls, so each run carries on from the one before:
    // `run(1)` and then `run(2)` show the third second, not a fresh start.
    for (let t = 0; t < seconds; t += DT) layoutNames(remotes, DT);
    return cars.map(({ plate }) => plate.tier).join(' ');
  };
  return { remotes, cars, run };
}

test('of eight cars close ahead five show their names, and then only those beside the lane', () => {
  // The columns lie at x = −5.4, −1.8, 1.8 and 5.4, from 20 to 41 m away, and only the last car is
  // a bot. The names that remain later are those at ±5.4.
  const places = Array.from({ length: 8 }, (_, n) => ({ x: 1.8 * [-3, -1, 1, 3][n % 4], at: 20 + 3 * n, bot: n > 6 }));
  const { remotes, run } = road('mark', places);
  expect(run(1)).toBe('compact compact compact compact compact mark mark off');
  expect(run(2)).toBe('compact mark mark compact compact mark mark compact');
  // The party is matched by `nameKey`. Car 6 stands at x = 1.8, where others have shrunk to marks,
  // yet gets its name back.
  remotes.party = new Set(['piloto 6']);
  expect(run(0.1)).toBe('compact mark mark compact compact mark compact compact');
});

test('a name gives way upwards, then to a mark; the watched car keeps its own', () => {
  const { remotes, cars, run } = road(
    'mark',
    [5, 5.1, 5.2, 5.3].map((x, n) => ({ x, at: 30 + n / 2, bot: n === 3 })),
  );
  expect(run(1)).toBe('compact compact mark off');
  expect(cars[1].plate.sprite.position.y).toBeGreaterThan(cars[0].plate.sprite.position.y + 0.5);
  // Car 3 is the bot that had no tag at all; being watched lifts it to the full form, and car 1
  // loses its name.
  remotes.watchId = 3;
  expect(run(1)).toBe('compact mark mark full');
});

test('a car at the edge of being near does not flicker, and one that comes back is greeted', () => {
  const { cars, run } = road('mark', [{ x: -5.4, at: 43 }]);
  const at = (metres: number, seconds = 0.1) => {
    cars[0].group.position.z = 8 - metres;
    return run(seconds);
  };
  // 47 m gives a name on the way out but a mark on the way back, so the answer depends on the form
  // held before.
  expect([at(43, 3), at(47), at(50), at(47), at(43)]).toEqual(['compact', 'compact', 'mark', 'mark', 'compact']);
  // Two seconds out of sight are too short for a greeting, four are enough, and the greeting is
  // over two seconds later.
  expect([at(-20, 2), at(80), at(-20, 4), at(80), at(80, 2)]).toEqual(['off', 'mark', 'off', 'compact', 'mark']);
});

test('a weak device has names only near by, and marks beyond', () => {
  const { remotes, run } = road('mark', [
    { x: -5.4, at: 40 },
    { x: 5.4, at: 80 },
  ]);
  // In the "mark" style a far car is not left out on a weak device; names just end at 60 m, which
  // lies between these two cars.
  remotes.lite = true;
  expect(run(1)).toBe('compact mark');
});

test('the classic layout dims what stands in the way until it is well clear of it', () => {
  const { remotes, cars, run } = road('tags', [
    { x: 0, at: 25 },
    { x: -5.4, at: 70 },
  ]);
  const opacities = () => cars.map(({ plate }) => Number(plate.mat.opacity.toFixed(2)));
  run(1);
  expect(opacities()).toEqual([0.25, 1]);
  // At 44 m the tag stays dimmed when coming from 25 m, but stays clear when coming back from 60
  // m.
  cars[0].group.position.z = 8 - 44;
  run(1);
  expect(opacities()[0]).toBe(0.25);
  cars[0].group.position.z = 8 - 60;
  run(1);
  expect(opacities()[0]).toBe(1);
  cars[0].group.position.z = 8 - 44;
  run(1);
  expect(opacities()[0]).toBe(1);

  remotes.tags.dim = 1;
  cars[0].group.position.z = 8 - 25;
  run(1);
  expect(opacities()).toEqual([1, 1]);
  // With `show` at "tags" the classic layout runs even in mode "none", so it has to switch the
  // tags off itself.
  remotes.tags.mode = 'none';
  expect(run(0.1)).toBe('off off');
});
