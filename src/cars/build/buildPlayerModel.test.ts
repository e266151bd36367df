/*
 * Builds real cars and checks the finished result: their size, lamps, materials, wheels, cached
 * bodies and disposal. Looks go through the whole build, while the bare body is fetched with
 * bodyPanelSteps when a test needs to measure the shell or probe it. The body cache is shared by
 * all the tests here, so those that depend on a fresh loft empty it first. Shapes are compared as
 * copied vertex positions, which stay comparable after a car is disposed of.
 */
import { Box3, BoxGeometry, type Mesh, Raycaster, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { __dropBodies, bodyPartsOf, hasBody, lookupBody } from '@/cars/body/bodyCache';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { EXCLUSIVE_CARS } from '@/cars/catalogue/exclusiveCars';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { CAR_MATS, colorPaintMat } from '@/cars/paint/carMaterials';
import { specialPaintMat } from '@/cars/paint/specialPaints';
import { fitted, loosePieces } from '../../../tests/support/cars/fittedCar';
import { flatHalfWidth, openBuild, placeOnSurface, surfaceY, surfaceZ } from './buildContext';
import { buildPlayerModel, buildPlayerModelSteps } from './buildPlayerModel';
import type { BuiltCar } from './builtCar';
import { disposeCarModel } from './disposeCarModel';
import { planBody } from './plan/bodyPlan';
import { buildStandInModel, simplifyPolyline } from './standInModel';
import { bodyPanelSteps } from './steps/bodyPanels';

const lookWith = (fields: Partial<CarLook>): CarLook => ({ ...LOOK_DEFAULTS, ...fields });
const positionsOf = ({ geometry }: Mesh) => Array.from(geometry.attributes.position.array);
/**
 * A geometry without positions passes, and so does a group without meshes, so this finds NaN and
 * infinite coordinates but not missing parts.
 */
const hasFiniteShape = ({ group }: BuiltCar) =>
  meshesUnder(group).every(({ geometry }) => geometry.attributes.position?.array.every(Number.isFinite) ?? true);
/**
 * The precise flag measures vertices instead of transformed bounding boxes. Parent matrices are
 * not refreshed here, so callers update the group's world matrices first.
 */
const boxOf = (meshes: Mesh[]) => meshes.reduce((box, mesh) => box.expandByObject(mesh, true), new Box3());
const bodyOf = (car: BuiltCar) => [...car.paintMeshes, ...car.headLights, ...car.tailLights].map(positionsOf);

describe('every model', () => {
  // An entry with a fixed paint is left out unless it also has its own perf.
  const ownShapes = Object.values(CAR_SPECS).filter(({ fixedPaint, perf }) => !fixedPaint || perf);

  test.each(ownShapes.map((spec) => [spec.id, spec] as const))('%s is a whole car of its size', (model, spec) => {
    const car = buildPlayerModel(lookWith({ model, stance: 'stock' }), 'low');
    expect(hasFiniteShape(car)).toBe(true);

    // The build above has already stored this body, so the steps return the cached entry instead
    // of lofting again.
    const { shell, parts, probeY } = runSync(bodyPanelSteps(planBody(spec, 'low')));
    const size = new Box3().setFromArray(shell.geometry.attributes.position.array).getSize(new Vector3());
    // A spare wheel counts towards the length.
    expect(Math.abs(size.z + (spec.spare?.w ?? 0) - spec.length)).toBeLessThan(0.15);
    // Loose fenders are no part of the shell.
    const shellWidth = (spec.pods && spec.tubWidth) || spec.width;
    expect(Math.abs(size.x - shellWidth)).toBeLessThan(0.1);
    expect(parts.has('glass')).toBe(true);
    // The ray starts on the road at the centre line and goes up, so its first hit is the
    // underside.
    expect(probeY.hit(0, -spec.wheelShift, 0, 1)).toBeCloseTo(spec.clearance);

    expect(loosePieces(fitted(model))).toEqual([]);

    // The body's meshes are merged by material, so a pair of lamps ends as one mesh. With the nose
    // towards −z, the whole head lamp mesh must lie below zero and the whole tail lamp mesh above
    // it.
    expect([car.headLights.length, car.tailLights.length]).toEqual([1, 1]);
    expect(new Box3().setFromObject(car.headLights[0]).max.z).toBeLessThan(0);
    expect(new Box3().setFromObject(car.tailLights[0]).min.z).toBeGreaterThan(0);
    for (const { position } of car.wheels) {
      expect(position.y).toBe(spec.wheelR);
      // Above each axle the underside must clear the tyre's top by 3 cm: a wheel radius of 0.33
      // needs more than 0.69. The probe runs on the centre line, not at the wheel's own x.
      expect(probeY.hit(0, position.z, 0, 1)).toBeGreaterThan(2 * spec.wheelR + 0.03);
    }
  });

  test('an edition is built whole, in its own paint', () => {
    for (const { id: model, paint = '' } of EXCLUSIVE_CARS.filter(({ base }) => base)) {
      const car = buildPlayerModel(lookWith({ model }), 'micro');
      expect([hasFiniteShape(car), car.paintMeshes[0].material], model).toEqual([true, specialPaintMat(paint)]);
    }
  });

  test('the kart stands on its wheels within its size, in rust unless it is repainted', () => {
    const kart = buildPlayerModel(lookWith({ model: 'carriola' }), 'micro');
    const box = new Box3().setFromObject(kart.group, true);
    expect(hasFiniteShape(kart)).toBe(true);
    expect(Math.abs(box.min.y)).toBeLessThan(0.02);
    expect(box.max.x).toBeLessThan(kart.width / 2);
    expect(box.max.z).toBeCloseTo(kart.length / 2, 1);
    // Identity is compared, so the paint lookup must return the same material instance for the
    // same id.
    expect(kart.paintMeshes[0].material).toBe(specialPaintMat('carriola-ferrugem'));
    // The chosen colour counts only when repaint names this very model.
    const repainted = buildPlayerModel(lookWith({ model: 'carriola', repaint: 'carriola', paint: '#ff0000' }));
    expect(repainted.paintMeshes[0].material).toBe(colorPaintMat(0xff0000));
  });

  test('has a stand-in of its size, with a lamp on its skin at either end', () => {
    for (const spec of ownShapes) {
      const car = buildStandInModel(lookWith({ model: spec.id }));
      // The raycaster uses world matrices as they stand, so they have to be current before the ray
      // is cast.
      car.group.updateMatrixWorld(true);
      expect(Math.abs(boxOf(car.paintMeshes).getSize(new Vector3()).z - spec.length), spec.id).toBeLessThan(0.25);
      for (const [lamp, inwards] of [
        [car.headLights[0], 1],
        [car.tailLights[0], -1],
      ] as const) {
        const ray = new Raycaster(lamp.getWorldPosition(new Vector3()), new Vector3(0, 0, inwards));
        // Backing out 3 m puts the start outside the car: a lamp at z −2 gives an origin at −5,
        // and skin exactly at the lamp is hit at distance 3. A lamp that floats and one that is
        // sunk both show up as a difference.
        ray.ray.origin.z -= 3 * inwards;
        expect(Math.abs(ray.intersectObjects(car.paintMeshes)[0].distance - 3), spec.id).toBeLessThan(0.06);
      }
    }
    // The point at height 0.005 is within the 0.01 tolerance of the line between its neighbours
    // and goes; the corners and both ends stay.
    expect(
      simplifyPolyline(
        [
          [0, 0],
          [1, 0.005],
          [2, 0],
          [3, 1],
          [4, 0],
        ],
        0.01,
      ),
    ).toEqual([
      [0, 0],
      [2, 0],
      [3, 1],
      [4, 0],
    ]);
  });
});

test('builds that run interleaved give what each gives alone, and a cached body gives the same again', () => {
  const looks = ['aero', 'quadrado'].map((model) => lookWith({ model }));
  __dropBodies();
  const alone = looks.map((look) => bodyOf(buildPlayerModel(look, 'low')));
  // Both bodies are cached by now, and the density option must not change the shapes.
  expect(looks.map((look) => bodyOf(buildPlayerModel(look, 'low', { density: 'low' })))).toEqual(alone);

  __dropBodies();
  const builds = looks.map((look) => buildPlayerModelSteps(look, 'low'));
  const cars: BuiltCar[] = [];
  while (!cars[0] || !cars[1]) {
    builds.forEach((steps, i) => {
      // Each round advances each unfinished build by one step. A pause yields undefined, so the
      // slot stays empty until the generator returns its car, after which it is not stepped again.
      cars[i] ??= steps.next().value as BuiltCar;
    });
  }
  expect(cars.map(bodyOf)).toEqual(alone);
});

test('an abandoned build stores nothing', () => {
  const steps = buildPlayerModelSteps(lookWith({ model: 'ryu' }), 'micro');
  // Twenty steps start the build without finishing it. The same generator is later run to its end,
  // which must store the body.
  for (let step = 0; step < 20; step++) steps.next();
  expect(hasBody('ryu', 'micro')).toBe(false);
  runSync(steps);
  expect(hasBody('ryu', 'micro')).toBe(true);
});

test.each([
  ['a full car', () => buildPlayerModel(lookWith({ laser: 'red', paint: 'phantom' }), 'low', { far: true })],
  ['a kart', () => buildPlayerModel(lookWith({ model: 'carriola' }), 'low', { far: true })],
  ['a stand-in', () => buildStandInModel(LOOK_DEFAULTS)],
])('removing %s frees all of its own and nothing of its twin', (_, build) => {
  const [gone, kept] = [build(), build()];
  // Keying by uuid counts a geometry once, however many meshes use it.
  const buffersOf = ({ group }: BuiltCar) =>
    new Map(meshesUnder(group).map(({ geometry }) => [geometry.uuid, geometry]));
  const freed = new Set<string>();
  for (const [uuid, geometry] of [...buffersOf(gone), ...buffersOf(kept)]) {
    geometry.addEventListener('dispose', () => freed.add(uuid));
  }
  const before = bodyOf(kept);
  disposeCarModel(gone);
  // Only buffers that the twin does not use may be freed; shared ones must survive while it
  // stands.
  expect(freed).toEqual(new Set([...buffersOf(gone).keys()].filter((uuid) => !buffersOf(kept).has(uuid))));

  // The cache's panels lie in the buffers of the car built last.
  disposeCarModel(kept);
  expect(bodyOf(build())).toEqual(before);
});

test('the cache keeps no second copy of a panel that a car holds', () => {
  const car = buildPlayerModel(LOOK_DEFAULTS, 'low');
  const cached = [...(lookupBody('aero:low')?.parts.values() ?? [])];
  // An empty list would let the next check pass without testing anything.
  expect(cached.length).toBeGreaterThan(8);
  expect(cached.filter((part) => part.hasAttribute('position'))).toEqual([]);
  const { buffer } = car.paintMeshes[0].geometry.attributes.position.array;
  // Comparing the underlying buffers shows that the resolved panel is a view into the car's merged
  // paint mesh.
  expect(bodyPartsOf('aero', 'low')?.get('body')?.attributes.position.array.buffer).toBe(buffer);
});

test('the laser starts on the right lamp, and only the phantom paint has an aura', () => {
  const car = buildPlayerModel(lookWith({ laser: 'green', paint: 'phantom', stance: 'low' }), 'low');
  car.group.updateMatrixWorld(true);
  const start = new Vector3().fromArray(positionsOf(car.laser as Mesh));
  // Both head lamps share one box, so nearness alone would also accept a start between them; the x
  // check settles the side.
  expect(start.x).toBeGreaterThan(0.3);
  expect(boxOf(car.headLights).distanceToPoint(start)).toBeLessThan(0.03);
  expect(car.group.getObjectByName('phantomAura')).toBeDefined();
  const plain = buildPlayerModel(LOOK_DEFAULTS, 'low');
  expect([plain.laser, plain.group.getObjectByName('phantomAura')]).toEqual([undefined, undefined]);
});

test('the look decides paint, panels, neon and wheels', () => {
  const build = (fields: Partial<CarLook>) => buildPlayerModel(lookWith(fields), 'low');
  const red = { model: 'aero_ouro', paint: '#ff0000' };
  expect(build(red).paintMeshes[0].material).toBe(specialPaintMat('excl-gold'));
  expect(build({ ...red, repaint: 'aero_ouro' }).paintMeshes[0].material).toBe(colorPaintMat(0xff0000));
  // The lower half of a two-tone car covers its sills.
  for (const fields of [{ hoodColor: '#00ff00' }, { model: 'hachi', skirtColor: '#00ff00' }]) {
    expect(meshesUnder(build(fields).group).map(({ material }) => material)).toContain(colorPaintMat(0x00ff00));
  }

  expect(build({ neon: 'off' }).neonColor).toBeNull();
  expect(build({ neon: 'toxico' })).toMatchObject({ neonFx: 2, neonRgb: false });
  expect(build({ model: 'perua' }).spacer).toMatchObject({ now: 0, calipers: null });
  const [stock, stanced] = [build({}), build({ offset: 10, cb: 3 })];
  // An offset of 10 moves the wheel out by the full spacer. Wheel 1 is on the +x side, where a
  // positive z rotation tips its top inwards.
  expect(stanced.wheels[1].position.x - stock.wheels[1].position.x).toBeCloseTo(stanced.spacer.max);
  expect(stanced.wheels.map(({ rotation }) => Math.sign(rotation.z))).toEqual([-1, 1, -1, 1]);
});

test('the hood runs on to the glass', () => {
  const plan = planBody(CAR_SPECS.aero, 'low');
  // Run for its effect: it fills the cache that bodyPartsOf reads.
  runSync(bodyPanelSteps(plan));
  const hood = bodyPartsOf('aero', 'low')?.get('hood');
  const { max } = new Box3().setFromArray(hood?.attributes.position.array ?? []);
  // Stations count towards the nose, so the cabin front lies at minus its station, and the hood
  // must reach behind it. A missing hood leaves the box empty, with a maximum of −Infinity, and
  // fails.
  expect(max.z).toBeGreaterThan(-plan.measures.cabinFront);
});

test('fittings find the surface, and lean with it', () => {
  const plan = planBody(CAR_SPECS.aero, 'low');
  const build = openBuild(plan, runSync(bodyPanelSteps(plan)), LOOK_DEFAULTS, {});
  expect(surfaceY(build, 0, 0.22)).toBeCloseTo(1.315, 1);
  expect(surfaceZ(build, TAIL, 0.7, 0.5)).toBeLessThan(surfaceZ(build, TAIL, 0, 0.5) - 0.05);
  // At x = 3 the ray misses the car, so the result must be exactly the outline's value.
  expect(surfaceZ(build, NOSE, 3, 0.4)).toBe(plan.measures.profile.frontZ(0.4));
  expect(flatHalfWidth(build, NOSE, 0.4)).toBeLessThan(flatHalfWidth(build, TAIL, 0.4));

  const spot = { front: true, x: 0, y: 0.6, height: 0.06, proud: 0 };
  const piece = placeOnSurface(build, new BoxGeometry(), CAR_MATS.chrome, spot);
  // A point 5 cm up the piece's own axis is brought back into the body's frame. With proud at 0 it
  // must still lie on the skin, which holds only if the piece leans the right way.
  const top = piece.localToWorld(new Vector3(0, 0.05, 0)).sub(build.body.position);
  expect(surfaceZ(build, NOSE, 0, top.y)).toBeCloseTo(top.z, 2);
});
