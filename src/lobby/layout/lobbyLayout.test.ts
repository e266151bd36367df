// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { bootMark } from '@/base/perfLog';
import { installPage } from '../../../tests/support/game/page';
import { installLobbyLayout, lobbyZoom } from './lobbyLayout';

// The height counts at half rate when lying: 1280 × 720 gives 0.5 + 0.5 × 720 / 360 = 1.5, while
// 568 × 320 is held by its width, 568 / 640 = 0.8875.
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

test('the lobby has its scale before the boot screen begins to fade', () => {
  installPage();
  installLobbyLayout();
  bootMark('menu');
  // No frame is awaited, so the mark's handler has to write the scale synchronously.
  expect(document.documentElement.style.getPropertyValue('--lz')).not.toBe('');
});
