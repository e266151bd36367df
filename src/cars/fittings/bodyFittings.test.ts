/*
 * Builds cars from the catalogue with chosen looks and measures where the things hung on them end
 * up. Two opposite questions are asked of the pieces: loosePieces must find none that hang free,
 * and cornersInTheOpen must find enough of them outside the shell to be seen. Other tests shoot
 * rays at the nose from z = -9 to learn what lies foremost, or compare positions with the body's
 * surface; the nose points to negative z and the tail to positive z. The last two tests need no
 * car and check strip sampling and the sharing of intake kits directly.
 */
import { Box3, BoxGeometry, Raycaster, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import { addMesh, type BuildContext, surfaceZ } from '@/cars/build/buildContext';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { TAIL } from '@/cars/geometry/SideProfile';
import { lampCoverMat } from '@/cars/paint/bodyMaterials';
import { PART_SLOTS } from '@/cars/parts/partSlots';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { fitted, loosePieces, piecesOf } from '../../../tests/support/cars/fittedCar';
import { sampleStrip } from './decalStrips';
import { REAR_PLATE } from './engine/exhaustOutlets';
import { buildIntakeKit } from './engine/intakeKit';
import { panelOf } from './shapes/placing';
import { evenly } from './shapes/solids';

/** How many corners of the fittings lie outside the shell. */
function cornersInTheOpen(build: BuildContext): number {
  const { probeY } = build.entry;
  const corner = new Vector3();
  let count = 0;
  for (const { geometry, matrixWorld } of piecesOf(build)) {
    for (let vertex = 0; vertex < geometry.attributes.position.count; vertex++) {
      const { x, y, z } = corner.fromBufferAttribute(geometry.attributes.position, vertex).applyMatrix4(matrixWorld);
      // A corner inside the shell has a surface both above and below it; missing either one puts
      // it in the open.
      if (probeY.hit(x, z, y, 1) === null || probeY.hit(x, z, y, -1) === null) count++;
    }
  }
  return count;
}

describe('fittings touch the body', () => {
  const specs = Object.values(CAR_SPECS);
  // Pickups are left out here and tried separately. Of equally tall cars the first is kept.
  const tallest = specs.filter(({ bed }) => !bed).reduce((best, spec) => (spec.roof[2] > best.roof[2] ? spec : best));
  const pickups = specs.filter(({ bed }) => bed).map(({ id }) => id);
  /** Look k wears the k-th option of every slot. */
  const looks = PART_SLOTS[0].options.map((_, k) =>
    Object.fromEntries(PART_SLOTS.map(({ key, options }) => [key, options[k % options.length].id])),
  );

  test('a piece that hangs in the air is noticed', () => {
    const build = fitted('vento');
    // A control for the tests below: their empty lists mean something only if a box at 1.6 m,
    // clear of the car, is reported. It is added after the build, so its world matrix has to be
    // brought up to date by hand.
    addMesh(build, new BoxGeometry(0.1, 0.1, 0.1).translate(0, 1.6, 0), lampCoverMat).updateMatrixWorld();
    expect(loosePieces(build)).toEqual(['0.00,1.60,0.00']);
  });

  // The last has a diffuser that is wider than the pieces that go on it.
  test.each(['vento', 'falke', tallest.id, ...pickups.slice(0, 1), 'rb_urus'])('every garage part on %s', (model) => {
    // There are as many looks as the first slot has options, and shorter slots start again: k = 4
    // takes option 1 of a slot of three.
    for (const look of looks) expect(loosePieces(fitted(model, look)), JSON.stringify(look)).toEqual([]);
  });

  test.each(['aero', 'quadrado', 'gemass', 'perua', 'besouro', 'unico'])(
    'the factory pieces and extras of %s',
    (model) => {
      takeLaunchSwitches({ escape2: true });
      expect(loosePieces(fitted(model, { esc: 1, fx: 'ya', sx: '0ab30' }))).toEqual([]);
    },
  );
});

test('no wing, kit or scoop vanishes into the body', () => {
  // Without wing and plates, and with the stock front bumper, the baseline holds as little as
  // possible that could add to the count.
  const bare = { wing: 'none', plates: 'off', bumperF: 'stock' };
  const before = cornersInTheOpen(fitted('falke', bare));
  for (const { key, options } of PART_SLOTS.filter((slot) => /wing|bumper|skirts|hood/.test(slot.key))) {
    for (const { id } of options.filter((option) => option.id !== 'stock' && option.id !== 'none')) {
      // The tested option is spread last so that it overrides the bare look. A single plain box
      // wholly outside would pass, as it has 24 vertices.
      expect(cornersInTheOpen(fitted('falke', { ...bare, [key]: id })) - before, `${key} ${id}`).toBeGreaterThan(20);
    }
  }
});

test.each(['track', 'jdm', 'triple'])('the %s bumper leaves low head lamps in sight', (bumperF) => {
  for (const model of ['tubarao', 'kitsune7']) {
    const build = fitted(model, { bumperF });
    const { min, max } = new Box3().setFromObject(panelOf(build, 'head') ?? expect.unreachable(), true);
    // Just 1 cm above the lamp's lower edge, the part that a tall bumper would hide first.
    const fromAhead = new Vector3(0, min.y + 0.01, -9);
    const seen = evenly(0.2, max.x, 40).map((x) => {
      // Hits come sorted by distance, so the first is what an onlooker sees. The origin is moved
      // for each ray, which is safe to do because every ray is used up before the next.
      return new Raycaster(fromAhead.setX(x), new Vector3(0, 0, 1)).intersectObject(build.body)[0]?.object.name;
    });
    expect(seen, model).toContain('shell:head');
  }
});

test.each([
  ['jdm', 'hoshi'],
  ['sport', 'hoshi'],
  ['triple', 'barra70'],
  ['triple', 'tubarao'],
])('the %s bumper covers neither fog lamp nor indicator of %s', (bumperF, model) => {
  const build = fitted(model, { bumperF });
  const { head, amber = [] } = build.spec;
  // The first low lamp, head lamps before indicators. A round one gives r, others half their
  // width.
  const { x, y, w = 0, r = w / 2 } = [...head, ...amber].find((lamp) => lamp.y < 0.5) ?? expect.unreachable();
  const covered = evenly(x - r, x + r, 8).filter((at) => {
    const ray = new Raycaster(new Vector3(at, y, -9), new Vector3(0, 0, 1));
    // A ray that meets nothing also counts as covered, because the optional chain then yields
    // undefined.
    return !ray.intersectObject(build.body)[0]?.object.name.startsWith('shell:');
  });
  expect(covered).toEqual([]);
});

test.each([
  ['dual', 2],
  ['center', 2],
  ['quad', 4],
  ['big', 1],
])('the %s exhaust ends just behind the tail, and moves back with a rear kit', (exhaust, count) => {
  const [plain, kitted] = [fitted('falke', { exhaust }), fitted('falke', { exhaust, bumperR: 'track' })];
  expect(plain.pipes).toHaveLength(count);
  plain.pipes.forEach(({ x, y, z }, pipe) => {
    // The body is read no lower than 0.35. Together the two limits put z between 1 and 14 cm ahead
    // of the surface there.
    const standsOut = z + 0.14 - surfaceZ(plain, TAIL, x, Math.max(y, 0.35));
    expect(standsOut).toBeGreaterThan(0);
    expect(standsOut).toBeLessThan(0.13);
    expect(kitted.pipes[pipe].z).toBeGreaterThan(z);
  });
});

test('pipes in the middle stay under a plate that they would cover', () => {
  for (const model of ['aero930', 'rb_g63']) {
    const build = fitted(model, { exhaust: 'center' });
    const plate = new Box3().setFromObject(build.body.getObjectByName(REAR_PLATE) ?? expect.unreachable());
    // The upper rim of the highest pipe counts, with 1 cm to spare: under a plate that begins at
    // 0.40 it must stay below 0.41.
    expect(Math.max(...build.pipes.map(({ y, r }) => y + r)), model).toBeLessThan(plate.min.y + 0.01);
  }
});

test('hood exhausts replace the rear ones, point up, and sink with the stance', () => {
  const [high, low] = [fitted('falke', { exhaust: 'hood' }), fitted('falke', { exhaust: 'hood', stance: 'low' })];
  // Also fixes the number of pipes at two; one without a direction counts as not pointing up.
  expect(high.pipes.map(({ z, dir }) => z < 0 && (dir?.[1] ?? 0) > 0.5)).toEqual([true, true]);
  expect(high.pipes[0].y - low.pipes[0].y).toBeCloseTo(0.05);
});

test('taking the hood off one car leaves it on the next', () => {
  // The stripped car has to be built first, so that a change to anything shared would show on the
  // second.
  expect(panelOf(fitted('falke', { hood: 'engine' }), 'hood')).toBeUndefined();
  expect(panelOf(fitted('falke'), 'hood')).toBeDefined();
});

test('tail lamps stand out of the body under a cover, except at low detail', () => {
  const [flat, raised] = [fitted('falke'), fitted('falke', {}, 'mid')];
  const hasCover = (build: BuildContext) => piecesOf(build).some(({ material }) => material === lampCoverMat);
  expect([hasCover(flat), hasCover(raised)]).toEqual([false, true]);
  const { position } = raised.tailLights[0].geometry.attributes;
  // One vertex of the lamp against the body at the same x and y; it must stand more than 5 mm
  // behind it.
  const proud = position.getZ(0) - surfaceZ(raised, TAIL, position.getX(0), position.getY(0));
  expect(proud).toBeGreaterThan(0.005);
});

test('both mirrors record glass that faces back, outside the side windows', () => {
  const [left, right] = fitted('aero').mirrors;
  expect(left.center.x).toBeCloseTo(-right.center.x);
  expect(right.center.x).toBeGreaterThan(right.glassX);
  // The smaller of the two, so both must pass: a unit normal may turn about 18 degrees from
  // straight back.
  expect(Math.min(left.normal.z, right.normal.z)).toBeGreaterThan(0.95);
});

test('a strip is sampled sparsely where it is straight, and closely round a bend', () => {
  // Flat up to z = 1.5, then a parabola that reaches 0.25 at z = 2.
  const zs = sampleStrip([0, 2], 0.02, 0.001, (z) => [Math.max(0, z - 1.5) ** 2]);
  expect(zs.filter((z) => z < 1.5).length).toBeLessThan(5);
  expect(zs.filter((z) => z > 1.5).length).toBeGreaterThan(6);
});

test('intake kits are shared by what they come to, and unknown codes fall back', () => {
  const order = { level: 3, turboCode: 'a', filterCode: 'a', filterColor: null, turboColor: null, reduced: false };
  // toBe compares identity: both orders must yield the very same object, not merely equal ones.
  expect(buildIntakeKit({ ...order, level: 4, turboCode: 'z', filterCode: '0' })).toBe(buildIntakeKit(order));
  expect(buildIntakeKit({ ...order, turboColor: 0xff0000 })).not.toBe(buildIntakeKit(order));
});
