import { Box3, BoxGeometry, type Mesh, Vector3 } from 'three';
import { describe, expect, test, vi } from 'vitest';
import { runSync } from '@/base/slicedJobs';
import { __dropBodies, hasBody, lookupBody } from '@/cars/body/bodyCache';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { CAR_MATS, colorPaintMat } from '@/cars/paint/carMaterials';
import { specialPaintMat } from '@/cars/paint/specialPaints';
import { bodyPanelSteps } from './bodyPanels';
import { flatHalfWidth, openBuild, placeOnSurface, planBody, surfaceY, surfaceZ } from './buildContext';
import { buildPlayerModel, buildPlayerModelSteps } from './buildPlayerModel';
import type { BuiltCar } from './builtCar';

const lookWith = (fields: Partial<CarLook>): CarLook => ({ ...LOOK_DEFAULTS, ...fields });
const positionsOf = ({ geometry }: Mesh) => Array.from(geometry.attributes.position.array);
const bodyOf = (car: BuiltCar) => [...car.paintMeshes, ...car.headLights, ...car.tailLights].map(positionsOf);

describe('every model', () => {
  const ownShapes = Object.values(CAR_SPECS).filter(({ fixedPaint }) => !fixedPaint);

  test.each(ownShapes.map((spec) => [spec.id, spec] as const))('%s is a whole car of its size', (model, spec) => {
    const car = buildPlayerModel(lookWith({ model, stance: 'stock' }), 'low');
    for (const mesh of meshesUnder(car.group)) expect(positionsOf(mesh).every(Number.isFinite)).toBe(true);

    const { shell, parts, probeY } = runSync(bodyPanelSteps(planBody(spec, 'low')));
    const size = new Box3().setFromArray(shell.geometry.attributes.position.array).getSize(new Vector3());
    expect(Math.abs(size.z - spec.length)).toBeLessThan(0.15);
    // Loose fenders are no part of the shell.
    const shellWidth = (spec.pods && spec.tubWidth) || spec.width;
    expect(Math.abs(size.x - shellWidth)).toBeLessThan(0.1);
    expect(parts.has('glass')).toBe(true);
    expect(probeY.hit(0, -spec.wheelShift, 0, 1)).toBeCloseTo(spec.clearance);

    expect([car.headLights.length, car.tailLights.length]).toEqual([1, 1]);
    expect(new Box3().setFromObject(car.headLights[0]).max.z).toBeLessThan(0);
    expect(new Box3().setFromObject(car.tailLights[0]).min.z).toBeGreaterThan(0);
    for (const { position } of car.wheels) {
      expect(position.y).toBe(spec.wheelR);
      expect(probeY.hit(0, position.z, 0, 1)).toBeGreaterThan(2 * spec.wheelR + 0.05);
    }
  });
});

test('builds that run interleaved give what each gives alone, and a cached body gives the same again', () => {
  const looks = ['aero', 'quadrado'].map((model) => lookWith({ model }));
  __dropBodies();
  const alone = looks.map((look) => bodyOf(buildPlayerModel(look, 'low')));
  expect(looks.map((look) => bodyOf(buildPlayerModel(look, 'low', { density: 'low' })))).toEqual(alone);

  __dropBodies();
  const builds = looks.map((look) => buildPlayerModelSteps(look, 'low'));
  const cars: BuiltCar[] = [];
  while (!cars[0] || !cars[1]) {
    builds.forEach((steps, i) => {
      cars[i] ??= steps.next().value as BuiltCar;
    });
  }
  expect(cars.map(bodyOf)).toEqual(alone);
});

test('an abandoned build stores nothing', () => {
  const steps = buildPlayerModelSteps(lookWith({ model: 'ryu' }), 'micro');
  for (let step = 0; step < 20; step++) steps.next();
  expect(hasBody('ryu', 'micro')).toBe(false);
  runSync(steps);
  expect(hasBody('ryu', 'micro')).toBe(true);
});

test('disposing a car frees nothing of its twin or of the cache', () => {
  const [gone, kept] = [0, 1].map(() => buildPlayerModel(LOOK_DEFAULTS, 'low'));
  const freed = vi.fn();
  const cached = [...(lookupBody('aero:low')?.parts.values() ?? [])];
  for (const geometry of [...meshesUnder(kept.group).map((mesh) => mesh.geometry), ...cached]) {
    geometry.addEventListener('dispose', freed);
  }
  for (const mesh of meshesUnder(gone.group)) mesh.geometry.dispose();
  expect(freed).not.toHaveBeenCalled();
  expect(gone.glow.material).not.toBe(kept.glow.material);
});

test('the look decides paint, panels, neon and wheels', () => {
  const build = (fields: Partial<CarLook>) => buildPlayerModel(lookWith(fields), 'low');
  const red = { model: 'aero_ouro', paint: '#ff0000' };
  expect(build(red).paintMeshes[0].material).toBe(specialPaintMat('excl-gold'));
  expect(build({ ...red, repaint: 'aero_ouro' }).paintMeshes[0].material).toBe(colorPaintMat(0xff0000));
  expect(meshesUnder(build({ hoodColor: '#00ff00' }).group).map(({ material }) => material)).toContain(
    colorPaintMat(0x00ff00),
  );

  expect(build({ neon: 'off' }).neonColor).toBeNull();
  expect(build({ neon: 'toxico' })).toMatchObject({ neonFx: 2, neonRgb: false });
  expect(build({ model: 'perua' }).spacer).toMatchObject({ now: 0, calipers: null });
  const [stock, stanced] = [build({}), build({ offset: 10, cb: 3 })];
  expect(stanced.wheels[1].position.x - stock.wheels[1].position.x).toBeCloseTo(stanced.spacer.max);
  expect(stanced.wheels.map(({ rotation }) => Math.sign(rotation.z))).toEqual([-1, 1, -1, 1]);
});

test('fittings find the surface, and lean with it', () => {
  const plan = planBody(CAR_SPECS.aero, 'low');
  const build = openBuild(plan, runSync(bodyPanelSteps(plan)), LOOK_DEFAULTS, {});
  expect(surfaceY(build, 0, 0.22)).toBeCloseTo(1.315, 1);
  expect(surfaceZ(build, false, 0.7, 0.5)).toBeLessThan(surfaceZ(build, false, 0, 0.5) - 0.05);
  expect(surfaceZ(build, true, 3, 0.4)).toBe(plan.measures.profile.frontZ(0.4));
  expect(flatHalfWidth(build, true, 0.4)).toBeLessThan(flatHalfWidth(build, false, 0.4));

  const spot = { front: true, x: 0, y: 0.6, height: 0.06, proud: 0 };
  const piece = placeOnSurface(build, new BoxGeometry(), CAR_MATS.chrome, spot);
  const top = piece.localToWorld(new Vector3(0, 0.05, 0)).sub(build.body.position);
  expect(surfaceZ(build, true, 0, top.y)).toBeCloseTo(top.z, 2);
});
