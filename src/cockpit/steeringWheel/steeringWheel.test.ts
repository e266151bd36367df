import { Color, Group, type InstancedMesh, type Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { ShiftLights, shiftLightColors } from '../displays/ShiftLights';
import { buildSteeringWheel } from './buildSteeringWheel';
import { type Rim, rimOutline, sweepRim } from './rim';
import { WHEEL_STYLES } from './wheelStyles';

installCanvas();

/**
 * Ten points around the tube make eleven columns, as the first is repeated to close it; the seam
 * test's 33 depends on this.
 */
const LEAST_DETAIL = { path: 80, seg: 10 };
const leather = { rim: 0x222222, grip: 'suede', gripColor: 0x111111, stitch: 0xff0000, marker: 0xff0000 } as const;

function build(style: string) {
  return runSync(buildSteeringWheel({ style, ...leather, trim: 'alu' }, 0.18, LEAST_DETAIL));
}

test.each(WHEEL_STYLES.map(({ id }) => id))('the wheel "%s" is whole at the least detail', (style) => {
  const { mount, screen, maxTurn } = build(style);
  // Decides both expectations: wheels with a screen turn less, 1.25 radians against 1.7.
  const hasScreen = ['gt', 'hyper', 'yoke'].includes(style);
  expect([screen !== null, maxTurn]).toEqual([hasScreen, hasScreen ? 1.25 : 1.7]);
  mount.traverse((object) => {
    // Groups are visited too and have no geometry, whatever the cast says. A NaN position makes
    // the radius NaN, which fails the comparison as well.
    const { geometry } = object as Mesh;
    geometry?.computeBoundingSphere();
    if (geometry) expect(geometry.boundingSphere?.radius).toBeGreaterThan(0);
  });
});

test('an unknown style gets the racing wheel, even one that names a method of every object', () => {
  // A plain lookup of `toString` in an object finds the inherited function, so a fallback for
  // missing entries alone would not catch it.
  for (const style of ['', 'toString']) expect(build(style).screen).not.toBeNull();
});

test('pieces of a rim meet without a gap or a crease', () => {
  const points = rimOutline('flat', 0.18, 80);
  const rim: Rim = { points, sizes: points.map(() => [0.014, 0.017] as const), seg: 10 };
  // Any material will do, as `sweepRim` only passes it through.
  const material = build('round').mount.getObjectByProperty('isMesh', true) as Mesh;
  const ranges = [
    { from: 70, to: 12, material: material.material as never },
    { from: 12, to: 70, material: material.material as never },
  ];
  const [[first], [second]] = sweepRim(rim, ranges);
  for (const name of ['position', 'normal']) {
    const [a, b] = [first.attributes[name].array, second.attributes[name].array];
    // One ring is 11 columns of 3 numbers. Each piece's last ring must equal the other's first,
    // once at index 12 and once at 70.
    expect([...a.slice(-33)]).toEqual([...b.slice(0, 33)]);
    expect([...b.slice(-33)]).toEqual([...a.slice(0, 33)]);
  }
});

/** How bright each lamp is. */
function lampsAt(rpm: number, limiter = false, time = 0): number[] {
  // All lamps may lie at the origin, since only their colours are read.
  const places = Array.from({ length: 15 }, () => new Vector3());
  const lights = new ShiftLights(new Group(), places, 0.003, shiftLightColors(15));
  lights.update(rpm, limiter, time);
  const color = new Color();
  return places.map((_, lamp) => {
    (lights.mesh as InstancedMesh).getColorAt(lamp, color);
    return Math.max(color.r, color.g, color.b);
  });
}

test('the shift lights fill with the revs, then blink', () => {
  expect(lampsAt(0.71).every((lamp) => lamp < 0.1)).toBe(true);
  // Seven lamps are fully lit and the eighth, index 7, is still coming up at 0.8, below the
  // filter's threshold of 1.
  const half = lampsAt(0.8275);
  expect(half.filter((lamp) => lamp > 1)).toHaveLength(7);
  expect(half[7]).toBeCloseTo(3.2 / 4);
  // Samples the last lamp in the middle of two successive phases, at 0.05 and 0.15 s for a rate of
  // 10, away from the moment it switches.
  const blinks = (rpm: number, limiter: boolean, perS: number) =>
    [0.5, 1.5].map((phase) => lampsAt(rpm, limiter, phase / perS)[14]);
  expect(blinks(0.925, false, 10)).toEqual([expect.closeTo(0.03), expect.closeTo(3.4)]);
  expect(blinks(0.5, true, 14)).toEqual([expect.closeTo(3.4), expect.closeTo(3.2)]);
});
