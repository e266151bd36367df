/*
 * Paints stripes on fitted cars and judges the result by the triangles that come out, read back as
 * corners in drawing order. Most tests go through `painted`, which makes a fresh handle, and
 * `cornersOf`, which turns its mesh into points that can be compared with the body's own
 * measurements. Lengths are in metres, and a place `u` along the car is `-z`. The last two tests
 * follow a handle through repainting and disposal, including the banner texts it shares through
 * the cache. The spy on `console.warn` and that cache are shared by the whole file.
 */
import { Box3, Color, Group, type Mesh, Triangle, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { type StripeSurface, stripeSurfaceOf } from '@/cars/decals/paintSurfaces';
import { STRIPE_TYPES, type StripeLayer } from '@/cars/look/stripes';
import { fitted } from '../../../tests/support/cars/fittedCar';
import { stripeFields } from '../../../tests/support/cars/liveries';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { createFaixas, type StripeHandle, updateFaixas } from './faixas';

installCanvas();
/**
 * A painter's error is caught and only reported here, so this spy is how a test notices it.
 */
const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
const coupe = stripeSurfaceOf(fitted('aero'));

/**
 * A code whose `extraMax` is 2 stands for three designs, the code followed by 0, 1 or 2; the
 * others count once.
 */
const DESIGNS = STRIPE_TYPES.flatMap(({ code, extraMax }) => (extraMax === 2 ? [0, 1, 2].map((x) => code + x) : code));

function painted(body: StripeSurface, layers: string, more?: Partial<StripeLayer>, text?: string): StripeHandle {
  const handle = createFaixas(new Group(), stripeFields(layers, more, text), body);
  if (!handle) throw new Error(`"${layers}" is no stripe`);
  return handle;
}

/** The corners of its triangles in drawing order, or those of one colour. */
function cornersOf({ geometry: { index, attributes } }: Mesh, hex?: number): Vector3[] {
  // Read through the index, because the mesher also stores a vertex at the origin for each place
  // off the surface, and those must not count as painted.
  return [...(index?.array ?? [])]
    .filter((at) => hex === undefined || new Color().fromBufferAttribute(attributes.color, at).getHex() === hex)
    .map((at) => new Vector3().fromBufferAttribute(attributes.position, at));
}

test.each(['aero', 'wolf7', 'rb_amarok'])(
  'every design paints something of its own on %s, at every extreme',
  (model) => {
    const body = stripeSurfaceOf(fitted(model));
    const car = new Box3(new Vector3(-1.2, 0.1, -3), new Vector3(1.2, 2.2, 3));
    // Calls left over from the model before would fail the check at the end.
    warnings.mockClear();
    for (const setting of [{}, { w: 0, p: 0, o: 0 }, { w: 35, p: 34, o: 8 }]) {
      const drawings = DESIGNS.map((design) => cornersOf(painted(body, design, setting).mesh));
      expect(DESIGNS.filter((_, i) => !drawings[i].every((corner) => car.containsPoint(corner)))).toEqual([]);
      // At the extreme settings a design only has to stay within the box; having triangles, and
      // different ones from every other design, is asked of the default setting alone.
      if ('w' in setting) continue;
      expect(DESIGNS.filter((_, i) => drawings[i].length === 0)).toEqual([]);
      expect(new Set(drawings.map((corners) => JSON.stringify(corners))).size).toBe(DESIGNS.length);
    }
    expect(warnings).not.toHaveBeenCalled();
  },
);

test('a low side line goes over the wheel arches, facing outwards, and on the right only when mirrored', () => {
  const corners = cornersOf(painted(coupe, 'b', { p: 4, mirror: false }).mesh);
  const overArches = corners.filter(({ z }) => coupe.archTop(z) > 0.6);
  // Both signs of `z` show that the line passes over the front arch and the rear one.
  expect(new Set(overArches.map(({ z }) => Math.sign(z))).size).toBe(2);
  expect(corners.filter(({ x, y, z }) => x > 0 || y < coupe.archTop(z))).toEqual([]);
  // The first three corners are one triangle; on the left flank, where `x` is negative, its normal
  // has to point to negative `x`.
  expect(new Triangle(...corners.slice(0, 3)).getNormal(new Vector3()).x).toBeLessThan(0);
});

test('a side line is whole where the hood lies lower than the line would', () => {
  const body = stripeSurfaceOf(fitted('kitsune7'));
  const stations = cornersOf(painted(body, 'b', { p: 4 }).mesh).map(({ z }) => z);
  const overFrontArch = stations.filter((z) => z < 0 && body.archTop(z) > 0.6).sort((a, b) => a - b);
  // `slice(1)` shifts the list by one, so each station is compared with the one before it. A
  // missing cell would show as a gap in the sorted stations.
  expect(Math.max(...overFrontArch.slice(1).map((z, i) => z - overFrontArch[i]))).toBeLessThan(0.08);
});

test('a high side line runs straight over the wheel arches', () => {
  const heights = cornersOf(painted(stripeSurfaceOf(fitted('rb_g63')), 'b', { p: 30, w: 0 }).mesh).map(({ y }) => y);
  expect(Math.max(...heights) - Math.min(...heights)).toBeLessThan(0.05);
});

test('a side line ends at fenders that stand off the body', () => {
  const body = stripeSurfaceOf(fitted('besouro'));
  for (const p of [0, 12]) {
    const stations = cornersOf(painted(body, 'b', { p }).mesh).map(({ z }) => -z);
    expect(stations.filter((u) => u > -0.65).length).toBeGreaterThan(100);
    expect(stations.filter((u) => u > 0.85)).toEqual([]);
  }
});

test('"17" has its narrow digit first for whoever looks at either flank', () => {
  const digits = cornersOf(painted(coupe, 'g17', { parts: 4, o: 0 }).mesh, 0x111111);
  // `side` is measured along `u`, so its middle changes sign to become a `z`.
  const middle = -(coupe.side[0] + coupe.side[1]) / 2;
  for (const side of [-1, 1]) {
    // Positive means to the right for someone facing that flank: towards positive `z` on the left
    // side of the car, towards negative `z` on the right.
    const rightwards = digits.filter(({ x }) => x * side > 0).map(({ z }) => -side * (z - middle));
    expect(Math.max(...rightwards)).toBeGreaterThan(-2 * Math.min(...rightwards));
  }
});

test('a painter that fails loses its own layer and no other', () => {
  // Only the middle layer meets the throwing `sideHit`, so what remains must have as many corners
  // as the other two layers painted alone.
  const broken = { ...coupe, sideHit: (): boolean => expect.unreachable() };
  expect(cornersOf(painted(broken, 'a-b-f').mesh)).toHaveLength(cornersOf(painted(coupe, 'a-f').mesh).length);
  expect(warnings).toHaveBeenCalled();
});

test('stripes are repainted in place only when they differ, in two draws at most, and never after disposal', () => {
  const handle = painted(coupe, 'a-h');
  const { mesh } = handle;
  const first = { geometry: mesh.geometry, text: handle.text };
  expect(mesh.geometry.groups).toHaveLength(2);
  // An equal key returns early, which leaves the very same geometry in place.
  updateFaixas(handle, stripeFields('a-h'));
  expect(mesh.geometry).toBe(first.geometry);
  // Without stripes the mesh is hidden and the text given back, yet the handle stays alive and can
  // be painted again.
  updateFaixas(handle, {});
  expect([mesh.visible, handle.key, handle.text, handle.dead]).toEqual([false, '', null, false]);
  // A banner with no text has no lettered triangles, hence a single group and no second material.
  updateFaixas(handle, stripeFields('h', {}, ''));
  expect([mesh.visible, mesh.geometry.groups.length]).toEqual([true, 1]);
  updateFaixas(handle, stripeFields('h'));
  // The text lay idle in the cache meanwhile, so the same entry comes back.
  expect(handle.text).toBe(first.text);

  const last = mesh.geometry;
  // Disposing the geometry ends the handle: it gives back its text, and later updates are ignored.
  last.dispose();
  updateFaixas(handle, stripeFields('k1'));
  expect(mesh.geometry).toBe(last);
  expect(handle.text).toBeNull();
});

test('a banner text in use is kept, and of the unused ones the last three', () => {
  const disposed: string[] = [];
  const handles = ['Um', 'Dois', 'Tres', 'Quatro', 'Cinco'].map((text) => {
    const handle = painted(coupe, 'h', {}, text);
    handle.text?.mat.addEventListener('dispose', () => disposed.push(text));
    return handle;
  });
  // Four texts fall idle in turn, from "Dois" to "Cinco". Three may stay, so the one idle longest
  // goes, while "Um" is still held by its mesh.
  for (const { mesh } of handles.slice(1)) mesh.geometry.dispose();
  expect(disposed).toEqual(['Dois']);
});
