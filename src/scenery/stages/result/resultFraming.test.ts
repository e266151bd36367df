/*
 * Checks the free-room search against exact rectangles, then the whole path from panel to picture:
 * a framing becomes a shot, the shot sets up a real camera, and two floor points around the car
 * are projected back to window pixels.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { aimShot, framingFor, largestFreeRect, ResultShot } from './resultFraming';

// Edges land on the 16 px grid after a 10 px margin: a column at 800 blocks from 790, which the
// cell from 784 to 800 overlaps, so 784 px stay free.
test.each([
  ['beside a column', [{ x: 800, y: 0, w: 480, h: 720 }], { x: 0, y: 0, w: 784, h: 720 }],
  [
    'in a squarer place before a larger thin strip',
    [
      { x: 400, y: 170, w: 880, h: 550 },
      { x: 0, y: 500, w: 400, h: 220 },
    ],
    { x: 0, y: 0, w: 384, h: 480 },
  ],
  [
    'in a low window before a larger strip that is too narrow for the car',
    [
      { x: 170, y: 0, w: 940, h: 180 },
      { x: 170, y: 360, w: 940, h: 360 },
    ],
    { x: 0, y: 192, w: 1280, h: 144 },
  ],
  ['nowhere on a full screen', [{ x: 0, y: 0, w: 1280, h: 720 }], null],
])('the free room is %s', (_, taken, room) => {
  expect(largestFreeRect(1280, 720, taken)).toEqual(room);
});

test.each([
  [1280, 720, { x: 800, y: 0, w: 480, h: 720 }],
  [390, 844, { x: 0, y: 440, w: 390, h: 404 }],
  [320, 568, { x: 0, y: 210, w: 320, h: 358 }],
])('in a window of %i × %i the car is framed clear of the panel', (width, height, panel) => {
  const shot = new ResultShot();
  aimShot(shot, framingFor(width, height, [panel]), 0);
  const camera = new PerspectiveCamera(shot.fov, width / height);
  camera.setViewOffset(width, height, width * shot.shiftX, height * shot.shiftY, width, height);
  camera.position.copy(shot.pos);
  camera.lookAt(shot.look);
  camera.updateMatrixWorld();
  for (const side of [-1, 1]) {
    const corner = shot.look
      .clone()
      .set(0.9 * side, 0, 2.1 * side)
      .project(camera);
    const [x, y] = [((1 + corner.x) * width) / 2, ((1 - corner.y) * height) / 2];
    // A panel that starts at 0 on an axis sets no limit there, so the window's own size takes its
    // place.
    expect([x > 0 && x < (panel.x || width), y > 0 && y < (panel.y || height)]).toEqual([true, true]);
  }
});
