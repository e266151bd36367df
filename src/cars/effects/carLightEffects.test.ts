/*
 * Checks the lasers, particle clouds, aura and livery sheets without drawing a frame. Shader
 * patches are run by hand on the library's own source, and the rest is read from geometries,
 * materials and images. The effects take their settings from state shared by the whole module,
 * such as the accessibility flags and the effect clock, so the tests set that state first and then
 * look at what the effects make of it.
 */
import { type Material, type MeshBasicMaterial, ShaderLib, type WebGLRenderer } from 'three';
import { afterEach, expect, test } from 'vitest';
import { setClearcoat } from '@/cars/paint/carMaterials';
import { liverySheet } from '@/cars/paint/liverySheet';
import { setPaintAnim } from '@/cars/paint/paintClock';
import type { ShaderSource } from '@/render/marks';
import { a11yState } from '@/shell/a11y/a11yState';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { laserLod, makeLaser, warmLaser } from './laserBeam';
import { makeNeonFx, setNeonFxTime, themePulse, warmNeonFx } from './neonFx';
import { makePhantomAura } from './phantomAura';

installCanvas();

afterEach(() => {
  // The flag lives in one shared object, so a test that sets it would otherwise change the ones
  // after it.
  Object.assign(a11yState, { photo: false });
});

test.each([
  ['laser', warmLaser, ShaderLib.basic, ['vLaser = color.xyz', 'vLaser.yz, 1.0', 'bool isDot']],
  ['neon', warmNeonFx, ShaderLib.points, ['float cycle', 'size * grown', 'vec2 spriteUv']],
  ['aura', () => makePhantomAura(4, 2, 1), ShaderLib.points, ['float life', 'size * aSeed.z', '*= vWispFade']],
])(
  "every patch of the %s finds its place in the library's shader",
  (_, make, { vertexShader, fragmentShader }, marks) => {
    // The strings are copied into a fresh object, so patching leaves ShaderLib as it was for the
    // next case.
    const shader = { vertexShader, fragmentShader, uniforms: {} } as ShaderSource;
    (make().material as Material).onBeforeCompile(shader, {} as WebGLRenderer);
    // A text replacement that finds no target changes nothing and raises no error. Each laser mark
    // comes from a different inserted piece, so a renamed include in the library fails here
    // instead of quietly losing part of the effect.
    for (const mark of marks) expect(shader.vertexShader + shader.fragmentShader).toContain(mark);
  },
);

test('the storm flashes, but not for a photosensitive player', () => {
  const swing = () => {
    // Samples five seconds at 60 frames a second. The time has to be set before each reading,
    // because themePulse is given only the theme.
    const pulses = Array.from({ length: 300 }, (_, frame) => {
      setNeonFxTime(frame / 60);
      return themePulse(3);
    });
    return Math.max(...pulses) - Math.min(...pulses);
  };
  expect(swing()).toBeGreaterThan(1);
  Object.assign(a11yState, { photo: true });
  expect(swing()).toBeLessThan(0.17);
});

test('only themes have particles; other cars have fewer, and equal clouds are one geometry', () => {
  const [own, twin, remote] = [makeNeonFx(1, 2, 4), makeNeonFx(1, 1, 1), makeNeonFx(1, 2, 4, true)];
  expect(makeNeonFx(0, 2, 4)).toBeNull();
  // The two were asked for with different sizes, yet must hold the very same geometry object, not
  // merely an equal one.
  expect(twin?.geometry).toBe(own?.geometry);
  expect([own, remote].map((cloud) => cloud?.geometry.attributes.position.count)).toEqual([26, 18]);
});

test("an unknown laser is red, and another car's shows only from near", () => {
  // Every plain object inherits something called constructor, so a lookup by bare key would find a
  // value here instead of falling back to red.
  const laser = makeLaser({ x: 0.6, y: 0.7, z: -2 }, 'constructor');
  expect((laser.material as MeshBasicMaterial).color.getHex()).toBe(0xff1424);
  const drawn = (...view: [distance: number, dotOnly: boolean, far: boolean]) => {
    laserLod(laser, ...view);
    return laser.visible ? laser.geometry.drawRange.count : 0;
  };
  // The first is hidden because the limit of 36 m is itself out of range, the second because of
  // the far flag at only 9 m. The third draws 6 indices, the two triangles of the dot.
  expect([drawn(36, false, false), drawn(9, false, true), drawn(9, true, false)]).toEqual([0, 0, 6]);
  expect(drawn(9, false, false)).toBe(Infinity);
});

test('the aura follows the graphics options', () => {
  const { geometry, material } = makePhantomAura(4, 2, 1);
  // The options change after the aura was made, so they have to reach one that already exists.
  setClearcoat(false);
  setPaintAnim(false);
  expect([geometry.drawRange.count, (material as Material).visible]).toEqual([24, false]);
});

test('a livery sheet is painted once for each side', () => {
  // The aspects 6.001 and 6.004 count as the same sheet, and 120 pixels at about 6 to 1 give a
  // height of 20. The other side must get a sheet of its own.
  const [left, right] = [liverySheet(6.001, false, 120), liverySheet(6, true, 120)];
  expect(left.image).toMatchObject({ width: 120, height: 20 });
  expect(liverySheet(6.004, false, 120)).toBe(left);
  expect(right).not.toBe(left);
});
