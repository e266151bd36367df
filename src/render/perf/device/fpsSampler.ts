/** Now and then counts the display's frames for a moment, so that a bug report can say how the game has been running. */
import { once } from '@/base/loading/once';

const SAMPLING = { firstAfterMs: 5000, everyMs: 20_000, forMs: 2000, leastFrames: 6, kept: 15 } as const;

/** Oldest first; `worst` is the longest gap between two frames, in ms. */
export const fpsSamples: { fps: number; worst: number }[] = [];
export const longTasks = { n: 0, maxMs: 0 };

export const startFpsSampler = once((): void => {
  setTimeout(takeSample, SAMPLING.firstAfterMs);
  setInterval(takeSample, SAMPLING.everyMs);
  if (globalThis.PerformanceObserver?.supportedEntryTypes?.includes('longtask')) {
    new PerformanceObserver(countLongTasks).observe({ type: 'longtask' });
  }
});

function countLongTasks(tasks: PerformanceObserverEntryList): void {
  for (const { duration } of tasks.getEntries()) {
    longTasks.n++;
    longTasks.maxMs = Math.max(longTasks.maxMs, Math.round(duration));
  }
}

/** A hidden page gets no frames, which would read as a stall: such a sample is dropped. */
function takeSample(): void {
  if (document.hidden) return;
  const startedAt = performance.now();
  let [lastAt, frames, worst, wasHidden] = [startedAt, 0, 0, false];
  const noteHiding = (): void => {
    wasHidden = true;
  };
  const onFrame = (now: number): void => {
    frames++;
    worst = Math.max(worst, now - lastAt);
    lastAt = now;
    if (now - startedAt < SAMPLING.forMs) return void requestAnimationFrame(onFrame);
    document.removeEventListener('visibilitychange', noteHiding);
    if (wasHidden || frames < SAMPLING.leastFrames) return;
    if (fpsSamples.push({ fps: (frames * 1000) / (now - startedAt), worst }) > SAMPLING.kept) fpsSamples.shift();
  };
  document.addEventListener('visibilitychange', noteHiding);
  requestAnimationFrame(onFrame);
}
