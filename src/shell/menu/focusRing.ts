/**
 * Whatever scrolls cuts off what reaches beyond it, and so the focus ring of a control at its edge. There the ring is
 * drawn inside the control.
 */
import { pageRoot } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { nextFrame } from '@/base/frames';

/** How far the ring reaches out. */
const RING_PX = 5;

export function installFocusRing(): void {
  addEventListener('focusin', async ({ target }) => {
    // By then the control has been scrolled into view.
    await nextFrame();
    if (target instanceof HTMLElement) target.classList.toggle('nv-inset', isRingCut(target));
  });
}

function isRingCut(control: HTMLElement): boolean {
  const { left, top, right, bottom } = screenBox(control);
  for (let pane = control.parentElement; pane && pane !== pageRoot(); pane = pane.parentElement) {
    if (getComputedStyle(pane).overflow === 'visible') continue;
    const view = screenBox(pane);
    const roomPx = Math.min(left - view.left, top - view.top, view.right - right, view.bottom - bottom);
    if (roomPx < RING_PX) return true;
  }
  return false;
}
