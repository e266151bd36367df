import { Box3, BoxGeometry, Group, InstancedMesh, type Mesh, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { mirrorTurn } from './mirrorTurn';
import { isTyreMat } from './tyres';
import { wheelSetOf } from './WheelSet';
import { buildWheel } from './wheelKit';
import type { WheelOptions, WheelSide } from './wheelOptions';
import { wheelSetFor, wheelTierOptions } from './wheelPieces';

const WHEEL: WheelOptions = {
  radius: 0.34,
  width: 0.27,
  rimHex: 0xcccccc,
  spokes: 5,
  tire: 'street',
  caliper: true,
  seg: 'lite',
};
const OPEN = ['star5', 'split10', 'mesh3', 'blade', 'steelie', 'deep3', 'multi', 'twin', 'yspoke', 'rally', 'mesh'];
const CLOSED = ['turbine', 'hubcap', 'constructor'];

function mount(options: WheelOptions) {
  const set = runSync(wheelSetFor(options));
  const handles = [-1, 1, -1, 1].map((side) => set.handle(side));
  set.finish();
  const car = new Group().add(set, ...handles);
  car.updateMatrixWorld();
  const meshes = meshesUnder(set);
  const proxies = (): Mesh[] => meshes.flatMap((mesh) => mesh.userData.batchProxies());
  return { set, car, handles, meshes, proxies };
}

/** Every vertex of the meshes in the world, on a millimetre grid. */
function cellsOf(meshes: Mesh[], spread = 0): Set<string> {
  const cells = new Set<string>();
  for (const { geometry, matrixWorld } of meshes) {
    for (let i = 0; i < geometry.attributes.position.count; i++) {
      const point = new Vector3().fromBufferAttribute(geometry.attributes.position, i).applyMatrix4(matrixWorld);
      for (const corner of spread ? [0, 1, 2, 3, 4, 5, 6, 7] : [0]) {
        cells.add(
          `${point.toArray().map((at, axis) => Math.floor(at * 1000 + (corner & (1 << axis) ? spread : -spread)))}`,
        );
      }
    }
  }
  return cells;
}

test.each([...OPEN, ...CLOSED])(
  '%s: fits its tyre, has brakes if open, and its instances draw the built wheel',
  (style) => {
    const options = { ...WHEEL, style };
    const { handles, car, proxies } = mount(options);
    for (const handle of handles.slice(1)) handle.position.y = 10;
    car.updateMatrixWorld();

    const side: WheelSide = -1;
    const wheel = buildWheel(options, side);
    const { min, max } = new Box3().setFromObject(wheel, true);
    expect([max.y, -min.y]).toEqual([expect.closeTo(WHEEL.radius, 2), expect.closeTo(WHEEL.radius, 2)]);
    expect(-min.x).toBeLessThan(0.19);
    expect('caliper' in wheel.userData).toBe(OPEN.includes(style));

    const built = cellsOf(meshesUnder(wheel), 0.4);
    const drawn = [...cellsOf(proxies().filter((proxy) => proxy.matrixWorld.elements[13] === 0))];
    expect(drawn.length).toBeGreaterThan(300);
    expect(drawn.filter((cell) => !built.has(cell))).toEqual([]);
  },
);

test('a left piece that is the right one turned is found, with its angle', () => {
  const right = new BoxGeometry(0.1, 0.2, 0.05).translate(0.1, 0.1, 0.02);
  expect(mirrorTurn(right, right.clone().rotateX(0.7).rotateY(Math.PI))).toBeCloseTo(0.7, 3);
  expect(mirrorTurn(right, right.clone().scale(-1, 1, 1))).toBeNull();
});

test('instances follow the handles and are uploaded only when one moved', () => {
  const { set, car, handles, meshes } = mount(WHEEL);
  const tyres = meshes.filter((mesh) => mesh instanceof InstancedMesh).filter((mesh) => isTyreMat(mesh.material));
  expect(tyres.map((mesh) => mesh.count)).toEqual([4]);
  const uploads = () => tyres[0].instanceMatrix.version;
  const before = uploads();
  car.updateMatrixWorld();
  expect(uploads()).toBe(before);
  handles[1].rotation.x = 1;
  car.updateMatrixWorld();
  expect(uploads()).toBe(before + 1);
  expect([wheelSetOf(handles), wheelSetOf([new Group()])]).toEqual([set, null]);
});

test('evicted pieces live until the last car that draws them is disposed', () => {
  const options = { ...WHEEL, spokes: 0, rimHex: 1 };
  const [first, second] = [mount(options), mount(options)];
  const freed = vi.fn();
  first.meshes[0].geometry.addEventListener('dispose', freed);
  for (let rimHex = 2; rimHex <= 13; rimHex++) mount({ ...options, rimHex });
  for (const { geometry } of [...first.meshes, ...first.meshes]) geometry.dispose();
  expect(freed).not.toHaveBeenCalled();
  for (const { geometry } of second.meshes) geometry.dispose();
  expect(freed).toHaveBeenCalledOnce();
});

test.each([
  ['high', undefined, true, {}],
  ['mid', 'mid', true, { seg: 'mid' }],
  ['high', 'low', true, { seg: 'lite', brakes: 'lite' }],
  ['high', 'high', false, { seg: 'lite', brakes: 'lite' }],
  ['high', 'micro', false, { seg: 'micro', brakes: 'lite' }],
])('tier %s at density %s, not far: %s', (tier, density, notFar, detail) => {
  expect(wheelTierOptions(tier, density, notFar)).toEqual(detail);
});
