/*
 * Checks where paint is found on a car and which areas are offered to stickers and stripes. The
 * sampler and the blending rule are tried on plain boxes and numbers, and the surfaces on fitted
 * catalogue cars, whose measures serve as the yardstick. Stations count towards the nose while z
 * grows towards the tail, which is why stations are negated before they are passed as z.
 */
import { BoxGeometry, Group, Mesh } from 'three';
import { expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { takesBanner } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { fitted } from '../../../tests/support/cars/fittedCar';
import { blendSurface, bodySurfaceSampler } from './bodySurfaceSampler';
import { decalSurfaceOf, stripeSurfaceOf } from './paintSurfaces';

// The sampler compares performance.now with its last question and waits by setTimeout, so its idle
// time passes only if both clocks advance together.
vi.useFakeTimers();

test('the sampler answers in the frame of its root, ignores stickers, and forgets after six idle seconds', () => {
  // Half extents of 1, 0.5 and 2 are the expected answers. The larger box named 'decals' would
  // give 1.5, 1.5 and 2.5 if it were sampled.
  const skin = new Mesh(new BoxGeometry(2, 1, 4));
  const root = new Group().add(skin, Object.assign(new Mesh(new BoxGeometry(3, 3, 5)), { name: 'decals' }));
  root.position.set(9, 9, 9);
  const sampler = bodySurfaceSampler(root);
  // Only x is warmed, so the first questions along y and z build their grids on the spot.
  runSync(sampler.warm(['x']));
  const answers = () => [sampler.side(-1, 0.1, 0.2), sampler.top(0.1, 0.2), sampler.back(0.1, 0.2), sampler.top(5, 0)];
  expect(answers()).toEqual([-1, 0.5, 2, null]);
  // The triangles were copied when first needed, so this change stays unseen until they are
  // dropped.
  skin.scale.setScalar(2);
  vi.advanceTimersByTime(5900);
  expect(answers()).toEqual([-1, 0.5, 2, null]);
  // The timer set at the start fires at 6000 ms, finds the last question only 100 ms old and waits
  // another 5900. It lets go at 11900, exactly where this step ends.
  vi.advanceTimersByTime(6000);
  expect(answers()).toEqual([-2, 1, 4, null]);
});

// Outwards is negative x here: −0.94 lies 0.04 outside and is taken, −0.97 lies 0.07 outside and
// exceeds 0.06, and −0.85 lies 0.05 inside and exceeds 0.03.
test.each([
  [-0.9, -0.94, -0.94],
  [-0.9, -0.97, -0.9],
  [-0.9, -0.85, -0.9],
  [-0.9, null, -0.9],
  [null, -0.5, -0.5],
])('on the left flank, a shell at %s and paint at %s give %s', (shell, sampled, blended) => {
  expect(blendSurface(shell, sampled, -1)).toBe(blended);
});

test.each(['aero', 'falke', 'perua', 'stallion'])('every area of %s lies on its skin', (model) => {
  const build = fitted(model, { paint: 'white' });
  const [decals, stripes] = [decalSurfaceOf(build), stripeSurfaceOf(build)];
  expect(decals.light).toBe(true);
  for (const [u0, u1, v0, v1] of [...Object.values(decals.rects), stripes.side]) expect(u0 < u1 && v0 < v1).toBe(true);

  const [, roofFrom, roofTo] = stripes.roof;
  const [, hoodFrom, hoodTo] = stripes.hood;
  expect(Math.abs(Number(stripes.topY(0, -(roofFrom + roofTo) / 2)) - build.spec.roof[2])).toBeLessThan(0.1);
  expect(stripes.topY(0, -hoodTo)).toBeGreaterThan(0.5);
  expect(stripes.glass?.px0).toBeGreaterThan(roofFrom);
  expect(stripes.glass?.px1).toBeLessThan(hoodFrom);
  expect(stripes.sideHit(1, 0.6, 0.05)).toBe(true);
  // The left flank has negative x, so adding half the width leaves just the deviation.
  expect(Math.abs(Number(decals.sideX(-1, 0.6, 0)) + build.spec.width / 2)).toBeLessThan(0.12);
  expect(decals.backZ(0, 0.6)).toBeGreaterThan(build.spec.length / 2 - 0.3);
  expect(decals.archTop(build.measures.rearZ)).toBeGreaterThan(2 * build.spec.wheelR);
});

test('the flank ends where hood and boot fall away, and where the tail is drawn up', () => {
  const { sideX, rects } = decalSurfaceOf(fitted('falke'));
  const [noseZ, tailZ, bottom, top] = rects.l;
  // Three heights at the nose come first, then the same three at the tail.
  const corners = [noseZ, tailZ].flatMap((z) => [bottom, 0.5, top].map((y) => sideX(-1, y, z) !== null));
  expect(corners).toEqual([true, true, false, false, true, false]);
});

test.each(['besouro', 'rb_g63', 'aero930', 'brasa'])(
  'the windscreen of %s has room for a banner as its measures say',
  (model) => {
    // One side measures the built shell, the other knows the spec alone; they have to agree.
    expect(stripeSurfaceOf(fitted(model)).glass !== undefined).toBe(takesBanner(CAR_SPECS[model]));
  },
);

test('nothing is laid over an open bed, or over an engine', () => {
  const [closed, open] = ['stock', 'engine'].map((hood) => stripeSurfaceOf(fitted('aero', { hood })));
  // z = −1.6 lies over the hood and z = 0 behind it, so an open hood blanks the first and leaves
  // the second.
  expect([closed.topY(0.1, -1.6), open.topY(0.1, -1.6), open.topY(0.1, 0)]).toEqual([
    expect.any(Number),
    null,
    expect.any(Number),
  ]);
  expect([closed.deck, stripeSurfaceOf(fitted('rb_amarok')).deck]).toEqual([expect.any(Array), undefined]);
});
