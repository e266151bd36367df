// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { html, setHtml } from '@/base/dom/html';
import { fillAfterSkeleton, growBars, hasSkeleton, skeletonHtml } from './skeletons';

const animate = vi.fn();
const list = document.createElement('ul');

beforeEach(() => {
  animate.mockClear();
  // Both functions return early on an element without `animate`, so the stub is what lets calls be
  // counted.
  Element.prototype.animate = animate;
  // A box of width 0 would be passed over as not in view.
  Element.prototype.getBoundingClientRect = () => new DOMRect(0, 0, 100, 20);
});

test('the first ten rows slide in after a placeholder, and none after other content', () => {
  const rows = html`${Array.from({ length: 12 }, () => html`<li></li>`)}`;
  setHtml(list, skeletonHtml(3, 'row', 'li'));
  expect(hasSkeleton(list)).toBe(true);
  fillAfterSkeleton(list, rows);
  // This fill finds rows instead of a placeholder, so the count stays at 10.
  fillAfterSkeleton(list, rows);
  expect([hasSkeleton(list), animate.mock.calls.length]).toEqual([false, 10]);
});

test('bars grow sixteen at a time, each only once', () => {
  setHtml(list, html`${Array.from({ length: 20 }, () => html`<li class="bar"><i></i></li>`)}`);
  const grownSoFar = () => {
    growBars(list);
    return animate.mock.calls.length;
  };
  // The first call stops before marking the 17th bar, which leaves four for the second.
  expect([grownSoFar(), grownSoFar(), grownSoFar()]).toEqual([16, 20, 20]);
});
