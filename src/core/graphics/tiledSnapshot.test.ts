/*
 * Runs the tiled snapshot on a 2D canvas, with one flat red for each tile, so a pixel of the
 * finished picture tells which tile landed there. The queued jobs are run by hand, one for each
 * frame.
 */
import { createCanvas } from '@napi-rs/canvas';
import { Vector4 } from 'three';
import { expect, test, vi } from 'vitest';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import type { Game } from '../Game';
import { snap } from './tiledSnapshot';

installCanvas();

/** Every tile is painted in a red that tells its turn. */
async function snapOn(width: number, height: number, afterFrame = (_canvas: { width: number }) => {}) {
  const canvas = createCanvas(width, height);
  const engine = {
    getViewport: () => new Vector4(),
    getScissor: () => new Vector4(),
    getScissorTest: () => false,
    getPixelRatio: () => 2,
    setViewport() {},
    setScissor() {},
    setScissorTest: vi.fn(),
  };
  const graphics = { snapJobs: [] as (() => void)[] };
  const game = { canvas, graphics, loop: {}, renderer: { renderer: engine } } as unknown as Game;
  let tiles = 0;
  const paint = (_engine: unknown, tile: { width: number; height: number }) => {
    const pen = canvas.getContext('2d');
    pen.fillStyle = `rgb(${++tiles * 10}, 0, 0)`;
    pen.fillRect(0, height - tile.height, tile.width, tile.height);
    return tiles;
  };
  const snapshot = snap(game, paint, 980, 551);
  // Each job queues the next one, so the queue is asked again after every job.
  for (let job = graphics.snapJobs.shift(); job; job = graphics.snapJobs.shift()) {
    job();
    afterFrame(canvas);
    expect(engine.setScissorTest).toHaveBeenLastCalledWith(false);
  }
  return snapshot;
}

test('the tiles land in their places, up to the last corner', async () => {
  const snapshot = await snapOn(640, 360);
  const redAt = (x: number, y: number) => snapshot?.canvas.getContext('2d')?.getImageData(x, y, 1, 1).data[0];
  // 980 × 551 is drawn at 1470 × 827, so 640 × 360 gives three columns and three rows. Pixel (500,
  // 300) comes from (750, 450), in the fifth tile: red 50.
  expect([snapshot?.data, redAt(2, 2), redAt(977, 2), redAt(500, 300), redAt(977, 548)]).toEqual([9, 10, 30, 50, 90]);
  expect((await snapOn(1920, 1080))?.data).toBe(1);
});

test('there is none on a tiny canvas, or on one that shrinks meanwhile', async () => {
  vi.spyOn(console, 'warn').mockReturnValueOnce();
  // 200 × 100 would need 8 × 9 = 72 tiles, more than the 12 allowed.
  expect(await snapOn(200, 100)).toBeNull();
  // The first tile fits; the second finds the canvas narrower than its 640 pixels.
  expect(await snapOn(640, 360, (canvas) => Object.assign(canvas, { width: 300 }))).toBeNull();
});
