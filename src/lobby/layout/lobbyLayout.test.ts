import { expect, test } from 'vitest';
import { lobbyZoom } from './lobbyLayout';

test.each([
  [1280, 720, 1.5],
  [568, 320, 0.8875],
  [3840, 2160, 2.2],
  [320, 568, 0.8114],
  [300, 500, 0.78],
  [1024, 1366, 1.35],
])('%d × %d scales the lobby by %d', (width, height, zoom) => {
  expect(lobbyZoom(width, height)).toBeCloseTo(zoom, 3);
});
