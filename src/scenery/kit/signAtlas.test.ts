/*
 * Checks the painted sign atlas through the geometry that samples it: the texture coordinates of a
 * plane or poster pick a pixel, whose colour must be the fill of the expected cell. Other tests
 * cover mirroring, the number of painting steps and the fitting of lettering. Geometry comes from
 * the module imported here, while the tests that paint load a fresh copy.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { fitFont, kitCanvas } from './kitCanvas';
import { SIGN_CELL, signAtlasPlane, storePoster } from './signAtlas';

installCanvas();

/**
 * The sheet and its progress live in a module constant, so a reset is needed to start from an
 * unpainted atlas.
 */
async function freshAtlas() {
  vi.resetModules();
  return import('./signAtlas');
}

/**
 * Texture v runs upwards but canvas rows run downwards, hence `1 - v`.
 */
function colorAt(image: unknown, u: number, v: number): number[] {
  const canvas = image as HTMLCanvasElement;
  const pixel = canvas.getContext('2d')?.getImageData(u * canvas.width, (1 - v) * canvas.height, 1, 1);
  return [...(pixel?.data ?? [])];
}

afterEach(() => vi.unstubAllGlobals());

test.each([
  [8, [0x0d, 0x6b, 0x3a, 255]],
  [SIGN_CELL.bus, [0x5a, 0x17, 0x12, 255]],
  [SIGN_CELL.chevron, [0x11, 0x11, 0x11, 255]],
])('the plane of cell %i shows that cell', async (cell, fill) => {
  const { uv } = signAtlasPlane(cell, 4, 1).attributes;
  const { image } = (await freshAtlas()).signAtlasTexture();
  // Corner 0 is the top left and corner 3 the bottom right; 0.002 of 1024 px steps about 2 px into
  // the cell.
  expect(colorAt(image, uv.getX(0) + 0.002, uv.getY(0) - 0.002)).toEqual(fill);
  expect(colorAt(image, uv.getX(3) - 0.002, uv.getY(3) + 0.002)).toEqual(fill);
});

test('a flipped plane mirrors its own cell', () => {
  const us = (flip: boolean) => [0, 1].map((corner) => signAtlasPlane(15, 4, 1, flip).attributes.uv.getX(corner));
  expect([us(false), us(true)]).toEqual([
    [0.5, 1],
    [1, 0.5],
  ]);
});

test("a poster's sheet is plain, in the colour of its shop's sign", async () => {
  const { uv } = storePoster(3).attributes;
  const { image } = (await freshAtlas()).signAtlasTexture();
  // The sheet is merged ahead of the name, so the first four vertices are its own.
  for (const corner of [0, 1, 2, 3]) {
    expect(colorAt(image, uv.getX(corner), uv.getY(corner))).toEqual([0x1c, 0x3f, 0x7a, 255]);
  }
});

test('idle moments and missed deadlines each paint one step of the same job', async () => {
  const atlas = await freshAtlas();
  const waiting: IdleRequestCallback[] = [];
  vi.stubGlobal('requestIdleCallback', (callback: IdleRequestCallback) => waiting.push(callback));
  const idleMoment = () => waiting.shift()?.({ didTimeout: true, timeRemaining: () => 0 });

  atlas.paintSignAtlasIdle();
  for (let step = 0; step < 10; step++) idleMoment();
  let stepsLeft = 0;
  while (!atlas.paintSignAtlasUntil(0)) stepsLeft++;
  // Ten idle steps and these six match the generator's 16 yields, one before each cell; the next
  // call finishes the job.
  expect(stepsLeft).toBe(6);
  // The tenth moment left one callback queued, which must find the job done and queue no other.
  idleMoment();
  expect(waiting).toEqual([]);
});

test('lettering shrinks to fit, but never below 12 px', () => {
  const [, ctx] = kitCanvas(1, 1);
  if (!ctx) throw new Error('no canvas');
  const sizeFor = (maxWidth: number) => fitFont(ctx, 'MERCADINHO CERRADO', { px: 70, weight: 800, maxWidth });
  expect([sizeFor(5000), sizeFor(1)]).toEqual([70, 12]);
  // Called for its side effect: the fitted font stays set on `ctx` for the measurement.
  sizeFor(300);
  expect(ctx.measureText('MERCADINHO CERRADO').width).toBeLessThanOrEqual(300);
});
