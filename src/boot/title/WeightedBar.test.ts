// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WeightedBar } from './WeightedBar';

/**
 * Builds a bar on two bare elements, passes the marks in the given order, and reads the bar only
 * through what it wrote to them. The fill comes back as a number with three decimals, since that
 * is how it was stored in `--ab-p`.
 */
function makeBar(...marks: string[]) {
  const [track, caption] = [document.createElement('div'), document.createElement('p')];
  const bar = new WeightedBar(track, caption);
  for (const mark of marks) bar.mark(mark);
  const seenAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return [Number(track.style.getPropertyValue('--ab-p')), caption.textContent];
  };
  return { bar, seenAfter };
}

// The bar asks for its first frame in its constructor, so the fake clock has to be in place before
// `makeBar` runs.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('eases to 29/97 and creeps on, but stays short of the next stage', () => {
  // The repeated `game` adds nothing, as a stage leaves the pending ones at its first mark.
  const { bar, seenAfter } = makeBar('css', 'asfalto', 'game', 'game', 'warmup');
  expect(bar.target).toBeCloseTo(29 / 97, 6);
  // The smallest stage left weighs 2, so the creep ends at (29 + 1.2) / 97, about 0.311. `asfalto`
  // and `warmup` have no caption of their own, which leaves that of `game`.
  expect(seenAfter(60_000)).toEqual([expect.closeTo((29 + 0.6 * 2) / 97, 3), 'Acendendo a cidade']);
});

test('neither the caption nor an update goes back, and the start shows again after the update', () => {
  // `reflexos` has an earlier caption than `carro`, so coming second it must not replace it.
  const { bar, seenAfter } = makeBar('carro', 'reflexos');
  const before = seenAfter(60_000);
  expect(before[1]).toBe('Tirando seu carro da garagem');
  for (const share of [0.5, 0.3]) bar.updating(share);
  expect(seenAfter(100)).toEqual([0.5, 'Atualizando… 50%']);
  bar.updating(null);
  // Equal to the first reading because after a minute the creep had already reached its limit.
  expect(seenAfter(100)).toEqual(before);
});
