/*
 * Follows stickers from the fields of a look to the mesh on the car: their place on a face, the
 * way lettering runs, where they are cut off, and what the atlas holds. Building is asynchronous,
 * so `stuck` hands back a handle at once and `shown` waits until it is ready. One dark car's
 * surface serves most tests. The launch switch and the compile hook outlive a test and are set
 * afresh before each.
 */
import { createCanvas } from '@napi-rs/canvas';
import { Group, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { DecalFields } from '@/cars/look/carLook';
import { readDecals, type Sticker } from '@/cars/look/decals';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { fitted } from '../../../tests/support/cars/fittedCar';
import { EVERY_FACE, stickerFields } from '../../../tests/support/cars/liveries';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { setDecalPrepare } from './decalPrepare';
import { decalSurfaceOf } from './paintSurfaces';
import { createDecals, type DecalHandle, updateDecals } from './projectedDecals';
import { decalTextAspect, placeSticker } from './stickerPlacement';

installCanvas();
// An ordinary function, since it is called with `new`, which an arrow function does not allow; the
// object it returns replaces the new instance. The solid red gives a pixel that can be recognised
// in the atlas.
vi.stubGlobal('Image', function RedSquare() {
  const square = createCanvas(2, 2);
  Object.assign(square.getContext('2d'), { fillStyle: 'red' }).fillRect(0, 0, 2, 2);
  return Object.assign(square, { decode: async () => {} });
});

const dark = decalSurfaceOf(fitted('wolf7'));
const [PICTURE, TEXT] = EVERY_FACE;

function stuck(look: DecalFields, surface = dark): DecalHandle {
  const handle = createDecals(new Group(), look, surface);
  if (!handle) throw new Error('no stickers');
  return handle;
}

async function shown(look: DecalFields, surface = dark): Promise<DecalHandle> {
  const handle = stuck(look, surface);
  await handle.ready;
  return handle;
}

/**
 * Goes through the index, so a vertex counts once for each triangle corner that uses it, and one
 * that no triangle uses is left out.
 */
function cornersOf({ mesh: { geometry } }: DecalHandle) {
  const { position, uv } = geometry.attributes;
  return [...(geometry.index?.array ?? [])].map((at) => ({
    point: new Vector3().fromBufferAttribute(position, at),
    u: uv.getX(at),
  }));
}

beforeEach(() => {
  takeLaunchSwitches({ adesivos: true });
  setDecalPrepare(undefined);
});

// The face is 4 wide and 1 high, and the text 4 times as wide as high. In the second case x = 100
// would centre it on the edge at 2, so half its width of 0.8 pulls it back to 1.6. In the third,
// the quarter turn lets a width of 1 fill the height, and half of 0.25 keeps the centre at −1.875.
test.each<[Partial<Sticker>, object]>([
  [
    { s: 20, x: 50 },
    { cu: 1, cv: 0.5, w: 0.8, h: 0.2 },
  ],
  [
    { s: 20, x: 100, y: -100 },
    { cu: 1.6, cv: 0.1 },
  ],
  [
    { s: 120, r: 90, x: -100 },
    { cu: -1.875, cv: 0.5, w: 1, h: 0.25 },
  ],
])('a sticker %o stays on its face', (sticker, place) => {
  const placed = placeSticker({ ...TEXT, r: 0, ...sticker }, [-2, 2, 0, 1], 4);
  // Rounding removes floating-point noise, because the numbers are compared exactly.
  const rounded = Object.entries(placed).map(([name, value]) => [name, Number(value.toFixed(6))]);
  expect(Object.fromEntries(rounded)).toMatchObject(place);
});

// The nose points to −z, so text read from outside runs towards the tail on the left flank and
// towards the nose on the right.
test.each([
  ['l', 0, [0, 0, 1]],
  ['l', 1, [0, 0, -1]],
  ['r', 0, [0, 0, -1]],
  ['h', 0, [1, 0, 0]],
  ['t', 0, [1, 0, 0]],
  ['b', 0, [1, 0, 0]],
] as const)('lettering on face %s, mirrored %i, runs along %j', async (f, m, way) => {
  // Sorted by u, the first corner lies where the lettering begins in the texture and the last
  // where it ends.
  const corners = cornersOf(await shown(stickerFields([{ ...TEXT, f, m, r: 0 }]))).sort((a, b) => a.u - b.u);
  const run = corners[corners.length - 1].point.clone().sub(corners[0].point);
  expect(run.dot(new Vector3(...way))).toBeGreaterThan(0.2);
});

test('a sticker stops at a wheel arch, and goes behind the number plate', async () => {
  const corners = cornersOf(await shown(stickerFields([{ ...PICTURE, s: 120, x: 62 }])));
  // Outside the arches archTop is −∞, so this proves that the sticker reaches one; without it the
  // next check could pass on a sticker that lies elsewhere.
  expect(corners.some(({ point }) => dark.archTop(point.z) > 0)).toBe(true);
  expect(corners.filter(({ point }) => point.y < dark.archTop(point.z))).toEqual([]);

  const bare = decalSurfaceOf(fitted('wolf7', { plates: 'off' }));
  // Compares the same car with and without its plate. A difference above 2 cm marks a height where
  // the plate pushes the surface inwards, which must happen somewhere but not at 0.9.
  const dives = [0.4, 0.5, 0.6, 0.9].map((y) => Number(bare.backZ(0, y)) - Number(dark.backZ(0, y)) > 0.02);
  expect([dives.includes(true), dives.at(-1)]).toEqual([true, false]);
});

test('an atlas first drawn for lettering alone holds the picture too, and a light car has its own', async () => {
  const lettered = await shown({ ...stickerFields([TEXT]), dt: 'Primeiro' });
  const pictured = await shown({ ...stickerFields([PICTURE, TEXT]), dt: 'Primeiro' });
  // The key does not record which stickers are worn, so both looks share one atlas, drawn when
  // only lettering was asked for.
  expect(pictured.atlas).toBe(lettered.atlas);
  // The middle of the picture's 256-pixel square.
  const pixel = pictured.atlas?.texture?.image.getContext('2d')?.getImageData(128, 128, 1, 1).data;
  expect([...(pixel ?? [])]).toEqual([255, 0, 0, 255]);

  // Spreads a copy, so the shared dark surface stays as it is for other tests.
  const light = await shown(stickerFields(), { ...dark, light: true });
  expect(light.atlas?.key).toContain('|111111|f3efe6|');
});

test.each(['I', 'WWWWWWWWWWWW'])('the editor measures "%s" as the car wears it, within the band', async (dt) => {
  const look = { ...stickerFields([TEXT]), dt };
  const set = readDecals(look);
  const worn = (await shown(look)).atlas?.aspectOf(TEXT);
  expect(set && decalTextAspect(set)).toBe(worn);
  expect(worn).toBeLessThanOrEqual(dt.length > 1 ? 4 : 1);
});

test('stickers stay hidden until compiled, and only the newest build is shown', async () => {
  // Answers the visibility at the moment of the call, which shows that the mesh was still hidden
  // when compiling began.
  const compiling = vi.fn(async ({ visible }: { visible: boolean }) => visible);
  setDecalPrepare(compiling);
  const handle = await shown(stickerFields());
  expect([await compiling.mock.results[0].value, handle.mesh.visible]).toEqual([false, true]);

  // Spied on after the first build, so that only the updates count.
  const wear = vi.spyOn(handle, 'wear');
  // Both updates start before either finishes, and the overtaken one must not be worn.
  await Promise.all(['Velho', 'Novo'].map((dt) => updateDecals(handle, { ...stickerFields(), dt })));
  expect(wear).toHaveBeenCalledOnce();
  expect(handle.atlas?.key).toContain('Novo');

  await Promise.all([updateDecals(handle, stickerFields()), updateDecals(handle, {})]);
  expect([handle.mesh.visible, handle.atlas]).toEqual([false, null]);
});

test('a car that is disposed while they are built gets none, nor does one without the switch', async () => {
  const handle = stuck(stickerFields());
  // Disposing the geometry is how the overlay learns that its car is gone; here that happens
  // before the build has finished.
  handle.mesh.geometry.dispose();
  await handle.ready;
  expect([handle.dead, handle.mesh.visible, handle.atlas]).toEqual([true, false, null]);
  takeLaunchSwitches({});
  // Called directly, because `stuck` would throw on the missing handle.
  expect(createDecals(new Group(), stickerFields(), dark)).toBeUndefined();
});
