// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { SampleList } from '@/render/quality/governor/SampleList';
import { installDevice } from '../../../tests/support/standIns/device';
import type { PerfSource } from './PerfMonitor';

/**
 * Kept outside the source so that a test can change the number of shader programs between frames.
 */
const game = { programs: 10 };
const source = {
  frameInfo: () => ({ calls: 40, triangles: 90_000 }),
  // Hands over no GPU times, which is why the report must call them unavailable.
  gpuTake: () => new SampleList(0),
  gl: () => ({ getSupportedExtensions: () => [], getExtension: () => null, getParameter: () => 'GPU' }),
  programs: () => game.programs,
  state: () => 'running',
  where: () => 'city',
  dist: () => 1200,
  render: () => ({ internal: [800, 450], pixelRatio: 1, auto: { log: [] } }),
  extra: () => ({ state: 'running', km: 1.2, quality: 'low', autoAdj: true }),
} as unknown as PerfSource;

const panel = () => document.getElementById('perf-debug');

// The panel, the fake clock and the replaced globals would otherwise reach into the next test.
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the report tells hitches from pauses and from long scripts, and counts late shaders', async () => {
  installDevice();
  const monitor = (await import('./perfSwitch')).perfCollector(source);
  let now = performance.now();
  // Moves the clock by the interval itself, so the test runs without waiting for real frames.
  const frame = (iv: number, cpu = 2): void => {
    now += iv;
    monitor.frame(now, 0, 1, cpu);
  };
  for (let count = 0; count < 97; count++) frame(20);
  // The two new programs belong to the state "running".
  game.programs += 2;
  frame(120);
  // A falling number must not be subtracted: the report still says 2 added.
  game.programs -= 5;
  frame(60);
  // An ordinary interval with a long script: it is listed as a spike because of its 40 ms of CPU
  // time, but not as a hitch.
  frame(20, 40);
  // A minute without frames is a pause. It is missing from the histogram and the hitches, yet it
  // closes the first minute.
  frame(60_000);
  // 101 calls give 99 intervals, since the first frame has none before it and the pause is left
  // out. So 97 of the 98 frames of 20 ms are counted, and both 60 and 120 are over 50 while only
  // 120 is over 100.
  expect(window.__perfReport?.()).toMatchObject({
    now: { frames: 99, intervalMs: { p50: 20, max: 120 }, gpuMs: 'indisponível' },
    session: { hitches: { over50: 2, over100: 1 }, programsAdded: { running: 2 }, byTrecho: { city: { maxMs: 120 } } },
    intervalHistogram: [
      [20, 97],
      [60, 1],
      [120, 1],
    ],
    spikes: [{ iv: 120 }, { iv: 60 }, { cpu: 40 }],
    minutes: [{ min: 1, hitch50: 2, calls: 40 }],
  });
  monitor.reset();
  // With no frames the mean is NaN, which the report shows as null and not as 0.
  expect(window.__perfReport?.()?.session).toMatchObject({ frames: 0, fps: null });
});

test('the address shows the panel for one visit, the toggle for good, and closing it stops the measuring', async () => {
  const storage = installDevice({ url: 'https://corvena.test/?perf=1' });
  const { perfPanelBoot, perfPanelToggle } = await import('./perfPanel');
  const { activePerfMonitor } = await import('./activeMonitor');
  await perfPanelBoot(source);
  expect(panel()?.textContent).toContain('40 chamadas  90k triâng.  800×450 (1x)  low');
  // Opening by the address alone must not store a choice.
  expect(storage.items.size).toBe(0);
  // The panel is already open, so the first toggle closes it and the second opens it and stores
  // the choice.
  expect([await perfPanelToggle(), await perfPanelToggle(), storage.json('corvena.perf')]).toEqual([false, true, 1]);
  panel()?.querySelector<HTMLElement>('button:last-child')?.click();
  expect([panel(), activePerfMonitor(), storage.items.size]).toEqual([null, null, 0]);
});

test('the diary notes long frames but no return from the background, and keeps its stalls longest', async () => {
  // The stored loss has no `ms` and reads as 0; 'junk' has no time and is dropped.
  const storage = installDevice({ stored: { 'corvena.diagGpu': [{ at: 1, k: 'perdida' }, 'junk'] } });
  const { installGpuDiary, gpuDiary } = await import('./gpuDiary');
  vi.useFakeTimers();
  let onFrame: FrameRequestCallback = () => {};
  // Keeps the callback that was asked for last, so that `frames` can call it with times of its
  // own.
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
    onFrame = callback;
  });
  let now = 0;
  const frames = (...gaps: number[]): void => {
    for (const gap of gaps) {
      now += gap;
      onFrame(now);
    }
  };
  installGpuDiary();
  frames(16, 300, 2500);
  document.dispatchEvent(new Event('visibilitychange'));
  // The 9000 ms follow a change of visibility and are not noted. The 14 long frames bring the list
  // to 17, one over its limit of 16, so the oldest long frame, 300, goes.
  frames(9000, ...Array(14).fill(400));
  // Still the state that the stall wrote at once; the later long frames wait for their timer.
  expect(storage.json('corvena.diagGpu')).toMatchObject([{ k: 'perdida' }, { ms: 300 }, { k: 'travada' }]);
  vi.advanceTimersByTime(4000);
  expect(storage.json('corvena.diagGpu')).toEqual(gpuDiary());
  expect(gpuDiary().map(({ ms }) => ms)).toEqual([0, 2500, ...Array(14).fill(400)]);
});
