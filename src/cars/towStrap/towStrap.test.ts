/*
 * Checks how straps are placed, hung, recoloured, shared, swung and freed. Block cars give exact
 * figures for the mounts and the sway, while four player models show that the loops clear a shaped
 * body. Measurements stay with a car's group, so the order of calls matters where one car is used
 * twice.
 */
import { BoxGeometry, Group, Mesh, Raycaster, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar, ExhaustOutlet } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import {
  animateTowStrap,
  ensureTowStrap,
  hasTowStrap,
  shareTowFit,
  type TowStrap,
  towBuildCount,
  towMounts,
} from './towStrap';

type Block = [height: number, length: number, y: number, z: number];

const SLAB: Block = [0.6, 4, 0.4, 0];
const LEFT = { side: 'l', color: '1' } as const;

/** Two metres wide, of blocks. */
function blockCar(blocks: Block[], pipes: ExhaustOutlet[] = []): BuiltCar {
  const meshes = blocks.map(
    ([height, length, y, z]) => new Mesh(new BoxGeometry(2, height, length).translate(0, y, z)),
  );
  // The length stays 4 whatever the blocks are, so nose and tail begin 0.225 × 4 = 0.9 m from the
  // middle. With a half width of 1, the probe's shares are distances in metres.
  return { group: new Group().add(...meshes), pipes, width: 2, length: 4 } as BuiltCar;
}

function strapOn(car: BuiltCar, code: string): TowStrap {
  const strap = ensureTowStrap(car, code, false);
  if (!strap) throw new Error('no place for a strap');
  return strap;
}

const pipeAt = (x: number): ExhaustOutlet => ({ x, y: 0.25, z: 2, r: 0.04 });

// Rows expect x, y, z and loop length. Above the row of pipes the loop ends at 0.42 − 0.1 = 0.32,
// just over their tops at 0.29. The high nose starts at 0.8, above the bumper band, so no mount is
// found.
test.each<[string, BuiltCar, 'f' | 'r', number[]]>([
  ['a flat tail', blockCar([SLAB]), 'r', [-0.56, 0.3, 2, 0.22]],
  ['beside a pipe', blockCar([SLAB], [pipeAt(-0.6)]), 'r', [-0.4, 0.3, 2, 0.22]],
  ['above a row of pipes', blockCar([SLAB], [-0.4, -0.6, -0.8].map(pipeAt)), 'r', [-0.56, 0.42, 2, 0.1]],
  ['from a thin low lip', blockCar([SLAB, [0.02, 0.2, 0.14, -2]]), 'f', [-0.56, 0.14, -2.1, 0.07]],
  [
    'nowhere on a high nose',
    blockCar([
      [0.6, 2, 0.4, 1],
      [0.2, 2, 0.9, -1],
    ]),
    'f',
    [],
  ],
])('a strap hangs %s', (_, car, where, mount) => {
  const found = towMounts(car, { ...LEFT, where }).flatMap(({ x, y, z, len }) => [x, y, z, len]);
  expect(found.map((metres) => Number(metres.toFixed(3)))).toEqual(mount);
});

test.each(['aero', 'wolf7', 'rb_amarok', 'stallion'])('on %s all four loops hang outside the body', (model) => {
  const car = buildPlayerModel({ ...LOOK_DEFAULTS, model }, 'low');
  const body = car.group.children[0].children.filter((mesh) => mesh !== car.glow);
  const { position, aPivot } = strapOn(car, 'ab1').mesh.geometry.attributes;
  const corners = new Set<string>();
  // Full detail has four vertices to a row, so this takes one from each row. A buckle's 24
  // vertices keep the stride in step, and their weight of 0 skips them, as it does the loop's top
  // quarter.
  for (let vertex = 1; vertex < position.count; vertex += 4) {
    const weight = aPivot.getW(vertex);
    if (Math.abs(weight) < 0.2) continue;
    const point = new Vector3().fromBufferAttribute(position, vertex).setX(aPivot.getX(vertex));
    const end = Math.sign(weight);
    const [hit] = new Raycaster(point.clone().setZ(5 * end), new Vector3(0, 0, -end)).intersectObjects(body);
    expect(end * (point.z - (hit?.point.z ?? 0))).toBeGreaterThan(-0.01);
    corners.add(`${end},${Math.sign(point.x)}`);
  }
  expect(corners.size).toBe(4);

  const freed = vi.fn();
  strapOn(car, 'ab1').mat.addEventListener('dispose', freed);
  disposeCarModel(car);
  expect(freed).toHaveBeenCalled();
});

test('another colour builds nothing, another place does, and a twin takes the measurements', () => {
  const car = blockCar([SLAB]);
  const red = strapOn(car, 'rl1');
  const built = towBuildCount();
  expect(strapOn(car, 'rla')).toBe(red);
  expect([towBuildCount(), red.u.uTowTheme.value]).toEqual([built, 3]);
  expect(strapOn(car, 'rb1')).not.toBe(red);
  expect(red.mesh.parent).toBeNull();
  expect([ensureTowStrap(car, 'zzz', false), hasTowStrap(car), car.group.children.length]).toEqual([null, false, 1]);

  // The bodies differ from `car` on purpose: a tail at 2 can only be borrowed, one at 2.5 only
  // measured. `measured` must be probed before the sharing, which leaves a car with known corners
  // alone.
  const [twin, measured] = [blockCar([[0.6, 5, 0.4, 0]]), blockCar([[0.6, 5, 0.4, 0]])];
  const tailOf = (other: BuiltCar) => towMounts(other, { ...LEFT, where: 'r' })[0].z;
  tailOf(measured);
  for (const other of [twin, measured]) shareTowFit(car, other);
  expect([tailOf(twin), tailOf(measured)]).toEqual([2, 2.5]);
});

test.each([
  [0, 0, false, [0, 0, 0.035]],
  [75, 1, false, [1.05, -0.32, 0.165]],
  [120, 1, true, [1.05, 0, 0]],
  [Number.NaN, Number.NaN, false, [0, 0, 0.035]],
])('at %d m/s, steering %d, calm %s, it settles at lift, roll and flutter %j', (speed, steer, calm, sway) => {
  const strap = strapOn(blockCar([SLAB]), 'rl1');
  // Three seconds at a follow rate of 4 leave exp(−12), about 0.000006, of the starting distance,
  // well inside the tolerance.
  for (let frame = 0; frame < 180; frame++) animateTowStrap(strap, 1 / 60, speed, steer, calm);
  expect(strap.u.uTowSway.value.distanceTo(new Vector3(...sway))).toBeLessThan(0.001);
});
