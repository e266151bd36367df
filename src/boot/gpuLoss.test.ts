// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchGpuLoss } from './gpuLoss';

const reload = vi.fn();
let canvas: HTMLCanvasElement;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.stubGlobal('location', { reload: reload.mockClear() });
  canvas = document.createElement('canvas');
});
afterEach(() => {
  // The listener on `document` outlives the test. A restored context clears its loss and its
  // timer, so a later `visibilitychange` arms nothing for this canvas.
  canvas.dispatchEvent(new Event('webglcontextrestored'));
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('a lost GPU reloads the page, but not while that would cost a run', () => {
  const onLost = vi.fn();
  let racing = true;
  watchGpuLoss(canvas, () => !racing, onLost);
  canvas.dispatchEvent(new Event('webglcontextlost'));
  // The timer fires at 6 s and 12 s, is refused both times and arms itself again. The next try, at
  // 18 s, falls within the 6 s that follow.
  vi.advanceTimersByTime(13_000);
  expect([onLost.mock.calls.length, reload.mock.calls.length]).toEqual([1, 0]);
  racing = false;
  vi.advanceTimersByTime(6000);
  expect(reload).toHaveBeenCalledOnce();
});

test('a loss in the background that is mended in time changes nothing', () => {
  const onLost = vi.fn();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  watchGpuLoss(canvas, () => true, onLost);
  canvas.dispatchEvent(new Event('webglcontextlost'));
  // While the page is hidden `arm` sets no timer, so even a minute brings no reload.
  vi.advanceTimersByTime(60_000);
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  // Coming back to view starts the 6 s afresh, and the context returns after 5 s, which cancels
  // the reload.
  vi.advanceTimersByTime(5000);
  canvas.dispatchEvent(new Event('webglcontextrestored'));
  vi.advanceTimersByTime(60_000);
  expect([onLost.mock.calls, reload.mock.calls]).toEqual([[], []]);
});
