/*
 * Fits poles to real car models and to plain cars made of boxes, and checks where they stand, when
 * they are rebuilt and how they swing. The real models are probed with rays from above,
 * independently of the height map that the fit itself uses. The boxes have known sizes, so that
 * angles and shared measurements can be foretold. All tests need the pole's parts, which are
 * loaded once before them.
 */
import { readFileSync } from 'node:fs';
import { BoxGeometry, Group, Mesh, Raycaster, Vector3 } from 'three';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { GAPCAM_DEFAULT } from '@/cars/look/accessoryCodes';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { fitGapcam, gapcamOf, loadGapcamParts, shareGapcamMap, swingGapcam } from './gapcamFit';
import type { GapcamInst } from './gapcamModel';

// The loader fetches the model by URL; this answers with the file on disk, whose path is relative
// to the working directory. It must be in place before the parts are loaded.
vi.stubGlobal('fetch', async () => new Response(readFileSync('src/cockpit/gapcam/gapcam.glb')));
beforeAll(loadGapcamParts);

type Block = [length: number, top: number, z: number];

const CABIN: Block = [2, 1.4, 0];

/** Two metres wide, of blocks that stand on the ground. */
function blockCar(...blocks: Block[]): BuiltCar {
  const meshes = blocks.map(([length, top, z]) => new Mesh(new BoxGeometry(2, top, length).translate(0, top / 2, z)));
  return { group: new Group().add(...meshes), width: 2, length: 4 } as BuiltCar;
}

function poleOn(car: BuiltCar, code: string, theme: string | null = null): GapcamInst {
  const pole = fitGapcam(car, code, theme);
  if (!pole) throw new Error('no pole');
  return pole;
}

const degrees = (radians: number) => Math.round((radians * 180) / Math.PI);

// With and without a wing, an estate, and one whose boot lid has room.
test.each([
  ['aero', 'gt', 't'],
  ['perua', 'stock', 't'],
  ['ryu', 'stock', 'k'],
] as const)('on %s (%s wing) the cups sit on the skin and the pole clears the body', (model, wing, boot) => {
  const car = buildPlayerModel({ ...LOOK_DEFAULTS, model, wing }, 'low');
  // Listed before any pole is fitted, so the rays in `heightAt` can't hit the pole itself.
  const body = car.group.children.filter((child) => child !== car.glow && child !== car.reflection);
  const heightAt = ({ x, z }: Vector3) =>
    new Raycaster(new Vector3(x, 9, z), new Vector3(0, -1, 0)).intersectObjects(body)[0]?.point.y ?? 0;

  for (const [code, base] of [
    [GAPCAM_DEFAULT, 't'],
    ['53ck', boot],
    ['99rk', boot],
  ]) {
    const { mount } = poleOn(car, code);
    expect(mount.base).toBe(base);
    for (const { pos } of mount.cups) expect(Math.abs(pos.y - heightAt(pos))).toBeLessThan(0.015);
    // Starts 10 cm up the pole, as its foot is bound to be close to the body, and then checks
    // every 5 cm.
    for (let along = 0.1; along < mount.len; along += 0.05) {
      const point = mount.poleStart.clone().addScaledVector(mount.dir, along);
      expect(point.y - heightAt(point)).toBeGreaterThan(0.05);
    }
  }
  const { len, pitch } = poleOn(car, GAPCAM_DEFAULT).mount;
  expect([len, degrees(pitch)]).toEqual([expect.closeTo(1.711), 30]);

  const freed = vi.fn();
  gapcamOf(car)?.boomNear.geometry.addEventListener('dispose', freed);
  disposeCarModel(car);
  expect(freed).toHaveBeenCalled();
});

describe('on a car of blocks', () => {
  test('the pole is raised over a tall wing, but never beyond upright', () => {
    const pitchWith = (top: number) => poleOn(blockCar(CABIN, [0.3, top, 1.3]), '50ct').mount.pitch;
    expect([1.4, 2, 9].map((top) => degrees(pitchWith(top)))).toEqual([15, 61, 81]);
  });

  test('the same codes build nothing, another skin does, and a broken code takes the pole off', () => {
    const car = blockCar(CABIN);
    const pole = poleOn(car, GAPCAM_DEFAULT);
    // An unknown theme counts as none, so the pole is the one already there.
    expect(poleOn(car, GAPCAM_DEFAULT, 'x')).toBe(pole);
    expect(poleOn(car, GAPCAM_DEFAULT, 's').boomNear.material).not.toBe(pole.boomNear.material);
    // Only the cabin's mesh is left in the group.
    expect([fitGapcam(car, '5xct', null), gapcamOf(car), car.group.children.length]).toEqual([null, null, 1]);
  });

  test('a twin takes the measurements along', () => {
    const [car, lower] = [blockCar(CABIN), blockCar([2, 1, 0])];
    const { hub } = poleOn(car, GAPCAM_DEFAULT).mount;
    // The twin is 1 m high instead of 1.4 m, so equal hubs show that it used the other car's map.
    // Sharing must come before its first fit, since a map of its own would be kept.
    shareGapcamMap(car, lower);
    expect(poleOn(lower, GAPCAM_DEFAULT).mount.hub).toEqual(hub);
  });

  test('the wind presses the pole back, a bend leans it unless the player wants calm, and nonsense does no harm', () => {
    const lean = (steer: number, calm: boolean) => {
      const pole = poleOn(blockCar(CABIN), GAPCAM_DEFAULT);
      // One step with NaN first: if it got into the spring, the 120 good steps after it would not
      // end at the expected lean.
      swingGapcam(pole, 1 / 60, Number.NaN, Number.NaN, calm);
      for (let frame = 0; frame < 120; frame++) swingGapcam(pole, 1 / 60, 90, steer, calm);
      return [pole.sw.p, pole.sw.r];
    };
    // A speed of 90 is above the full 70, so the wind counts as 1 and the pole sinks by the whole
    // -0.045. In a bend the roll heads for -0.05, and the limit of -0.03 leaves room for the
    // shaking.
    expect(lean(1, true)).toEqual([expect.closeTo(-0.045), 0]);
    expect(lean(1, false)[1]).toBeLessThan(-0.03);
  });
});
